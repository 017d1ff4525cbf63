/*
 * Draws the plan of one day as an area chart and labels the steps of the time slider. getOptions
 * unwraps the values of a timespan with valueOf, has generatePreviewData turn them into a line,
 * and converts that line if the chosen device has a setpoint capability. The slider's labels come
 * from the configured range, are built at the first request and are shared from then on.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { convertVRCCTemperatureDataValues } from '../../plugins/reportDefinitions.ts';
import type { ReportChartOptions } from '../../reports/chart/chartOptions.ts';
import { getPointRange } from '../../reports/reportPeriods.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { generatePreviewData, getDayAxis, getPreviewOffset } from '../dayProfile.ts';
import { getTimeAndHour } from '../hoursOfDay.ts';
import { type HeatingTimespan, valueOf } from './heatingRoomViewModel.ts';

const { heatingRoomTime } = staticConfig.generalStatic;

const seriesName = 'Room temperature';

/**
 * Stays empty until the first call of getTimeValueTagsForSlider. After that the same object goes
 * to whoever asks, so callers must not change it.
 */
let timeValueTags: Record<number, string> | undefined;

export const heatingRoomChartOptions = {
  /** The temperature of the day that is planned. */
  getOptions(
    timespan: HeatingTimespan | undefined,
    selectedDevice?: Pick<ScenarioDeviceModel, 'id'>,
  ): ReportChartOptions | undefined {
    if (!timespan) return undefined;
    // Read once, since the line and the axis below must be shifted by the same amount.
    const offset = getPreviewOffset();
    const line = generatePreviewData({
      baseValue: valueOf(timespan.baseTemperature),
      offset,
      items: timespan.options,
      mapper: ({ timespan: times, temperature }) => ({
        min: valueOf(times, 'min'),
        max: valueOf(times, 'max'),
        value: valueOf(temperature),
      }),
    });
    const setpoint =
      selectedDevice && getCapabilityByDeviceIdAndCapabilityType(selectedDevice.id, 'RoomSetpoint');
    const data = setpoint ? convertVRCCTemperatureDataValues(line, setpoint.capabilityId) : line;
    return {
      themeType: 'blueTheme',
      hideTooltip: true,
      series: [
        {
          name: seriesName,
          type: 'area',
          step: false,
          data,
          pointRange: getPointRange('24hour'),
          xAxis: 0,
          tooltip: { valueSuffix: '°C' },
        },
      ],
      xAxisOptions: [getDayAxis(offset)],
      yAxisOptions: [{ Unit: '°C', opposite: true, enabled: true }],
      filter: '24hour',
      seriesNames: [seriesName],
    };
  },

  /** What a time slider says at each of its steps. */
  getTimeValueTagsForSlider(): Record<number, string> {
    if (!timeValueTags) {
      const { min, max, step } = heatingRoomTime;
      // Both ends count, hence the added 1: a range from 0 to 24 by 0.5 would give 48 + 1 = 49
      // hours. Multiplying by the index keeps rounding errors from adding up.
      const hours = Array.from(
        { length: Math.floor((max - min) / step) + 1 },
        (_, index) => min + index * step,
      );
      timeValueTags = Object.fromEntries(hours.map((hour) => [hour, getTimeAndHour(hour)]));
    }
    return timeValueTags;
  },
};

/*
 * Draws the read-only view of a heating plan: one panel for each part of the week, with a chart on
 * top, a row for each time in the order of the options, and the base temperature as the last row.
 * The outer component passes down the plan parts and the selected room. The room matters for the
 * texts, since it decides which temperatures are shown as words instead of numbers. Nothing here
 * changes the view model.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { ReportChart } from '../../reports/chart/reportChart.tsx';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { Panel } from '../../ui/lists/panel.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { getTimeAndHour } from '../hoursOfDay.ts';
import { heatingRoomChartOptions } from './heatingRoomChartOptions.ts';
import { getTemperatureText } from './heatingRoomTemperatures.ts';
import { type HeatingRoomViewModel, type HeatingTimespan, valueOf } from './heatingRoomViewModel.ts';

interface HeatingRoomTimespanSummaryProps {
  timespan: HeatingTimespan;
  selectedDevice?: ScenarioDeviceModel;
  defaultExpanded: boolean;
}

export function HeatingRoomTimespanSummary(props: HeatingRoomTimespanSummaryProps) {
  const { timespan, selectedDevice, defaultExpanded } = props;
  // Without options for the chart the panel still shows its rows.
  const options = heatingRoomChartOptions.getOptions(timespan, selectedDevice);
  const temperatureOf = (tag: TextTag, value: number) =>
    `${coreLocalise(tag)} ${getTemperatureText(value, selectedDevice)}`;
  // Looks up the two ends by name, so their order in the list doesn't matter. With min 11 and max
  // 13, the title has "11:00" after the word for "from" and "13:00" after the one for "to".
  const timesOf = (times: HeatingTimespan['options'][number]['timespan']) => {
    const [from, to] = ['min', 'max'].map((name) => getTimeAndHour(valueOf(times, name)));
    const hour = coreLocalise('AbstractScenarioHeatingRoomHourTag');
    return `${coreLocalise('AbstractScenarioFrom')} ${from} ${coreLocalise('AbstractScenarioTo')} ${to} ${hour}`;
  };
  return (
    <Panel header={timespan.description} defaultExpanded={defaultExpanded}>
      {options && (
        // The rows say the same.
        <div aria-hidden>
          <ReportChart options={options} />
        </div>
      )}
      {timespan.options.map(({ id, timespan: times, temperature }) => (
        <ListItemMain key={id} title={timesOf(times)}>
          <p>{temperatureOf('AbstractScenarioTemperature', valueOf(temperature))}</p>
        </ListItemMain>
      ))}
      <ListItemMain>
        {temperatureOf('AbstractScenarioBaseTemperature', valueOf(timespan.baseTemperature))}
      </ListItemMain>
    </Panel>
  );
}

/**
 * One or two parts of the week all start open. From three on, only the one at index 0 does.
 */
export const HeatingRoomSummary = ({ viewModel }: { viewModel: HeatingRoomViewModel }) => (
  <SectionHeaderWithContent title={coreLocalise('AbstractScenarioTimeControlStepTag')}>
    {viewModel.timespans.map((timespan, index, { length }) => (
      <HeatingRoomTimespanSummary
        key={timespan.id}
        timespan={timespan}
        selectedDevice={viewModel.selectedDevice}
        // Seven charts at once would be a long way down.
        defaultExpanded={length < 3 || index === 0}
      />
    ))}
  </SectionHeaderWithContent>
);

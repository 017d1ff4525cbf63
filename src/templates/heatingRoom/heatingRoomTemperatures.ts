/*
 * Decides which temperatures a room accepts and how they are written. The limits come from the
 * configuration of the device, or from the general slider options while no room is chosen. The
 * editor clamps slider values with the same configuration that picks the words for the markers
 * here.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import {
  getSliderValueTagsFromVrccTemperatureConfig,
  getVrccTemperatureConfigByDeviceId,
  type VrccTemperatureConfig,
} from '../../data/domain/vrccTemperature.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { coreLocalise, formatDecimal } from '../../text/localisationHelpers.ts';

const { min, max, offTemp, hiTemp } = staticConfig.generalStatic.vrccSliderOptions;

/** What the room's heating can be set to. */
export const getTemperatureConfig = (room: ScenarioDeviceModel | undefined): VrccTemperatureConfig =>
  room
    ? getVrccTemperatureConfigByDeviceId(room.id)
    : { minTemperature: min, maxTemperature: max, isOffSupported: false, isHiSupported: false };

/** Into the range, unless it is one of the markers beyond it. */
export function clampTemperature(value: number, config: VrccTemperatureConfig): number {
  // A marker that the room doesn't support is treated as a plain number and ends up at the nearer
  // limit. With a range of, say, 6 to 30, a value of 31 becomes 30.
  const { minTemperature, maxTemperature, isOffSupported, isHiSupported } = config;
  if ((isOffSupported && value === offTemp) || (isHiSupported && value === hiTemp)) return value;
  return Math.min(Math.max(value, minTemperature), maxTemperature);
}

/** "21.5 °C", or the word for a marker. */
export function getTemperatureText(value: number, room: ScenarioDeviceModel | undefined): string {
  // Without a room there are no words to look up, so even a marker value is written as a number
  // with its unit.
  const label = room && getSliderValueTagsFromVrccTemperatureConfig(getTemperatureConfig(room))[value];
  return (
    label ?? `${formatDecimal(value, 1)}${coreLocalise('AbstractScenarioHeatingRoomHourTemperatureUnit')}`
  );
}

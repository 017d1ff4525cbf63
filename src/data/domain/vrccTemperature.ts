/*
 * Turns the 'RoomSetpoint' settings of a device into what a temperature slider needs. The limits
 * and flags are read first; the track and its labels are both derived from that result, so an end
 * that isn't supported is absent from both.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from './capabilityHelpers.ts';

// The temperature slider of a room climate control.

const { vrccSliderOptions } = staticConfig.generalStatic;

export interface VrccTemperatureConfig {
  minTemperature: number;
  maxTemperature: number;
  isOffSupported: boolean;
  isHiSupported: boolean;
}
/** Position on the track: [value there, step from there on]. */
export type SliderRange = Record<string, [value: number, step?: number]>;

export function getVrccTemperatureConfigByDeviceId(deviceId: string): VrccTemperatureConfig {
  const config = getCapabilityByDeviceIdAndCapabilityType(deviceId, 'RoomSetpoint')?.config;
  // `||` also replaces a limit of 0 by the default. Without the capability, the default limits
  // apply and neither end is supported.
  return {
    minTemperature: config?.minTemperature || vrccSliderOptions.min,
    maxTemperature: config?.maxTemperature || vrccSliderOptions.max,
    isOffSupported: config?.isOffSupported || false,
    isHiSupported: config?.isHiSupported || false,
  };
}

/** "Off" and "hi" are one jump away from the ends of the temperature range. */
export function getSliderRangeFromVrccTemperatureConfig(config: VrccTemperatureConfig): SliderRange {
  const { minTemperature: min, maxTemperature: max } = config;
  const { offTemp, hiTemp, step } = vrccSliderOptions;
  // With "off" at 5 and a minimum of 6, say, the track begins with min: [5, 1] and '1%': [6,
  // step], so a single step of 1 leads from "off" into the range.
  return {
    ...(config.isOffSupported ? { min: [offTemp, min - offTemp], '1%': [min, step] } : { min: [min] }),
    ...(config.isHiSupported ? { '99%': [max, hiTemp - max], max: [hiTemp] } : { max: [max] }),
  };
}

export function getSliderValueTagsFromVrccTemperatureConfig(
  config: VrccTemperatureConfig,
): Record<number, string> {
  const { offTemp, hiTemp } = vrccSliderOptions;
  // Spreading false adds no key, so an unsupported end gets no label.
  return {
    ...(config.isOffSupported && { [offTemp]: coreLocalise('Off').toUpperCase() }),
    ...(config.isHiSupported && { [hiTemp]: coreLocalise('HiTag').toUpperCase() }),
  };
}

/*
 * Builds the objects that describe a slider: its range, names, settings and present value. The
 * makers for brightness, humidity, temperature and times come from makerOf, which adds a range and
 * the settings of the kind and then calls createSliderProperty. Settings are merged from weak to
 * strong: the usual ones, those of the kind, and the options of the plug-in. The value is looked
 * up in the data by property name, with defaultValue as the fallback.
 */
import { cloneDeep } from 'es-toolkit';
import { DataObjectHelper } from '../rules/model/dataObjectHelper.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import type { SliderProps } from '../ui/sliders/slider.tsx';
import type { SliderRange } from '../ui/sliders/sliderValues.ts';
import { sliderRanges } from './sliderRanges.ts';

/** Property name → value, or a list of names and values. */
type SliderData = object | undefined;
type SliderSettings = Partial<SliderProps> & { defaultValue?: unknown };

/** What the slider component draws. */
export interface SliderProperty extends SliderSettings {
  range: SliderRange;
  propertyName: string;
  displayName: string;
  /**
   * A tuple with exactly one entry, so index 0 can be read without a check.
   */
  dataObject: [{ name: string; value: any }];
}

const usualSettings: SliderSettings = {
  dataObjectSupplied: true,
  defaultValue: 0,
  disabled: false,
  step: '1',
  unit: '',
  sliderType: 'default',
  hideValue: false,
};

export function createSliderProperty(
  data: SliderData,
  propertyName: string,
  displayName: string,
  range: SliderRange,
  options?: SliderSettings,
): SliderProperty {
  // The slider would divide once more.
  const { factor, ...settings } = { ...usualSettings, ...options };
  // A stored 0 is kept and does not fall back to the default.
  const stored = DataObjectHelper.getProperty(data, propertyName, settings.defaultValue);
  // With a factor of 10, a stored 215 becomes 21.5. The default is divided as well, so it has to
  // be given in the unit of the stored value. Without a factor the value keeps its type, which may
  // be a string.
  const value = factor ? Number(stored) / factor : stored;
  return { ...settings, range, propertyName, displayName, dataObject: [{ name: propertyName, value }] };
}

type SliderMaker = (
  data: SliderData,
  propertyName: string,
  displayName: string,
  options?: SliderSettings,
) => SliderProperty;

/** Each slider gets a range of its own, which the plug-in may change. */
const makerOf =
  (rangeName: keyof typeof sliderRanges, settings: () => SliderSettings): SliderMaker =>
  (data, propertyName, displayName, options) =>
    createSliderProperty(
      data,
      propertyName,
      displayName,
      options?.range ?? cloneDeep(sliderRanges[rangeName]),
      { ...settings(), ...options },
    );

/**
 * Returns a function, as makerOf asks for the settings at each call and so gets a fresh object
 * each time.
 */
const brightness = (sliderType: string) => () => ({
  colorType: 'brightness',
  defaultValue: 100,
  sliderType,
  unit: '%',
});
/**
 * The text for 0 is looked up when a slider is made; done at load, it would stay in the language
 * of that moment.
 */
const time = () => ({ sliderType: 'time', valueTags: { 0: coreLocalise('Off') } });

export const createBrightnessSliderProperty = makerOf('brightnessRange', brightness('with_bg brightness'));
export const createBrightnessSliderWithEffectProperty = makerOf(
  'brightnessRange',
  brightness('with_bg with_effect brightness'),
);
export const createHumiditySliderProperty = makerOf('humidityRange', () => ({
  defaultValue: 50,
  step: '1',
  unit: '%',
}));
/**
 * Half degrees need the step '0.5', because the usual step is '1'.
 */
export const createTemperatureSliderProperty = makerOf('temperatureRange', () => ({
  defaultValue: 21,
  step: '0.5',
  unit: '°C',
  sliderType: 'with_bg',
  colorType: 'temperature',
}));
/**
 * Both time sliders share their settings and differ in range: this one ends at 7200 seconds, the
 * switch delay at 86400. Their default is the usual 0, the point labelled as off.
 */
export const createTimeSliderProperty = makerOf('durationRange', time);
export const createSwitchDelaySliderProperty = makerOf('switchDelayRange', time);

/** Plug-ins read the makers by these names. */
export const PropertyFactory = {
  slider: createSliderProperty,
  sliderBrightness: createBrightnessSliderProperty,
  sliderBrightnessWithEffect: createBrightnessSliderWithEffectProperty,
  sliderHumidity: createHumiditySliderProperty,
  sliderSwitchDelay: createSwitchDelaySliderProperty,
  sliderTemperature: createTemperatureSliderProperty,
  sliderTime: createTimeSliderProperty,
};

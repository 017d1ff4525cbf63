import type { SliderRange } from '../ui/sliders/sliderValues.ts';

// On the track: the value at that point, and the step from there on. Times are seconds.

const brightnessRange = { min: [1], max: [100] } satisfies SliderRange;
const humidityRange = { min: [0], max: [100] } satisfies SliderRange;
const temperatureRange = { min: [0], max: [55] } satisfies SliderRange;
const durationRange = {
  min: [0],
  '25%': [10, 10],
  '50%': [60, 60],
  '75%': [600, 600],
  max: [7200],
} satisfies SliderRange;
const switchDelayRange = {
  min: [0],
  '20%': [10, 10],
  '40%': [60, 60],
  '60%': [600, 600],
  '80%': [3600, 3600],
  max: [86_400],
} satisfies SliderRange;

export const sliderRanges = {
  brightnessRange,
  humidityRange,
  temperatureRange,
  durationRange,
  switchDelayRange,
};

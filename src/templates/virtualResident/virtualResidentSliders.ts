import { getTimeAndHour } from '../hoursOfDay.ts';

interface SliderSettings {
  min: number;
  max: number;
  step: number;
  /** What the slider says at a value. */
  label: (value: number) => string;
}

const timeOfDay: SliderSettings = { min: 0, max: 24, step: 0.25, label: getTimeAndHour };

/** In the largest unit. */
function getDuration(seconds: number): string {
  if (seconds >= 3600) return `${Math.trunc(seconds / 3600)}\u00a0h`;
  return seconds >= 60 ? `${Math.trunc(seconds / 60)}\u00a0min` : String(seconds);
}

const sliderTypes = {
  morningtime: timeOfDay,
  eveningtime: timeOfDay,
  switchontime: { min: 60, max: 86_400, step: 60, label: getDuration },
} satisfies Record<string, SliderSettings>;

type SliderType = keyof typeof sliderTypes;

export const getSliderTypes = (): Record<SliderType, SliderSettings> => sliderTypes;

/** One has 1440 labels: each is made once. */
const valueTags = new Map<SliderType, Record<number, string>>();

export function getTimeValueTagsForSlider(type: SliderType): Record<number, string> {
  const known = valueTags.get(type);
  if (known) return known;
  const { min, max, step, label } = getSliderTypes()[type];
  const values = Array.from({ length: (max - min) / step + 1 }, (_, index) => min + index * step);
  const tags = Object.fromEntries(values.map((value) => [value, label(value)]));
  valueTags.set(type, tags);
  return tags;
}

/** In finer steps where the lamp stays on for a short time: position on the track → value, step from there on. */
export const switchOnRange = {
  min: [60, 60],
  '20%': [600, 600],
  '40%': [3600, 3600],
  max: [86_400],
} satisfies Record<string, [number, number?]>;

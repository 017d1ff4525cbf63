/*
 * Turns the props of a slider into the options of the range slider package. `scaleOf` brings range
 * and step to numbers, and `sliderOptions` adds to them the start values, the spoken texts and the
 * label of each handle. From there a slider with two handles and one without that type go separate
 * ways, each with its own bar, scale and direction.
 */
import { mapValues } from 'es-toolkit';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { type RangeSliderOptions, scaleInQuarters } from './rangeSliderKit.ts';
import type { SliderProps } from './slider.tsx';
import { isOfType } from './sliderValues.ts';

/**
 * The place in this list is the number of the handle: 0 for the lower end, 1 for the upper one.
 */
const ends = ['SliderLowestValue', 'SliderHighestValue'] as const;

/** The package comes to its values by percentages: 120 may be 119.99999999999999 there. */
const exact = (value: number): number => Number(value.toFixed(2));

/** A limit that somebody has typed into a device's settings may be stored as text, which the package refuses. */
export const scaleOf = ({ range, step }: SliderProps): Pick<RangeSliderOptions, 'range' | 'step'> => ({
  range: mapValues(range, (point) => [point].flat().map(Number)) as RangeSliderOptions['range'],
  step: step === undefined ? undefined : Number(step),
});

export function sliderOptions(
  props: SliderProps,
  start: number[],
  title: string,
  textOf: (value: number) => string,
): RangeSliderOptions {
  const { range, margin, snap, orientation, sliderType, valueTags } = props;
  // A range with points between its ends, such as `{ min, '50%', max }`, is not linear, and its
  // margin is left out.
  const isLinear = Object.keys(range).every((key) => key === 'min' || key === 'max');
  const isDouble = isOfType(sliderType, 'slider_double');
  const isVertical = orientation === 'vertical';
  const shared: RangeSliderOptions = {
    ...scaleOf(props),
    start,
    margin: margin !== undefined && isLinear ? Number(margin) : undefined,
    ariaFormat: { to: (value) => textOf(exact(value)) },
    handleAttributes: start.map((_, handle) => ({
      'aria-label': isDouble ? `${title} ${coreLocalise(ends[handle])}`.trim() : title,
    })),
  };
  // This way out comes before orientation and snap are looked at, so neither has an effect on a
  // slider with two handles.
  if (isDouble) {
    const pips = scaleInQuarters((value) => valueTags?.[exact(value)] ?? String(Math.round(value)));
    return { ...shared, connect: true, behaviour: 'tap-drag', pips };
  }
  return {
    ...shared,
    connect: start.length === 1 && !isOfType(sliderType, 'with_bg') ? 'lower' : false,
    orientation: isVertical ? 'vertical' : 'horizontal',
    direction: isVertical ? 'rtl' : 'ltr',
    snap: Boolean(snap),
  };
}

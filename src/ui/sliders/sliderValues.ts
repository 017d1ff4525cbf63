import { convertNumberToTimeValues } from '../../data/domain/timeFormatting.ts';
import { formatDecimal } from '../../text/localisationHelpers.ts';
import { readingText } from '../../text/localizedNumbers.ts';

type Bound = number | [number, ...(number | undefined)[]];
/** `min`, `max` and, by percentage of the track, points between them. */
export type SliderRange = { min: Bound; max: Bound } & Record<string, any>;

/** What a property's value looks like: a name, or a value with its unit, and a colour without "#". */
export interface FormattedValue {
  name?: string;
  value?: string | number;
  unit?: string;
  code?: string;
}

export interface SliderTextOptions {
  range: SliderRange;
  step?: number | string;
  sliderType?: string;
  unit?: string;
  valueTags?: Record<string | number, string>;
  valueTransform?: (text: { current: string; original: number }) => string;
  formatValue?: (value: number) => FormattedValue | undefined;
}

const first = (bound: Bound): number => Number(Array.isArray(bound) ? bound[0] : bound);

export const boundsOf = ({ min, max }: SliderRange): [number, number] => [first(min), first(max)];

export const isOfType = (sliderType: string | undefined, word: string): boolean =>
  (sliderType ?? '').split(' ').includes(word);

/** Such as "temperature_step_50": how far along its range a value lies, for the styles. */
export function handleClass(
  value: number,
  range: SliderRange,
  colorType?: string,
  sliderType?: string,
): string {
  const [lowest, highest] = boundsOf(range);
  const colour = colorType || sliderType?.split(' ')[1] || 'temperature';
  return `${colour}_step_${Math.floor(((value - lowest) / (highest - lowest)) * 100)}`;
}

/**
 * The two values of a range must differ: the one that did not move keeps its place, the other goes one step away,
 * or, at an end of the range, the first one does.
 */
export function partEqualValues(
  values: number[],
  last: readonly number[] | undefined,
  step: number,
  [lowest, highest]: [number, number],
): number[] {
  const [low, high] = values as [number, number];
  if (values.length !== 2 || low !== high) return values;
  const pushUp: [number, number] = [low, high + step];
  const pushDown: [number, number] = [low - step, high];
  if (low === last?.[0]) return pushUp[1] > highest ? pushDown : pushUp;
  return pushDown[0] < lowest ? pushUp : pushDown;
}

function plainText(value: number, { sliderType, step, formatValue }: SliderTextOptions): string {
  if (isOfType(sliderType, 'time')) return convertNumberToTimeValues(value);
  if (Number(step) < 1) return formatDecimal(value, 1)!;
  const formatted = formatValue?.(value);
  if (formatted)
    return formatted.name ?? [formatted.value, formatted.unit].filter((part) => part != null).join(' ');
  return readingText(value);
}

export function sliderValueText(value: number, options: SliderTextOptions): string {
  const { range, sliderType, unit, valueTags, valueTransform } = options;
  if (isOfType(sliderType, 'general')) return '';
  const [lowest, highest] = boundsOf(range);
  const shown = Math.min(Math.max(value, lowest), highest);
  const tag = valueTags?.[shown];
  let text = tag ?? plainText(shown, options);
  if (tag === undefined && isOfType(sliderType, 'saturation')) text = String(Math.floor((shown / 255) * 100));
  if (valueTransform) text = valueTransform({ current: text, original: shown });
  return unit && tag === undefined && !isOfType(sliderType, 'time') ? `${text} ${unit}` : text;
}

import { getCapabilityStateByName } from '../../data/domain/capabilityStateHelpers.ts';
import type { SliderProps } from './slider.tsx';
import { handleClass } from './sliderValues.ts';

/** Gives the handle the class of its value and drops that of an earlier one. */
export function paintHandle(handle: HTMLElement, value: number, props: SliderProps): void {
  handle.classList.remove(...[...handle.classList].filter((name) => /_step_-?\d+$/.test(name)));
  handle.classList.add(handleClass(value, props.range, props.colorType, props.sliderType));
}

/** Saturation has the colour of the hue beside it, on the same part of the lamp. */
export function hueColour(
  { dataObject = [], formatValue }: SliderProps,
  capabilityType = '',
): string | undefined {
  const part = ['Top', 'Bottom'].find((name) => capabilityType.includes(name)) ?? '';
  let code: string | undefined;
  for (const record of dataObject) {
    if (!(record.capabilityType ?? '').includes(part) || !Array.isArray(record.state)) continue;
    const hue = getCapabilityStateByName(record.state, 'hue');
    if (hue?.targetValue !== undefined) code = formatValue?.(hue.targetValue)?.code ?? code;
  }
  return code;
}

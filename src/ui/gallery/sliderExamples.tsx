/*
 * Shows the slider in its variants, each under the name that the gallery lists. Most examples give
 * it fixed data objects; one is bound to a simulated lamp that answers late, another to a device
 * in error. The fixed ones have no onChange, so only the lamp takes a new value.
 */
import { useState } from 'react';
import { Slider, type SliderProps } from '../slider.tsx';
import type { Examples } from './example.tsx';
import { brokenDevice } from './exampleStores.ts';

/**
 * Makes one data object for each handle, all of the same name: 45 gives one with the value 45,
 * [18, 24] gives two. The flat() lets a single number and a list go the same way.
 */
const plain = (
  name: string,
  value: number | number[],
): Pick<SliderProps, 'dataObject' | 'dataObjectSupplied'> => ({
  dataObjectSupplied: true,
  dataObject: [value].flat().map((one) => ({ name, value: one })),
});

/**
 * Shared by the brightness examples and the lamp. They spread it first, so that props written
 * after it, such as another sliderType, win.
 */
const brightness: SliderProps = {
  propertyName: 'dimLevel',
  displayName: 'Brightness',
  range: { min: [1], max: [100] },
  unit: '%',
  sliderType: 'with_bg brightness',
  colorType: 'brightness',
};

/** A lamp that takes a while, and refuses what is above 80. */
function SlowLamp() {
  // The value is what the lamp has, the target what was last asked of it; they differ while a
  // request is pending and after a refusal.
  const [state, setState] = useState({ value: 40, target: 40, pending: false });
  const request = (target: number) => {
    // The old value stays until the answer comes. Asked for 60, the lamp goes from 40 to 60 after
    // 2 s; asked for 90, it ends with value 40, target 90 and nothing pending.
    setState(({ value }) => ({ value, target, pending: true }));
    setTimeout(
      () => setState(({ value }) => ({ value: target > 80 ? value : target, target, pending: false })),
      2000,
    );
  };
  // The state as a device reports it: the present value lies under the slider's propertyName, the
  // target and the pending mark beside it.
  const entry = {
    stateEntity: { dimLevel: { value: state.value } },
    targetValue: state.target,
    pending: state.pending,
  };
  return (
    <Slider
      {...brightness}
      displayName="Takes 2 s, refuses above 80"
      dataObject={[{ id: 'lamp', capabilityId: 'c1', capabilityType: 'Dimmer', state: [entry] }]}
      onChange={({ value }) => request(value)}
    />
  );
}

export const sliderExamples: Examples = {
  Slider: () => (
    <Slider
      displayName="Humidity"
      propertyName="humidity"
      range={{ min: [0], max: [100] }}
      unit="%"
      {...plain('humidity', 45)}
    />
  ),
  'Slider, brightness': () => <Slider {...brightness} {...plain('dimLevel', 70)} />,
  'Slider, brightness with effect': () => (
    <Slider {...brightness} sliderType="with_bg with_effect brightness" {...plain('dimLevel', 35)} />
  ),
  'Slider, temperature': () => (
    <Slider
      displayName="Temperature"
      propertyName="pointTemperature"
      sliderType="with_bg"
      colorType="temperature"
      range={{ min: [6], max: [30] }}
      step="0.5"
      unit="°C"
      {...plain('pointTemperature', 21)}
    />
  ),
  'Slider, time': () => (
    <Slider
      displayName="Switch off after"
      propertyName="duration"
      sliderType="time"
      range={{ min: [0], '25%': [10, 10], '50%': [60, 60], '75%': [600, 600], max: [7200] }}
      valueTags={{ 0: 'Never' }}
      {...plain('duration', 600)}
    />
  ),
  'Slider, two handles': () => (
    <Slider
      displayName="Comfortable between"
      propertyName={['min', 'max']}
      sliderType="slider_double"
      range={{ min: [0], max: [40] }}
      step="0.5"
      unit="°C"
      {...plain('temperature', [18, 24])}
    />
  ),
  'Slider, bound to a lamp': () => <SlowLamp />,
  'Slider, device in error': () => (
    <Slider
      {...brightness}
      dataObject={[
        { id: brokenDevice, state: [{ stateEntity: { dimLevel: { value: 50 } }, pending: false }] },
      ]}
    />
  ),
  'Slider, disabled': () => <Slider {...brightness} {...plain('dimLevel', 50)} disabled />,
  'Slider, vertical': () => <Slider {...brightness} orientation="vertical" {...plain('dimLevel', 60)} />,
};

/*
 * Shows the slider in its looks and states. Its data comes in two shapes: simple pairs of name and
 * value, made by `plain`, and objects with a list of states like those of a device, made by
 * `bound` or written out. The props shared by several examples are kept in constants and spread
 * first, so that an example can replace single ones after them.
 */
import { Slider, type SliderProps } from '../ui/sliders/slider.tsx';
import { type Examples, longText } from './example.tsx';
import { brokenDevice } from './exampleStores.ts';

/**
 * Makes one entry for each handle, all with the same name. A single number is wrapped first, so
 * that both cases run through the same code: 45 gives one entry, [18, 24] gives two with the
 * values 18 and 24 in that order.
 */
const plain = (
  name: string,
  value: number | number[],
): Pick<SliderProps, 'dataObject' | 'dataObjectSupplied'> => ({
  dataObjectSupplied: true,
  dataObject: [value].flat().map((one) => ({ name, value: one })),
});

/**
 * The base of all brightness examples. Its property name must match the one in the data,
 * "dimLevel", in `plain` as in `bound`.
 */
const brightness: SliderProps = {
  propertyName: 'dimLevel',
  displayName: 'Brightness',
  range: { min: [1], max: [100] },
  unit: '%',
  sliderType: 'with_bg brightness',
  colorType: 'brightness',
};

/**
 * Runs in steps of 0.5 from 6 to 30, so the range has 48 steps.
 */
const temperature: SliderProps = {
  displayName: 'Temperature',
  propertyName: 'pointTemperature',
  range: { min: [6], max: [30] },
  step: '0.5',
  unit: '°C',
  sliderType: 'with_bg',
  colorType: 'temperature',
};

/**
 * Data in the shape of a device, with an id and a fixed brightness of 50. It fits only sliders for
 * "dimLevel". Unlike `plain` it does not set `dataObjectSupplied`. The id matters for
 * `brokenDevice`, the flag for a lamp that has yet to answer.
 */
const bound = (id: string, pending: boolean): Pick<SliderProps, 'dataObject'> => ({
  dataObject: [{ id, state: [{ stateEntity: { dimLevel: { value: 50 } }, pending }] }],
});

/**
 * Order counts within an example: "brightness with effect" gives its `sliderType` after the spread
 * constant, and so replaces "with_bg brightness".
 */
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
  'Slider, temperature': () => <Slider {...temperature} {...plain('pointTemperature', 21)} />,
  'Slider, temperature that the home has forgotten': () => (
    <Slider
      {...temperature}
      dataObject={[{ state: [{ stateEntity: { pointTemperature: { value: null } } }] }]}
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
  'Slider, two handles, long text': () => (
    <Slider
      displayName={longText}
      propertyName={['min', 'max']}
      sliderType="slider_double"
      range={{ min: [0], max: [40] }}
      unit="°C"
      {...plain('temperature', [0, 40])}
    />
  ),
  'Slider, saturation': () => (
    <Slider
      displayName="Saturation"
      propertyName="saturation"
      sliderType="with_bg saturation"
      range={{ min: [0], max: [255] }}
      unit="%"
      dataObject={[
        {
          state: [
            { targetValue: 0, stateEntity: { hue: { value: 0 } } },
            { stateEntity: { saturation: { value: 180 } } },
          ],
        },
      ]}
      formatValue={(value) => ({ name: String(value), code: '3c82c4' })}
    />
  ),
  'Slider, waiting for its lamp': () => <Slider {...brightness} {...bound('lamp', true)} />,
  'Slider, device in error': () => <Slider {...brightness} {...bound(brokenDevice, false)} />,
  'Slider, disabled': () => <Slider {...brightness} {...plain('dimLevel', 50)} disabled />,
  'Slider, vertical': () => <Slider {...brightness} orientation="vertical" {...plain('dimLevel', 60)} />,
};

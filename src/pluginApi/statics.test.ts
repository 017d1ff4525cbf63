/*
 * Checks the device lists in statics and the sliders made by PropertyFactory. Both depend on state
 * shared by the whole app, the current unit and the language, which the tests set themselves. The
 * same functions are called before and after a change, to show that they read that state at each
 * call.
 */
import { expect, test } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { resetCurrentShc, setCurrentShc } from '../data/domain/currentShc.ts';
import { languageService } from '../text/languageService.ts';
import type { SliderRange } from '../ui/sliders/sliderValues.ts';
import { PropertyFactory } from './sliderProperties.ts';
import { statics } from './statics.ts';

const { SHC_TYPE } = staticConfig.generalStatic;

test('templates are offered the devices that the present unit knows, by its own names', () => {
  const { requiredPlugins, pluginGroupFilters } = statics;
  setCurrentShc('3.0', SHC_TYPE.CLASSIC);
  expect(requiredPlugins.onOffLights()).toEqual(
    ['core.ORX.HLL', 'core.ORX.HLLE', 'core.ORX.ULL2', 'Glow.Lumora.OnOffLight'].map((Plugin) => ({
      Number: 1,
      Plugin,
    })),
  );
  // The filters count more entries than the required plug-ins because they list versions one by
  // one, as the ULL2 entries below show.
  expect(pluginGroupFilters.dimmableLights()).toHaveLength(7);
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  expect(requiredPlugins.onOffLights()).toHaveLength(6);
  // Takes the entries at index 2 to 5, where one device appears with versions 1.0 and 1.1.
  expect(pluginGroupFilters.onOffLights().slice(2, 6)).toEqual([
    'WenraDevices.ORX.ULL2.1.0',
    'WenraDevices.ORX.ULL2.1.1',
    'Glow.Lumora.OnOffLight.2.0',
    'BLEDevices.Halvex.BT-HLL.1.0',
  ]);
  // Clears the unit so that it does not carry over into the next test.
  resetCurrentShc();
});

test('a slider shows the stored value, else the usual one of its kind', () => {
  const valueOf = ({ dataObject }: { dataObject: { value: unknown }[] }) => dataObject[0]!.value;
  const { slider, sliderTemperature, sliderTime, sliderHumidity } = PropertyFactory;
  const temperature = sliderTemperature({}, 'target', 'Target');
  expect(temperature).toMatchObject({
    step: '0.5',
    unit: '°C',
    hideValue: false,
    dataObject: [{ name: 'target', value: 21 }],
  });
  // A stored 0 is a real value and must win over the default of 50.
  expect(valueOf(sliderHumidity([{ name: 'humidity', value: 0 }], 'humidity', 'Humidity'))).toBe(0);

  // 215 divided by 10 gives 21.5, and the factor is then dropped from the result.
  const divided = slider({ level: 215 }, 'level', 'Level', { min: [0], max: [100] }, { factor: 10 });
  expect(valueOf(divided)).toBe(21.5);
  expect(divided).not.toHaveProperty('factor');

  const range: SliderRange = { min: [5], max: [9] };
  expect(sliderTemperature({}, 'target', '', { range, unit: 'K' })).toMatchObject({
    range,
    unit: 'K',
  });
  // Changes the range of the first slider in place; the next one must still end at 55, which holds
  // only if each gets its own copy.
  (temperature.range.max as number[])[0] = 1;
  expect(sliderTemperature({}, 'target', '').range.max).toEqual([55]);

  // The language changes after the makers were created, so 'Aus' proves that the text is looked up
  // per slider.
  languageService.setLanguage('de');
  expect(sliderTime({}, 'delay', '').valueTags).toEqual({ 0: 'Aus' });
});

import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { adjustable, level, onOffSwitch } from '../parts/capabilities.ts';
import { devicePlugin } from '../parts/devicePlugin.ts';
import { lightLook, sliderControl } from '../parts/deviceUi.tsx';
import { steps, wordList } from '../parts/reports.ts';
import { typeCategories } from '../parts/uses.ts';

const { WENRA_DEVICES: wenra, HALVEX_BLE: halvex } = deviceVocabulary.PRODUCT_TYPE;

const plug = {
  icon: 'plug',
  uses: typeCategories('TCLightId', 'TCClimateId', 'TCMusicId', 'TCOtherId'),
  capabilities: [onOffSwitch('SwitchActuator', 'onState')],
  reports: [
    wordList('SwitchActuator', 'onState', ['On and off', 'An und aus'], { true: 'On', false: 'Off' }),
  ],
};

const brightness = (type: string, state: string, highest: number) => ({
  icon: 'lamp',
  uses: typeCategories('TCLightId'),
  capabilities: [
    adjustable(
      level({
        type,
        state,
        klass: 'Dimming',
        name: ['Brightness', 'Helligkeit'],
        unit: 'Percent',
        summary: {
          DisplayType: 'Switch',
          PropertyType: 'integer',
          Max: highest,
          Min: 0,
          ShowValue: true,
          DisplayValues: { true: 'Percent', false: 'Off', AltText: 'Off' },
        },
      }),
      'DimTo',
      ['dim to', 'dimmen auf'],
    ),
  ],
  reports: [steps(type, state, ['Brightness', 'Helligkeit'], '%', { DefaultType: 'list' })],
  more: {
    PropertiesUi: sliderControl({ type, state, title: 'Dimming', ...lightLook }),
  },
});

/** One module, two plug-ins: the radio devices and the Bluetooth ones belong to different products. */
export const radioLights = devicePlugin({
  name: ['Switches and dimmers', 'Schalter und Dimmer'],
  product: wenra,
  category: 'CategoryLight',
  devices: [
    { uid: `${wenra}.HLL.1.0`, name: ['Plug switch', 'Zwischenstecker'], ...plug },
    { uid: `${wenra}.ULL2.1.1`, name: ['Wall switch', 'Unterputz-Schalter'], ...plug },
    {
      uid: `${wenra}.HLZ.1.0`,
      name: ['Plug dimmer', 'Dimm-Zwischenstecker'],
      ...brightness('DimmerActuator', 'dimLevel', 100),
    },
    {
      uid: `${wenra}.ULZ2.1.0`,
      name: ['Wall dimmer', 'Unterputz-Dimmer'],
      ...brightness('DimmerActuator', 'dimLevel', 100),
    },
  ],
});

export const bluetoothLights = devicePlugin({
  name: ['Bluetooth lamps and plugs', 'Bluetooth-Lampen und -Stecker'],
  product: halvex,
  category: 'CategoryLight',
  devices: [
    { uid: `${halvex}.BT-HLL.1.1`, name: ['Bluetooth plug', 'Bluetooth-Stecker'], ...plug },
    {
      uid: `${halvex}.BT-QQA.1.0`,
      name: ['Bluetooth dimmer', 'Bluetooth-Dimmer'],
      ...brightness('DimmerActuator', 'dimLevel', 100),
    },
    {
      uid: `${halvex}.BT-KWA.1.0`,
      name: ['Bluetooth lamp', 'Bluetooth-Lampe'],
      ...brightness('Brightness', 'brightness', 100),
    },
  ],
});

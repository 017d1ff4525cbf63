/*
 * Declares the plugin for wall buttons: one device with a single capability, which offers a
 * trigger and no conditions. Buttons are counted from 0 in the data and from 1 in what people
 * read.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import type { Capability } from '../parts/capabilities.ts';
import { devicePlugin } from '../parts/devicePlugin.ts';
import { core } from '../parts/host.ts';
import { typeCategories } from '../parts/uses.ts';
import { buttonsEditor } from '../parts/valueEditors.tsx';

const { WENRA_DEVICES: wenra } = deviceVocabulary.PRODUCT_TYPE;

/**
 * `Min` and `Max` span the indices 0 to 3 and have to agree with the 4 handed to `buttonsEditor`.
 */
const fourButtons: Capability = {
  interaction: {
    CapabilityClass: 'PushButton',
    CapabilityType: 'PushButtonSensor',
    StateName: 'index',
    Description: 'PushButtonDesc',
    EventType: homeVocabulary.EVENT_TYPE_BUTTON,
    Triggers: [{ Id: 'WhenPressed', SettingType: 'Buttons', Min: 0, Max: 3, Js: buttonsEditor(4) }],
    Conditions: [],
  },
  // Names the buttons whose value is exactly 1: { 0: 1, 2: 1, 3: 0 } gives 'Button 1, Button 3' in
  // English. Without a match the text is empty. Keys are strings, so without `Number` the index
  // '0' would become '01'.
  valueText: (values) =>
    Object.keys(values)
      .filter((index) => values[index] === 1)
      .map((index) => `${core.localize('PushButton')} ${Number(index) + 1}`)
      .join(', '),
  words: {
    PushButton: ['Button', 'Taste'],
    PushButtonDesc: ['When somebody presses it on the wall', 'Wenn jemand sie an der Wand drückt'],
    WhenPressed: ['is pressed', 'gedrückt wird'],
  },
};

export const wallButtons = () =>
  devicePlugin({
    name: ['Wall buttons', 'Wandtaster'],
    product: wenra,
    category: 'CategoryLight',
    devices: [
      {
        uid: `${wenra}.WSC4.1.0`,
        name: ['Four buttons', 'Vierfach-Taster'],
        icon: 'buttons',
        uses: typeCategories('TCButtonsId'),
        capabilities: [fourButtons],
      },
    ],
  });

import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import type { Capability } from '../parts/capabilities.ts';
import { devicePlugin } from '../parts/devicePlugin.ts';
import { typeCategories } from '../parts/uses.ts';

const { WENRA_DEVICES: wenra } = deviceVocabulary.PRODUCT_TYPE;

const fourButtons: Capability = {
  interaction: {
    CapabilityClass: 'PushButton',
    CapabilityType: 'PushButtonSensor',
    StateName: 'index',
    Description: 'PushButtonDesc',
    EventType: homeVocabulary.EVENT_TYPE_BUTTON,
    Triggers: [{ Id: 'WhenPressed', SettingType: 'Buttons', Min: 0, Max: 3 }],
    Conditions: [],
  },
  words: {
    PushButton: ['Button', 'Taste'],
    PushButtonDesc: ['Notice when it is pressed', 'Bemerken, wenn sie gedrückt wird'],
    WhenPressed: ['is pressed', 'gedrückt wird'],
  },
};

export const wallButtons = devicePlugin({
  name: ['Wall buttons', 'Wandtaster'],
  product: wenra,
  category: 'CategoryLight',
  devices: [
    {
      uid: `${wenra}.WSC4.1.0`,
      name: ['Four buttons', 'Vierfach-Taster'],
      icon: 'plug',
      uses: typeCategories('TCOtherId'),
      capabilities: [fourButtons],
    },
  ],
});

import { devicePlugin } from '../parts/devicePlugin.ts';
import { wordList } from '../parts/reports.ts';
import { typeCategories } from '../parts/uses.ts';

const product = 'DemoHousehold.ORX';

export const householdDevices = devicePlugin({
  name: ['Household appliances', 'Haushaltsgeräte'],
  product,
  type: 'AddIn',
  category: 'CategoryOther',
  devices: [
    {
      uid: `${product}.WashingMachine.1.0`,
      name: ['Washing machine', 'Waschmaschine'],
      icon: 'washing_machine',
      uses: typeCategories('TCHouseholdId'),
      capabilities: [],
      reports: [
        wordList('StateSensor', 'state', ['Program', 'Programm'], { Active: 'Running', Inactive: 'Idle' }),
      ],
    },
  ],
  words: {
    Running: ['Running', 'Läuft'],
    Idle: ['Idle', 'Aus'],
    FinishedTitle: ['The laundry is done', 'Die Wäsche ist fertig'],
    FinishedBody: ['{DeviceName} has finished.', '{DeviceName} ist fertig.'],
  },
  more: {
    Messages: { WashingMachineFinished: { Title: 'FinishedTitle', Body: 'FinishedBody' } },
  },
});

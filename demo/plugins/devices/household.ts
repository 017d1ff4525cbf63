/*
 * Declares a plug-in with one device, a washing machine, as a description handed to devicePlugin.
 * The device shows its 'state' in words and its 'remaining' minutes as a time, for which
 * FormatValue makes the text. Its settings come from reminderSettings, which is given saveReminder
 * as the way to write the choice into the config of the device's time sensor.
 */
import { devicePlugin } from '../parts/devicePlugin.ts';
import { reminderSettings } from '../parts/deviceUi.tsx';
import { shared } from '../parts/host.ts';
import { wordList } from '../parts/reports.ts';
import { typeCategories } from '../parts/uses.ts';

const product = 'DemoHousehold.ORX';
/** The home screen takes the state itself for the tag. */
const programTags = { Active: 'Active', Inactive: 'Inactive' };

/**
 * Without a 'TimeSensor' on the device it resolves quietly and sends nothing. The request is
 * awaited, so a failure reaches the caller as a rejected promise.
 */
async function saveReminder(deviceId: string, reminder: boolean): Promise<void> {
  const timer = shared.sharedCapabilities().getCapabilityByDeviceIdAndCapabilityType(deviceId, 'TimeSensor');
  if (!timer) return;
  const { capabilityId: id, device, type, config } = timer;
  // The old config is spread first: its other settings are sent along, and the new reminder wins
  // over a stored one.
  await shared.sharedNetworkServices().putCapability({ id, device, type, config: { ...config, reminder } });
}

export const householdDevices = () =>
  devicePlugin({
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
        summary: [
          { DisplayType: 'Text', Property: 'state', DisplayValues: programTags },
          { DisplayType: 'Value', Property: 'remaining', DisplayText: 'Remaining' },
        ],
        reports: [wordList('StateSensor', 'state', ['Program', 'Programm'], programTags)],
        more: {
          FormatValue: (property: string, minutes: number) => {
            // Gives no text for other properties, such as 'state', whose words come from
            // programTags.
            if (property !== 'remaining') return undefined;
            // 65 minutes become '1:05 h': 65 / 60 rounded down is 1, and the rest of 5 is padded
            // to two digits. Zero or a missing value gives the dash.
            return minutes ? `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')} h` : '–';
          },
          ConfigureUi: reminderSettings(saveReminder),
          // It offers nothing to rules.
          PropertiesUi: { ScenarioSummaryHide: true },
        },
      },
    ],
    words: {
      Remaining: ['Ready in', 'Fertig in'],
      ReminderLabel: ['Remind me of the laundry', 'An die Wäsche erinnern'],
      Active: ['Running', 'Läuft'],
      Inactive: ['Idle', 'Aus'],
      FinishedTitle: ['The laundry is done', 'Die Wäsche ist fertig'],
      FinishedBody: ['{DeviceName} has finished.', '{DeviceName} ist fertig.'],
      Later: ['Later', 'Später'],
    },
    more: {
      Messages: {
        WashingMachineFinished: {
          Title: 'FinishedTitle',
          Body: 'FinishedBody',
          // Puts the banner away. The message stays unread, and its own page has no use for the button.
          Actions: [{ Name: 'Later', DoNotMarkMessageAsRead: true, ShowActionInMessageCentre: false }],
        },
      },
    },
  });

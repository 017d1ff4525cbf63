/*
 * Makes three plug-in records, each by a function of its own. Two consist of texts, a product type
 * and a picture. The third has no product type but a settings page, which shares a module variable
 * with the record's check for being active.
 */
import { useState } from 'react';
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import type { Exported, PluginRecord } from '../../../src/records/pluginRecord.ts';
import { components, core } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const { SwitchSelectBox } = components;

/** Costs money, so that it can't be installed from the app. */
export const alarmCallService = (): Exported<PluginRecord> => ({
  localization: wording({
    Name: ['Emergency call', 'Notruf'],
    Description: [
      'People answer when your smoke detector raises the alarm. Available in the shop.',
      'Menschen antworten, wenn Ihr Rauchmelder Alarm schlägt. Erhältlich im Shop.',
    ],
  }),
  ProductType: 'DemoAlarmCall.ORX',
  AppName: 'Name',
  Description: 'Description',
  PresentationAsset: 'service-GR_Icons_Device_shield.html',
});

/** Can be had several times over: each adds to the other. */
export const longMemoryService = (): Exported<PluginRecord> => ({
  localization: wording({
    Name: ['Long memory', 'Langes Gedächtnis'],
    Description: [
      'Keeps the readings of your meters for another year, each time you install it.',
      'Hebt die Werte Ihrer Zähler mit jeder Installation ein Jahr länger auf.',
    ],
  }),
  ProductType: deviceVocabulary.PRODUCT_TYPE.DATA_STORAGE_EXTENSION,
  AppName: 'Name',
  Description: 'Description',
  PresentationAsset: 'service-GR_Icons_System_report.html',
});

/**
 * Outlives the settings page, and is true again after the module has been loaded anew.
 */
let isOn = true;

function UmbrellaSettings() {
  // Starts from the module's value, so that the page shows the last choice when it is opened
  // again.
  const [checked, check] = useState(isOn);
  return (
    <SwitchSelectBox
      value="umbrella"
      label={core.localize('Remind')}
      checked={checked}
      onChange={({ status }) => {
        // Both are needed: the variable serves the active check and later openings, while the
        // React state brings the redraw. A change of the variable alone would leave the switch
        // where it was.
        isOn = status;
        check(status);
      }}
    />
  );
}

/** Lives in the app alone: there is nothing to install. */
export const umbrellaService = (): Exported<PluginRecord> => ({
  localization: wording({
    Name: ['Umbrella reminder', 'Schirm-Erinnerung'],
    Description: [
      'Tells you when it may rain before you come home.',
      'Sagt Ihnen, wenn es regnen könnte, bevor Sie wieder da sind.',
    ],
    Remind: ['Remind me of the umbrella', 'An den Schirm erinnern'],
  }),
  AppName: 'Name',
  Description: 'Description',
  Info: {
    // A function, so that `isOn` is read at each call. A plain value would stay as it was when the
    // record was made.
    JsIsActiveFunction: () => isOn,
    SettingsCustomUiJsPage: UmbrellaSettings,
    ReleaseNotesUrl: '{helpUrl}services/umbrella',
  },
});

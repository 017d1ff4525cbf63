/*
 * Declares two plug-ins for devices that are switched on and off, both built on the same plug
 * description and each naming the product and version to detect. The Wi-Fi one brings two pages
 * for the detection, first 'Network', then 'Pin'; the names listed in Content have to match the
 * keys of JsPages. The tariff one has no pages and sets HideWhenNoDriver, which the Wi-Fi one
 * turns off.
 */
import { onOffSwitch } from '../parts/capabilities.ts';
import { devicePlugin, type Kind } from '../parts/devicePlugin.ts';
import { wordList } from '../parts/reports.ts';
import { typeCategories } from '../parts/uses.ts';
import { NetworkPage, WifiPinPage, wifiWords } from '../parts/wifiPages.tsx';

/**
 * The type leaves out 'uses', which each device adds for itself. Devices spread this before the
 * fields that differ: the tariff light's icon 'lamp' stands after the spread, and would become
 * 'plug' again if it stood before it.
 */
const plug: Omit<Kind, 'uses'> = {
  icon: 'plug',
  capabilities: [onOffSwitch('SwitchActuator', 'onState')],
  reports: [
    wordList('SwitchActuator', 'onState', ['On and off', 'An und aus'], { true: 'On', false: 'Off' }),
  ],
};

/** Its driver is not on the unit when the home begins. */
export const wifiPlugs = () =>
  devicePlugin({
    name: ['Wi-Fi plug', 'WLAN-Stecker'],
    product: 'WifiPlugs.ORX',
    type: 'AddIn',
    category: 'CategoryLight',
    devices: [
      {
        uid: 'WifiPlugs.ORX.WifiPlug.1.0',
        name: ['Wi-Fi plug', 'WLAN-Stecker'],
        ...plug,
        uses: typeCategories('TCLightId', 'TCClimateId', 'TCMusicId', 'TCOtherId'),
      },
    ],
    words: wifiWords,
    more: {
      HideWhenNoDriver: false,
      Info: { ShcRebootAfterDriverInstall: true },
      PreDetection: {
        DetectionProductName: 'WifiPlugs.ORX',
        DetectionProductVersion: '1.0',
        Content: [{ JsPageName: 'Network' }, { JsPageName: 'Pin' }],
        TimeOutPredetectHtmlTag: 'NothingFound',
      },
      JsPages: { Network: NetworkPage, Pin: WifiPinPage },
    },
  });

/** Only of use with the service that knows the tariffs: the catalogue is silent about it until then. */
export const tariffLight = () =>
  devicePlugin({
    name: ['Tariff light', 'Tarif-Licht'],
    product: 'DemoTariff.ORX',
    category: 'CategoryEnergy',
    devices: [
      {
        uid: 'DemoTariff.ORX.TariffLight.1.0',
        name: ['Tariff light', 'Tarif-Licht'],
        ...plug,
        icon: 'lamp',
        uses: typeCategories('TCLightId'),
      },
    ],
    more: {
      HideWhenNoDriver: true,
      PreDetection: {
        DetectionProductName: 'DemoTariff.ORX',
        DetectionProductVersion: '1.0',
        TimeOutPredetectHtmlTag: 'NothingFound',
      },
    },
  });

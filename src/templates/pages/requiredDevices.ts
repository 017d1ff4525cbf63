/*
 * Lists, for each template in its table, the device uids that the page about missing devices
 * shows, grouped under text tags. The table is built on each call because part of it depends on
 * the current central unit and on the product type looked up at that moment. Small helpers
 * complete the short type names or leave out uids that don't apply.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getProductType } from '../../data/domain/deviceOperations.ts';

const { HEATINGDEVICEUID, PRODUCT_TYPE } = staticConfig.generalStatic;

interface RequiredDevices {
  /** Tag of what the devices are for. */
  text: TextTag;
  deviceUids: string[];
}

/**
 * Puts each type between a shared prefix and version, so `OnOffLight` becomes a uid that ends in
 * `.OnOffLight.2.0`.
 */
const lumoraLights = [
  'ColorLight',
  'ColorTemperatureLight',
  'DimmableLight',
  'ExtendedColorLight',
  'Luminaire',
  'OnOffLight',
].map((type) => `Glow.Lumora.${type}.2.0`);

/** By template: the kinds of devices that its wizard has nothing to offer without. */
export function getRequiredDevices(): Record<string, RequiredDevices[]> {
  // Puts the product type in front: `KLN.1.0` becomes that type, a dot and `KLN.1.0`. The version
  // is part of the name passed in.
  const own = (...types: string[]) => {
    const product = getProductType(PRODUCT_TYPE.WENRA_DEVICES);
    return types.map((type) => `${product}.${type}`);
  };
  // Gives an empty list on other units, so spreading it adds nothing to the group.
  const onNewerUnits = (...uids: string[]) => (isShcQuorelOrVirtual() ? uids : []);
  const thermostats = own('KLN.1.0', 'KLN2.1.0', 'DKN.1.0');
  // The keys must match the scenario type in the address of the page, which treats a missing key
  // as nothing to show and leaves. A new template needs an entry here to have such a page.
  return {
    HeatingRoom: [{ text: 'AbstractScenarioHeatingRoomRequiredDevicesDesc', deviceUids: thermostats }],
    WindowReduction: [
      { text: 'AbstractScenarioWindowReductionRequiredDevicesDesc', deviceUids: own('DZL.1.0') },
      { text: 'AbstractScenarioWindowReductionMoreDevices', deviceUids: thermostats },
    ],
    VirtualResident: [
      {
        text: 'AbstractScenarioVirtualResidentRequiredDevicesDesc',
        deviceUids: [
          ...own('ULZ2.1.0', 'ULL2.1.0', 'HLZ.1.0', 'HLL.1.0', 'HLLE.1.0'),
          ...lumoraLights,
          ...onNewerUnits(
            'BLEDevices.Halvex.BT-HLL.1.1',
            'BLEDevices.Halvex.BT-QQA.1.0',
            'BLEDevices.Halvex.BT-KWA.1.0',
            'SmartPlug.Vesko.SmartPlug.1.0',
          ),
        ],
      },
    ],
    MouldProtection: [
      { text: 'AbstractScenarioMoldProtectionRequiredDevicesDesc', deviceUids: own('ULL2.1.0', 'HLL.1.0') },
      {
        text: 'AbstractScenarioMoldProtectionOutdoorAirenza',
        deviceUids: ['WeatherStation.Airenza.OutdoorModule.2.0'],
      },
      { text: 'AbstractScenarioMoldProtectionIndoorHumidity', deviceUids: thermostats },
    ],
    EcoOverwrite: [
      { text: 'AbstractScenarioEcoOverwriteRequiredDeviceDesc', deviceUids: [HEATINGDEVICEUID] },
      {
        text: 'AbstractScenarioEcoOverwriteRequiredDevicesDesc',
        deviceUids: [...thermostats, ...onNewerUnits('BLEDevices.Halvex.BT-KLN.1.0')],
      },
    ],
  };
}

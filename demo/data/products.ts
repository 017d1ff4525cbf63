/*
 * Expands a compact table of products into full records. Each row gives a type, a version and,
 * where needed, the parts that differ from the defaults. makeProducts builds new records on each
 * call, so changing a returned one leaves the table as it is.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Product } from '../../src/records/records.ts';

const { PRODUCT_TYPE } = generalStatic;

/** Installed from the start unless `provisioned` says otherwise. */
const entries: [type: string, version: string, differing?: Partial<Product>][] = [
  [PRODUCT_TYPE.CORE, '1.0'],
  [PRODUCT_TYPE.WENRA_DEVICES, '1.4'],
  [PRODUCT_TYPE.HALVEX_BLE, '1.2'],
  [PRODUCT_TYPE.VARIABLE_ACTUATOR, '2.0'],
  [PRODUCT_TYPE.SMART_MULTLOCK, '1.1'],
  ['NotificationSender.ORX', '1.3'],
  ['MessageSender.ORX', '1.0'],
  ['Presence.ORX', '1.0'],
  ['Glow.Lumora', '2.0'],
  ['DemoCamera.ORX', '1.5'],
  ['DemoWeather.ORX', '1.2'],
  ['WeatherStation.Airenza', '2.0'],
  ['DemoHousehold.ORX', '1.0', { state: { updateAvailable: 'True' } }],
  ['EnergyMeter.ORX', '2.1'],
  [generalStatic.HEATINGDEVICEUID.split('.').slice(0, 2).join('.'), '1.0'],
  ['DemoHoliday.ORX', '1.1', { state: { updateAvailable: 'True' } }],
  [PRODUCT_TYPE.DATA_STORAGE_EXTENSION, '1.0', { config: { isExtension: true } }],
  ['DemoAlarmCall.ORX', '1.0', { provisioned: false, config: { productKind: 'Paid' } }],
  ['DemoWhoIsHome.ORX', '1.0'],
  ['DemoTariff.ORX', '1.0', { provisioned: false }],
  ['WifiPlugs.ORX', '1.0', { provisioned: false }],
];

export function makeProducts(): Product[] {
  return entries.map(([type, version, { provisioned = true, config, state } = {}]) => ({
    type,
    version,
    provisioned,
    config: {
      productKind: 'Free',
      // Not while there is a newer one.
      activated: provisioned && state?.updateAvailable !== 'True',
      isExtension: false,
      ...config,
    },
    state: {
      enabledByUser: provisioned ? 'True' : 'False',
      enabledByWebShop: 'True',
      updateAvailable: 'False',
      fullVersion: `${version}.0.0`,
      isPremiumService: 'False',
      ...state,
    },
  }));
}

import { staticConfig } from '../../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getProductType } from '../../data/domain/deviceOperations.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';

const { HALVEX_BLE, WENRA_DEVICES } = staticConfig.generalStatic.PRODUCT_TYPE;

/** How a kind of lamp is switched. */
export interface LightDetails {
  capabilityType: string;
  /** The parameter that the action sets. */
  action: string;
  onActionValue: unknown;
  offActionValue: unknown;
  /** A lamp of several parts has a capability for each. */
  suffixes?: readonly string[];
}

const switched = (capabilityType: string, action: string): LightDetails => ({
  capabilityType,
  action,
  onActionValue: true,
  offActionValue: false,
});
const dimmed = (capabilityType: string, action: string, range = [0, 100]): LightDetails => ({
  capabilityType,
  action,
  onActionValue: range[1],
  offActionValue: range[0],
});

const onOff = switched('SwitchActuator', 'onState');
const dimmer = dimmed('DimmerActuator', 'dimLevel');
const bright = dimmed('Brightness', 'brightness');
const relay = switched('PowerRelay', 'isOn');
const warmth = dimmed('ColorTemperature', 'colorTemperature', [2000, 6500]);

const whiteLamp = 'Glow.Lumora.ColorTemperatureLight';

/** By product and type: an update may give a lamp another version. Made for each look-up: it follows the kind of unit. */
function getLightTable(): Record<string, LightDetails> {
  const own = getProductType(WENRA_DEVICES);
  return {
    'Glow.Lumora.OnOffLight': switched('BrightnessOnOff', 'onOff'),
    'Glow.Lumora.DimmableLight': bright,
    'Glow.Lumora.ColorLight': bright,
    'Glow.Lumora.ExtendedColorLight': bright,
    'Glow.Lumora.Luminaire': { ...bright, suffixes: ['Top', 'Bottom'] },
    [`${own}.ULZ2`]: dimmer,
    [`${own}.HLZ`]: dimmer,
    [`${own}.ULL2`]: onOff,
    [`${own}.HLLE`]: onOff,
    [`${own}.HLL`]: onOff,
    ...(isShcQuorelOrVirtual() && {
      [`${HALVEX_BLE}.BT-HLL`]: onOff,
      [`${HALVEX_BLE}.BT-QQA`]: dimmer,
      [`${HALVEX_BLE}.BT-KWA`]: bright,
      'Devices.Relvo.PLUG-S': relay,
      'Devices.Relvo.PLUG': relay,
      'SmartPlug.Vesko.SmartPlug': onOff,
    }),
  };
}

const canDo = (deviceId: string, { capabilityType, suffixes = [''] }: LightDetails): boolean =>
  suffixes.some((suffix) => getCapabilityByDeviceIdAndCapabilityType(deviceId, capabilityType + suffix));

/** Nothing for a lamp that the wizard cannot switch. */
export function getLightDetails({ id, deviceUid }: ScenarioDeviceModel): LightDetails | undefined {
  const kind = deviceUid.replace(/\.\d+\.\d+$/, '');
  // Some white lamps can only be made warmer or colder, and never go off.
  const ways = kind === whiteLamp ? [bright, warmth] : [getLightTable()[kind]];
  return ways.find((way) => way && canDo(id, way));
}

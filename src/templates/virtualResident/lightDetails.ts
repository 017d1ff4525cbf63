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

const whiteLamp = 'Glow.Lumora.ColorTemperatureLight.2.0';

/** By UID. Made for each look-up: it follows the kind of unit. */
function getLightTable(): Record<string, LightDetails> {
  const own = getProductType(WENRA_DEVICES);
  return {
    'Glow.Lumora.OnOffLight.2.0': switched('BrightnessOnOff', 'onOff'),
    'Glow.Lumora.DimmableLight.2.0': bright,
    [whiteLamp]: bright,
    'Glow.Lumora.ColorLight.2.0': bright,
    'Glow.Lumora.ExtendedColorLight.2.0': bright,
    'Glow.Lumora.Luminaire.2.0': { ...bright, suffixes: ['Top', 'Bottom'] },
    [`${own}.ULZ2.1.0`]: dimmer,
    [`${own}.HLZ.1.0`]: dimmer,
    [`${own}.ULL2.1.1`]: onOff,
    [`${own}.ULL2.1.0`]: onOff,
    [`${own}.HLLE.1.0`]: onOff,
    [`${own}.HLL.1.0`]: onOff,
    ...(isShcQuorelOrVirtual() && {
      [`${HALVEX_BLE}.BT-HLL.1.0`]: onOff,
      [`${HALVEX_BLE}.BT-HLL.1.1`]: onOff,
      [`${HALVEX_BLE}.BT-QQA.1.0`]: dimmer,
      [`${HALVEX_BLE}.BT-KWA.1.0`]: bright,
      'Devices.Relvo.PLUG-S.1.0': relay,
      'Devices.Relvo.PLUG.1.0': relay,
      'SmartPlug.Vesko.SmartPlug.1.0': onOff,
    }),
  };
}

/** Nothing for a lamp that the wizard cannot switch. */
export function getLightDetails({ id, deviceUid }: ScenarioDeviceModel): LightDetails | undefined {
  // Few have only this, and never go off.
  if (deviceUid === whiteLamp && !getCapabilityByDeviceIdAndCapabilityType(id, 'Brightness')) return warmth;
  return getLightTable()[deviceUid];
}

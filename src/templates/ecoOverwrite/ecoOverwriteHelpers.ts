/*
 * Finds the rooms and heating circuits that the wizard can connect, and builds the rule for one
 * circuit. A circuit is a thermostat capability of the heating device that carries a circuit
 * number. Nothing is kept between calls, so a circuit that has gone yields undefined at the next
 * search, which the converter and the view model's isInvalid both rely on.
 */
import { sortBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import {
  getCapabilitiesByDeviceIdAndCapabilityType,
  getCapabilityByDeviceIdAndCapabilityType,
} from '../../data/domain/capabilityHelpers.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import {
  getAllVrccs,
  getDevicesByDeviceUidList,
  getThermostatDeviceTypeFilter,
} from '../../data/domain/deviceHelpers.ts';
import type { CapabilityConfig } from '../../records/records.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { ecoOverwriteRuleParts } from './ecoOverwriteRuleParts.ts';
import type { RoomClimate } from './ecoOverwriteViewModel.ts';

const { HEATINGDEVICEUID } = staticConfig.generalStatic;

/** The number may be stored as text. 0 for none. */
export const getCircuitId = (capability: CapabilityConfig | undefined): number =>
  Number(capability?.config?.circuitId) || 0;

/**
 * Takes the first device found under the heating uid. The filter drops capabilities whose circuit
 * number is missing or unreadable, since getCircuitId gives 0 for them and 0 is falsy. That keeps
 * 0 free to mean no circuit.
 */
function getCircuitCapabilities(): CapabilityConfig[] {
  const [heating] = getDevicesByDeviceUidList([HEATINGDEVICEUID]);
  if (!heating) return [];
  return getCapabilitiesByDeviceIdAndCapabilityType(heating.id, 'ThermostatActuator').filter(getCircuitId);
}

export const ecoOverwriteHelpers = {
  /** All climate controls of rooms with thermostats. */
  getRoomClimates: (): ScenarioDeviceModel[] =>
    createScenarioDeviceModel(getAllVrccs(getThermostatDeviceTypeFilter())),

  /** What a new scenario begins with: all rooms on the first circuit, if there is one. */
  getAssignedRoomClimates(): RoomClimate[] {
    // The search doubles as a test for existence. Without a circuit 1, the rooms start unassigned,
    // even if there is a circuit 2.
    const circuitId = ecoOverwriteHelpers.getHeatingCircuitCapabilityId(1) ? 1 : 0;
    return ecoOverwriteHelpers.getRoomClimates().map((room) => ({ ...room, circuitId }));
  },

  /** 0, which is none, comes first. */
  getHeatingCircuits: (): { value: number }[] => [
    { value: 0 },
    ...sortBy(
      getCircuitCapabilities().map((capability) => ({ value: getCircuitId(capability) })),
      ['value'],
    ),
  ],

  // Undefined for 0 too, as no listed capability has that number. If two share a number, the first
  // one counts.
  getHeatingCircuitCapabilityId: (circuitId: number): string | undefined =>
    getCircuitCapabilities().find((capability) => getCircuitId(capability) === circuitId)?.capabilityId,

  getVRCCCapabilityId: (deviceId: string): string | undefined =>
    getCapabilityByDeviceIdAndCapabilityType(deviceId, 'RoomSetpoint')?.capabilityId,

  /** Keeps the circuit as warm as the warmest wish: its own plan's, or that of one of the rooms. */
  createRuleDTO(rooms: readonly RoomClimate[], circuitCapabilityId: string): RuleDto {
    const { createConstraint, createOperand, createRule, createTrigger } = ecoOverwriteRuleParts;
    const roomState = isShcQuorelOrVirtual() ? 'setpointTemperature' : 'pointTemperature';
    // The circuit's own plan comes first, so the maximum has an operand even when no room offers a
    // setpoint.
    const wishes: [capabilityId: string, stateName: string][] = [[circuitCapabilityId, 'clockSetpoint']];
    for (const { id } of rooms) {
      const capabilityId = ecoOverwriteHelpers.getVRCCCapabilityId(id);
      if (capabilityId) wishes.push([capabilityId, roomState]);
    }
    // With two rooms, operand_1 is the circuit's plan, and operand_2 and operand_3 are the rooms.
    const operands = wishes.map((wish, index) => [`operand_${index + 1}`, createOperand(...wish)]);
    // The lists after the spread replace the empty ones from createRule. Triggers and operands
    // come from the same wishes, so that whatever counts towards the maximum also sets off the
    // rule.
    return {
      ...createRule(circuitCapabilityId, Object.fromEntries(operands)),
      triggers: wishes.map((wish) => createTrigger(...wish)),
      constraints: [createConstraint(circuitCapabilityId)],
    };
  },
};

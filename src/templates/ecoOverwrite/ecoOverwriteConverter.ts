/*
 * Translates between a scenario with its stored rules and the view model of rooms and circuits.
 * Saving writes one rule for each circuit in use that still exists. Reading takes the circuit from
 * a rule's constraint and the rooms from the sources of its triggers, so it depends on the shape
 * that createRuleDTO gives to a rule.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { createTemplateScenario, takeOverScenario } from '../templateScenario.ts';
import { ecoOverwriteHelpers, getCircuitId } from './ecoOverwriteHelpers.ts';
import { EcoOverwriteViewModel, type RoomClimate } from './ecoOverwriteViewModel.ts';

const { HeatingSystemDeviceId } = staticConfig.generalStatic.ECO_OVERWRITE;

/**
 * Looks at the first constraint only. Without a link, or with a capability that has no circuit
 * number, the result is 0, and the rooms of that rule count as unassigned.
 */
function getCircuitOfRule({ constraints }: RuleDto): number {
  const link: string | undefined = constraints?.[0]?.params?.leftOp?.params?.entityId?.value;
  return getCircuitId(link ? getCapability(getIdFromLinkPath(link)) : undefined);
}

/** Those of the rules, in their order. */
function readRoomClimates(rules: readonly RuleDto[]): RoomClimate[] {
  const rooms = new Map<string, RoomClimate>();
  const all = ecoOverwriteHelpers.getRoomClimates();
  for (const rule of rules) {
    const circuitId = getCircuitOfRule(rule);
    for (const { source } of rule.triggers ?? []) {
      const deviceId = source && getCapability(getIdFromLinkPath(source))?.id;
      const room = all.find(({ id }) => id === deviceId);
      // A room that occurs twice keeps its first place and takes the circuit of the later rule.
      // Sources that belong to no listed room are passed over.
      if (room) rooms.set(room.id, { ...room, circuitId });
    }
  }
  return [...rooms.values()];
}

export const ecoOverwriteConverter = {
  toViewModel(scenario?: Scenario, rules: readonly RuleDto[] = []): EcoOverwriteViewModel {
    const view = new EcoOverwriteViewModel();
    if (scenario) {
      takeOverScenario(view, scenario);
      view.roomClimates = readRoomClimates(rules);
      // Rooms without a circuit are saved in no rule, so they come back only here. It has to
      // follow the line above, which replaces the whole list.
      view.takeNewDevices();
    } else {
      view.roomClimates = ecoOverwriteHelpers.getAssignedRoomClimates();
      view.metadata.name = coreLocalise('AbstractScenarioEcoOverwriteName');
      view.metadata.description = coreLocalise('AbstractScenarioEcoOverwriteDescription');
    }
    return view;
  },

  toScenario(view: EcoOverwriteViewModel): Scenario {
    const scenario = createTemplateScenario(view);
    scenario.rulesDTO = [];
    for (const [circuit, rooms] of view.getRoomClimatesGroupedByCircuit()) {
      // The key of a group is text, but the search compares numbers strictly.
      const capabilityId = ecoOverwriteHelpers.getHeatingCircuitCapabilityId(Number(circuit));
      // The circuit is gone.
      if (!capabilityId) continue;
      scenario.rulesDTO.push(ecoOverwriteHelpers.createRuleDTO(rooms, capabilityId));
      scenario.addTag({ [HeatingSystemDeviceId]: getDeviceByCapabilityId(capabilityId)?.id ?? '' });
    }
    return scenario;
  },
};

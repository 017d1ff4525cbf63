/*
 * Translates between a stored scenario and the view model of the wizard. Reading takes the devices
 * from the last rule, matches them with what is on offer now and keeps the unmatched ones as
 * unknown. Writing builds one rule that starts the reduction when a window opens and, for one kind
 * of heating device, a second that ends it. The room travels along as a tag of the scenario.
 */
import { differenceBy, isEqual, uniqWith } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getLocationIdForDevice } from '../../data/domain/deviceLocationHelpers.ts';
import { getLocationById, getLocationName } from '../../data/domain/locationHelpers.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import {
  getActions,
  getConditions,
  getThenCapabilities,
  getTriggers,
  getWhenCapabilities,
} from '../../rules/offer/scenarioCapabilityQueries.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { createTemplateInteraction } from '../templateInteraction.ts';
import { createTemplateScenario, takeOverScenario } from '../templateScenario.ts';
import { windowReductionHelpers } from './windowReductionHelpers.ts';
import { WindowReductionViewModel } from './windowReductionViewModel.ts';

const { deviceUIds, windowReductionKeys } = staticConfig.generalStatic;

/**
 * Gives back the entries of the first list, in its order. The second list only supplies the ids,
 * so stored copies are replaced by the current devices.
 */
const withIdsOf = (devices: ScenarioDeviceModel[], wanted: readonly ScenarioDeviceModel[]) =>
  devices.filter(({ id }) => wanted.some((each) => each.id === id));

const devicesOf = (interactions: readonly ScenarioInteraction[] = []): ScenarioDeviceModel[] =>
  interactions.flatMap(({ devices }) => devices);

/**
 * The order matters: the room and the stored devices must be in the view before its offers are
 * read, since both getters work from them.
 */
function readScenario(view: WindowReductionViewModel, scenario: Scenario): void {
  const { rules, tags } = scenario;
  // Every rule has the same devices.
  const rule = rules.at(-1);
  // A scenario without rules gives two empty lists, because devicesOf falls back to an empty
  // array.
  const [sensors, heating] = [devicesOf(rule?.triggers), devicesOf(rule?.actions)];
  const [first] = [...sensors, ...heating];
  // The tag wins. Without one, the room is where the first device is now, sensors before heating.
  const room: string | undefined =
    tags[windowReductionKeys.locationId] || (first && getLocationIdForDevice(first.id));
  if (room) view.setLocation(room, getLocationName(getLocationById(room)) ?? '');

  // From here on the offers also include stored devices that are in another room.
  view.storedDevices = [...sensors, ...heating];
  view.selectedTriggersDevices = withIdsOf(view.allTriggersDevices, sensors);
  // A scenario of a classic unit still heats by thermostats.
  const { getActions, getOffer } = windowReductionHelpers;
  // The false asks for thermostats whatever the unit is.
  const thermostats = getOffer((each) => getActions(each, false), room, heating);
  // On a classic unit both lists hold the same thermostats, and uniqWith drops the doubles. On a
  // newer one they differ, and an old scenario finds its thermostats only in the second.
  view.selectedActionsDevices = withIdsOf(
    uniqWith([...view.allActionsDevices, ...thermostats], isEqual),
    heating,
  );
  // With stored devices a, b and c, of which a and b were found, c stays here and makes the view
  // invalid.
  view.unknownDevices = differenceBy(
    view.storedDevices,
    [...view.selectedTriggersDevices, ...view.selectedActionsDevices],
    ({ id }) => id,
  );
  takeOverScenario(view, scenario);
}

interface RuleSpec {
  trigger: string;
  condition?: string;
  action: string;
  /** Takes the action's own value along. */
  withActionValue: boolean;
}

/**
 * Builds one rule from the chosen devices: the condition if there is one, then the trigger, then
 * the action. Sensors serve both trigger and condition.
 */
function createRule(
  { selectedTriggersDevices: sensors, selectedActionsDevices: heating }: WindowReductionViewModel,
  { trigger, condition, action, withActionValue }: RuleSpec,
): ScenarioRule {
  const rule = new ScenarioRule();
  const [opening] = getWhenCapabilities(['OpenCloseDetection']);
  const [warmth] = getThenCapabilities(['TargetTemperature']);
  const ofSensors = { capability: opening, devices: sensors };

  const [triggerItem] = getTriggers(opening, sensors, [trigger]);
  if (condition) {
    const [item] = getConditions(opening, sensors, [condition]);
    const spec = { ...ofSensors, item, value: item?.value };
    rule.addInteraction(createTemplateInteraction(rule, { ...spec, behaviourType: 'Conditions' }));
  }
  // With a condition the trigger carries no value: the change alone starts the rule, and the
  // condition tells which state counts.
  rule.addInteraction(
    createTemplateInteraction(rule, {
      ...ofSensors,
      behaviourType: 'Triggers',
      item: triggerItem,
      value: condition ? undefined : triggerItem?.value,
    }),
  );
  const [actionItem] = getActions(warmth, heating, [action]);
  rule.addInteraction(
    createTemplateInteraction(rule, {
      capability: warmth,
      devices: heating,
      behaviourType: 'Actions',
      item: actionItem,
      value: withActionValue ? actionItem?.value : undefined,
    }),
  );
  return rule;
}

export const windowReductionConverter = {
  toViewModel(scenario?: Scenario): WindowReductionViewModel {
    const view = new WindowReductionViewModel();
    if (scenario) readScenario(view, scenario);
    else view.metadata.description = coreLocalise('WindowReductionMetadataDefaultDescriptionTag');
    return view;
  },

  toScenario(view: WindowReductionViewModel): Scenario {
    // Other devices end the reduction themselves when the window closes.
    const isEndedByRule =
      isShcQuorelOrVirtual() && view.selectedActionsDevices[0]?.deviceUid === `${deviceUIds.VRCC}.2.1`;
    // The rules are added to a scenario made from the view, so the shared part has to come first.
    const scenario = createTemplateScenario(view);
    const withActionValue = isEndedByRule;
    scenario.addRule(
      createRule(view, { trigger: 'WhenBeingOpened', action: 'OnWindowReduction', withActionValue }),
    );
    // Such a device gets two rules: opening sends OnWindowReduction, and a change of state while
    // closed sends OffWindowReduction. Both then carry the value of their action. Other devices
    // get the first rule alone, without a value.
    if (isEndedByRule) {
      const closing = { trigger: 'WhenStateChanges', condition: 'WhileClosed', action: 'OffWindowReduction' };
      scenario.addRule(createRule(view, { ...closing, withActionValue }));
    }
    scenario.addTag({ [windowReductionKeys.locationId]: view.getLocationId() });
    return scenario;
  },
};

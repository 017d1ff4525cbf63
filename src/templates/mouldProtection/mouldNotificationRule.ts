import { getAccountNameForLoggedInUser } from '../../data/domain/users.ts';
import type { ActionDto, RuleDto } from '../../records/ruleRecords.ts';
import { getGenerateFunction } from '../../rules/model/advancedSettings.ts';
import { saveActionData } from '../../rules/model/behaviourDataHelpers.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { getScenarioActionsByCapabilityAndDevices } from '../../rules/offer/scenarioActionHelpers.ts';
import {
  getDevices,
  getThenCapabilities,
  getTriggers,
  getWhenCapabilities,
} from '../../rules/offer/scenarioCapabilityQueries.ts';
import { addIdToAction } from '../../rules/stored/actionIdStore.ts';
import { createRuleDTO } from '../../rules/stored/scenarioWriter.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { createTemplateInteraction } from '../templateInteraction.ts';
import type { MouldProtectionDevice } from './mouldProtectionHelpers.ts';

/** The plug-in of the notifications makes the action. False when it didn't. */
function makeNotice(
  rule: ScenarioRule,
  capability: CapabilityModel | undefined,
  sender: ScenarioDeviceModel,
): boolean {
  const [item] = getScenarioActionsByCapabilityAndDevices(capability, [sender.deviceUid]).actions;
  // It only holds the place: what the plug-in files is the action.
  const { id: interactionId } = createTemplateInteraction(rule, {
    ...{ capability, devices: [sender], item },
    behaviourType: 'Actions',
  });
  const notice = {
    notificationBody: coreLocalise('MouldReductionSetUpNotificationMessageBoxTag'),
    recipientAccountNames: [getAccountNameForLoggedInUser()],
    sendLimitCount: 100,
    sendLimitInterval: 'Month',
  };
  getGenerateFunction({ JsFunction: item?.advancedSettings?.[0]?.jsFunction })(
    notice,
    sender.id,
    (deviceId, entryId, action) => {
      addIdToAction(interactionId, action);
      saveActionData(deviceId, entryId, action, { ruleId: rule.id, interactionId });
    },
  );
  return InteractionValueStore.getActions(rule.id).length > 0;
}

/** False when there is no way to tell. Others offer the class, too, such as a display for notes. */
function addNotice(rule: ScenarioRule): boolean {
  const [capability] = getThenCapabilities(['NotificationMessage']);
  return getDevices(capability).some((sender) => makeNotice(rule, capability, sender));
}

/** Tells the user when the state turns on. Nothing when there is no way to tell. */
export function createMouldNotificationRule(
  state: MouldProtectionDevice | undefined,
  storedNotice?: ActionDto[],
): RuleDto | undefined {
  const rule = new ScenarioRule();
  const devices = state ? [state] : [];
  const [capability] = getWhenCapabilities(['BooleanState']);
  const [item] = getTriggers(capability, devices, ['WhenOn']);
  const value = item?.value === undefined ? undefined : true;
  rule.addInteraction(
    createTemplateInteraction(rule, { capability, devices, item, value, behaviourType: 'Triggers' }),
  );
  if (storedNotice) return { ...createRuleDTO(rule), actions: storedNotice };
  return addNotice(rule) ? createRuleDTO(rule) : undefined;
}

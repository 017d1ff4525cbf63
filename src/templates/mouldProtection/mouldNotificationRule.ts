import { getAccountNameForLoggedInUser } from '../../data/domain/users.ts';
import type { ActionDto, RuleDto } from '../../records/ruleRecords.ts';
import { getGenerateFunction } from '../../rules/model/advancedSettings.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { getScenarioActionsByCapabilityAndDevices } from '../../rules/offer/scenarioActionHelpers.ts';
import {
  getDevices,
  getThenCapabilities,
  getTriggers,
  getWhenCapabilities,
} from '../../rules/offer/scenarioCapabilityQueries.ts';
import { createRuleDTO } from '../../rules/stored/scenarioWriter.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { createTemplateInteraction } from '../templateInteraction.ts';
import type { MouldProtectionDevice } from './mouldProtectionHelpers.ts';

/** What the plug-in of this sender makes of the notice. Nothing from one that doesn't know such notices. */
function makeNotice(capability: CapabilityModel | undefined, { id, deviceUid }: ScenarioDeviceModel) {
  const [item] = getScenarioActionsByCapabilityAndDevices(capability, [deviceUid]).actions;
  const notice = {
    notificationBody: coreLocalise('MouldReductionSetUpNotificationMessageBoxTag'),
    recipientAccountNames: [getAccountNameForLoggedInUser()],
    sendLimitCount: 100,
    sendLimitInterval: 'Month',
  };
  const actions: ActionDto[] = [];
  getGenerateFunction({ JsFunction: item?.advancedSettings?.[0]?.jsFunction })(
    notice,
    id,
    (_deviceId, _entryId, action) => void actions.push({ ...action, id: newId() }),
  );
  return actions;
}

/**
 * Others offer the class, too, such as a display for notes, where nobody would read it in time: whoever sends it to the user
 * comes first.
 */
function findNotice(): ActionDto[] | undefined {
  const [capability] = getThenCapabilities(['NotificationMessage']);
  const notices = getDevices(capability).map((sender) => makeNotice(capability, sender));
  const isSent = ({ params }: ActionDto) => params?.recipientAccountNames !== undefined;
  return notices.find((actions) => actions.some(isSent)) ?? notices.find(({ length }) => length);
}

/** Tells the user when the state turns on. Nothing when there is no way to tell. */
export function createMouldNotificationRule(
  state: MouldProtectionDevice | undefined,
  storedNotice?: ActionDto[],
): RuleDto | undefined {
  const actions = storedNotice ?? findNotice();
  if (!actions) return undefined;
  const rule = new ScenarioRule();
  const devices = state ? [state] : [];
  const [capability] = getWhenCapabilities(['BooleanState']);
  const [item] = getTriggers(capability, devices, ['WhenOn']);
  const value = item?.value === undefined ? undefined : true;
  rule.addInteraction(
    createTemplateInteraction(rule, { capability, devices, item, value, behaviourType: 'Triggers' }),
  );
  return { ...createRuleDTO(rule), actions };
}

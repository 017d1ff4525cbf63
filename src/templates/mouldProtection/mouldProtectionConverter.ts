/*
 * Translates between a stored scenario and the view model that the wizard edits. Reading goes by
 * the tags of the scenario, which hold device ids: the ids are looked up again among the devices
 * on offer, so one that is gone leaves its place empty. Saving builds the rules anew from the
 * chosen devices and writes their ids back as tags for the next reading. The stored rules travel
 * along in the view model, because the saving takes the actions of the notification from them.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { ActionDto, RuleDto } from '../../records/ruleRecords.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { createTemplateScenario, takeOverScenario } from '../templateScenario.ts';
import { createMouldNotificationRule } from './mouldNotificationRule.ts';
import { getSenders, mouldProtectionHelpers } from './mouldProtectionHelpers.ts';
import { mouldProtectionRuleTemplate } from './mouldProtectionRuleTemplate.ts';
import { MouldProtectionViewModel } from './mouldProtectionViewModel.ts';

const { mouldConverterDeviceKeys: keys } = staticConfig.generalStatic;

/** The queries give all devices when they are asked for no id. */
const find = <D>(id: string | undefined, query: (id: string) => D[]): D | undefined =>
  id ? query(id)[0] : undefined;

function readDevices(view: MouldProtectionViewModel, { tags }: Scenario): void {
  const { getFans, getInsideDevices, getNotification, getOutsideDevices, getVariableActuators } =
    mouldProtectionHelpers;
  // The tag of the fan decides first. If it is set but the fan is no longer on offer, the view has
  // neither a fan nor a notification.
  if (tags[keys.SwitchActuator_ID]) {
    view.action.fan = find(tags[keys.SwitchActuator_ID], getFans);
  } else if (tags[keys.Notification_ID]) {
    view.action.notification = getNotification();
    const stateId = tags[keys.VariableActuator_ID];
    view.selectedVariableActuator = find(stateId, getVariableActuators);
    // Tells a state that still exists as a device, but offers no usable capability, from one that
    // is gone.
    view.isStateUnknown = !view.selectedVariableActuator && entityCache.devices.has(stateId ?? '');
  }
  // Has to come after the fan, whose location narrows the choice. With a notification there is no
  // fan, and so no such limit.
  view.selectedInsideDevice = find(tags[keys.VRCCIndoor_ID], (id) =>
    getInsideDevices(view.action.fan?.location, id),
  );
  view.selectedOutsideDevice = find(tags[keys.VRCCOutdoor_ID], getOutsideDevices);
}

/** What sends the stored notification. Made anew, it would go to the user who saves. */
function findStoredNotice({ storedRules }: MouldProtectionViewModel): ActionDto[] | undefined {
  const senders = new Set(getSenders().map(({ id }) => id));
  // An action points at a capability by link, while senders are known by device id. The link is
  // therefore resolved to the capability, which carries the id of its device.
  const isNotice = ({ target }: ActionDto) => senders.has(getCapability(getIdFromLinkPath(target))?.id ?? '');
  return storedRules.find(({ actions }) => actions?.some(isNotice))?.actions;
}

export const mouldProtectionConverter = {
  toViewModel(scenario?: Scenario, rules: readonly RuleDto[] = []): MouldProtectionViewModel {
    const view = new MouldProtectionViewModel();
    if (scenario) {
      view.storedRules = rules;
      readDevices(view, scenario);
      takeOverScenario(view, scenario);
    } else {
      view.metadata.name = coreLocalise('MouldProtectionTitleTag');
      view.metadata.description = coreLocalise('MouldProtectionDescriptionTag');
    }
    return view;
  },

  toScenario(view: MouldProtectionViewModel): Scenario {
    const scenario = createTemplateScenario(view);
    const { fan, notification } = view.getAction();
    const notice =
      notification && createMouldNotificationRule(view.selectedVariableActuator, findStoredNotice(view));
    // Without the notification the state would change, and nobody would learn of it.
    const stateId = notice && view.getVariableActuatorAction();
    const mouldRule = mouldProtectionRuleTemplate({
      inside: view.getInsideVRCC().capability,
      outside: view.getOutsideVRCC().capability,
      actuatorId: notification ? stateId : fan?.capabilities[0]?.deviceCapabilityId,
      stateName: notification ? 'value' : 'onState',
    });
    // The template leaves the actions empty when the actuator or a sensor value is missing. The
    // notice is then left out too: without the outside humidity, for example, just the mould rule
    // with no actions is stored.
    scenario.rulesDTO = notice && mouldRule.actions?.length ? [mouldRule, notice] : [mouldRule];

    scenario.addTag({
      [keys.VRCCIndoor_ID]: view.selectedInsideDevice?.id ?? '',
      [keys.VRCCOutdoor_ID]: view.selectedOutsideDevice?.id ?? '',
    });
    // Writes the tags of one kind or the other, to match the order in which `readDevices` looks
    // for them.
    if (fan) scenario.addTag({ [keys.SwitchActuator_ID]: fan.id });
    else if (notification) {
      scenario.addTag({
        [keys.VariableActuator_ID]: view.selectedVariableActuator?.id ?? '',
        [keys.Notification_ID]: notification.id,
      });
    }
    return scenario;
  },
};

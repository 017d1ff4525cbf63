/*
 * Lets the user pick what the rule does with the chosen devices. A picked action takes one of two
 * ways: if it needs a value, the page of the value comes next; if not, the action is completed
 * here for each device, written into the rule, and the user returns to the scenario. Both ways
 * work directly on the interaction from the props and start by clearing what the store holds for
 * it.
 */
import { getGenerateFunction } from '../../rules/model/advancedSettings.ts';
import {
  type AdvancedSettingModel,
  BehaviourItem,
  type BehaviourModel,
} from '../../rules/model/behaviourItem.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { getBehaviourModel, getFixedValue } from '../../rules/offer/behaviourModel.ts';
import { getCapabilityByInteractionConditionAndDeviceUid } from '../../rules/offer/interactionPluginData.ts';
import { getScenarioActionsByCapabilityAndDevices } from '../../rules/offer/scenarioActionHelpers.ts';
import { createSaveCallbacks } from '../../rules/stored/saveCallbacks.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { IconTitleListItem } from '../../ui/lists/iconTitleListItem.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { Panel } from '../../ui/lists/panel.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { keepValues } from './behaviourValues.ts';
import { withAbleDevices } from './editorPageGuard.tsx';
import { routeTo } from './interactionRoad.ts';
import { interactionStep, InteractionStepFrame, type InteractionStepProps } from './interactionStep.tsx';

/**
 * Asks with the UIDs of all chosen devices at once; an empty result makes the page show a note in
 * place of choices.
 */
function offeredActions({ capability, devices }: ScenarioInteraction): BehaviourModel[] {
  const uids = devices.map(({ deviceUid }) => deviceUid);
  return getScenarioActionsByCapabilityAndDevices(capability, uids).actions;
}

/** What the rule does with the devices. */
class ActionStep extends PromiseTrackingPage<InteractionStepProps> {
  /**
   * The old behaviour is read before it is replaced, because `keepValues` needs it to carry values
   * over to the new one. The store is cleared first, so that parts made for the former action
   * don't outlive it.
   */
  #onActionSelected(action: BehaviourModel): void {
    const { interaction, params } = this.props;
    InteractionValueStore.deleteInteraction(params.ruleId, params.interactionId);
    const before = interaction.behaviour;
    interaction.behaviour = new BehaviourItem(action, 'Actions');
    if (action.noUiValue === true) return this.#finish(action);
    keepValues(interaction, before);
    this.goTo(routeTo('specifyBehaviourValue', params));
  }

  /**
   * Fills in one entry per device. A device whose own model has an advanced setting gets an empty
   * entry, as its plug-in writes the action; any other gets the fixed value.
   */
  #finish(action: BehaviourModel): void {
    const { interaction, scenario, params } = this.props;
    action.dataValue = {};
    for (const { id, deviceUid } of interaction.devices) {
      // The model is looked up per device, since devices of different kinds may differ in settings
      // and value for the same action.
      const own = getBehaviourModel(deviceUid, action.id, 'Actions');
      // The first advanced setting is the one used; a missing model counts as having none.
      const [setting] = own?.advancedSettings ?? [];
      if (setting) this.#generate(setting, id, deviceUid, own!.value);
      action.dataValue[id] = setting ? {} : { value: getFixedValue(own, action) };
    }
    interaction.deviceByDeviceSelected = false;
    currentScenarioActions.addOrUpdateInteraction(params.ruleId, interaction);
    this.goBackTo(getScenarioEditRoute(scenario));
  }

  /** The plug-in writes the action itself, one for each of the device's like capabilities. */
  #generate({ jsFunction }: AdvancedSettingModel, deviceId: string, deviceUid: string, value: unknown): void {
    const { interaction, params } = this.props;
    // A capability that isn't found, or has no suffixes, gives an empty list and so an empty set
    // of values below.
    const { stateSuffix = [] } =
      getCapabilityByInteractionConditionAndDeviceUid(interaction, deviceUid) ?? {};
    // Suffixes `A` and `B` with the value `false` give `{ valueA: false, valueB: false }`. The
    // check is against null, so `false` and `0` are passed on, while a missing value yields an
    // empty object.
    const values = value == null ? [] : stateSuffix.map((suffix) => [`value${suffix}`, value]);
    const { saveAction, tellOutcome } = createSaveCallbacks(params);
    const generate = getGenerateFunction({ JsFunction: jsFunction });
    // The generator saves through `saveAction`; what it returns is reported for this device.
    tellOutcome(deviceId, generate(Object.fromEntries(values), deviceId, saveAction));
  }

  override render() {
    const { scenario, interaction } = this.props;
    const offered = offeredActions(interaction);
    return (
      <InteractionStepFrame
        scenario={scenario}
        interaction={interaction}
        visibility={ScenarioInteractionVisibility.CAPABILITY_DEVICE_AND_BEHAVIOUR}
      >
        <Panel header={coreLocalise('CustomScenario_ChooseBehaviour')} headingLevel={2} defaultExpanded>
          {!offered.length && <ListItemMain>{coreLocalise('CustomScenario_NoSharedAction')}</ListItemMain>}
          <RowList>
            {offered.map((action) => (
              <IconTitleListItem
                key={action.id}
                title={action.name}
                buttonClicked={() => this.#onActionSelected(action)}
              />
            ))}
          </RowList>
        </Panel>
      </InteractionStepFrame>
    );
  }
}

export const SpecifyActionPage = interactionStep(ActionStep, withAbleDevices);

/*
 * Lets the user pick what starts a rule or what must hold when it starts, in two sections fed by
 * the same lookup. A behaviour that still needs a value leads to the page of the value; one that
 * is complete is generated for each device, written into the rule, and the user returns to the
 * scenario. Conditions stay closed as long as the rule has no trigger besides the interaction
 * being edited.
 */
import type { ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { hasVRCCUnderlyingDeviceOfType } from '../../data/domain/deviceHelpers.ts';
import { getDevice } from '../../data/domain/deviceOperations.ts';
import { getGenerateFunction } from '../../rules/model/advancedSettings.ts';
import { BehaviourItem, type BehaviourModel } from '../../rules/model/behaviourItem.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { getBehaviourModel, getFixedValue } from '../../rules/offer/behaviourModel.ts';
import { getScenarioBehavioursByWhenCapabilityAndDevices } from '../../rules/offer/scenarioBehaviourHelpers.ts';
import { createSaveCallbacks } from '../../rules/stored/saveCallbacks.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { IconTitleListItem } from '../../ui/lists/iconTitleListItem.tsx';
import { Panel } from '../../ui/lists/panel.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { keepValues } from './behaviourValues.ts';
import { withAbleDevices } from './editorPageGuard.tsx';
import { routeTo } from './interactionRoad.ts';
import { interactionStep, InteractionStepFrame, type InteractionStepProps } from './interactionStep.tsx';
import './specifyBehaviourPage.css';

/**
 * Also used to build text tags in `#section`, so a new member needs a text of its own name.
 */
type AskingType = 'Triggers' | 'Conditions';

/** Some behaviours of a room climate control need a certain kind of device in the room. */
function isServed({ vrccRequiredDevices }: BehaviourModel, { devices }: ScenarioInteraction): boolean {
  // Without a requirement the behaviour is open to all devices.
  if (!vrccRequiredDevices?.length) return true;
  // One device that is unknown or lacks the required kind is enough to withhold the behaviour from
  // the whole selection.
  return devices.every(({ id }) => {
    const device = getDevice(id);
    return device && hasVRCCUnderlyingDeviceOfType(vrccRequiredDevices, device);
  });
}

function offeredBehaviours(interaction: ScenarioInteraction, type: AskingType): BehaviourModel[] {
  const uids = interaction.devices.map(({ deviceUid }) => deviceUid);
  return getScenarioBehavioursByWhenCapabilityAndDevices(interaction.capability, uids, type).filter(
    (behaviour) => isServed(behaviour, interaction),
  );
}

/** Whether there is anything left to choose when the behaviour is known. "Is switched off" has the value false. */
const isComplete = ({ value, noUiValue }: BehaviourModel): boolean => value != null || Boolean(noUiValue);

/** What starts the rule, or must hold when it starts. */
class BehaviourStep extends PromiseTrackingPage<InteractionStepProps> {
  /** A condition needs another trigger beside it. */
  get #conditionsDisabled(): boolean {
    const { scenario, interaction } = this.props;
    // With the triggers `t1` and `t2`, editing `t1` leaves `t2` as the other one, so conditions
    // are open. With `t1` alone, or no trigger at all, `every` gives true and they are closed.
    return scenario.getRule(interaction.ruleId)!.triggers.every(({ id }) => id === interaction.id);
  }

  #onTriggerSelected = (trigger: BehaviourModel): void => this.#goToNextPage(trigger, 'Triggers');

  /**
   * The rows keep their click handler when they look disabled, so the choice is stopped here.
   */
  #onConditionSelected = (condition: BehaviourModel): void => {
    if (!this.#conditionsDisabled) this.#goToNextPage(condition, 'Conditions');
  };

  /**
   * Sets the new behaviour on the interaction first, since both ways build on it. The former one
   * is kept aside for `keepValues`, which matters just where a value is still to be edited.
   */
  #goToNextPage(behaviour: BehaviourModel, type: AskingType): void {
    const { interaction, params } = this.props;
    const before = interaction.behaviour;
    interaction.behaviour = new BehaviourItem(behaviour, type);
    if (isComplete(behaviour)) return this.#finish(interaction.behaviour, type, behaviour);
    keepValues(interaction, before);
    this.goTo(routeTo('specifyBehaviourValue', params));
  }

  /**
   * Completes a behaviour that leaves nothing to choose. Stored parts of the former behaviour go
   * first: cleared later, the new ones written in the loop would be lost with them.
   */
  #finish(behaviour: BehaviourItem, type: AskingType, chosen: BehaviourModel): void {
    const { interaction, scenario, params } = this.props;
    const { ruleId, interactionId } = params;
    InteractionValueStore.deleteInteraction(ruleId, interactionId);
    const callbacks = createSaveCallbacks(params);
    const save = behaviour.selectCallbackFunction(callbacks);
    // The copy is taken after the new behaviour was set, so it carries that one. Its device list
    // starts empty and takes in the devices that know the behaviour.
    const written = interaction.getCopy();
    written.devices = [];
    for (const device of interaction.devices) {
      const { id, deviceUid } = device;
      const own = getBehaviourModel(deviceUid, chosen.id, type);
      // Of several kinds of devices one may know what another doesn't: the rule names those that it asks about.
      if (!own) continue;
      written.devices.push(device);
      // The generator gets an empty object, as the user has set nothing; it writes through `save`,
      // and its result is reported for this device.
      callbacks.tellOutcome(id, getGenerateFunction({ JsFunction: own.jsFunction })({}, id, save));
      const fixed = getFixedValue(own, chosen);
      // A fixed value of `false` or `0` is recorded; null or undefined leaves the device without
      // an entry from here.
      if (fixed != null) written.behaviour!.setDataValue(id, { value: fixed });
    }
    written.deviceByDeviceSelected = false;
    currentScenarioActions.addOrUpdateInteraction(ruleId, written);
    this.goBackTo(getScenarioEditRoute(scenario));
  }

  /**
   * Gives nothing when no behaviour of the type is offered, so neither a header nor the banner
   * about a missing trigger appears over an empty list.
   */
  #section(type: AskingType, icon: string, noteTag: TextTag): ReactNode {
    const offered = offeredBehaviours(this.props.interaction, type);
    if (!offered.length) return null;
    const isDisabled = type === 'Conditions' && this.#conditionsDisabled;
    const select = type === 'Conditions' ? this.#onConditionSelected : this.#onTriggerSelected;
    // The attribute `aria-disabled` is left out altogether when the section is open, hence
    // `undefined` in place of false.
    return (
      <section className="behaviour_section" aria-disabled={isDisabled || undefined}>
        {isDisabled && <ErrorBanner text={coreLocalise('CustomScenario_NoTriggersError')} />}
        <div className="behaviour_section_header">
          <SvgIcon iconName={icon} />
          <div>
            <h3>{coreLocalise(`CustomScenario_${type}`)}</h3>
            <p>{coreLocalise(noteTag)}</p>
          </div>
        </div>
        <RowList>
          {offered.map((behaviour) => (
            <IconTitleListItem
              key={behaviour.id}
              className={isDisabled ? 'disabled' : undefined}
              title={behaviour.name}
              buttonClicked={() => select(behaviour)}
            />
          ))}
        </RowList>
      </section>
    );
  }

  override render() {
    const { scenario, interaction } = this.props;
    return (
      <InteractionStepFrame
        scenario={scenario}
        interaction={interaction}
        visibility={ScenarioInteractionVisibility.CAPABILITY_DEVICE_AND_BEHAVIOUR}
      >
        <Panel
          header={coreLocalise('CustomScenario_ChooseTriggerOrCondition')}
          headingLevel={2}
          defaultExpanded
        >
          {this.#section('Triggers', 'GR_Icons_System_trigger', 'CustomScenario_Triggers_Note')}
          {this.#section('Conditions', 'GR_Icons_System_condition', 'CustomScenario_Conditionss_Note')}
        </Panel>
      </InteractionStepFrame>
    );
  }
}

export const SpecifyBehaviourPage = interactionStep(BehaviourStep, withAbleDevices);

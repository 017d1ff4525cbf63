/*
 * Lets the user tick the devices for the capability held by the interaction. The offer is worked
 * out when the page is created and again when another scenario object arrives; ticks are written
 * into interaction.devices and read back from there through #chosen. Next swaps in the capability
 * of the first chosen device and then splits: a user's own rule goes on to the next page, while a
 * template's rule is saved first and leads to the value page or back to the editor. A template
 * with nothing to offer shows recommended devices instead.
 */
import { uniqBy } from 'es-toolkit';
import { entityCache } from '../../data/storage/entityCache.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import {
  ScenarioCapabilityType,
  ScenarioInteractionVisibility,
} from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { getCapabilityByInteractionConditionAndDeviceUid } from '../../rules/offer/interactionPluginData.ts';
import { getAllAvailableDevicesForInteraction } from '../../rules/offer/scenarioDeviceHelpers.ts';
import { getMissingDeviceUids } from '../../rules/readyMade/templateAvailability.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { CheckBoxPanel } from '../../ui/choices/checkBoxPanel.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { routeTo } from './interactionRoad.ts';
import { interactionStep, InteractionStepFrame, type InteractionStepProps } from './interactionStep.tsx';
import { takeOverDevices } from './predefinedDevices.ts';
import { RecommendedDevicesList } from './recommendedDevicesList.tsx';

/**
 * The offer comes before the chosen devices, and uniqBy keeps the first of each id. An offer of a,
 * a, b with chosen b, c gives a, b, c, where b is the offered model. Chosen devices that the cache
 * no longer holds drop out.
 */
function offeredDevices(
  { scenarioCapabilityType, capability, devices }: ScenarioInteraction,
  { isPredefinedScenario }: Scenario,
): ScenarioDeviceModel[] {
  if (!capability) return [];
  const offered = getAllAvailableDevicesForInteraction(
    scenarioCapabilityType,
    capability,
    isPredefinedScenario,
  );
  // A template may not know the newest version of a device that the rule has. In a user's own rule these may be devices
  // that were chosen for another kind of action.
  const chosen = isPredefinedScenario ? devices.flatMap(({ id }) => entityCache.devices.get(id) ?? []) : [];
  // A device that offers several capabilities of the class comes once for each.
  return uniqBy([...offered, ...createScenarioDeviceModel(chosen)], ({ id }) => id);
}

/** Whether the rule of a template needs the device before it can do anything. */
function isMandatory(interaction: ScenarioInteraction, scenario: Scenario): boolean {
  const rule = scenario.getRule(interaction.ruleId)!;
  const isAction = interaction.scenarioCapabilityType === ScenarioCapabilityType.ACTION;
  // Whatever is not an action, a condition included, is measured against the rule's triggers.
  const others = isAction ? rule.actions : rule.triggers;
  // One device anywhere in that list is enough to make this one optional: with two actions of
  // which one already has a lamp, the other is not mandatory.
  return !interaction.isValid() && !others.some(({ devices }) => devices.length > 0);
}

/** The devices that the trigger, condition or action applies to. */
class DevicesStep extends PromiseTrackingPage<InteractionStepProps> {
  /**
   * Field initialisers run after the base constructor, so the props are already there.
   */
  #offered = offeredDevices(this.props.interaction, this.props.scenario);

  /**
   * At this point this.props still holds the old props, so the new offer has to be built from the
   * arguments. Scenarios are compared by reference: a change made inside the same object does not
   * renew the offer.
   */
  override UNSAFE_componentWillReceiveProps({ interaction, scenario }: InteractionStepProps): void {
    if (scenario !== this.props.scenario) this.#offered = offeredDevices(interaction, scenario);
  }

  /**
   * Matches by id, because the interaction may hold other objects for the same devices. The result
   * keeps the order of the offer and leaves out what is not offered: devices c, x against an offer
   * of a, b, c give only c.
   */
  get #chosen(): ScenarioDeviceModel[] {
    const ids = new Set(this.props.interaction.devices.map(({ id }) => id));
    return this.#offered.filter(({ id }) => ids.has(id));
  }

  /** Into the interaction at once: a step back finds the ticks there. */
  #choose = ({ selectedIds }: { selectedIds: string[] }): void => {
    const ids = new Set(selectedIds);
    this.props.interaction.devices = this.#offered.filter(({ id }) => ids.has(id));
    // React does not notice a change inside the interaction. Without this the ticks and the Next
    // button would keep their former state.
    this.forceUpdate();
  };

  #onNextButtonClicked = (): void => {
    const { interaction, scenario, params } = this.props;
    const devices = this.#chosen;
    // The first chosen device speaks for all when the capability is looked up. It can be undefined
    // in a template, where Next works without a tick.
    const [device] = devices;
    const ofDevice = device && getCapabilityByInteractionConditionAndDeviceUid(interaction, device.deviceUid);
    if (ofDevice) {
      // Whoever steps back is offered all kinds again.
      const { deviceUid, filterTypeCategory } = interaction.capability!;
      // The device's own capability replaces the chosen one, but deviceUid and filterTypeCategory
      // are carried over. They stand after the spread so that they win over the values of
      // ofDevice.
      interaction.capability = { ...ofDevice, deviceUid, filterTypeCategory };
    }
    // Writes back the filtered list, so devices that are no longer offered leave the interaction
    // here.
    interaction.devices = devices;
    if (!scenario.isPredefinedScenario) {
      // Triggers and actions both go to specifyAction; only conditions go to specifyBehaviour.
      // Nothing is saved to the scenario store on this road.
      const isCondition = interaction.scenarioCapabilityType === ScenarioCapabilityType.CONDITION;
      return this.goTo(routeTo(isCondition ? 'specifyBehaviour' : 'specifyAction', params));
    }
    const valuePage = routeTo('specifyBehaviourValue', params);
    // The returned path decides where to go: the value page if it equals the one passed in,
    // otherwise back to the editor. The scenario is stored before either, so the next page finds
    // the devices taken over.
    const path = takeOverDevices(scenario, interaction, valuePage);
    currentScenarioActions.updateScenario(scenario);
    if (path === valuePage) this.goTo(path);
    else this.goBackTo(getScenarioEditRoute(scenario));
  };

  #recommendations() {
    const { interaction, scenario } = this.props;
    return (
      <RecommendedDevicesList
        description={
          isMandatory(interaction, scenario)
            ? 'PredefinedScenarioMandatoryDeviceHeader'
            : 'PredefinedScenarioOptionalDeviceHeader'
        }
        header="PredefinedScenariosRecommendDevices"
        deviceUidList={getMissingDeviceUids(scenario.id, interaction)}
      />
    );
  }

  #devices() {
    const { interaction, scenario } = this.props;
    const { singleSelection } = interaction;
    const label = coreLocalise(
      singleSelection
        ? 'PredefinedScenario_ChooseDeviceSingleSelection'
        : 'PredefinedScenario_ChooseDeviceMultipleSelection',
    );
    // For a template with single selection the header shows the capability's name and the label
    // moves to the place of the text for all devices. In the other cases the label is the header.
    const saysLabel = scenario.isPredefinedScenario && singleSelection;
    // Lookup by reference works because #chosen filters the very objects of #offered.
    const chosen = new Set(this.#chosen);
    // The panel writes its ticks into the records.
    const items = this.#offered.map((device) => ({
      id: device.id,
      title: device.label,
      description: device.locationName,
      checked: chosen.has(device),
    }));
    return (
      <CheckBoxPanel
        items={items.toSorted(byName(({ title }) => title))}
        // A template's panel for one device says the label itself, above the items.
        headerName={<strong>{saysLabel ? interaction.capability?.name : label}</strong>}
        defaultExpanded
        multipleSelection={!singleSelection}
        isPredefinedScenario={scenario.isPredefinedScenario}
        allItemsLabel={saysLabel ? label : coreLocalise('CustomScenario_AllDevices')}
        onChange={this.#choose}
      />
    );
  }

  override render() {
    const { interaction, scenario } = this.props;
    const { isPredefinedScenario } = scenario;
    // Decides both the content and the Next button of a template: with an offer, Next is open even
    // without a tick. A user's own rule needs at least one chosen device.
    const hasOffer = this.#offered.length > 0;
    return (
      <InteractionStepFrame
        scenario={scenario}
        interaction={interaction}
        visibility={ScenarioInteractionVisibility.CAPABILITY_AND_DEVICES}
        onNext={this.#onNextButtonClicked}
        isNextDisabled={isPredefinedScenario ? !hasOffer : this.#chosen.length === 0}
      >
        {isPredefinedScenario && !hasOffer ? this.#recommendations() : this.#devices()}
      </InteractionStepFrame>
    );
  }
}

export const SpecifyDevicesPage = interactionStep(DevicesStep);

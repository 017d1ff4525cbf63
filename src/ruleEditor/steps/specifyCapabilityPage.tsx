/*
 * Offers the capabilities that fit the kind of interaction and writes the selected one into it.
 * The list is grouped and sorted again on every render, and a selected row goes to
 * #onItemSelected, which refuses a second push notification in a rule, drops a behaviour that no
 * longer fits and stores the capability. #handleSpecialCapabilities then picks the road: finish at
 * once, or go on to the behaviour, value or devices page. The interaction from the props is
 * changed in place, so the order of these writes matters.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { isUnknown } from '../../rules/model/ruleValidity.ts';
import { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { getScenarioActionsByCapabilityAndDevices } from '../../rules/offer/scenarioActionHelpers.ts';
import {
  type ScenarioCapabilityGroup,
  scenarioCapabilityGroupingFunction,
} from '../../rules/offer/scenarioCapabilityGroup.ts';
import { ScenarioCapabilityList } from '../../rules/offer/scenarioCapabilityList.ts';
import { getScenarioDevicesByScenarioCapability } from '../../rules/offer/scenarioDeviceHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { IconTitleListItem } from '../../ui/lists/iconTitleListItem.tsx';
import { Panel } from '../../ui/lists/panel.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { type InteractionPage, routeTo } from './interactionRoad.ts';
import { interactionStep, InteractionStepFrame, type InteractionStepProps } from './interactionStep.tsx';
import { NotificationErrorModal } from './notificationErrorModal.tsx';

const { SPECIAL_DEVICES_IDS } = staticConfig.generalStatic;
const { CALENDAR_ID, EMAIL_ID, PUSH_NOTIFICATION_ID, SMS_ID, SUNRISE_SUNSET_ID, ViaUiId } =
  SPECIAL_DEVICES_IDS;

/** Nobody chooses the devices: the line alone says whose time it is, or whose notification. */
const isOfOnePlugin = (capabilityClass: string): boolean =>
  Object.values<string>(SPECIAL_DEVICES_IDS).includes(capabilityClass);

/**
 * Narrows the common grouping: capabilities of a special class share a line only within one
 * plug-in. Two calendar capabilities from plug-ins A and B therefore give two lines, while for an
 * ordinary class the common function alone decides.
 */
const areOneLine: typeof scenarioCapabilityGroupingFunction = (first, other) =>
  scenarioCapabilityGroupingFunction(first, other) &&
  (!isOfOnePlugin(first.capabilityClass) || first.plugInName === other.plugInName);

function groupsFor({ scenarioCapabilityType }: ScenarioInteraction): ScenarioCapabilityGroup[] {
  const offered = ScenarioCapabilityList.getAvailableByScenarioCapabilityType(scenarioCapabilityType);
  // Sorting has to follow grouping, because the name it compares belongs to the group and not to a
  // single capability.
  return ScenarioCapabilityList.group(offered, areOneLine).toSorted(
    byName(({ localizedName }) => localizedName),
  );
}

/** What the trigger, condition or action is about. */
class CapabilityStep extends PromiseTrackingPage<InteractionStepProps, { hasNotification: boolean }> {
  constructor(props: InteractionStepProps) {
    super(props);
    this.state = { hasNotification: false };
  }

  #goToStep(page: InteractionPage): void {
    this.goTo(routeTo(page, this.props.params));
  }

  /**
   * The first capability model of the group is the one the interaction gets; the group's
   * capabilities serve only to compare plug-ins. The old capability must be read before it is
   * overwritten, since everything below depends on what has changed.
   */
  #onItemSelected({ capabilities, capabilityModels: [capability] }: ScenarioCapabilityGroup): void {
    const { interaction, scenario } = this.props;
    // An interaction without a capability gives an undefined nameId and an empty deviceUid, so
    // whatever is selected counts as new.
    const { nameId, deviceUid = [] } = interaction.capability ?? {};
    const isNew = nameId !== capability!.nameId;
    // Only a notification that is new to this interaction is refused. Selecting the line again on
    // the interaction that already holds it passes, because isNew is then false.
    if (
      isNew &&
      capability!.nameId === PUSH_NOTIFICATION_ID &&
      scenario.hasInteractionWithCapabilityName(interaction.ruleId, PUSH_NOTIFICATION_ID)
    ) {
      // Leaving before any write keeps the former capability, devices and behaviour as they were
      // behind the error modal.
      this.setState({ hasNotification: true });
      return;
    }
    // Matters when nameId stays the same but the plug-in differs: with an old deviceUid of ['a']
    // and a group whose only plug-in has 'b', this is true and the behaviour is dropped. For
    // ordinary classes it is false.
    const isOfOtherPlugin =
      isOfOnePlugin(capability!.nameId) &&
      !capabilities.some(({ plugin }) => deviceUid.includes(plugin.deviceUid));
    // Another one may call its behaviours the same, and means other values. An unknown one can only be replaced.
    if (isNew || isOfOtherPlugin || isUnknown(interaction)) interaction.behaviour = undefined;
    interaction.capability = capability;
    // Routing reads the capability back from the interaction, so the assignment has to come first.
    this.#handleSpecialCapabilities();
  }

  /** Some capabilities need no choice of devices. */
  #handleSpecialCapabilities(): void {
    switch (this.props.interaction.capability!.nameId) {
      case ViaUiId:
        return this.#finishViaUi();
      case CALENDAR_ID:
      case SUNRISE_SUNSET_ID:
        // The devices page is passed over on this road, so the devices must be filled in here.
        this.#takeOwnDevices();
        return this.#goToStep('specifyBehaviour');
      case SMS_ID:
      case EMAIL_ID:
      case PUSH_NOTIFICATION_ID:
        this.#takeOwnDevices();
        // Needs the devices taken just before, as the action is looked up by their uids.
        this.#takeFirstAction();
        return this.#goToStep('specifyBehaviourValue');
      default:
        return this.#goToStep('specifyDevices');
    }
  }

  /**
   * Replaces whatever devices the interaction had, including those left from a capability chosen
   * earlier.
   */
  #takeOwnDevices(): void {
    const { interaction } = this.props;
    interaction.devices = getScenarioDevicesByScenarioCapability(interaction.capability!);
  }

  /**
   * Fills in a behaviour only where there is none. Selecting the same line again keeps the
   * behaviour with what was entered, whereas after a switch #onItemSelected has cleared it and the
   * first action found is taken.
   */
  #takeFirstAction(): void {
    const { interaction } = this.props;
    const uids = interaction.devices.map(({ deviceUid }) => deviceUid);
    const [action] = getScenarioActionsByCapabilityAndDevices(interaction.capability, uids).actions;
    interaction.behaviour ??= new BehaviourItem(action, 'Actions');
  }

  /**
   * Ends the wizard from this page. No further step follows that could store the interaction, so
   * it is handed to the current scenario here, after behaviour and devices have been replaced.
   */
  #finishViaUi(): void {
    const { interaction, scenario } = this.props;
    const { id, ruleId } = interaction;
    // What the interaction was before must not start the rule any longer.
    InteractionValueStore.deleteInteraction(ruleId, id);
    interaction.behaviour = new BehaviourItem({}, 'Triggers');
    interaction.devices = [];
    currentScenarioActions.addOrUpdateInteraction(ruleId, interaction);
    this.goBackTo(getScenarioEditRoute(scenario));
  }

  override render() {
    const { scenario, interaction } = this.props;
    return (
      <InteractionStepFrame
        scenario={scenario}
        interaction={interaction}
        visibility={ScenarioInteractionVisibility.CAPABILITY}
      >
        <Panel header={coreLocalise('CustomScenario_ChooseCapability')} headingLevel={2} defaultExpanded>
          <RowList>
            {groupsFor(interaction).map((group, position) => (
              <IconTitleListItem
                key={position}
                title={group.localizedName}
                subtitle={group.localizedDescription}
                buttonClicked={() => this.#onItemSelected(group)}
              />
            ))}
          </RowList>
        </Panel>
        <NotificationErrorModal
          show={this.state.hasNotification}
          onClose={() => this.setState({ hasNotification: false })}
        />
      </InteractionStepFrame>
    );
  }
}

export const SpecifyCapabilityPage = interactionStep(CapabilityStep);

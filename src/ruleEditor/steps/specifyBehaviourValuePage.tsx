/*
 * Collects the value of a trigger, condition or action from the plug-ins' editors. The step edits
 * a copy of the interaction together with the values of the advanced settings; editors report
 * changes and their validity, and Next writes both into the rule. One editor may serve all
 * devices, or each device may have its own, and switching between the two makes the editors anew.
 * When an editor opens a choice on another page, the edit is put aside at unmount and picked up by
 * the next instance, while late reports still reach it.
 */
import { memoize } from 'es-toolkit';
import { Fragment, type ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { ValueChange } from '../../records/componentProps.ts';
import { saveAdvancedSetting } from '../../rules/model/advancedSettings.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import {
  getPluginDataForInteractionDevices,
  getStateName,
  type PluginData,
} from '../../rules/offer/interactionPluginData.ts';
import { getScenarioDeviceGroupListed, getScenarioDevices } from '../../rules/offer/scenarioDeviceLines.ts';
import { createSaveCallbacks } from '../../rules/stored/saveCallbacks.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { DeviceListItem } from '../../tiles/deviceListItem.tsx';
import { hasMadeWayForChoice } from '../../ui/choices/choicePage.ts';
import { ListItemClickable } from '../../ui/lists/listItems.tsx';
import { Panel } from '../../ui/lists/panel.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import {
  allSettings,
  changeValue,
  type DeviceLine,
  hasValue,
  recordSetting,
  type SettingChange,
  shareValues,
  takeSettingValues,
} from './behaviourValues.ts';
import { withBehaviour } from './editorPageGuard.tsx';
import { getCurrentInteraction } from './interactionRoad.ts';
import { interactionStep, InteractionStepFrame, type InteractionStepProps } from './interactionStep.tsx';
import { PluginAdvancedSettingsHost } from './pluginAdvancedSettingsHost.tsx';
import { PluginBehaviourValueHost } from './pluginBehaviourValueHost.tsx';

const { SPECIAL_DEVICES_IDS, System } = staticConfig.generalStatic;
/**
 * Held as plain strings, so that any capability's `nameId` can be looked up in it.
 */
const specialCapabilities: string[] = Object.values(SPECIAL_DEVICES_IDS);

/** What the page writes into the rule in the end. */
interface Edit {
  interaction: ScenarioInteraction;
  /** What the advanced settings were given. */
  settings: PluginData;
}

interface State extends Edit {
  pageIsValid: boolean;
  /** Part of the editors' keys: a new one makes them anew. */
  forceMountKey: string;
}

/**
 * Settings put aside while a choice page is open, by the very interaction object they belong to. A
 * copy of that object wouldn't find them.
 */
const settingsWhileChoosing = new WeakMap<ScenarioInteraction, PluginData>();

/** For a choice that an editor offers on a page of its own: that takes the place of this one, which is then made anew. */
function leaveForChoice({ interaction, settings }: Edit): void {
  // Interaction and settings must be put aside together: the next instance finds the settings
  // through the object stored here.
  entityCache.scenarioData.currentInteraction = interaction;
  settingsWhileChoosing.set(interaction, settings);
}

/** The value of a trigger, condition or action. All editors come from plug-ins; the page collects what they report. */
class ValueStep extends PromiseTrackingPage<InteractionStepProps, State> {
  readonly #devices: DeviceLine[];
  /** Devices that one editor serves stand together. */
  readonly #groups: DeviceLine[];
  /** By key and device. */
  #validity = new Map<string, boolean>();
  /**
   * Not part of the state, as its change needn't draw the page again. Editors remade after a
   * switch of mode get false.
   */
  #isFirstRender = true;

  /**
   * The order counts: the device lines come first, then the interaction loses devices without a
   * line, and the groups are formed from those left. Edits go into the copy and reach the rule in
   * `#next`.
   */
  constructor(props: InteractionStepProps) {
    super(props);
    const interaction = props.interaction.getCopy();
    const { item, behaviourType } = interaction.behaviour!;
    // Devices with the same UID share one lookup of the state's name.
    const stateNameOf = memoize((deviceUid: string) => getStateName(interaction, deviceUid));
    this.#devices = getScenarioDevices(interaction.devices, behaviourType, item!).map((line) => ({
      ...line,
      stateName: stateNameOf(line.deviceUId) ?? line.stateName,
    }));
    // Of several kinds of devices one may know what another doesn't: the rule names those that it asks about.
    interaction.devices = interaction.devices.filter(({ id }) =>
      this.#devices.some(({ deviceId }) => deviceId === id),
    );
    this.#groups = getScenarioDeviceGroupListed(interaction);
    // Several groups can't share one editor, so device by device is forced. With a single group an
    // earlier choice stays, and an undefined one becomes false.
    if (this.#groups.length > 1) interaction.deviceByDeviceSelected = true;
    else interaction.deviceByDeviceSelected ??= false;
    // Settings put aside for a choice win over those recorded in the rule, as they hold changes
    // not yet saved.
    this.state = {
      pageIsValid: true,
      forceMountKey: newId(),
      interaction,
      settings:
        settingsWhileChoosing.get(props.interaction) ??
        getPluginDataForInteractionDevices(interaction, this.#devices),
    };
  }

  /** Whether the user may choose between one editor and several. */
  get #showAllDevicesAtOnce(): boolean {
    // Two devices in one group give a choice; two groups don't, and neither does a single device.
    return this.#groups.length === 1 && this.#devices.length > 1;
  }

  /**
   * The plug-in's editor may have failed, or still be on its way. Without its value the part would stand in the rule and
   * not be saved with it, or start the rule at every change of the device.
   */
  get #lacksValue(): boolean {
    // Next stays closed if no device line is left, or if a needed value is missing and no advanced
    // setting can make it. A trigger with one editor and no value yet is held back; a trigger
    // without editors passes. Conditions and actions need a value unless the item has a
    // `dependentState`. With no editors, `isTold` rests on `isValid()` alone.
    const { interaction } = this.state;
    const { item, behaviourType } = interaction.behaviour!;
    const isMadeBySettings = this.#devices.some(({ advancedSettings }) => advancedSettings.length > 0);
    const editors = this.#devices.filter(({ js, deviceId }) => js && entityCache.devices.has(deviceId));
    const needsValue = behaviourType === 'Triggers' ? editors.length > 0 : !item!.dependentState;
    const isTold = interaction.isValid() && editors.every(({ deviceId }) => hasValue(interaction, deviceId));
    return !this.#devices.length || (needsValue && !isMadeBySettings && !isTold);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#isFirstRender = false;
    // What was put aside has been taken over by the constructor. Removing it once mounted keeps it
    // available if React drops an instance before mounting it.
    settingsWhileChoosing.delete(this.props.interaction);
  }

  override componentWillUnmount(): void {
    // The state is still at hand here; after unmounting, `#change` works on what is put aside now.
    if (hasMadeWayForChoice(this.props.location)) leaveForChoice(this.state);
    super.componentWillUnmount();
  }

  /** Those that a change in the editor of this device is meant for. */
  #linesFor(deviceId: string, { deviceByDeviceSelected }: ScenarioInteraction): DeviceLine[] {
    // In the common mode a report from the one editor drawn applies to all devices.
    return deviceByDeviceSelected
      ? this.#devices.filter((line) => line.deviceId === deviceId)
      : this.#devices;
  }

  /** Editors report several changes in one turn: each begins with what the last one left. */
  #change(change: (edit: Edit) => Edit | null): void {
    // The updater form gives each change the latest state, and null from it leaves the page
    // undrawn.
    if (this.mounted) return this.setState(change);
    // From the choice page.
    const interaction = getCurrentInteraction();
    // Nothing put aside means that this edit is over, and a late report is dropped.
    const settings = interaction && settingsWhileChoosing.get(interaction);
    const edit = settings && change({ interaction, settings });
    // The change may have made a new interaction object, so both are put aside again under the new
    // one.
    if (edit) leaveForChoice(edit);
  }

  #onStateChangeEvent = (deviceId: string, change: ValueChange): void => {
    this.#change(({ interaction, settings }) => {
      // Getting the same object back counts as no change, which spares a redraw.
      const changed = changeValue(interaction, this.#linesFor(deviceId, interaction), deviceId, change);
      return changed === interaction ? null : { interaction: changed, settings };
    });
  };

  #onAdvancedSettingsStateChangeEvent = (deviceId: string, change: SettingChange): void => {
    this.#change(({ interaction, settings: before }) => {
      // Settings are recorded first, because the interaction then takes its values from the new
      // ones. Null is returned if both objects came back the same.
      const settings = recordSetting(before, this.#linesFor(deviceId, interaction), change);
      const changed = takeSettingValues(interaction, settings, this.#devices, change.id);
      return settings === before && changed === interaction ? null : { interaction: changed, settings };
    });
  };

  #pageIsValidEvent = (isValid: boolean, key: string, deviceId: string): void => {
    // The map is updated at once and not through the state, so several reports in one turn see
    // each other. With `pluginUI a` true and `setting s a` false the page is invalid, until that
    // setting reports true under the same key.
    this.#validity.set(`${key} ${deviceId}`, isValid);
    const pageIsValid = [...this.#validity.values()].every(Boolean);
    this.setState((state) => (state.pageIsValid === pageIsValid ? null : { pageIsValid }));
  };

  #chooseMode(deviceByDeviceSelected: boolean): void {
    // Editors that are no longer drawn cannot take their objection back.
    this.#validity = new Map();
    // Going to one editor for all, the values of the group's first device are shared with the
    // others. Going to device by device, each keeps what it has; the copy is needed because the
    // mode is written onto the object below.
    this.setState(({ interaction, settings }) => {
      const changed = deviceByDeviceSelected
        ? { interaction: interaction.getCopy(), settings }
        : shareValues(interaction, settings, this.#devices, this.#groups[0]!.deviceId);
      changed.interaction.deviceByDeviceSelected = deviceByDeviceSelected;
      // Validity starts at true to match the emptied map, and the new key makes React mount fresh
      // editors with the values just set.
      return { ...changed, pageIsValid: true, forceMountKey: newId() };
    });
  }

  /** The plug-ins make their parts of the rule anew. */
  #saveAdvancedSettings(): void {
    const { params } = this.props;
    const { interaction, settings } = this.state;
    // Must come before the loop, or it would remove the parts that the plug-ins have just made.
    InteractionValueStore.deleteInteraction(params.ruleId, params.interactionId);
    const callbacks = createSaveCallbacks(params);
    for (const line of this.#devices) {
      if (!line.advancedSettings.length) continue;
      saveAdvancedSetting(allSettings(settings, line), line.deviceId, interaction.behaviour!, callbacks);
    }
  }

  #next = (): void => {
    const { interaction } = this.state;
    // Where there is nothing to choose, it is chosen.
    for (const { id } of interaction.devices) interaction.behaviour!.addDataValue(id, {});
    // The settings are saved before the interaction goes into the rule, since
    // `saveAdvancedSetting` is handed the behaviour that is written there.
    this.#saveAdvancedSettings();
    currentScenarioActions.addOrUpdateInteraction(this.props.params.ruleId, interaction);
    this.goBackTo(getScenarioEditRoute(this.props.scenario));
  };

  #mode(tag: TextTag, deviceByDevice: boolean): ReactNode {
    const isChosen = this.state.interaction.deviceByDeviceSelected === deviceByDevice;
    return (
      <ListItemClickable
        className={isChosen ? 'active' : undefined}
        onClick={() => this.#chooseMode(deviceByDevice)}
      >
        <MainContentWithSides
          action={isChosen && <SvgIcon iconName={System.Check} altText="SvgAlt_Ticked" />}
        >
          {coreLocalise(tag)}
        </MainContentWithSides>
      </ListItemClickable>
    );
  }

  /**
   * Draws the value editor and, if at least one advanced setting has an editor, a panel for them.
   * Settings without an editor show nothing but are still included in the saving.
   */
  #line(line: DeviceLine): ReactNode {
    const { deviceId, behaviourId, advancedSettings } = line;
    const { interaction, settings, forceMountKey } = this.state;
    const editor = {
      line,
      interaction,
      params: { ...this.props.params, scenarioId: this.props.scenario.id },
      pageIsValidEvent: this.#pageIsValidEvent,
    };
    // A row naming the device is needed where several editors stand below each other; special
    // capabilities go without it.
    const hasRow =
      interaction.deviceByDeviceSelected && !specialCapabilities.includes(interaction.capability!.nameId);
    return (
      <Fragment key={`${forceMountKey} ${deviceId}`}>
        {hasRow && (
          <DeviceListItem device={entityCache.devices.get(deviceId)} buttonHidden infoHidden dontRedirect />
        )}
        <PluginBehaviourValueHost {...editor} onStateChangeEvent={this.#onStateChangeEvent} />
        {advancedSettings.some(({ jsControl }) => jsControl) && (
          <Panel header={coreLocalise('CustomScenario_AdvancedSettings')} headingLevel={3} defaultExpanded>
            {advancedSettings.map((setting) => (
              <PluginAdvancedSettingsHost
                {...editor}
                key={setting.id}
                setting={setting}
                values={settings[deviceId]?.[behaviourId]?.[setting.id] ?? {}}
                isFirstRender={this.#isFirstRender}
                onStateChangeEvent={this.#onAdvancedSettingsStateChangeEvent}
              />
            ))}
          </Panel>
        )}
      </Fragment>
    );
  }

  override render() {
    const { interaction, pageIsValid } = this.state;
    // In the common mode there is one line per group, and its editor speaks for all devices. Lines
    // whose device is no longer in the cache are not drawn, which is why `#lacksValue` doesn't
    // wait for them either.
    const lines = interaction.deviceByDeviceSelected ? this.#devices : this.#groups;
    return (
      <InteractionStepFrame
        scenario={this.props.scenario}
        interaction={interaction}
        visibility={ScenarioInteractionVisibility.CAPABILITY_DEVICE_BEHAVIOUR_AND_VALUE}
        onNext={this.#next}
        isNextDisabled={!pageIsValid || this.#lacksValue}
      >
        <Panel header={coreLocalise('CustomScenario_Define')} headingLevel={2} defaultExpanded>
          {this.#showAllDevicesAtOnce && (
            <>
              {this.#mode('CustomScenario_AllDevicesAtOnce', false)}
              {this.#mode('CustomScenario_DeviceByDevice', true)}
            </>
          )}
          {lines.filter(({ deviceId }) => entityCache.devices.has(deviceId)).map((line) => this.#line(line))}
        </Panel>
      </InteractionStepFrame>
    );
  }
}

/**
 * The constructor reads the behaviour and its item unchecked, so the step may be built just for an
 * interaction that has both.
 */
export const SpecifyBehaviourValuePage = interactionStep(ValueStep, withBehaviour);

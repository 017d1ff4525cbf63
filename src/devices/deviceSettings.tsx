/*
 * Shows the settings of one device and takes the edits to the home. The edits live in a tracker
 * that is shared by the module and claimed for one device at a time; the component's state has
 * just the stored device and the progress of a save or removal. Fields and plug-in callbacks write
 * to the tracker and then redraw the page, since React doesn't notice a change there. A save
 * checks a camera first, sends next, and turns a failure into a piece of state; success clears the
 * tracker and goes back. A removal doesn't navigate: the base class leaves once the device is gone
 * from the store.
 */
import { isEqual } from 'es-toolkit';
import type { ReactNode } from 'react';
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { getAllConfigs, hasSetting } from '../data/domain/capabilityConfigLookups.ts';
import { getLocalizedTypeCategoriesAndTypesForDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { isVrcc } from '../data/domain/deviceHelpers.ts';
import { getShcConfig } from '../data/domain/shcDeviceHelpers.ts';
import {
  isInternalVariableActuator,
  isVADuplicate,
  isVariableActuator,
} from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { clearAdditionalSettingsCache } from '../plugins/additionalSettingsCache.ts';
import { getReportsForDevice } from '../plugins/deviceReports.ts';
import type { ConfigChange, NamedValue } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { BackKey } from '../ui/backKey.ts';
import { ChildPanelSelector } from '../ui/choices/childPanelSelector.tsx';
import { SwitchSelectBox } from '../ui/choices/switchSelectBox.tsx';
import { DeleteDeviceModal, type DeleteDeviceModalProps } from '../ui/dialogs/deleteDeviceModal.tsx';
import { LeaveButton } from '../ui/dialogs/leaveButton.tsx';
import { InputField } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { removeDeviceFromHome } from './deviceRemoval.ts';
import { DeviceSaveErrorModal } from './deviceSaveErrorModal.tsx';
import { DeviceScreen } from './deviceScreen.ts';
import {
  canSaveChanges,
  claimChangesFor,
  deleteUnsavedChanges,
  type DeviceSettingsValues,
  deviceSettingsTracker as tracker,
  editSetting,
  getSettingEdits,
  hasUnsavedChanges,
  isEdit,
  setStoredDevice,
} from './deviceSettingsChanges.ts';
import { checkCamera, saveDeviceSettings } from './deviceSettingsSaving.ts';
import { deleteHeatingCircuits } from './heatingCircuits.ts';
import { PluginConfigureUiHost } from './pluginConfigureUiHost.tsx';
import { getDeviceLocations } from './roomChoices.ts';

interface DeviceSettingsProps {
  params: { devSettingsId?: string };
}

/**
 * `device` is undefined until the store delivers it and again after its removal; the page draws
 * nothing then. The edits aren't here, so a page that is drawn anew doesn't lose them.
 */
interface State {
  device?: Device;
  pending: boolean;
  /** The edits are on their way: whoever leaves the page loses nothing. */
  isSending?: boolean;
  /** Already localised. */
  pendingText?: string;
  showDeleteConfirm?: boolean;
  isMaxDeviceLimitReached?: boolean;
  /** Nothing was saved or removed, and neither a dialog nor a field says why. */
  hasFailed: boolean;
  /** What the check of a camera says about its fields. */
  customDataForConfigureUI: NamedValue[];
  customDeleteDeviceDialogTexts?: DeleteDeviceModalProps['customText'];
}

const { errorCodes, generalStatic } = staticConfig;

/** Internal states belong to the app, unless one is there twice. */
const canBeRemoved = (device: Device): boolean =>
  !isVrcc(device) && (!isInternalVariableActuator(device) || isVADuplicate(device));

/** Elsewhere there is nothing to write the switch to. */
const canKeepHistory = ({ id }: Device): boolean =>
  getAllConfigs(id).some((capability) => hasSetting(capability, 'activityLogActive'));

/** What the device can be used as, with the uses that are no longer offered. */
const usesOf = (device: Device) =>
  getLocalizedTypeCategoriesAndTypesForDevice(device, true).map(({ value: id, label = '', types }) => ({
    id,
    label,
    children: types.map((type) => ({ ...type, id: type.value, label: type.label ?? '' })),
  }));

/**
 * A function, so that the texts are localised when the dialog is drawn and not when the module is
 * loaded.
 */
const stateRemovalTexts = () => ({
  title: coreLocalise('StateDeleteConfirmTitleTag'),
  body: coreLocalise('StateDeleteConfirmBodyTag'),
});

/** What the page shows when not all could be saved; nothing when its work is done. */
type Problem = Partial<State> | undefined;

/** Name, room, use and further settings of one device; also handed to plug-ins. */
export class DeviceSettings extends DeviceScreen<DeviceSettingsProps, State> {
  /**
   * Hands out the tracker itself, so a caller sees later edits and can make some.
   * `getUnsavedChanges` gives just two of its current values.
   */
  static getUnsavedChangesRef = () => tracker;

  static getUnsavedChanges() {
    const { custom, deviceConfig } = tracker.currentValue;
    return { custom, deviceConfig };
  }

  static get hasUnsavedChanges(): boolean {
    return hasUnsavedChanges();
  }

  static deleteUnsavedChanges = deleteUnsavedChanges;

  /**
   * Set once for each page, so another device needs a new instance. Without a parameter it is
   * empty.
   */
  readonly #id = this.props.params.devSettingsId ?? '';

  constructor(props: DeviceSettingsProps) {
    super(props);
    // Has to come before the connection to the devices, whose callback writes the stored device
    // into the tracker: that must already belong to this device.
    claimChangesFor(this.#id);
    this.state = { pending: false, hasFailed: false, customDataForConfigureUI: [] };
    this.connect('devices', ({ devices }) => {
      const device = devices[this.#id];
      // Each update renews the values that the edits are laid over, so a change from elsewhere
      // shows in the fields that aren't edited. When the device has gone, the last values stay and
      // `device` becomes undefined, which makes the page leave.
      if (device) setStoredDevice(device);
      return { device };
    });
    // Takes nothing from the store. It is there for the redraw when a room comes or goes, which
    // makes `#chosenRoom` decide anew.
    this.connect('locations', () => ({}));
  }

  override get device(): Device | undefined {
    return this.state.device;
  }

  /**
   * Called by the base class when the device is gone. The edits go first, as there is nothing left
   * to save them to.
   */
  protected override leave(): void {
    this.#reset();
    super.leave();
  }

  #reset(): void {
    deleteUnsavedChanges();
    clearAdditionalSettingsCache();
  }

  #resetAndGoBack = () => {
    // A save can end after the user has left. The shared tracker may hold the edits for another
    // device by then, so neither it nor the history may be touched.
    if (!this.componentIsMounted()) return;
    this.#reset();
    this.goBack();
  };

  /**
   * A save goes on without its page, so its progress is shown just while the page is there.
   */
  #announce = (tag: TextTag) => this.setStateIfMounted({ pendingText: coreLocalise(tag) });

  // Editing

  #edit<F extends keyof DeviceSettingsValues>(field: F, value: DeviceSettingsValues[F]): void {
    tracker.setChange(field, value);
    // The tracker isn't part of React's state: without this the field would keep its old text and
    // Save its old state.
    this.forceUpdate();
  }

  /** A plug-in may answer late, when the user is in the settings of another device already: all share one tracker. */
  #isInForce = () => tracker.isClaimedBy(this.#id);

  /**
   * Takes the whole list under one check of the claim and with one redraw.
   */
  #append(field: 'tagChanges' | 'deviceConfig' | 'custom', changes: NamedValue[]): void {
    if (!this.#isInForce()) return;
    for (const { name, value } of changes) tracker.appendChange(field, name, value);
    this.forceUpdate();
  }

  #onStateChangeEvent = (change: ConfigChange) => {
    // A plug-in's field may report its stored value as it starts, for instance the text `5` for a
    // stored 5. `isEdit` filters that out, or the page would ask about unsaved changes that nobody
    // made.
    if (!this.#isInForce() || !isEdit(this.#id, change)) return;
    editSetting(change);
    this.forceUpdate();
  };

  /** A plug-in may call it whenever it is drawn. */
  #setDeleteTexts = (customDeleteDeviceDialogTexts: State['customDeleteDeviceDialogTexts']) => {
    // Compares the content, since a plug-in may pass a new object with the same texts at each
    // drawing. Setting the state each time would draw it again and never end.
    if (isEqual(customDeleteDeviceDialogTexts, this.state.customDeleteDeviceDialogTexts)) return;
    this.setState({ customDeleteDeviceDialogTexts });
  };

  /** The chosen room can go while the page is open. While the home is being read anew, a new one is missing for a moment. */
  #chosenRoom(): string {
    // The tracker keeps the choice when its room is missing; the stored room is merely used in its
    // place. Without a stored room the result is empty, which the selector below turns into `-1`.
    const id = tracker.getCurrent('location');
    return entityCache.locations.has(id) ? id : tracker.getDefault('location');
  }

  // Saving

  #save = async () => {
    const { device, pending } = this.state;
    // Also stops a second press while a save is under way.
    if (!device || pending) return;
    // Puts the room that the page shows into the tracker, so that a removed one isn't sent. This
    // has to precede `#saveAll`, which is given no edits and leaves it to the saving code to take
    // them from the tracker.
    tracker.setChange('location', this.#chosenRoom());
    this.setState({ pending: true, hasFailed: false });
    const problem = await this.#saveAll(device);
    // An empty object counts as a problem too: the page stays with its edits and says nothing
    // itself. Just `undefined` means success. `problem` is spread last so that it can add its own
    // reason.
    if (problem) this.setStateIfMounted({ pending: false, isSending: false, ...problem });
    else this.#resetAndGoBack();
  };

  /** Goes on when the page has gone, or half of the edits would be lost. */
  async #saveAll(device: Device): Promise<Problem> {
    // Taken before the first wait, so a sign-out during the camera's check is noticed as well.
    const isSameUser = Credentials.untilSignOut();
    const refusal = await this.#checkDataValidation(device);
    if (refusal) return refusal;
    try {
      // Set after the check has passed. From here on the page may be left, as the save no longer
      // needs it.
      this.setStateIfMounted({ isSending: true });
      await saveDeviceSettings(device, this.#announce);
      return undefined;
    } catch (error: any) {
      // Whoever cancelled knows it, and the next user has nothing to do with this save, so the
      // waiting ends without a message.
      if (error?.canceled || !isSameUser()) return {};
      // An error with `data` can be explained at the fields or in a dialog, but just on a page
      // that is there. Otherwise it goes on to the take-over below.
      if (error?.data && this.componentIsMounted()) return this.#refusalOf(error.data);
      // The page gives way to the one that says so, as soon as the app has read the user's rights anew.
      if (error?.errorcode === errorCodes.accessNotAllowed) {
        // A page that has gone can't show its banner, so the user is told by a take-over.
        if (!this.componentIsMounted()) actions.newTakeOver('ConfigureRightMissing');
        return { hasFailed: true };
      }
      log.error('deviceSettings handleError error', error);
      // The tracker isn't cleared on this way, so the entries are still there for the next
      // attempt.
      actions.newTakeOver('SaveConfigError');
      return {};
    }
  }

  /**
   * Returns `undefined` when nothing stands in the way of sending: either there was no check to
   * make or each of its results is truthy.
   */
  async #checkDataValidation(device: Device): Promise<Problem> {
    try {
      const customDataForConfigureUI = await checkCamera(device, this.#announce);
      if (!customDataForConfigureUI) return undefined;
      // Set for a passed check too, so that the plug-in's fields lose the marks of an earlier
      // refusal.
      this.setStateIfMounted({ customDataForConfigureUI });
      // With `isPasswordValid` false the results are returned as the problem, which keeps the save
      // from being sent.
      return customDataForConfigureUI.every(({ value }) => value) ? undefined : { customDataForConfigureUI };
    } catch (error) {
      log.warn('The settings of a camera could not be checked', error);
      // A check that couldn't be made stops the save like a failed one, but has no field to point
      // to, so the banner is shown.
      return { hasFailed: true };
    }
  }

  /**
   * Chooses between three answers: the dialog for a full room, a mark at the address field, or the
   * banner for whatever else the home reports.
   */
  #refusalOf(data: any): Partial<State> {
    if (data?.errorCode === generalStatic.maximumDeviceCountReachedErrorMessage) {
      return { isMaxDeviceLimitReached: true };
    }
    // Without parameters the list is empty, `some` finds nothing, and the banner is shown.
    const reasons: { Value?: string }[] = data?.errorParameters ?? [];
    if (!reasons.some(({ Value }) => Value === generalStatic.CameraIPAlreadyInUse))
      return { hasFailed: true };
    // Another camera has the address, so that field is marked; the password is reported as valid
    // so that it gets no mark.
    return {
      customDataForConfigureUI: [
        { name: 'isIpValid', value: false },
        { name: 'isPasswordValid', value: true },
      ],
    };
  }

  // Removing

  #proceedDelete = () => {
    // The dialog is drawn just for a loaded device, so there is one here. Its id is read now, as
    // the device may leave the state while the removal runs.
    const { id } = this.state.device!;
    this.setState({ showDeleteConfirm: false });
    const remove = async () => {
      this.#announce('DeleteDeviceMessageTag');
      // Comes before the device itself. If it fails, the steps below don't run and the device
      // stays in the home.
      await deleteHeatingCircuits(id);
      this.#announce('ConfirmationWaitingMessageTag');
      await removeDeviceFromHome(id);
    };
    // The page goes when the device has left the app, which can be a little later.
    void this.attempt(remove, 'A device could not be removed');
  };

  // Drawing

  #location(): ReactNode {
    // `onSelection` doesn't redraw, unlike the name field: the choice is made on another page, and
    // this one shows it when it comes back.
    return (
      <ChildPanelSelector
        componentName="DeviceLocation"
        items={() => getDeviceLocations('DeviceLocation')}
        selectedItem="1"
        selectedChildItem={this.#chosenRoom() || '-1'}
        isVirtualParent
        newItemHeader={coreLocalise('DeviceLocation')}
        backPageTitle={coreLocalise('ChangeDeviceLocation')}
        sectionHeader={coreLocalise('Location')}
        isSortedList
        hideChildArrow
        onSelection={({ childId }) => tracker.setChange('location', childId)}
      />
    );
  }

  #use(device: Device): ReactNode {
    // All uses are kept beside the offered ones, so `selected` is still found when the device has
    // a use that can't be chosen any more.
    const all = usesOf(device);
    const offered = all.map((category) => ({
      ...category,
      children: category.children.filter(({ disableInclusion }) => !disableInclusion),
    }));
    // Counts the types of all categories together. With a lamp and a fan on offer the selector is
    // drawn; with a single type there is nothing to choose.
    if (offered.flatMap(({ children }) => children).length <= 1) return null;
    const { typeCategory, type } = tracker.currentValue;
    const selected = all.find(({ id }) => id === typeCategory)?.children.find(({ id }) => id === type);
    return (
      <ChildPanelSelector
        componentName="CategoryType"
        items={offered}
        selectedItem={typeCategory}
        selectedChildItem={type}
        selectedChildData={selected}
        newItemHeader={coreLocalise('DeviceSettingsChangeDeviceType')}
        backPageTitle={coreLocalise('DeviceSettingsSelectNewDevice')}
        sectionHeader={coreLocalise('DeviceTypeTag')}
        hideChildArrow
        onSelection={({ parentId, childId }) => {
          // A type belongs to its category, so both are noted together.
          tracker.setChange('typeCategory', parentId ?? '');
          tracker.setChange('type', childId);
        }}
      />
    );
  }

  #activityLog(): ReactNode {
    // The switch shows the tracked value, but is disabled while the home's own log is off, and
    // also as long as the home's configuration isn't there.
    return (
      <>
        <SectionHeaderSmall>{coreLocalise('DeviceActivityLog')}</SectionHeaderSmall>
        <SwitchSelectBox
          value="deviceActivityLog"
          label={coreLocalise('EnableTag')}
          checked={tracker.getCurrent('loggingSwitch')}
          disabled={!getShcConfig()?.activityLogEnabled}
          onChange={({ status }) => this.#edit('loggingSwitch', status)}
        />
      </>
    );
  }

  /**
   * Texts from the plug-in go before those for states; for other devices `customText` stays
   * undefined.
   */
  #dialogs(device: Device): ReactNode {
    const { showDeleteConfirm, isMaxDeviceLimitReached, customDeleteDeviceDialogTexts } = this.state;
    return (
      <>
        <DeleteDeviceModal
          show={showDeleteConfirm}
          customText={
            customDeleteDeviceDialogTexts ?? (isVariableActuator(device) ? stateRemovalTexts() : undefined)
          }
          onCancel={() => this.setState({ showDeleteConfirm: false })}
          onDelete={this.#proceedDelete}
        />
        <DeviceSaveErrorModal
          show={isMaxDeviceLimitReached}
          onClose={() => this.setState({ isMaxDeviceLimitReached: false })}
        />
      </>
    );
  }

  override render() {
    const { device, pending, isSending, pendingText, customDataForConfigureUI } = this.state;
    if (!device) return null;
    // Worked out at each drawing, which is why edits in the tracker have to be followed by a
    // redraw.
    const canSave = canSaveChanges();
    const save = () => void this.#save();
    const isState = isVariableActuator(device);
    const isRoomClimate = isVrcc(device);
    // Without a plug-in entry the three flags are undefined, so nothing is hidden on its account.
    const { NameHide, LocationHide, ActivityLogHide } =
      entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.ConfigureUi ?? {};
    // Two kinds of waiting are told apart here. `pending` disables the form during the check, the
    // sending and the removal alike; `isSending` alone lets the user leave without a question, as
    // the save then goes on by itself.
    return (
      <>
        <PageHeader title={coreLocalise(isState ? 'StateSettings' : 'DeviceSettings')}>
          <LeaveButton
            isUnsaved={canSave}
            // A plug-in may have edited since.
            canSave={canSaveChanges}
            pending={isSending}
            onSave={save}
            onLeave={this.#resetAndGoBack}
          />
          {/* A camera is being checked, or the device removed: whoever left now would lose their edits. */}
          {canSave && pending && !isSending && <BackKey onPress={() => {}} />}
        </PageHeader>
        <MainContentFrame>
          <InputForm
            saveText={coreLocalise('SaveButtonTag')}
            deleteText={coreLocalise('DeleteButtonTag')}
            disabled={pending || !canSave}
            pending={pending}
            pendingText={pendingText}
            onSave={save}
            onDelete={canBeRemoved(device) ? () => this.setState({ showDeleteConfirm: true }) : undefined}
          >
            {!isRoomClimate && !isState && !LocationHide && this.#location()}
            {!isRoomClimate && this.#use(device)}
            {!NameHide && (
              <InputField
                labelHtml={coreLocalise('DeviceNameTag')}
                placeholderText={coreLocalise('DeviceNamePlaceholderText')}
                inputValue={tracker.getCurrent('name')}
                maximumLength={generalStatic.max64CharacterLimitation}
                ignoreLocalization
                onChange={({ value }) => this.#edit('name', value)}
              />
            )}
            <PluginConfigureUiHost
              device={device}
              deviceConfigChanges={tracker.getCurrent('deviceConfig')}
              settingChanges={getSettingEdits(device.id, tracker.currentValue)}
              tagChanges={tracker.getCurrent('tagChanges')}
              customDataForConfigureUI={customDataForConfigureUI}
              onStateChangeEvent={this.#onStateChangeEvent}
              onTagChangeEvent={(change) => this.#append('tagChanges', [change])}
              onDeviceConfigChangeEvent={(changes) => this.#append('deviceConfig', changes)}
              onCustomDataChangeEvent={(changes) => this.#append('custom', changes)}
              setCustomDeleteDeviceDialogTexts={this.#setDeleteTexts}
            />
            {!ActivityLogHide && getReportsForDevice(device) && canKeepHistory(device) && this.#activityLog()}
            {this.state.hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </InputForm>
        </MainContentFrame>
        {this.#dialogs(device)}
      </>
    );
  }
}

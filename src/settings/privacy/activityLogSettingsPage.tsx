/*
 * Shows what is recorded about the home, lets the user change the recording and the monthly e-mail
 * in one form, and offers deletions and a single e-mail beside it. The two form values live in a
 * module-level tracker, not in the state, so they outlast the page until they are reset. The store
 * and the server supply the stored values, the inputs change the current ones, and Save is enabled
 * while they differ. Saving sends the recording first and the e-mail second. Deletions and the
 * single e-mail run by themselves and take no part in the form's unsaved changes.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { saveConfig } from '../../data/domain/shcCommands.ts';
import { homeMemberModel } from '../../household/homeMemberModel.ts';
import { log } from '../../log/log.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { CheckBox } from '../../ui/choices/checkBox.tsx';
import { SwitchSelectBox } from '../../ui/choices/switchSelectBox.tsx';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import {
  ListItemAnchor,
  ListItemInfo,
  ListItemMain,
  ListItemPendingAnimation,
} from '../../ui/lists/listItems.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { DataDeletion, DeleteDataButton } from './dataDeletion.tsx';
import { EnergyMail, energySubscriptions, getMonthlyMail, setMonthlyMail } from './energyMail.tsx';

interface State {
  /** There is a central unit whose recording can be switched. */
  hasUnit: boolean;
  /**
   * Decides whether the times of all members can be deleted, or just one's own.
   */
  owner: boolean;
  /** The user belongs to the household. */
  isMember: boolean;
  /**
   * Tells a failed reading from one still under way: in both cases the tracker has no value, but
   * only the second shows the animation.
   */
  isMonthlyMailUnknown: boolean;
  pending: boolean;
  /**
   * Like `pending`, this class sets it once to false and then only reads it; the inherited
   * `attempt` deals with the rest.
   */
  hasFailed: boolean;
}

/** `monthlyMail`: missing until the server has told. */
const tracker = new ChangeTracker<{ activityLog: boolean; monthlyMail?: boolean }>({ activityLog: false });

/**
 * The language is put in at the click, so the link follows a change of language without a new
 * drawing.
 */
const openPolicy = (): void =>
  platformAdapter.open(
    staticConfig.paths.dataPolicyUrl.replace('{lang}', languageService.getCurrentLanguage()),
  );

/** What has been saved counts as saved, also when the next step fails. */
const save = (): Promise<void> =>
  tracker.send(async ({ activityLog, monthlyMail }, stored) => {
    // An unchanged value arrives as undefined and is not sent. The comparison has to be with
    // undefined, since false is a choice to be sent: it switches the recording off.
    if (activityLog !== undefined) await saveConfig({ activityLogEnabled: activityLog });
    // Has to stand before the e-mail request. If that one throws, the recording is already noted,
    // and the next save has only the e-mail left to send.
    stored('activityLog');
    if (monthlyMail !== undefined) await setMonthlyMail(monthlyMail);
  });

/** What the system records and keeps about the home. */
export class ActivityLogSettingsPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = {
      hasUnit: false,
      owner: false,
      isMember: false,
      isMonthlyMailUnknown: false,
      pending: false,
      hasFailed: false,
    };
    // Besides giving the state, this hands the unit's own setting to the tracker, so a change made
    // elsewhere moves the value that unsaved changes are measured by. Without a device the stored
    // value is false and the switch is hidden.
    this.connect('shc', ({ device }) => {
      tracker.setStored({ activityLog: Boolean(device?.config.activityLogEnabled) });
      return { hasUnit: Boolean(device) };
    });
    this.connect('user', ({ owner }) => ({ owner }));
    // The state of the store is ignored; the connection serves as the signal to ask the model
    // again who the user is in the household.
    this.connect('members', () => ({ isMember: homeMemberModel.self !== undefined }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Not awaited: `#load` catches its own failures, and the page can be used while the box still
    // shows the animation.
    void this.#load();
  }

  async #load(): Promise<void> {
    try {
      // Sets only the e-mail and leaves the recording as it is. The value goes to the tracker, and
      // the `setState` after it brings it onto the screen.
      tracker.setStored({ monthlyMail: await this.whileHere(getMonthlyMail()) });
      this.setState({ isMonthlyMailUnknown: false });
    } catch (error) {
      log.warn('The subscriptions of energy data cannot be read', error);
      // The tracker keeps no value for the e-mail, so a later save cannot send a guess about it.
      this.setState({ isMonthlyMailUnknown: true });
    }
  }

  /**
   * React does not notice a change inside the tracker, so the page has to be redrawn by hand;
   * otherwise neither the switch nor the Save button would follow the click.
   */
  #change = (change: Partial<typeof tracker.currentValue>) => {
    Object.assign(tracker.currentValue, change);
    this.forceUpdate();
  };

  /**
   * The reset has to come along with leaving: the tracker outlives the page, and dropped choices
   * would be back at the next visit.
   */
  #leave = () => {
    tracker.resetAll();
    this.goBack();
  };

  /**
   * Leaves only after success. After a failure the page stays with its banner, and what is still
   * unsaved can be sent by another click.
   */
  #save = async () => {
    if (await this.attempt(save, 'activityLogSettings save error')) this.goBack();
  };

  /**
   * Gives a waiting animation or a text while the value is missing, and otherwise the box or
   * nothing. Nothing appears when there are no meters and no order is stored. It asks for the
   * stored value, not the current one: without meters, stored true and current false still keep
   * the box, so the end of the order can be saved or taken back.
   */
  #monthlyMail() {
    const isOn = tracker.getCurrent('monthlyMail');
    // Compared with undefined because false is an answer too, namely that no e-mail is ordered.
    if (isOn === undefined) {
      return this.state.isMonthlyMailUnknown ? (
        <ListItemInfo>{coreLocalise('SettingsMonthlyEmailUnknown')}</ListItemInfo>
      ) : (
        <ListItemPendingAnimation />
      );
    }
    // One that is ordered already can be ended.
    if (energySubscriptions().length === 0 && !tracker.getDefault('monthlyMail')) return null;
    return (
      <CheckBox
        id="utility"
        label={coreLocalise('SettingsMonthlyEmail')}
        checked={isOn}
        onChange={({ checked }) => this.#change({ monthlyMail: checked })}
      />
    );
  }

  override render() {
    const { hasUnit, owner, isMember, pending, hasFailed } = this.state;
    // Inside `render` this hides the module's `save`. The form and the leave button both go
    // through `#save`, so either way the page is left only after success.
    const save = () => void this.#save();
    return (
      <>
        <PageHeader title={coreLocalise('SettingsDeviceLoggingTag')}>
          <LeaveButton isUnsaved={tracker.hasChanges} pending={pending} onSave={save} onLeave={this.#leave} />
        </PageHeader>
        <InputForm
          saveText={coreLocalise('SettingsSaveChanges')}
          disabled={!tracker.hasChanges}
          pending={pending}
          pendingTag="SavingChangesPendingModal"
          onSave={save}
        >
          <MainContentFrame>
            <SectionHeaderLarge>{coreLocalise('SettingsDeviceLoggingTitle')}</SectionHeaderLarge>
            <ListItemInfo>{coreLocalise('SettingsDeviceLoggingText')}</ListItemInfo>
            <ListItemAnchor title={coreLocalise('SettingsPolicyLink')} opens="browser" onClick={openPolicy} />
            {hasUnit && (
              <SwitchSelectBox
                value="activityLogEnabled"
                label={coreLocalise('SettingsEnableLogging')}
                checked={tracker.getCurrent('activityLog')}
                onChange={({ status }) => this.#change({ activityLog: status })}
              />
            )}

            <SectionHeaderLarge>{coreLocalise('SettingsGeneralDeviceTitle')}</SectionHeaderLarge>
            <DataDeletion data="general" tag="SettingsDeleteGeneralDataText" />

            <SectionHeaderLarge>{coreLocalise('SettingsEnergyDataTitle')}</SectionHeaderLarge>
            {this.#monthlyMail()}
            <EnergyMail />
            <DataDeletion data="energy" tag="SettingsDeleteEnergyDataText" />

            <SectionHeaderLarge>{coreLocalise('SettingsImageDataTitle')}</SectionHeaderLarge>
            <DataDeletion data="image" tag="SettingsImageDataText" />

            {isMember && (
              <>
                <SectionHeaderLarge>{coreLocalise('SettingsMemberDataTitle')}</SectionHeaderLarge>
                <ListItemMain title={coreLocalise('SettingsMemberDataText')}>
                  <DeleteDataButton data="member" text="SettingsDeleteMember" />
                  {owner && <DeleteDataButton data="members" text="SettingsDeleteMembers" />}
                </ListItemMain>
              </>
            )}
            {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </MainContentFrame>
        </InputForm>
      </>
    );
  }
}

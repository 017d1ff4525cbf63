/*
 * Lets the user switch the recording of activities, order a monthly energy mail, have the energy
 * history sent at once, and delete recorded data by kind. The two switches are edited in a tracker
 * outside the page and reach the server when the user saves. Deletions and the one-time mail act
 * at once, the deletions after a question. The stores supply the central unit, the user's role and
 * the membership, while the state of the monthly mail is asked from the server after mounting.
 * Request failures are kept in the page's state, which decides where they are shown.
 */
import { uniq } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deleteAllMemberPresenceData, deleteHomePresenceData } from '../data/transport/accountOperations.ts';
import {
  createSubscription,
  deleteAllActivitiesData,
  deleteAllHEMData,
  deleteMultipleImages,
  deleteSubscription,
  extractOnetimeData,
  retrieveSubscription,
} from '../data/transport/dataOperations.ts';
import { retryOnce } from '../data/transport/retryOnce.ts';
import { saveConfig } from '../data/transport/shcCommands.ts';
import { homeMemberModel } from '../household/homeMemberModel.ts';
import { log } from '../log/log.ts';
import { getDefaultReportForDevice } from '../plugins/deviceReports.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { CheckBox } from '../ui/choices/checkBox.tsx';
import { SwitchSelectBox } from '../ui/choices/switchSelectBox.tsx';
import { BlockingModal } from '../ui/dialogs/blockingModal.tsx';
import { DeleteDeviceModal } from '../ui/dialogs/deleteDeviceModal.tsx';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { UnsavedChangesModal } from '../ui/dialogs/unsavedChangesModal.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import {
  ActionListItem,
  ListItemAnchor,
  ListItemInfo,
  ListItemMain,
  ListItemPendingAnimation,
} from '../ui/lists/listItems.tsx';
import { SectionHeaderLarge } from '../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SuccessTick } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';

/** What can be deleted, each with its request. */
const deletions = {
  general: deleteAllActivitiesData,
  energy: deleteAllHEMData,
  image: () => deleteMultipleImages(),
  member: deleteAllMemberPresenceData,
  members: deleteHomePresenceData,
};

/**
 * `pending` and `hasFailed` serve both saving and deleting. `deleting` tells the two apart when a
 * failure is shown.
 */
interface State {
  /** There is a central unit whose recording can be switched. */
  hasUnit: boolean;
  /**
   * Adds the button that deletes the presence data of the whole home.
   */
  owner: boolean;
  /** The user belongs to the household. */
  isMember: boolean;
  /**
   * Set when the subscriptions could not be read, so that a message replaces the waiting
   * animation.
   */
  isMonthlyMailUnknown: boolean;
  /**
   * The kind that the user is asked about. It stays set during the request and after a failure, so
   * the question can come back with the error.
   */
  deleting?: keyof typeof deletions;
  /**
   * Absent before the first request and after the success message is closed. 'failed' stays until
   * the next try.
   */
  mail?: 'sending' | 'sent' | 'failed';
  pending: boolean;
  /**
   * The question about unsaved changes is open.
   */
  isLeaving: boolean;
  hasFailed: boolean;
}

/** `energyData`: it comes by e-mail every month. Missing until the server has told. */
const tracker = new ChangeTracker<{ activityLog: boolean; energyData?: boolean }>({ activityLog: false });

/**
 * Several devices can share one report, so names are made unique: two meters with the same
 * subscription give one entry. Devices without a default report, or whose report names no
 * subscription, drop out. An empty result hides the button for the one-time mail.
 */
const energySubscriptions = (): string[] =>
  uniq(
    entityCache.devices
      .getAll()
      .map((device) => getDefaultReportForDevice(device)?.DataSource?.SubscriptionName)
      .filter((name) => name !== undefined),
  );

const openPolicy = (): void =>
  platformAdapter.open(
    staticConfig.paths.dataPolicyUrl.replace('{lang}', languageService.getCurrentLanguage()),
  );

/**
 * Ordering hands over the names of the subscriptions found on the devices. Ending needs just the
 * type.
 */
const setMonthlyMail = (isOn: boolean): Promise<unknown> =>
  retryOnce(isOn ? createSubscription('utility', energySubscriptions()) : deleteSubscription('utility'));

/**
 * The two settings go out one after the other, and a rejection of the first keeps the second from
 * being sent. The values are compared with `undefined` because `false` is a real choice here: it
 * switches the recording or the mail off, and a plain truth test would skip that request.
 */
async function save(): Promise<void> {
  await tracker.send(
    ({ activityLog }) => activityLog !== undefined && saveConfig({ activityLogEnabled: activityLog }),
    'activityLog',
  );
  await tracker.send(
    ({ energyData }) => energyData !== undefined && setMonthlyMail(energyData),
    'energyData',
  );
}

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
      isLeaving: false,
      hasFailed: false,
    };
    this.connect('shc', ({ device }) => {
      // Runs with the store's state, so a change made elsewhere reaches the tracker. Without a
      // unit the recording counts as off, and `hasUnit` hides its switch.
      tracker.follow({ activityLog: Boolean(device?.config.activityLogEnabled) });
      return { hasUnit: Boolean(device) };
    });
    this.connect('user', ({ owner }) => ({ owner }));
    // The store's own value is not used. The connection is there to ask the model again when the
    // members change.
    this.connect('members', () => ({ isMember: homeMemberModel.self !== undefined }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    void this.#load();
  }

  async #load(): Promise<void> {
    try {
      const subscriptions = await this.watch(retrieveSubscription());
      // The type is compared without regard to case. A list without such a subscription gives
      // `false`, which is an answer, unlike the `undefined` that stands for not yet known.
      const energyData = subscriptions.some(({ type }) => type.toLowerCase() === 'utility');
      tracker.follow({ energyData });
      this.setState({ isMonthlyMailUnknown: false });
    } catch (error) {
      // Once the page is gone there is nobody to tell, so neither the log nor the state is
      // touched.
      if (!this.componentIsMounted()) return;
      log.warn('The subscriptions of energy data cannot be read', error);
      this.setState({ isMonthlyMailUnknown: true });
    }
  }

  /**
   * The value is written straight into the tracker, which React does not watch. Without
   * `forceUpdate` the switch and the save button would keep their old look.
   */
  #change = (change: Partial<typeof tracker.currentValue>) => {
    Object.assign(tracker.currentValue, change);
    this.forceUpdate();
  };

  /**
   * Leaves at once when nothing was changed, otherwise it asks first. The cancel button and the
   * back key both come here.
   */
  #cancel = () => {
    if (tracker.hasChanges) this.setState({ isLeaving: true });
    else this.goBack();
  };

  #discard = () => {
    // The tracker belongs to the module and outlives the page, so discarded entries have to be
    // reset before leaving.
    tracker.resetAll();
    this.goBack();
  };

  #save = async () => {
    // `isLeaving` is cleared as well, because saving can also start from the question about
    // unsaved changes.
    this.setState({ pending: true, isLeaving: false, hasFailed: false });
    try {
      await this.watch(save());
      // `pending` stays true after success: the page is being left, and the form should not take
      // another save meanwhile.
      this.goBack();
    } catch (error) {
      if (!this.componentIsMounted()) return;
      log.warn('activityLogSettings save error', error);
      this.setState({ pending: false, hasFailed: true });
    }
  };

  /**
   * The question is shown while `deleting` is set and `pending` is not. So it hides when the
   * request starts, and after a failure it comes back by itself with the error text in place of
   * the warning. From there the user can try again or cancel. Success clears `deleting` and closes
   * it for good.
   */
  #delete = async () => {
    this.setState({ pending: true, hasFailed: false });
    try {
      // `deleting` is set here, since this is called from the question, which shows for a chosen
      // kind.
      await this.watch(deletions[this.state.deleting!]());
      this.setState({ pending: false, deleting: undefined });
    } catch (error) {
      if (!this.componentIsMounted()) return;
      log.warn('activityLogSettings deleteData error', error);
      this.setState({ pending: false, hasFailed: true });
    }
  };

  /** One after the other: the server puts a whole history together for each. */
  #sendMail = async () => {
    this.setState({ mail: 'sending' });
    try {
      // The names are read when sending starts. With three names and a failure at the second, the
      // first has been requested, the third is not tried, and the next try begins with the first
      // again.
      for (const name of energySubscriptions())
        await this.watch(extractOnetimeData('utility', name.toLowerCase()));
      this.setState({ mail: 'sent' });
    } catch (error) {
      if (!this.componentIsMounted()) return;
      log.error('extractOnetimeData error', error);
      this.setState({ mail: 'failed' });
    }
  };

  /**
   * The button just opens the question. An earlier failure is cleared, or the question would open
   * with the error text.
   */
  #deleteButton(deleting: keyof typeof deletions, text = 'SettingsDeleteData', name?: string) {
    const ask = () => this.setState({ deleting, hasFailed: false });
    return (
      <button type="button" className="button_square negative" aria-label={name} onClick={ask}>
        {coreLocalise(text)}
      </button>
    );
  }

  /** What is deleted stands above the button, and in its name. */
  #deletion(deleting: keyof typeof deletions, tag: string) {
    const title = coreLocalise(tag);
    // Several buttons carry the same visible words. The name for screen readers adds the title, so
    // that they can be told apart.
    const name = `${coreLocalise('SettingsDeleteData')}: ${title}`;
    return (
      <ListItemMain title={title}>{this.#deleteButton(deleting, 'SettingsDeleteData', name)}</ListItemMain>
    );
  }

  #monthlyMail() {
    const isOn = tracker.getCurrent('energyData');
    // Not yet known is different from off: a check box drawn now would show a state that the
    // server has not confirmed. The animation runs until #load has an answer or has failed.
    if (isOn === undefined) {
      return this.state.isMonthlyMailUnknown ? (
        <ListItemInfo>{coreLocalise('SettingsMonthlyEmailUnknown')}</ListItemInfo>
      ) : (
        <ListItemPendingAnimation />
      );
    }
    // One that is ordered already can be ended.
    if (energySubscriptions().length === 0 && !tracker.getDefault('energyData')) return null;
    // Without any subscription name the box still appears if the mail was on by default. The
    // default is asked, not the current value, so the box does not vanish when the user unticks
    // it.
    return (
      <CheckBox
        id="utility"
        label={coreLocalise('SettingsMonthlyEmail')}
        checked={isOn}
        onChange={({ checked }) => this.#change({ energyData: checked })}
      />
    );
  }

  /**
   * The dialogs hang on separate parts of the state: `deleting`, `mail` and `isLeaving`. The back
   * key gets #cancel while there are changes and no request is pending, and `false` otherwise.
   */
  #modals() {
    const { deleting, mail, pending, isLeaving, hasFailed } = this.state;
    // Closing the success message and pressing its button both end here, which puts the mail back
    // to its first state.
    const forgetMail = () => this.setState({ mail: undefined });
    return (
      <>
        <DeleteDeviceModal
          show={Boolean(deleting) && !pending}
          customText={{
            title: coreLocalise('SettingsDeleteTitle'),
            body: coreLocalise(hasFailed ? 'AccountErrorTag' : 'SettingsDeleteMessage'),
            proceed: coreLocalise('SettingsDeleteData'),
            cancel: coreLocalise('CancelTag'),
          }}
          onDelete={() => void this.#delete()}
          onCancel={() => this.setState({ deleting: undefined, hasFailed: false })}
        />
        <BlockingModal
          show={mail === 'sending'}
          title={coreLocalise('SettingsSendingEmailTitle')}
          description={coreLocalise('SettingsSendingEmailBody')}
        />
        <KitModal show={mail === 'sent'} backdrop="static" onHide={forgetMail}>
          <KitModal.Header>
            <SuccessTick />
            <KitModal.Title>{coreLocalise('SettingsEmailSentTitle')}</KitModal.Title>
          </KitModal.Header>
          <KitModal.Body>
            <p>{coreLocalise('SettingsEmailSentBody')}</p>
          </KitModal.Body>
          <KitModal.Footer>
            <button type="button" className="button_square positive" onClick={forgetMail}>
              {coreLocalise('OkTag')}
            </button>
          </KitModal.Footer>
        </KitModal>
        <UnsavedChangesModal
          show={isLeaving}
          onClose={() => this.setState({ isLeaving: false })}
          onSave={() => void this.#save()}
          onDiscard={this.#discard}
          onBackKey={tracker.hasChanges && !pending && this.#cancel}
        />
      </>
    );
  }

  /**
   * A failed save is shown as a banner at the end of the form. A failed deletion still has
   * `deleting` set, so its error stands in the question and not in the banner. The failure of the
   * one-time mail has a banner of its own beside its button.
   */
  override render() {
    const { hasUnit, owner, isMember, deleting, mail, pending, hasFailed } = this.state;
    return (
      <>
        <PageHeader title={coreLocalise('SettingsDeviceLoggingTag')}>
          <SvgButton icon="cancel" alt="SvgAlt_ButtonCancel" onClick={this.#cancel} />
        </PageHeader>
        <InputForm
          saveText={coreLocalise('SettingsSaveChanges')}
          disabled={!tracker.hasChanges}
          pending={pending}
          onSave={() => void this.#save()}
        >
          <MainContentFrame>
            <SectionHeaderLarge>{coreLocalise('SettingsDeviceLoggingTitle')}</SectionHeaderLarge>
            <ListItemInfo>{coreLocalise('SettingsDeviceLoggingText')}</ListItemInfo>
            <ListItemAnchor title={coreLocalise('SettingsPolicyLink')} onClick={openPolicy} />
            {hasUnit && (
              <SwitchSelectBox
                value="activityLogEnabled"
                label={coreLocalise('SettingsEnableLogging')}
                checked={tracker.getCurrent('activityLog')}
                onChange={({ status }) => this.#change({ activityLog: status })}
              />
            )}

            <SectionHeaderLarge>{coreLocalise('SettingsGeneralDeviceTitle')}</SectionHeaderLarge>
            {this.#deletion('general', 'SettingsDeleteGeneralDataText')}

            <SectionHeaderLarge>{coreLocalise('SettingsEnergyDataTitle')}</SectionHeaderLarge>
            {this.#monthlyMail()}
            {energySubscriptions().length > 0 && (
              <ActionListItem
                title={coreLocalise('SettingsEnergyDataText')}
                buttonText={coreLocalise('SettingsSendDataMail')}
                onClick={() => void this.#sendMail()}
              />
            )}
            {mail === 'failed' && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
            {this.#deletion('energy', 'SettingsDeleteEnergyDataText')}

            <SectionHeaderLarge>{coreLocalise('SettingsImageDataTitle')}</SectionHeaderLarge>
            {this.#deletion('image', 'SettingsImageDataText')}

            {isMember && (
              <>
                <SectionHeaderLarge>{coreLocalise('SettingsMemberDataTitle')}</SectionHeaderLarge>
                <ListItemMain title={coreLocalise('SettingsMemberDataText')}>
                  {this.#deleteButton('member', 'SettingsDeleteMember')}
                  {owner && this.#deleteButton('members', 'SettingsDeleteMembers')}
                </ListItemMain>
              </>
            )}
            {hasFailed && !deleting && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </MainContentFrame>
        </InputForm>
        {this.#modals()}
      </>
    );
  }
}

/*
 * Lets users edit their own record and consents, change the password, drop the link to the web
 * shop, leave the home or delete the account. The user comes from a store and the partners from a
 * request, and what is entered is kept in a tracker outside the page. That way it survives the
 * trip to the page where the language is chosen, and the constructor picks up that choice on
 * return. Saving sends the record and the consents side by side, and the page is left when both
 * have succeeded. Saving, leaving the home and deleting the account share one method that shows
 * progress and failure.
 */
import type { ReactNode } from 'react';
import { validateEmail } from '../data/domain/validationHelpers.ts';
import { clearAppData } from '../data/storage/storageReset.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { deleteStoreAccount, resendConfirmationEmail } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import type { User } from '../records/records.ts';
import { redirectToChangePassword } from '../signIn/accountRedirects.ts';
import { deleteUser, deleteUserFromShc, saveUser } from '../signIn/userHelpers.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../ui/choices/childPanelSelector.tsx';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { SwitchSelectBox } from '../ui/choices/switchSelectBox.tsx';
import { DeleteDeviceModal } from '../ui/dialogs/deleteDeviceModal.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { UnsavedChangesModal } from '../ui/dialogs/unsavedChangesModal.tsx';
import { CountryCode } from '../ui/fields/countryCode.tsx';
import { InputField, type InputFieldProps } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { ActionListItem, ListItemInfo, ListItemMain } from '../ui/lists/listItems.tsx';
import { SectionHeaderMain, SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { type OwnAccountValues, userWith, valuesOf } from './ownAccount.ts';
import { PartnerOptinList } from './partnerOptinList.tsx';
import { getPartners, type Partner, putOptins } from './partnerOptins.ts';
import { refreshUsersFor } from './usersRefresh.ts';

interface State {
  /**
   * Nothing is drawn until the store has a user.
   */
  user?: User;
  owner: boolean;
  /**
   * At least one relationship is known, so there is something to leave.
   */
  hasRelationship: boolean;
  /**
   * Kept here and not worked out while drawing, so that a half-typed address is not marked at
   * once. Leaving the field or saving judges it, and typing can just lift the mark.
   */
  isEmailValid: boolean;
  /** Absent while they are loaded. */
  partners?: Partner[];
  /**
   * Both the text of the running work and the sign that work is running.
   */
  pendingTag?: string;
  hasFailed: boolean;
  isMailSent: boolean;
  dialog?: 'leave' | 'deleteAccount' | 'leaveShc';
}

interface FormValues extends OwnAccountValues {
  /** Consents that the user has changed, by their id. */
  optins: Record<number, boolean>;
}

/**
 * The name under which the language choice is kept in the selection store. It is written by the
 * selector, read in the constructor and deleted in #leave.
 */
const languageChoice = 'EditOwnerUser';

const tracker = new ChangeTracker<FormValues>({
  firstName: '',
  lastName: '',
  email: '',
  mobileNumber: '',
  selectedCountryCode: '',
  language: '',
  dataChecked: false,
  optins: {},
});

/**
 * Any character that is not a digit makes a changed number wrong: '0171 23' fails because of the
 * space, '017123' passes, and so does an empty field. An untouched number is not judged.
 */
const isWrongNumber = (): boolean =>
  tracker.isChanged('mobileNumber') && /\D/.test(tracker.getCurrent('mobileNumber'));
/**
 * An address that was not touched is not judged, so it cannot block saving the other fields.
 */
const isWrongEmail = (): boolean => tracker.isChanged('email') && !validateEmail(tracker.getCurrent('email'));

/**
 * Partners without opt-ins add nothing to the list.
 */
const optinsOf = (partners: readonly Partner[]) => partners.flatMap(({ optins }) => optins ?? []);

interface QuestionProps {
  show: boolean;
  onDelete: () => void;
  onCancel: () => void;
}

const DeleteOwnerAccountModal = (props: QuestionProps) => (
  <DeleteDeviceModal
    {...props}
    customText={{
      title: coreLocalise('OwnerDeleteConfirmTitleTag'),
      body: coreLocalise('OwnerDeleteConfirmBodyTag'),
      proceed: coreLocalise('DeleteMyAccountTag'),
    }}
  />
);

const RemoveOwnerFromShcModal = (props: QuestionProps) => (
  <DeleteDeviceModal
    {...props}
    customText={{
      title: coreLocalise('OwnerRemoveConfirmTitleTag'),
      body: coreLocalise('OwnerRemoveConfirmBodyTag'),
      proceed: coreLocalise('RemoveMeFromThisShcTag'),
    }}
  />
);

/** The user's own account. */
export class EditOwnerUser extends StoreConnectedPage<{}, State> {
  /** As the server knows them. */
  #loadedPartners: Partner[] = [];

  constructor(props: {}) {
    super(props);
    this.state = {
      owner: false,
      hasRelationship: false,
      isEmailValid: true,
      hasFailed: false,
      isMailSent: false,
    };
    // This has to come before the language is read below: when the claim says so, remembered
    // choices are dropped, and they must not count as entries of the present account.
    if (tracker.claim(Credentials.accountName)) {
      for (const entry of [languageChoice, 'CountryCodes']) SelectionComponentStore.deleteComponent(entry);
    }
    // Read once, before the row writes back what it shows: only so is it a choice that the user has made.
    const language = SelectionComponentStore.getSelectedItem(languageChoice)?.selectedChildItem;
    // Coming back from the language page builds this page anew, so the choice is taken into the
    // tracker here.
    if (language) tracker.setChange('language', language);
    this.connect('user', ({ user, owner, relationships }) => {
      // The store can report again while the user is typing. The defaults follow the record just
      // as long as nothing has been changed, so entries and the values they are compared with stay
      // together.
      if (user && !tracker.hasChanges) this.#setDefaults(user);
      return { user, owner, hasRelationship: relationships.length > 0 };
    });
  }

  #setDefaults(user: User): void {
    const values = valuesOf(user);
    // The picker gives a user without a country that of the home, once.
    values.selectedCountryCode ||= tracker.getDefault('selectedCountryCode');
    // Sets defaults and not changes, so that filling the form does not enable the save button.
    tracker.setDefault(values);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    refreshUsersFor(this);
    void this.#loadPartners();
  }

  async #loadPartners(): Promise<void> {
    try {
      this.#loadedPartners = await this.watch(getPartners());
    } catch (error: any) {
      // A cancelled request ends here without drawing. Other failures go on below: the list is
      // then still empty, the waiting overlay goes away, and the form appears without the section
      // for consents.
      if (error?.canceled) return;
      log.warn('The partners could not be read', error);
    }
    // Consents changed before the page was rebuilt are laid over the loaded ones. `??` keeps a
    // `false` that the user has chosen: with 7 loaded as accepted and `{7: false}` in the tracker,
    // the box is shown without its tick.
    const changed = tracker.getCurrent('optins');
    const partners = this.#loadedPartners.map((partner) => ({
      ...partner,
      optins: partner.optins?.map((optin) => ({ ...optin, accepted: changed[optin.id] ?? optin.accepted })),
    }));
    this.setStateIfMounted({ partners });
  }

  /**
   * The tracker is not part of React's state, so the page has to be told to draw again.
   */
  #change<K extends keyof FormValues>(field: K, value: FormValues[K]): void {
    tracker.setChange(field, value);
    this.forceUpdate();
  }

  #onEmail = ({ value }: { value: string }) => {
    this.#change('email', value);
    // Takes the error away as soon as the address is right. A wrong one is not marked here but
    // when the field is left.
    if (validateEmail(value)) this.setState({ isEmailValid: true });
  };

  #onCountryCode = ({ code = '' }: { code?: string }) => {
    // The first code, given while there is none, becomes the default and does not count as a
    // change. A later one does. Otherwise just opening the page would enable saving and bring up
    // the question about unsaved changes.
    if (tracker.getCurrent('selectedCountryCode')) this.#change('selectedCountryCode', code);
    else {
      tracker.setDefault({ selectedCountryCode: code });
      this.forceUpdate();
    }
  };

  #onOptins = (partners: Partner[]) => {
    // Compared with what was loaded and not with the last state, so that ticking and unticking
    // leaves no change. With 5 loaded as not accepted, a tick gives `{5: true}` and a second tap
    // gives `{}`. A missing `accepted` counts as false on both sides, or an untouched opt-in would
    // look changed.
    const loaded = new Map(optinsOf(this.#loadedPartners).map(({ id, accepted = false }) => [id, accepted]));
    const changed = optinsOf(partners).filter(({ id, accepted = false }) => accepted !== loaded.get(id));
    tracker.setChange(
      'optins',
      Object.fromEntries(changed.map(({ id, accepted = false }) => [id, accepted])),
    );
    this.setState({ partners });
  };

  /**
   * The way out after a save as well as after discarding. The language has to go from the
   * selection store too, or the next visit would read it as a new choice.
   */
  #leave = () => {
    tracker.resetAll();
    SelectionComponentStore.deleteComponent(languageChoice);
    this.goBackTo('/users');
  };

  /** Shows that the work is under way, and tells when it has failed. */
  async #run(pendingTag: string, work: () => Promise<boolean>): Promise<boolean> {
    // The question that started the work closes, and the form turns to pending.
    this.setState({ pendingTag, hasFailed: false, dialog: undefined });
    // `work` has to answer false when it fails: a rejection would pass through here and leave the
    // form pending.
    const hasSucceeded = await work();
    if (!hasSucceeded) this.setStateIfMounted({ pendingTag: undefined, hasFailed: true });
    // After success the pending state stays, since the callers go on to leave the page or log out.
    return hasSucceeded;
  }

  async #saveRecord(user: User): Promise<boolean> {
    // Remembered before the request. If another session has begun by the time it is done, the
    // result belongs to the earlier one and must not reach the tracker or the store.
    const { session } = Credentials;
    const changed = userWith(user, tracker);
    // Asked before `setDefault` below makes the new address the default.
    const hasNewAddress = tracker.isChanged('email');
    // The consents are left out because they travel in their own request. If that one fails, they
    // are still in the tracker as unsaved.
    const { optins: _unsaved, ...saved } = tracker.currentValue;
    if (!(await saveUser(changed))) return false;
    if (session !== Credentials.session) return false;
    // What was saved becomes the new default at once, even if the consents fail meanwhile. This
    // comes before the store is told, because the store's listener in the constructor looks at
    // whether the tracker has changes.
    tracker.setDefault(saved);
    systemActions.setUser(changed);
    // Whether it is confirmed only the server knows.
    if (hasNewAddress) systemActions.updateUserInfos();
    return true;
  }

  async #saveOptins(): Promise<boolean> {
    // Nothing to send counts as success, otherwise #save would report a failure.
    if (!tracker.isChanged('optins')) return true;
    try {
      await putOptins(this.state.partners ?? []);
      return true;
    } catch (error) {
      log.warn('The consents were not saved', error);
      return false;
    }
  }

  #save = async () => {
    // The focus is set in the callback, after drawing, because a field gets its error mark in that
    // same update.
    this.setState({ dialog: undefined, isEmailValid: !isWrongEmail() }, () => {
      // The button stands far below the fields.
      document.querySelector<HTMLElement>('.input.error')?.focus();
    });
    const { user } = this.state;
    // The form stays open with the faulty field marked, and no request goes out.
    if (!user || isWrongNumber() || isWrongEmail()) return;
    const isSaved = await this.#run('SavingChangesPendingModal', async () => {
      // Both start at once and both are waited for. #saveOptins turns its failures into `false`,
      // so one failure does not hide how the other ended.
      const results = await Promise.all([this.#saveOptins(), this.#saveRecord(user)]);
      return results.every(Boolean);
    });
    // The user may have left during the request. Going to '/users' then would pull them away from
    // where they are.
    if (isSaved && this.mounted) this.#leave();
  };

  #deleteAccount = async () => {
    // The server comes first: if the account cannot be deleted, the local data and the login stay
    // as they are.
    if (!(await this.#run('DeletingOwnerUserTag', deleteUser))) {
      log.error('user can not be removed from SHC!');
      return;
    }
    try {
      await clearAppData({ clearAllAndHash: true });
    } finally {
      // Logs out even when clearing the local data fails, because the account no longer exists by
      // then.
      actions.logout();
    }
  };

  #leaveShc = async () => {
    // After a failure the user stays logged in, and #run has already shown the error.
    if (await this.#run('LeavingShcTag', deleteUserFromShc)) actions.logout();
  };

  #removeShopLink = async () => {
    this.setState({ hasFailed: false });
    try {
      // This acts at once and does not wait for the save button. Other entries in the form stay
      // unsaved.
      await this.watch(deleteStoreAccount());
      log.info('User store account name deleted!');
      // The next save would bring it back.
      const { storeAccountName: _deleted, ...data } = this.state.user?.data ?? {};
      systemActions.setUser({ ...this.state.user!, data });
    } catch (error: any) {
      if (error?.canceled) return;
      log.error('deleteStoreAccount error', error);
      this.setStateIfMounted({ hasFailed: true });
    }
  };

  #resendMail = async () => {
    this.setState({ hasFailed: false });
    try {
      await this.watch(resendConfirmationEmail());
      // Replaces the button by the notice for the rest of this visit.
      this.setState({ isMailSent: true });
    } catch (error: any) {
      if (error?.canceled) return;
      log.warn('The confirmation mail was not sent', error);
      this.setStateIfMounted({ hasFailed: true });
    }
  };

  /**
   * `more` is spread last, so a field can replace the standard handler. The address does so, to
   * lift its error mark while typing.
   */
  #field(field: 'firstName' | 'lastName' | 'email' | 'mobileNumber', label: string, more: InputFieldProps) {
    return (
      <InputField
        labelHtml={coreLocalise(label)}
        inputValue={tracker.getCurrent(field)}
        ignoreLocalization
        onChange={({ value }) => this.#change(field, value)}
        {...more}
      />
    );
  }

  #contact(): ReactNode {
    // A missing confirmation flag counts as not confirmed, so the mail is offered then too. The
    // status area is drawn even when empty, so that screen readers can announce the notice when it
    // appears in it.
    const { user, isEmailValid, isMailSent } = this.state;
    return (
      <>
        {this.#field('firstName', 'FirstNameTag', { placeholderText: coreLocalise('DefaultFirstNameTag') })}
        {this.#field('lastName', 'LastNameTag', { placeholderText: coreLocalise('DefaultLastNameTag') })}
        {this.#field('email', 'EmailTag', {
          inputType: 'email',
          placeholderText: coreLocalise('DefaultEmailAddressTag'),
          hasError: !isEmailValid,
          errorMessage: coreLocalise('EmailIsNotValidTag'),
          onChange: this.#onEmail,
          // Judged on leaving the field, when the address can be taken as finished.
          onBlur: () => this.setState({ isEmailValid: !isWrongEmail() }),
        })}
        {!user?.data?.isEmailConfirmed && !isMailSent && (
          <ActionListItem
            description={coreLocalise('ResendEmailButtonText')}
            buttonText={coreLocalise('ResendEmailButtonTag')}
            onClick={() => void this.#resendMail()}
          />
        )}
        <div role="status">
          {isMailSent && <ListItemInfo>{coreLocalise('EmailIsOnItsWayTag')}</ListItemInfo>}
        </div>
        <SectionHeaderSmall>{coreLocalise('SelectCountryCode')}</SectionHeaderSmall>
        <CountryCode code={tracker.getCurrent('selectedCountryCode')} onChange={this.#onCountryCode} />
        {this.#field('mobileNumber', 'MobileNumberTag', {
          inputType: 'tel',
          placeholderText: coreLocalise('DefaultMobileNumberTag'),
          hasError: isWrongNumber(),
          errorMessage: coreLocalise('MobileNumberIsNotValidTag'),
        })}
      </>
    );
  }

  #languages(): ReactNode {
    // The languages become children of one made-up parent with the id '1', which `selectedItem`
    // has to match. No handler is passed: the choice comes back through the selection store.
    const children = languageService.languages.map(({ Code, Name }) => ({ id: Code, label: Name }));
    return (
      <>
        <SectionHeaderMain>{coreLocalise('CommunicationLanguageTag')}</SectionHeaderMain>
        <ListItemInfo>{coreLocalise('CommunicationLanguageDescTag')}</ListItemInfo>
        <ChildPanelSelector
          componentName={languageChoice}
          items={[{ id: '1', label: coreLocalise('LanguagesTag'), children }]}
          isVirtualParent
          selectedItem="1"
          selectedChildItem={tracker.getCurrent('language')}
          backPageTitle={coreLocalise('CommunicationLanguageTag2')}
          itemPageTitle={coreLocalise('CommunicationLanguagesTag')}
          hideSectionHeader
          hideCollapsible
          hideChildArrow
          hideChildItemIcon
          editScrollTop
        />
      </>
    );
  }

  #shopLink(): ReactNode {
    // An empty name counts as not linked. The switch is fixed at on and goes away once the store
    // has the user without the name.
    const isLinked = Boolean(this.state.user?.data?.storeAccountName);
    return (
      <>
        <SectionHeaderMain>{coreLocalise('WebshopLinkTag')}</SectionHeaderMain>
        <ListItemInfo>
          {coreLocalise(isLinked ? 'ExistWebshopLinkDesc' : 'NonexistentWebshopLinkDesc')}
        </ListItemInfo>
        {isLinked && (
          <SwitchSelectBox
            value="webShop"
            label={coreLocalise('WebShopToogleTag')}
            checked
            onChange={() => void this.#removeShopLink()}
          />
        )}
      </>
    );
  }

  #leaveButton(): ReactNode {
    const { owner, hasRelationship } = this.state;
    // Owners do not get this button, nor do users without a relationship, who have no home to
    // leave.
    if (owner || !hasRelationship) return null;
    return (
      <button
        type="button"
        className="button_square negative"
        onClick={() => this.setState({ dialog: 'leaveShc' })}
      >
        {coreLocalise('RemoveMeFromThisShcTag')}
      </button>
    );
  }

  override render() {
    const { user, partners, pendingTag, hasFailed, dialog } = this.state;
    if (!user) return null;
    // Waits for the partners, because the consents are laid over them once, when they arrive. An
    // empty list ends the waiting too.
    if (!partners) return <PendingOverlay showOverlay pendingText="Loading" />;
    const closeDialog = () => this.setState({ dialog: undefined });
    // Shared by the save button and the question about unsaved changes. That question opens from
    // the cancel icon if something was changed; otherwise the icon leaves at once.
    const save = () => void this.#save();
    return (
      <InputForm
        saveText={coreLocalise('SaveButtonTag')}
        disabled={!tracker.hasChanges}
        pending={Boolean(pendingTag)}
        pendingTag={pendingTag}
        intermediate={this.#leaveButton()}
        deleteText={coreLocalise('DeleteMyAccountTag')}
        onSave={save}
        onDelete={() => this.setState({ dialog: 'deleteAccount' })}
      >
        <PageHeader title={coreLocalise('OwnerTag')}>
          <SvgButton
            icon="cancel"
            alt="SvgAlt_ButtonCancel"
            onClick={() => (tracker.hasChanges ? this.setState({ dialog: 'leave' }) : this.#leave())}
          />
        </PageHeader>
        <MainContentFrame>
          {this.#contact()}
          <ListItemMain title={coreLocalise('UserNameTag')}>
            <p>{user.accountName}</p>
            <button
              type="button"
              className="button_square positive secondary"
              onClick={() => void redirectToChangePassword()}
            >
              {coreLocalise('ChangeYourPasswordTag')}
            </button>
          </ListItemMain>
          {this.#languages()}
          {this.#shopLink()}
          {partners.length > 0 && (
            <>
              <SectionHeaderMain>{coreLocalise('OptInHeaderTag')}</SectionHeaderMain>
              <PartnerOptinList partners={partners} onChange={this.#onOptins} />
            </>
          )}
          {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </MainContentFrame>
        <UnsavedChangesModal
          show={dialog === 'leave'}
          onClose={closeDialog}
          onSave={save}
          onDiscard={this.#leave}
        />
        <DeleteOwnerAccountModal
          show={dialog === 'deleteAccount'}
          onDelete={() => void this.#deleteAccount()}
          onCancel={closeDialog}
        />
        <RemoveOwnerFromShcModal
          show={dialog === 'leaveShc'}
          onDelete={() => void this.#leaveShc()}
          onCancel={closeDialog}
        />
      </InputForm>
    );
  }
}

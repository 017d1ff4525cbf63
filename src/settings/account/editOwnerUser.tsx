/*
 * Shows the user's own account and lets them edit it, sign out of the home or delete the account.
 * Typed values are kept in the shared tracker rather than in React state, so they outlast the
 * page; the state holds the user record, the partners and what is under way. Records from the user
 * store flow into the tracker, the fields and the Save button are drawn from it, and saveForm
 * sends the result. Leaving after a save or a discard resets the tracker, whereas a failed save
 * leaves it as it is.
 */
import type { ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { clearAppData } from '../../data/domain/storageReset.ts';
import { validateEmail } from '../../data/domain/validationHelpers.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { resendConfirmationEmail } from '../../data/transport/accountOperations.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { log } from '../../log/log.ts';
import type { User } from '../../records/records.ts';
import { redirectToChangePassword } from '../../signIn/accountRedirects.ts';
import { removeUser, deleteUserFromShc } from '../../signIn/userHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { CountryCode } from '../../ui/fields/countryCode.tsx';
import { InputField, type InputFieldProps } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import {
  ActionListItem,
  ListItemInfo,
  ListItemMain,
  ListItemPendingAnimation,
} from '../../ui/lists/listItems.tsx';
import { SectionHeaderMain, SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { oneAtATime } from '../../ui/oneAtATime.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { refreshUsersFor } from '../people/usersRefresh.ts';
import { removeShopLink } from './ownAccount.ts';
import {
  type FormValues,
  isWrongEmail,
  isWrongNumber,
  noteOptins,
  saveForm,
  takeRecord,
  tracker,
  withChangedOptins,
} from './ownAccountForm.ts';
import {
  DeleteOwnerAccountModal,
  mailLanguageEntry,
  MailLanguageChoice,
  RemoveOwnerFromShcModal,
  ShopLink,
} from './ownAccountParts.tsx';
import { PartnerOptinList } from './partnerOptinList.tsx';
import { loadPartners, type Partner } from './partnerOptins.ts';

interface State {
  user?: User;
  owner: boolean;
  hasRelationship: boolean;
  /**
   * Kept in the state, unlike the check of the mobile number, so that a half-typed address is not
   * marked wrong before the field is left or Save is pressed.
   */
  isEmailValid: boolean;
  /** Absent while they are loaded. */
  partners?: Partner[];
  /**
   * Set when loading failed and there is no earlier list; `partners` is then an empty list rather
   * than absent.
   */
  arePartnersUnknown: boolean;
  /**
   * Stays true after a successful deletion or departure, because signing out follows.
   */
  pending: boolean;
  /** Says what is under way. */
  pendingTag?: TextTag;
  hasFailed: boolean;
  isMailSent: boolean;
  dialog?: 'deleteAccount' | 'leaveShc';
}

/** What was typed before stays. */
const Unknown = ({ onLeave }: { onLeave: () => void }) => (
  <>
    <PageHeader title={coreLocalise('OwnerTag')}>
      <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={onLeave} />
    </PageHeader>
    <MainContentPendingAnimation />
  </>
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
      arePartnersUnknown: false,
      pending: false,
      hasFailed: false,
      isMailSent: false,
    };
    // This has to come before the language is read below: a remembered choice that should be
    // dropped would otherwise be entered as a change.
    if (tracker.claim(Credentials.accountName)) {
      for (const entry of [mailLanguageEntry, 'CountryCodes']) SelectionComponentStore.deleteComponent(entry);
    }
    // The language is chosen on another page and comes back through the selection store. Entering
    // it as a change is what enables Save after the return.
    const language = SelectionComponentStore.getChosen(mailLanguageEntry);
    if (language) tracker.setChange('language', language);
    // Each record from the store also refreshes the tracker's stored values. While there is no
    // user the tracker is left alone, so typed values survive the gap.
    this.connect('user', ({ user, owner, relationships }) => {
      if (user) takeRecord(user);
      return { user, owner, hasRelationship: relationships.length > 0 };
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    refreshUsersFor(this);
    void this.#loadPartners();
  }

  /**
   * Loads the consents apart from the account, so the fields can be used meanwhile. A failure is
   * caught here and does not block saving the rest.
   */
  async #loadPartners(): Promise<void> {
    let arePartnersUnknown = false;
    try {
      this.#loadedPartners = await this.whileHere(loadPartners());
    } catch (error) {
      log.warn('The partners could not be read', error);
      arePartnersUnknown = this.#loadedPartners.length === 0;
    }
    // The page shows the loaded consents with the user's unsaved ticks laid over them, while
    // #loadedPartners remains the basis for telling what was changed.
    this.setState({ partners: withChangedOptins(this.#loadedPartners), arePartnersUnknown });
  }

  /**
   * The tracker is not React state, so without forceUpdate neither the field nor the Save button
   * would show the change.
   */
  #change<K extends keyof FormValues>(field: K, value: FormValues[K]): void {
    tracker.setChange(field, value);
    this.forceUpdate();
  }

  #onEmail = ({ value }: { value: string }) => {
    this.#change('email', value);
    if (validateEmail(value)) this.setState({ isEmailValid: true });
  };

  /**
   * With no country so far, the code is the picker's proposal and becomes a stored value: from ''
   * to '49' leaves Save disabled. With a country present, as from '49' to '44', it is a change by
   * the user.
   */
  #onCountryCode = ({ code = '' }: { code?: string }) => {
    if (tracker.getCurrent('selectedCountryCode')) this.#change('selectedCountryCode', code);
    else {
      tracker.setStored({ selectedCountryCode: code });
      this.forceUpdate();
    }
  };

  /**
   * Compares with the list as loaded, not with the one last shown, so a tick that is set and taken
   * back is judged against the server's state.
   */
  #onOptins = (partners: Partner[]) => {
    noteOptins(this.#loadedPartners, partners);
    this.setState({ partners });
  };

  /**
   * The tracker and the language choice outlive the page. If they were not cleared here, discarded
   * or already saved entries would appear as changes on the next visit.
   */
  #leave = () => {
    tracker.resetAll();
    SelectionComponentStore.deleteComponent(mailLanguageEntry);
    this.goBackTo('/users');
  };

  /** As `attempt`, for work whose end matters also when the page has gone. */
  async #run(pendingTag: TextTag, work: () => Promise<boolean>): Promise<boolean> {
    // Closing the dialog with the same update lets the pending state, and later a failure banner,
    // be seen on the page itself.
    this.setState({ pending: true, pendingTag, hasFailed: false, dialog: undefined });
    const working = work();
    // The work reports failure as `false`, so it is turned into a rejection for tellIfLeft. The
    // page goes on waiting for the original promise, where `false` remains an ordinary result.
    this.tellIfLeft(working.then((isDone) => isDone || Promise.reject(new Error(pendingTag))));
    const hasSucceeded = await working;
    // After a success pending is left on, since both callers sign out next. The page may have gone
    // by now, hence the check for being mounted.
    if (!hasSucceeded) this.setStateIfMounted({ pending: false, hasFailed: true });
    return hasSucceeded;
  }

  #save = async () => {
    // The focus is set in the callback because the error class is in the document only after the
    // redraw. A wrong mobile number is marked by the same redraw, as render checks it anew.
    this.setState({ isEmailValid: !isWrongEmail() }, () => {
      // The button stands far below the fields.
      document.querySelector<HTMLElement>('.input.error')?.focus();
    });
    // Asks the form again instead of reading isEmailValid, which may not have been updated yet.
    if (isWrongNumber() || isWrongEmail()) return;
    this.setState({ pendingTag: 'SavingChangesPendingModal' });
    // Leaving clears the typed values, so it may happen only after a success.
    if (await this.attempt(saveForm, 'The own account was not saved')) this.#leave();
  };

  /**
   * The account goes first and the data on the phone after it: when the deletion fails, nothing is
   * wiped and the user stays signed in. When only the wipe fails, that is logged and the sign-out
   * follows all the same.
   */
  #deleteAccount = async () => {
    if (!(await this.#run('DeletingOwnerUserTag', removeUser))) {
      log.error('user can not be removed from SHC!');
      return;
    }
    await clearAppData({ clearAllAndHash: true }).catch((error: unknown) =>
      log.error('The data of the deleted account stay on this phone', error),
    );
    actions.logout();
  };

  /**
   * The account itself remains, so the app's data are not cleared here; a failure leaves the user
   * signed in.
   */
  #leaveShc = async () => {
    if (await this.#run('LeavingShcTag', deleteUserFromShc)) actions.logout();
  };

  #removeShopLink = oneAtATime(async () => {
    this.setState({ hasFailed: false });
    try {
      await this.whileHere(removeShopLink());
      log.info('User store account name deleted!');
      // The next save would bring it back.
      const { storeAccountName: _deleted, ...data } = this.state.user?.data ?? {};
      // The switch is drawn from the user record, so handing on the record without the shop name
      // also turns it off.
      systemActions.setUser({ ...this.state.user!, data });
    } catch (error) {
      log.error('deleteStoreAccount error', error);
      this.setState({ hasFailed: true });
    }
  });

  /**
   * After a success the offer to resend gives way to the notice, and it stays so until the page is
   * mounted again.
   */
  #resendMail = oneAtATime(async () => {
    this.setState({ hasFailed: false });
    try {
      await this.whileHere(resendConfirmationEmail());
      this.setState({ isMailSent: true });
    } catch (error) {
      log.warn('The confirmation mail was not sent', error);
      this.setState({ hasFailed: true });
    }
  });

  /**
   * `more` is spread last, so a field can replace the defaults; the e-mail field puts its own
   * onChange there.
   */
  #field(field: 'firstName' | 'lastName' | 'email' | 'mobileNumber', label: TextTag, more: InputFieldProps) {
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

  /**
   * The status element is drawn even while it is empty, because screen readers announce text that
   * is added to an existing live region.
   */
  #contact(): ReactNode {
    const { user, isEmailValid, isMailSent } = this.state;
    return (
      <>
        {this.#field('firstName', 'FirstNameTag', {
          autoComplete: 'given-name',
          placeholderText: coreLocalise('DefaultFirstNameTag'),
        })}
        {this.#field('lastName', 'LastNameTag', {
          autoComplete: 'family-name',
          placeholderText: coreLocalise('DefaultLastNameTag'),
        })}
        {this.#field('email', 'EmailTag', {
          inputType: 'email',
          autoComplete: 'email',
          placeholderText: coreLocalise('DefaultEmailAddressTag'),
          hasError: !isEmailValid,
          errorMessage: coreLocalise('EmailIsNotValidTag'),
          onChange: this.#onEmail,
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
          autoComplete: 'tel-national',
          placeholderText: coreLocalise('DefaultMobileNumberTag'),
          hasError: isWrongNumber(),
          errorMessage: coreLocalise('MobileNumberIsNotValidTag'),
        })}
      </>
    );
  }

  /**
   * Only the answer 'failed' brings up the banner; with other outcomes the page stays as it is.
   */
  async #changePassword(): Promise<void> {
    this.setState({ hasFailed: false });
    if ((await redirectToChangePassword()) === 'failed') this.setStateIfMounted({ hasFailed: true });
  }

  /**
   * Owners do not get this button, nor does a user without any relationship.
   */
  #leaveButton(): ReactNode {
    const { owner, hasRelationship } = this.state;
    if (owner || !hasRelationship) return null;
    return (
      <Button look="negative" onClick={() => this.setState({ dialog: 'leaveShc' })}>
        {coreLocalise('RemoveMeFromThisShcTag')}
      </Button>
    );
  }

  /**
   * The consent section has four cases. Absent partners pass the length check and show the loading
   * animation, a filled list shows the consents, an empty one hides the section, and an empty one
   * after a failed load keeps the heading with a note.
   */
  override render() {
    const { user, owner, partners, arePartnersUnknown, pending, pendingTag, hasFailed, dialog } = this.state;
    if (!user) return <Unknown onLeave={() => this.goBackTo('/users')} />;
    const closeDialog = () => this.setState({ dialog: undefined });
    const save = () => void this.#save();
    return (
      <InputForm
        saveText={coreLocalise('SaveButtonTag')}
        disabled={!tracker.hasChanges}
        pending={pending}
        pendingTag={pendingTag}
        intermediate={this.#leaveButton()}
        deleteText={coreLocalise('DeleteMyAccountTag')}
        onSave={save}
        onDelete={() => this.setState({ dialog: 'deleteAccount' })}
      >
        <PageHeader title={coreLocalise('OwnerTag')}>
          <LeaveButton isUnsaved={tracker.hasChanges} pending={pending} onSave={save} onLeave={this.#leave} />
        </PageHeader>
        <MainContentFrame>
          {this.#contact()}
          <ListItemMain title={coreLocalise('UserNameTag')}>
            <p>{user.accountName}</p>
            <Button look="secondary" onClick={() => void this.#changePassword()}>
              {coreLocalise('ChangeYourPasswordTag')}
            </Button>
          </ListItemMain>
          <ListItemInfo>{coreLocalise('SignInAfterPasswordTag')}</ListItemInfo>
          <MailLanguageChoice language={tracker.getCurrent('language')} />
          <ShopLink
            isLinked={Boolean(user.data?.storeAccountName)}
            onRemove={() => void this.#removeShopLink()}
          />
          {(partners?.length !== 0 || arePartnersUnknown) && (
            <>
              <SectionHeaderMain>{coreLocalise('OptInHeaderTag')}</SectionHeaderMain>
              {arePartnersUnknown && <ListItemInfo>{coreLocalise('OptInsUnknownTag')}</ListItemInfo>}
              {partners ? (
                <PartnerOptinList partners={partners} onChange={this.#onOptins} />
              ) : (
                <ListItemPendingAnimation />
              )}
            </>
          )}
          {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </MainContentFrame>
        <DeleteOwnerAccountModal
          show={dialog === 'deleteAccount'}
          isOwner={owner}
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

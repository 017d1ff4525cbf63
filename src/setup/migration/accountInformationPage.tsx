/*
 * Asks for name, country and mobile number after a move and saves them to the user's own account.
 * The values live in a tracker outside the component, because the page is unmounted while the list
 * of calling codes is open. The user store fills in what is stored, and the fields and the picker
 * add the user's changes on top. Saving sends these edits and leads to the welcome screen if it
 * succeeds.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import type { User } from '../../records/records.ts';
import { saveOwnAccount, valuesOf } from '../../settings/account/ownAccount.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { CountryCode } from '../../ui/fields/countryCode.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { FullbleedContainer, MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SetupText } from '../setupText.tsx';

/** The list of calling codes is a page of its own. */
const tracker = new ChangeTracker({ firstName: '', lastName: '', selectedCountryCode: '', mobileNumber: '' });
type Field = keyof typeof tracker.currentValue;

/**
 * Goes through setStored, not setChange: what comes from the record must not count as something
 * the user has edited.
 */
function takeRecord(user: User): void {
  const { firstName, lastName, mobileNumber, selectedCountryCode } = valuesOf(user);
  tracker.setStored({
    firstName,
    lastName,
    mobileNumber,
    // The picker gives a user without a country that of the home.
    selectedCountryCode: selectedCountryCode || tracker.getDefault('selectedCountryCode'),
  });
}

interface State {
  user?: User;
  pending: boolean;
  hasFailed: boolean;
}

/** After a move: who lives here, and how to reach them. */
export class AccountInformationPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { pending: false, hasFailed: false };
    // The tracker outlives the page, so it is claimed for the account that is signed in now. If
    // claim answers true, the picker's own kept selection has to go as well, or it would stay
    // behind from before.
    if (tracker.claim(Credentials.accountName)) SelectionComponentStore.deleteComponent('CountryCodes');
    // Runs for later changes of the user store too. As long as there is no user, the tracker is
    // left alone.
    this.connect('user', ({ user }) => {
      if (user) takeRecord(user);
      return { user };
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Until the user has come, the country picker is not drawn and the button stays disabled.
    if (!this.state.user) systemActions.updateUserInfos();
  }

  #note =
    (field: Field) =>
    ({ value }: { value: string }) => {
      // The tracker is no React state, so the page has to be told to draw again.
      tracker.setChange(field, value);
      this.forceUpdate();
    };

  /**
   * Called by the picker both for its own default and for a choice. With no code yet, the first
   * one goes in as stored; the next one then counts as a change. A missing code is taken as empty.
   */
  #onCallingCode = ({ code = '' }: { code?: string }) => {
    // The home country's, which nobody has chosen.
    if (tracker.getCurrent('selectedCountryCode')) tracker.setChange('selectedCountryCode', code);
    else tracker.setStored({ selectedCountryCode: code });
    this.forceUpdate();
  };

  #save = async () => {
    const { selectedCountryCode } = tracker.currentValue;
    // The country code is added by hand: one that the picker filled in was stored without being an
    // edit, and would otherwise be missing from what is saved.
    const save = () => tracker.send((edits) => saveOwnAccount({ ...edits, selectedCountryCode }));
    // After a failure the page stays, and the edits are still in the tracker for another try.
    if (await this.attempt(save, 'The own account was not saved')) this.goTo('/welcomeScreen');
  };

  #text(field: Field, placeholder: TextTag, autoComplete: string) {
    return (
      <InputField
        ignoreLocalization
        autoComplete={autoComplete}
        labelHtml={coreLocalise(placeholder)}
        placeholderText={coreLocalise(placeholder)}
        inputValue={tracker.getCurrent(field)}
        onChange={this.#note(field)}
      />
    );
  }

  override render() {
    const { firstName, lastName, selectedCountryCode, mobileNumber } = tracker.currentValue;
    // The number may be left out, since the pattern also accepts an empty text. "1514555" passes,
    // while "+1514555" or a number with spaces shows the error and disables the button.
    const isNumber = /^\d*$/.test(mobileNumber);
    return (
      <FullbleedContainer
        buttonText={coreLocalise('NextButtonCaption')}
        buttonDisabled={!firstName || !lastName || !isNumber || !this.state.user}
        onButtonClick={() => void this.#save()}
      >
        <PageHeader title={coreLocalise('MigrationAccountInformationTitle')} />
        <MainContentFrame>
          <SetupText tag="MigrationAccountInformationBody" />
          {this.#text('firstName', 'MigrationFirstNameTag', 'given-name')}
          {this.#text('lastName', 'MigrationLastNameTag', 'family-name')}
          <SectionHeaderSmall>{coreLocalise('SelectCountryCode')}</SectionHeaderSmall>
          {this.state.user && <CountryCode code={selectedCountryCode} onChange={this.#onCallingCode} />}
          <InputField
            ignoreLocalization
            inputType="tel"
            autoComplete="tel-national"
            labelHtml={coreLocalise('MigrationPhoneNumberTag')}
            placeholderText={coreLocalise('MigrationPhoneNumberTag')}
            inputValue={mobileNumber}
            hasError={!isNumber}
            errorMessage={coreLocalise('MobileNumberIsNotValidTag')}
            onChange={this.#note('mobileNumber')}
          />
          {this.state.hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </MainContentFrame>
        <PendingOverlay showOverlay={this.state.pending} pendingText="SavingChangesPendingModal" />
      </FullbleedContainer>
    );
  }
}

import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import type { User } from '../../records/records.ts';
import {
  callingCodeOf,
  countryOfCallingCode,
  withoutCallingCode,
} from '../../settings/account/callingCodes.ts';
import { saveUser } from '../../signIn/userHelpers.ts';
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
const tracker = new ChangeTracker({ firstName: '', lastName: '', callingCode: '', number: '' });
type Field = keyof typeof tracker.currentValue;

function takeRecord({ data = {} }: User): void {
  const callingCode = callingCodeOf(data.countryCode);
  tracker.follow({
    firstName: data.firstName ?? '',
    lastName: data.lastName ?? '',
    // The picker gives a user without a country that of the home.
    callingCode: callingCode || tracker.getDefault('callingCode'),
    number: withoutCallingCode(data.mobileTelephoneNumber ?? '', callingCode),
  });
}

interface State {
  user?: User;
  pending: boolean;
  hasFailed: boolean;
}

/** After a move: who lives here, and how to reach him. */
export class AccountInformationPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { pending: false, hasFailed: false };
    if (tracker.claim(Credentials.accountName)) SelectionComponentStore.deleteComponent('CountryCodes');
    this.connect('user', ({ user }) => {
      if (user) takeRecord(user);
      return { user };
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.state.user) systemActions.updateUserInfos();
  }

  #note =
    (field: Field) =>
    ({ value }: { value: string }) => {
      tracker.setChange(field, value);
      this.forceUpdate();
    };

  #onCallingCode = ({ code = '' }: { code?: string }) => {
    // The home country's, which nobody has chosen.
    if (tracker.getCurrent('callingCode')) tracker.setChange('callingCode', code);
    else tracker.follow({ callingCode: code });
    this.forceUpdate();
  };

  #save = async () => {
    const { firstName, lastName, callingCode, number } = tracker.currentValue;
    const { user } = getStore('user').state;
    if (!user) return;
    const countryCode = countryOfCallingCode(callingCode, user.data?.countryCode) ?? '';
    this.setState({ pending: true, hasFailed: false });
    const isSaved = await saveUser({
      ...user,
      data: { ...user.data, firstName, lastName, mobileTelephoneNumber: number, countryCode },
    });
    if (!this.componentIsMounted()) return;
    this.setState({ pending: false, hasFailed: !isSaved });
    if (!isSaved) return;
    tracker.restart();
    this.goTo('/welcomeScreen');
    systemActions.updateUserInfos();
  };

  #text(field: Field, placeholder: string) {
    return (
      <InputField
        ignoreLocalization
        labelHtml={coreLocalise(placeholder)}
        placeholderText={coreLocalise(placeholder)}
        inputValue={tracker.getCurrent(field)}
        onChange={this.#note(field)}
      />
    );
  }

  override render() {
    const { firstName, lastName, callingCode, number } = tracker.currentValue;
    const isNumber = /^\d*$/.test(number);
    return (
      <FullbleedContainer
        buttonText={coreLocalise('NextButtonCaption')}
        buttonDisabled={!firstName || !lastName || !isNumber || !this.state.user}
        onButtonClick={() => void this.#save()}
      >
        <PageHeader title={coreLocalise('MigrationAccountInformationTitle')} />
        <MainContentFrame>
          <SetupText tag="MigrationAccountInformationBody" />
          {this.#text('firstName', 'MigrationFirstNameTag')}
          {this.#text('lastName', 'MigrationLastNameTag')}
          <SectionHeaderSmall>{coreLocalise('SelectCountryCode')}</SectionHeaderSmall>
          {this.state.user && <CountryCode code={callingCode} onChange={this.#onCallingCode} />}
          <InputField
            ignoreLocalization
            inputType="tel"
            labelHtml={coreLocalise('MigrationPhoneNumberTag')}
            placeholderText={coreLocalise('MigrationPhoneNumberTag')}
            inputValue={number}
            hasError={!isNumber}
            errorMessage={coreLocalise('MobileNumberIsNotValidTag')}
            onChange={this.#note('number')}
          />
          {this.state.hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </MainContentFrame>
        <PendingOverlay showOverlay={this.state.pending} pendingText="SavingChangesPendingModal" />
      </FullbleedContainer>
    );
  }
}

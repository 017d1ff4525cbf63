/*
 * Lets the owner invite a guest by account name and access rights. What is typed lives in a
 * tracker shared by the whole module, while the component's state holds only progress and failure.
 * Writing to the tracker does not render by itself, so each handler that edits it also asks React
 * for an update. A successful invitation gives the tracker a new start, reloads the friends and
 * leaves the page.
 */
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { FullbleedContainer, MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { AccessRightsChoice } from './accessRightsChoice.tsx';
import { checkErrorMessage, findGuest, loadFriends, saveFriend } from './friendHelpers.ts';
import { getAllUserAccessRights, getUserAccessRights } from './userAccessRights.ts';

interface State {
  pending: boolean;
  /** `errorcode` is missing when the server gave none. */
  failure?: { errorcode?: number };
}

/** `rights` as the back end writes them. */
const tracker = new ChangeTracker({ userName: '', rights: '' });

/** What is typed by now for somebody else stays. */
const beginAnew = (): void =>
  tracker.setStored({ userName: '', rights: getUserAccessRights(getAllUserAccessRights()) });

function canInvite(): boolean {
  const { userName, rights } = tracker.currentValue;
  // Each condition blocks on its own. A name of '  ' trims to '' and fails even with rights
  // chosen, and ' guest1 ' is looked up as 'guest1', so spaces cannot hide a known guest.
  return tracker.hasChanges && userName.trim() !== '' && rights !== '' && !findGuest(userName.trim());
}

/** The owner invites somebody who has an account. */
export class AddUserPage extends PromiseTrackingPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { pending: false };
    // Runs before the first render, so the rights offered at the start are all those available.
    beginAnew();
  }

  #onType = ({ value }: { value: string }) => {
    // An unchanged value must not go further, because the lines below would clear a failure that
    // still applies to this name.
    if (value === tracker.getCurrent('userName')) return;
    tracker.setChange('userName', value);
    this.setState({ failure: undefined });
  };

  #onRights = (rights: string) => {
    tracker.setChange('rights', rights);
    // The tracker lies outside React's state, so without this the check boxes would keep showing
    // the old rights.
    this.forceUpdate();
  };

  #leave = () => {
    // The edits outlive the component, so they are dropped before going back or they would turn up
    // at the next visit.
    tracker.resetAll();
    this.goBack();
  };

  #invite = async () => {
    // The question whether to save comes for each change.
    if (!canInvite()) return;
    // Name and rights are read before anything is awaited, so both belong to the same moment.
    const { userName, rights } = tracker.currentValue;
    this.setState({ pending: true, failure: undefined });
    try {
      const invited = tracker.send(() => saveFriend(userName.trim(), rights));
      // Receives the invitation alone, without the reload of the friends that is chained on
      // afterwards.
      this.tellIfLeft(invited);
      // Also when the user has left meanwhile: the next page must not offer the invitation again.
      await this.whileHere(invited.then(beginAnew).then(loadFriends));
      this.#leave();
    } catch (error: any) {
      log.warn('The invitation failed', error);
      // The failure is an object even without a code, so { errorcode: undefined } still counts as
      // one when rendering. Clearing `pending` lets the user try again with the typed values
      // intact.
      this.setState({ pending: false, failure: { errorcode: error?.errorcode } });
    }
  };

  override render() {
    const { pending, failure } = this.state;
    const { userName, rights } = tracker.currentValue;
    const isClosed = !canInvite();
    const isKnown = Boolean(findGuest(userName.trim()));
    // A known guest takes precedence over the server's answer. If neither yields a text, a failure
    // appears as the general banner instead of beside the field.
    const errorMessage = isKnown ? coreLocalise('GuestKnownTag') : checkErrorMessage(failure?.errorcode);
    const invite = () => void this.#invite();
    return (
      <InputForm
        noButton
        disabled={isClosed}
        pending={pending}
        pendingTag="InvaiteUserPendingModal"
        onSave={invite}
      >
        <FullbleedContainer
          buttonText={coreLocalise('InviteButtonTag')}
          buttonDisabled={isClosed}
          onButtonClick={invite}
        >
          <PageHeader title={coreLocalise('SettingsAddUserTag')}>
            <LeaveButton
              icon="back"
              isUnsaved={tracker.hasChanges}
              pending={pending}
              onSave={invite}
              onLeave={this.#leave}
            />
          </PageHeader>
          <MainContentFrame>
            <InputField
              labelHtml={coreLocalise('UserNameTag')}
              placeholderText={coreLocalise('DefaultUserNameTag')}
              inputValue={userName}
              ignoreLocalization
              isExact
              hasError={isKnown || failure?.errorcode !== undefined}
              errorMessage={errorMessage}
              onChange={this.#onType}
            />
            <AccessRightsChoice permission={rights} onChange={this.#onRights} />
            <ListItemInfo>{coreLocalise('ThereIsNoUserAccountYetDescTag')}</ListItemInfo>
            {failure && !errorMessage && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </MainContentFrame>
        </FullbleedContainer>
      </InputForm>
    );
  }
}

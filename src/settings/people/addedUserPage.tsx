/*
 * Shows the guest named in the route and lets the owner rename them, change their rights or remove
 * them. The user store supplies the guest, whose name and permission become the stored values in a
 * tracker shared by the module, and edits wait there until saved. Saving and removing share one
 * path that reloads the friends and leaves on success. If the guest is missing, the friends are
 * loaded again, and the page gives way to the user list when that does not help.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { Friend } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { AccessRightsChoice } from './accessRightsChoice.tsx';
import { changeFriend, findGuest, loadFriends, removeFriend } from './friendHelpers.ts';

interface AddedUserPageProps {
  params: { accountname?: string };
}

interface State {
  friend?: Friend;
  pending: boolean;
  /** Says what is under way. */
  pendingTag?: TextTag;
  hasFailed: boolean;
  isRemoving: boolean;
}

/** As the back end writes them. */
const tracker = new ChangeTracker({ name: '', permission: '' });

const RemoveUserModal = (props: { show: boolean; onDelete: () => void; onCancel: () => void }) => (
  <DeleteDeviceModal
    {...props}
    customText={{
      title: coreLocalise('RemoveUserConfirmTitleTag'),
      body: coreLocalise('RemoveUserConfirmBodyTag'),
    }}
  />
);

/** One guest: how the owner calls them, and what they may do. */
export class AddedUserPage extends StoreConnectedPage<AddedUserPageProps, State> {
  /**
   * Initialised right after super() returns, so the constructor can already use it below. A route
   * without the parameter yields ''.
   */
  readonly #accountName = this.props.params.accountname ?? '';

  constructor(props: AddedUserPageProps) {
    super(props);
    this.state = { pending: false, hasFailed: false, isRemoving: false };
    // Comes before the connection, whose callback writes stored values for this account into the
    // tracker.
    tracker.claim(this.#accountName);
    this.connect('user', () => {
      const friend = findGuest(this.#accountName);
      // While the guest is missing the tracker is left alone, so blanks do not replace its stored
      // values.
      if (friend) {
        // The defaults cover a missing config as well as missing fields: a config of { name:
        // 'Guest' } gives the permission ''.
        const { name = '', permission = '' } = friend.config ?? {};
        tracker.setStored({ name, permission });
      }
      // Returned even when undefined, so a guest who disappears from the store also disappears
      // from the state and sets off the search below.
      return { friend };
    });
    // `pending` belongs to the condition because a removal makes the guest vanish while its own
    // work is still running. Without it, the page would start a search for somebody it has just
    // removed.
    this.follow(
      () => !this.state.friend && !this.state.pending,
      (isMissing) => isMissing && void this.#lookFor(),
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // No event tells what others have changed about them.
    void loadFriends();
  }

  async #lookFor(): Promise<void> {
    await this.whileHere(loadFriends());
    // The guest is looked up afresh after loading, instead of trusting the state from before the
    // wait.
    if (!findGuest(this.#accountName)) NavigationHistoryCache.giveWayTo('/users');
  }

  #change(field: 'name' | 'permission', value: string): void {
    tracker.setChange(field, value);
    // Edits go to the tracker and not to React's state, so the new value needs this to become
    // visible.
    this.forceUpdate();
  }

  #leave = () => {
    // Unsaved edits would otherwise remain in the shared tracker after the page is gone.
    tracker.resetAll();
    this.goBackTo('/users');
  };

  async #run(pendingTag: TextTag, work: () => Promise<void>): Promise<void> {
    // Closes the confirmation dialog as the work begins and names that work for the pending
    // display.
    this.setState({ pendingTag, isRemoving: false });
    // Reloading the friends is part of the attempt, so leaving waits for it too. When the attempt
    // does not succeed, the page stays open with its edits.
    if (await this.attempt(() => work().then(loadFriends), 'The guest was not changed')) this.#leave();
  }

  #canSave(): boolean {
    // Unticking every right may be a change, but an empty permission cannot be saved. A guest not
    // yet found blocks saving as well.
    return Boolean(this.state.friend) && tracker.hasChanges && tracker.getCurrent('permission') !== '';
  }

  #save = () => {
    // The question whether to save comes for each change.
    if (!this.#canSave()) return;
    // Only the edits handed over by the tracker are passed on; the account name identifies the
    // guest and cannot be edited here.
    void this.#run('SavingChangesPendingModal', () =>
      tracker.send((edits) => changeFriend(this.#accountName, edits)),
    );
  };

  /**
   * Skips the check used for saving, because a removal needs no changed field.
   */
  #remove = () => void this.#run('RemovingUserTag', () => removeFriend(this.#accountName));

  override render() {
    const { friend, pending, pendingTag, hasFailed, isRemoving } = this.state;
    const { name, permission } = tracker.currentValue;
    // Read once for each rendering, so the icon and the question about unsaved changes agree.
    const { hasChanges } = tracker;
    // Without a guest there is no delete handler, and the choice of rights is left out too.
    // Otherwise the blank permission would show the banner for missing rights before the guest is
    // known.
    return (
      <InputForm
        saveText={coreLocalise('SaveChangesButtonCaption')}
        deleteText={coreLocalise('RemoveUserTag')}
        disabled={!this.#canSave()}
        pending={pending}
        pendingTag={pendingTag}
        onSave={this.#save}
        onDelete={friend && (() => this.setState({ isRemoving: true }))}
      >
        <PageHeader title={coreLocalise('SettingsAddedUsersTag')}>
          <LeaveButton
            icon={hasChanges ? 'cancel' : 'back'}
            isUnsaved={hasChanges}
            pending={pending}
            onSave={this.#save}
            onLeave={this.#leave}
          />
        </PageHeader>
        <MainContentFrame>
          <ListItemMain title={coreLocalise('UserNameTag')} isTopLevel>
            <p>{this.#accountName}</p>
          </ListItemMain>
          <InputField
            labelHtml={coreLocalise('FriendlyNameTag')}
            placeholderText={coreLocalise('DefaultFriendlyNameTag')}
            inputValue={name}
            ignoreLocalization
            onChange={({ value }) => this.#change('name', value)}
          />
          {friend && (
            <AccessRightsChoice
              permission={permission}
              onChange={(value) => this.#change('permission', value)}
            />
          )}
          {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </MainContentFrame>
        <RemoveUserModal
          show={isRemoving}
          onDelete={this.#remove}
          onCancel={() => this.setState({ isRemoving: false })}
        />
      </InputForm>
    );
  }
}

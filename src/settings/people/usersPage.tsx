/*
 * Lists the users of the central unit and leads to the pages where they are added or edited. The
 * rows come from the 'user' store, whose changes are copied into the page's state, and mounting
 * the page starts the refresh that fills it. Whether the dialog about too many users is shown is
 * the page's own affair.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { UserRow } from '../../data/domain/users.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { ListItemLink, ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { refreshUsersFor } from './usersRefresh.ts';

interface State {
  ownName?: string;
  owner: boolean;
  allUsers: UserRow[];
  isIncomplete: boolean;
  isFull: boolean;
}

const { MAX_USER_COUNT } = staticConfig.generalStatic;

/** The owner and the guests of the central unit. */
export class UsersPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    // `isIncomplete` may start as false: the name is still undefined, which is enough to show the
    // waiting animation.
    this.state = { owner: false, allUsers: [], isIncomplete: false, isFull: false };
    this.connect('user', ({ user, owner, allUsers, isIncomplete }) => ({
      ownName: user?.accountName,
      owner,
      allUsers,
      isIncomplete,
    }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    refreshUsersFor(this);
  }

  #add = () => {
    // The rows include the signed-in user, who therefore counts towards the limit. The dialog
    // opens as soon as the limit is reached, not only beyond it.
    if (this.state.allUsers.length >= MAX_USER_COUNT) this.setState({ isFull: true });
    else this.goTo('/addUser');
  };

  /**
   * Only an owner gets to the guest page, and only for others: 'ben@berg' leads to
   * '/addedUsers/ben%40berg'. The own row, and each row for somebody who is no owner, leads to
   * 'editOwnerUser'. Encoding keeps a slash in a name from splitting the path.
   */
  #pageOf(accountName: string): string {
    const isGuest = this.state.owner && accountName !== this.state.ownName;
    return `/${isGuest ? 'addedUsers' : 'editOwnerUser'}/${encodeURIComponent(accountName)}`;
  }

  override render() {
    const { ownName, owner, allUsers, isIncomplete, isFull } = this.state;
    return (
      <>
        <PageHeader
          title={coreLocalise('SettingsUsersTag')}
          action={owner && <SvgButton icon="add" alt="SvgAlt_ButtonAdd" onClick={this.#add} />}
        >
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBackTo('/settings')} />
        </PageHeader>
        <MainContentFrame>
          <RowList>
            {allUsers.map(({ accountName, friendlyName }) => (
              <ListItemLink
                key={accountName}
                title={accountName}
                description={friendlyName}
                link={this.#pageOf(accountName)}
              />
            ))}
          </RowList>
          {(isIncomplete || ownName === undefined) && <ListItemPendingAnimation />}
        </MainContentFrame>
        <TextDialog
          show={isFull}
          onHide={() => this.setState({ isFull: false })}
          closeButton
          closedOutside
          warning
          title={coreLocalise('NoMoreAddingWarning')}
        />
      </>
    );
  }
}

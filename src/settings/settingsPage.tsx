import { staticConfig } from '../config/staticConfig.ts';
import { isShcClassic, isShcVirtual } from '../data/domain/currentShc.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemLink, ListItemSeparator } from '../ui/lists/listItems.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';

interface State {
  hasRelationship: boolean;
  owner: boolean;
  friend: boolean;
  connected: boolean;
}

const { settingsMenu, fullOwner } = staticConfig.generalStatic;
/** A virtual unit has neither a network of its own nor anything to reset. */
const notForVirtual = ['/factoryReset', '/manageNetworkSettings'];

function menuFor({ hasRelationship, owner, friend, connected }: State) {
  // The token knows it before the relationship is loaded.
  if (owner || Credentials.permissionHex === fullOwner) {
    const menu = settingsMenu[connected ? 'full' : 'restricted'];
    return isShcVirtual() ? menu.filter(({ link }) => !notForVirtual.includes(link)) : menu;
  }
  if (connected && friend) return settingsMenu.user;
  if (connected && hasRelationship) return settingsMenu.friends;
  // Whoever belongs to a unit has nothing to register, also while that unit is away.
  return settingsMenu.restrictedFriends.filter(
    ({ link }) => !Credentials.serialNumber || link !== '/registerShc',
  );
}

/** The way to all that can be set up; what it offers depends on the user's role and the central unit. */
export class SettingsPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.connect('user', ({ relationships, owner, friend }) => ({
      hasRelationship: relationships.length > 0,
      owner,
      friend,
    }));
    this.connect(
      'shc',
      ({ connected }) => ({ connected }),
      (next, current) => next.connected !== current.connected,
    );
  }

  override render() {
    const { hasRelationship, owner, connected } = this.state;
    const isAtHome = hasRelationship && connected;
    return (
      <>
        <PageHeader title={coreLocalise('SettingsPageHeader')}>
          {isAtHome ? (
            <MenuButton />
          ) : (
            <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBack()} />
          )}
        </PageHeader>
        <MainContentFrame>
          <RowList>
            {menuFor(this.state).map(({ title, link }) => (
              <ListItemLink key={link} title={coreLocalise(title)} link={link} />
            ))}
          </RowList>
          {isShcClassic() && owner && (
            <>
              <ListItemSeparator />
              <ListItemLink
                title={coreLocalise('MigrationSettingsButtonTag')}
                link={isAtHome ? '/migrate' : '/firstTimeUse/migrate'}
              />
            </>
          )}
          <ListItemSeparator />
          <button type="button" className="button_square positive secondary" onClick={() => actions.logout()}>
            {coreLocalise('LogoutButtonTag')}
          </button>
        </MainContentFrame>
      </>
    );
  }
}

import { staticConfig } from '../config/staticConfig.ts';
import { isShcClassic, isShcVirtual } from '../data/domain/currentShc.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { NamedStores } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { ListItemLink, ListItemSeparator } from '../ui/lists/listItems.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SvgButton } from '../ui/svgButton.tsx';
import { useStore } from '../ui/useHome.tsx';

const { settingsMenu, fullOwner } = staticConfig.generalStatic;
/** A virtual unit has neither a network of its own nor anything to reset. */
const notForVirtual = ['/factoryReset', '/manageNetworkSettings'];

function menuFor({ relationships, owner, friend }: NamedStores['user']['state'], connected: boolean) {
  // The token knows it before the relationship is loaded.
  if (owner || Credentials.permissionHex === fullOwner) {
    const menu = settingsMenu[connected ? 'full' : 'restricted'];
    return isShcVirtual() ? menu.filter(({ link }) => !notForVirtual.includes(link)) : menu;
  }
  if (connected && friend) return settingsMenu.user;
  if (connected && relationships.length > 0) return settingsMenu.friends;
  // Whoever belongs to a unit has nothing to register, also while that unit is away.
  return settingsMenu.restrictedFriends.filter(
    ({ link }) => !Credentials.serialNumber || link !== '/registerShc',
  );
}

/** The way to all that can be set up; what it offers depends on the user's role and the central unit. */
export function SettingsPage() {
  const user = useStore('user', (state) => state);
  const connected = useStore('shc', (state) => state.connected);
  const isAtHome = connected && user.relationships.length > 0;
  return (
    <>
      <PageHeader title={coreLocalise('SettingsPageHeader')}>
        {isAtHome ? (
          <MenuButton />
        ) : (
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => NavigationHistoryCache.goBack()} />
        )}
      </PageHeader>
      <MainContentFrame>
        <RowList>
          {menuFor(user, connected).map(({ title, link }) => (
            <ListItemLink key={link} title={coreLocalise(title)} link={link} />
          ))}
        </RowList>
        {isShcClassic() && user.owner && (
          <>
            <ListItemSeparator />
            <ListItemLink
              title={coreLocalise('MigrationSettingsButtonTag')}
              link={isAtHome ? '/migrate' : '/firstTimeUse/migrate'}
            />
          </>
        )}
        <ListItemSeparator />
        <Button look="secondary" onClick={() => actions.logout()}>
          {coreLocalise('LogoutButtonTag')}
        </Button>
      </MainContentFrame>
    </>
  );
}

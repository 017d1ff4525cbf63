/*
 * Builds the settings menu for the present user and draws it in groups, with a logout button
 * below. The role, the connection and the kind of unit decide which configured menu is used and
 * which of its entries are left out. User and connection come from stores through hooks, while the
 * permission, the serial number and the kind of unit are read directly during render.
 */
import { groupBy } from 'es-toolkit';
import { Fragment } from 'react';
import type { TextTag } from '../config/laterTexts.ts';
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
import { SvgIcon } from '../ui/svgIcon.tsx';
import { useStore } from '../ui/useHome.tsx';
import './settingsPage.css';

const { settingsMenu, fullOwner, System } = staticConfig.generalStatic;
/** A virtual unit has neither a network of its own nor anything to reset. */
const notForVirtual = ['/factoryReset', '/manageNetworkSettings'];

/**
 * The order of the checks is the rule: ownership wins over friend, and friend over a mere
 * relationship. A friend whose unit is away fails both connected checks and ends with the
 * restricted menu for friends, like somebody without a unit.
 */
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

/**
 * Menu entries from the configuration are spread into this, so the names must match theirs.
 */
interface MenuRowProps {
  title: TextTag;
  link: string;
  icon: string;
}

/** A bin warns of what is behind it. */
const MenuRow = ({ title, link, icon }: MenuRowProps) => (
  <ListItemLink
    title={coreLocalise(title)}
    link={link}
    side={<SvgIcon iconName={icon} color={icon === System.Delete ? 'var(--danger)' : 'var(--accent)'} />}
  />
);

/** The way to all that can be set up; what it offers depends on the user's role and the central unit. */
export function SettingsPage() {
  const user = useStore('user', (state) => state);
  const connected = useStore('shc', (state) => state.connected);
  // Decides between the side menu and a back button, and where the migration row leads. A
  // connection without a relationship is not enough.
  const isAtHome = connected && user.relationships.length > 0;
  // groupBy gathers entries by group even when they are not adjacent: groups a, b, a give two
  // lists, a before b. The migration row asks only the store for ownership, so an owner known just
  // by the permission does not get it yet.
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
        <div className="settings_menu">
          {Object.entries(groupBy(menuFor(user, connected), ({ group }) => group)).map(([group, entries]) => (
            <Fragment key={group}>
              <RowList>
                {entries.map((entry) => (
                  <MenuRow key={entry.link} {...entry} />
                ))}
              </RowList>
              <ListItemSeparator />
            </Fragment>
          ))}
          {isShcClassic() && user.owner && (
            <>
              <MenuRow
                title="MigrationSettingsButtonTag"
                link={isAtHome ? '/migrate' : '/firstTimeUse/migrate'}
                icon={System.AddDevice}
              />
              <ListItemSeparator />
            </>
          )}
        </div>
        <Button look="secondary" onClick={() => actions.logout()}>
          {coreLocalise('LogoutButtonTag')}
        </Button>
      </MainContentFrame>
    </>
  );
}

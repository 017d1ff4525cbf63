/*
 * Draws the general settings as a header above a list of rows. Links lead to other pages of the
 * app, while the anchor row hands an address to the platform adapter. The last row depends on the
 * capabilities that this adapter reports.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemAnchor, ListItemLink } from '../ui/lists/listItems.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';

/**
 * Links are replaced at the click rather than when the module loads, so each click works out the
 * address anew.
 */
const openReleaseNotes = () => platformAdapter.open(replaceLinks(staticConfig.paths.releaseNotesPath));

export function GeneralSettingsPage() {
  // The `in` test asks whether the key exists, so even a capability holding false would show its
  // row.
  return (
    <>
      <Header
        localisedTitle={coreLocalise('GeneralSettingsPageHeader')}
        onClick={() => NavigationHistoryCache.goBackTo('/settings')}
      />
      <MainContentFrame>
        <RowList>
          <ListItemLink title={coreLocalise('SettingsLanguageTag')} link="/languageSelection" />
          <ListItemAnchor
            title={coreLocalise('SettingsAboutTag')}
            opens="browser"
            onClick={openReleaseNotes}
          />
          {'pushNotifications' in platformAdapter.capabilities && (
            <ListItemLink title={coreLocalise('SettingsPushNotificationsTag')} link="/pushNotifications" />
          )}
        </RowList>
      </MainContentFrame>
    </>
  );
}

/*
 * Offers help that opens in the browser, and for users with the right to configure also the
 * contact and the way to troubleshooting. Both that right and the presence of a unit are read from
 * stores through hooks, so the page follows when either changes. Outside addresses are opened
 * through the platform adapter.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { mayConfigure } from '../data/domain/users.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { languageService } from '../text/languageService.ts';
import { replace } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemAnchor, ListItemLink } from '../ui/lists/listItems.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SvgButton } from '../ui/svgButton.tsx';
import { useStore } from '../ui/useHome.tsx';

const { onlineHelp, communityUrl, imprintUrl } = staticConfig.paths;

/**
 * The address is put together at the click, so it carries the language in use at that moment.
 */
const openContact = () =>
  platformAdapter.open(replace(imprintUrl, { lang: languageService.getCurrentLanguage() }));

/** Ways to get help. Whoever may configure the home can also look into what went wrong with it. */
export function SupportPage() {
  // The check itself serves as the selector: losing the right while the page is open removes both
  // entries that depend on it.
  const legit = useStore('user', mayConfigure);
  // Only whether a device is there matters, not whether it is connected, so a known unit without a
  // connection still gets the side menu.
  const hasUnit = useStore('shc', ({ device }) => Boolean(device));
  return (
    <>
      <PageHeader title={coreLocalise('SupportHeaderTag')}>
        {/* Without a unit there is no side menu. */}
        {hasUnit ? (
          <MenuButton />
        ) : (
          <SvgButton
            icon="back"
            alt="SvgAlt_ButtonBack"
            onClick={() => NavigationHistoryCache.goBackTo(NavigationHistoryCache.getBackUrl())}
          />
        )}
      </PageHeader>
      <MainContentFrame>
        <ListItemAnchor
          title={coreLocalise('OnlineHelpTag')}
          description={coreLocalise('OnlineHelpText')}
          opens="browser"
          onClick={() => platformAdapter.open(onlineHelp)}
        />
        <ListItemAnchor
          title={coreLocalise('CommunityTag')}
          description={coreLocalise('CommunityText')}
          opens="browser"
          onClick={() => platformAdapter.open(communityUrl)}
        />
        {legit && (
          <>
            <ListItemAnchor
              title={coreLocalise('ContactTag')}
              description={coreLocalise('ContactText')}
              opens="browser"
              onClick={openContact}
            />
            <ListItemLink
              title={coreLocalise('AdvanceTroubleShootingTag')}
              description={coreLocalise('AdvanceTroubleShootingText')}
              link="/advanceTroubleShooting"
            />
          </>
        )}
      </MainContentFrame>
    </>
  );
}

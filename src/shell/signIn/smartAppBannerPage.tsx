/*
 * Shows a picture, a short text and two ways on: a button that calls the platform adapter's
 * `appStore`, and a link that stays in the browser and goes to the landing screen with `true` as
 * its parameter.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { Markup } from '../../ui/markup.tsx';
import './smartAppBannerPage.css';

/** Offers the app to those who have opened the page in their phone's own browser. */
export function SmartAppBannerPage() {
  // Stops the link's own navigation, so that the change of page goes through
  // `NavigationHistoryCache`. The address here and the one in `href` must stay the same.
  const useBrowser = (event: React.MouseEvent) => {
    event.preventDefault();
    NavigationHistoryCache.goTo('/landingScreenWizard/true');
  };
  return (
    <div className="smart_app_banner">
      <img src={staticConfig.generalStatic.bannerOverlayImage} alt="" />
      <div className="smart_app_offer">
        <h1>{coreLocalise('SmartappBannerPageTitle')}</h1>
        <p>{coreLocalise('SmartappBannerPageBody')}</p>
        <Button onClick={() => platformAdapter.redirectTo.appStore()}>
          {coreLocalise('OpenOrGetAppButton')}
        </Button>
        <a href="#/landingScreenWizard/true" onClick={useBrowser}>
          <Markup as="span" text={coreLocalise('UseBrowser')} />
        </a>
      </div>
    </div>
  );
}

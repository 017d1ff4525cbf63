/*
 * Shows slides from the configuration to people who are not signed in, with buttons to sign up and
 * to sign in. Except for the local sign-in, which has its own page, the buttons wait for the
 * answer of the account redirects and turn it into one outcome, which decides which of two dialogs
 * is open. In a browser with a configured app store nothing is drawn and the user goes on to the
 * banner page, unless the address asks for this screen.
 */
import { useEffect, useState } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { redirectToLogin, redirectToSignUp } from '../../signIn/accountRedirects.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { classes } from '../../ui/classes.ts';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { Carousel } from '../../ui/lists/carousel.tsx';
import type { ScreenProps } from '../routes/routeTable.ts';
import { useWhenNobodyIsSignedIn } from './useWhenReady.ts';
import './landingScreenWizardPage.css';

function openImprint(event: React.MouseEvent): void {
  event.preventDefault();
  platformAdapter.open(staticConfig.paths.imprintUrl.replace('{lang}', languageService.getCurrentLanguage()));
}

type Slide = (typeof staticConfig.generalStatic.landingScreenContent)[number];

/**
 * textTag is the key of the heading and, with _sub added, of the paragraph, so a new slide needs
 * both texts. The empty alt makes screen readers skip the picture.
 */
function LandingCarouselItem({ textTag, imageUrl }: Slide) {
  return (
    <div className="carousel_item">
      <div className="landing_picture" style={{ backgroundImage: `url("${imageUrl}")` }}>
        <img src={imageUrl} alt="" />
      </div>
      <div className={classes('landing_text', !platformAdapter.isApp && 'browser')}>
        <h1 tabIndex={-1}>{coreLocalise(textTag)}</h1>
        <p>{coreLocalise(`${textTag}_sub`)}</p>
      </div>
    </div>
  );
}

/** What a newcomer sees first. In a phone's own browser, the page that offers the app comes before it. */
export function LandingScreenWizard({ params }: ScreenProps) {
  useWhenNobodyIsSignedIn();
  const { isApp, name } = platformAdapter;
  const [outcome, setOutcome] = useState<'created' | 'failed'>();
  const closeDialog = () => setOutcome(undefined);
  const signIn = async () => {
    closeDialog();
    // Whole seconds, not milliseconds: 5999 ms become 5. Stored first, since the page may be left
    // during the sign-in.
    entityCache.termsLastCheck.set(Math.floor(Date.now() / 1000));
    if (staticConfig.constants.local) NavigationHistoryCache.goTo('/login');
    else if ((await redirectToLogin()) === 'failed') setOutcome('failed');
  };
  const signUp = async () => {
    const signedUp = await redirectToSignUp();
    // Closing the sign-up page is no failure and opens no dialog. Only 'done' opens the one that
    // offers the sign-in.
    if (signedUp !== 'closed') setOutcome(signedUp === 'done' ? 'created' : 'failed');
  };
  // In a browser with a store entry and without openLandingOnWeb this is false || false || !entry,
  // so false.
  const isOffered = Boolean(params.openLandingOnWeb) || isApp || !staticConfig.paths.appStores[name];
  useEffect(() => {
    if (!isOffered) NavigationHistoryCache.goInto('/smartappBanner');
  }, [isOffered]);
  // Stays below the hooks, because React needs them in the same order on each render. The effect
  // above still runs after this empty render and navigates.
  if (!isOffered) return null;

  return (
    <div className="landing_screen">
      <a className="landing_legal" href="#" onClick={openImprint}>
        {coreLocalise('ImprintTag')}
      </a>
      <Carousel label="Brivola">
        {staticConfig.generalStatic.landingScreenContent.map((slide) => (
          <LandingCarouselItem key={slide.textTag} {...slide} />
        ))}
      </Carousel>
      <div className={classes('landing_buttons', !isApp && 'browser')}>
        <Button look="secondary" onClick={() => void signUp()}>
          {coreLocalise('SignupButtonTag')}
        </Button>
        <Button onClick={() => void signIn()}>{coreLocalise('LoginButtonTag')}</Button>
      </div>
      <TextDialog
        show={outcome === 'created'}
        onHide={closeDialog}
        closeButton
        closedOutside
        title={coreLocalise('AccountCreatedTitle')}
        text={<p>{coreLocalise('AccountCreatedBody')}</p>}
      >
        <Button onClick={() => void signIn()}>{coreLocalise('LoginButtonTag')}</Button>
      </TextDialog>
      <TextDialog
        show={outcome === 'failed'}
        onHide={closeDialog}
        closedOutside
        title={coreLocalise('BackendOfflineTitle')}
        text={<p>{coreLocalise('SignInFailedBody')}</p>}
      >
        <Button onClick={closeDialog}>{coreLocalise('OkTag')}</Button>
      </TextDialog>
    </div>
  );
}

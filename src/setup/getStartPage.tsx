/*
 * Greets an account that has no central unit and leads it into the first set-up. While the page is
 * open it asks again and again whether an invitation has given the account a home, and renews the
 * token if so. The button takes a browser straight to the instructions. On a phone it starts the
 * search on the local network, shows an overlay for one SHORT_TIMEOUT and then picks the next page
 * by the number of units found.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getRelationship } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { renewOrSignOut, renewToken } from '../signIn/signInEnd.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { Link } from '../ui/link.tsx';
import { Markup } from '../ui/markup.tsx';
import { FullbleedContainer } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import './getStartPage.css';

/** Where an account without a central unit begins. */
export class GetStartPage extends StoreConnectedPage<{}, { isScanning: boolean }> {
  constructor(props: {}) {
    super(props);
    this.state = { isScanning: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Whoever was invited since the sign-in has a home, which only a new token names. The guard leads there.
    void renewToken();
    this.repeat(() => void this.#lookForInvitation(), staticConfig.generalStatic.SHORT_TIMEOUT);
    // With isScanning set, render shows the overlay alone, without a button, so #start has to run
    // again for the page to lead on.
    if (this.state.isScanning) this.#start();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Whoever was invited meanwhile looks for no central unit any more.
    if (Credentials.serialNumber) actions.endShcPolling();
  }

  async #lookForInvitation(): Promise<void> {
    // A failed request counts only if its code says that the token has expired. After another
    // error the next round simply asks again.
    const isTokenOld = await this.whileHere(getRelationship(true)).then(
      (homes) => homes.length > 0,
      (error) => error?.errorcode === staticConfig.errorCodes.tokenLifeTimeExpired,
    );
    if (isTokenOld) await renewOrSignOut();
  }

  #start = () => {
    getStore('ftu').forgetTakenOver();
    if (!isMobile()) return this.goTo('/firstTimeUse/gettingStarted');
    actions.detectShcDevices();
    this.setState({ isScanning: true });
    // The search began just above, so its answers get this long to reach the store. Two units lead
    // to /firstTimeUse/centralUnitFound/2, none to the instructions.
    this.defer(() => {
      const { length } = getStore('detectedShcDevices').state.detectedShcDevices;
      this.goTo(length > 0 ? `/firstTimeUse/centralUnitFound/${length}` : '/firstTimeUse/gettingStarted');
    }, staticConfig.generalStatic.SHORT_TIMEOUT);
  };

  override render() {
    if (this.state.isScanning) return <PendingOverlay showOverlay pendingText="FTU.ScanningForSHC" />;
    return (
      <FullbleedContainer buttonText={coreLocalise('GetStartedButtonCaption')} onButtonClick={this.#start}>
        <div className="get_start">
          <img src={staticConfig.generalStatic.bannerOverlayImage} alt="" />
          <Markup text={coreLocalise('GetStartedPageBody')} />
          <Link to="/settings">{coreLocalise('SystemSettings')}</Link>
        </div>
      </FullbleedContainer>
    );
  }
}

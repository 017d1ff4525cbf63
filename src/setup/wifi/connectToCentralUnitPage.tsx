/*
 * Shows how to join the unit's own Wi-Fi and moves on to the network list as soon as the unit can
 * be reached. Two signs count, whichever comes first: detected networks in the ftu store, or an
 * answer to the status request that is repeated while the page is open. Both end in #goOn, which
 * leaves once.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { getLocalShcStatus } from '../../data/transport/accountOperations.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { FTUPage } from '../pageShells.tsx';
import { SetupSteps } from '../setupText.tsx';

const { SHC_URL, SHORT_TIMEOUT } = staticConfig.generalStatic;

/** Waits until the phone has joined the unit's own Wi-Fi. */
export class ConnectToCentralUnit extends StoreConnectedPage {
  #hasLeft = false;

  constructor(props: {}) {
    super(props);
    // Private fields are set up right after super() returns, so the handler already exists here.
    this.observe('ftu', this.#lookForNetworks);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    actions.endShcPolling();
    // Networks that were found before the page opened count as well, without waiting for the store
    // to change.
    this.#lookForNetworks();
    // Any successful answer will do, its content is not looked at. A failure just means that the
    // phone has not joined yet, and the next round asks again.
    this.repeat(() => void getLocalShcStatus(SHC_URL).then(this.#goOn, () => {}), SHORT_TIMEOUT);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    actions.endWifiNetworksPolling();
  }

  #lookForNetworks = () => {
    if (getStore('ftu').state.detectedWifiNetworks.length > 0) this.#goOn();
  };

  /** Several answers may be on their way. */
  #goOn = () => {
    // An answer can also come after the page has gone, and must not pull people away from where
    // they are by then.
    if (this.#hasLeft || !this.componentIsMounted()) return;
    this.#hasLeft = true;
    this.goInto('/firstTimeUse/wlanConnection');
  };

  override render() {
    return (
      <FTUPage
        title={coreLocalise('FTU.ConnectToCentralUnit.Title')}
        iframeSrc={coreLocalise('FTU.ConnectToCentralUnit.iframeResource')}
      >
        <SetupSteps
          tags={[
            'FTU.ConnectToCentralUnit.Line1',
            'FTU.ConnectToCentralUnit.Line2',
            'FTU.ConnectToCentralUnit.Line3',
          ]}
        />
        <ListItemMain>{coreLocalise('FTU.ConnectToCentralUnit.HotspotNotListed')}</ListItemMain>
      </FTUPage>
    );
  }
}

/*
 * Starts the search for units as soon as the page is shown and uses what it has found when the
 * user continues. If a phone has found nothing by then, an overlay covers a short wait before the
 * page moves on. The next page depends on the status of the detected units at that moment.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { ListItemIFrame } from '../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { FullScreenPage } from './pageShells.tsx';

const { registering, SHCQ_STATUS, SHORT_TIMEOUT } = staticConfig.generalStatic;

/**
 * Read from the store at each call, because the list may fill up between the tap and the end of
 * the wait.
 */
const detected = () => getStore('detectedShcDevices').state.detectedShcDevices;

/** Looks for the unit, which should have power and a network by now. */
export class PowerAndConnected extends StoreConnectedPage<{}, { isScanning: boolean }> {
  constructor(props: {}) {
    super(props);
    this.state = { isScanning: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    actions.detectShcDevices();
    // The constructor starts with false, so true means that the state was kept from an earlier
    // scan, whose wait is started anew.
    if (this.state.isScanning) this.#continue();
  }

  #goOn = () => {
    // One unit ready for registration is enough, whatever the others report. An empty list gives
    // false and leads to the updating page.
    const isReady = detected().some(({ operationStatus }) => operationStatus === SHCQ_STATUS.REGISTERING);
    this.goTo(isReady ? '/firstTimeUse/registerShcInfo' : '/firstTimeUse/updating');
  };

  #continue = () => {
    getStore('ftu').forgetTakenOver();
    if (!isMobile() || detected().length > 0) return this.#goOn();
    this.setState({ isScanning: true });
    // The wait runs its full length even if a unit turns up earlier, and it ends in a page change
    // even if none does.
    this.defer(this.#goOn, SHORT_TIMEOUT);
  };

  override render() {
    return (
      <FullScreenPage
        picture={<ListItemIFrame src={registering} />}
        title={coreLocalise('FTU.PowerAndConnected.Title')}
        buttonText={coreLocalise('ContinueButtonCaption')}
        onButtonClick={this.#continue}
      >
        <p>{coreLocalise('FTU.PowerAndConnected.Line1')}</p>
        <PendingOverlay showOverlay={this.state.isScanning} pendingText="FTU.ScanningForSHC" />
      </FullScreenPage>
    );
  }
}

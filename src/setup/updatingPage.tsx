/*
 * Shows how far the detected units have come and leads on to the page where one is registered. The
 * list of units arrives through the connected store, and render works out from their statuses
 * whether to wait or to enable the next button. That button runs #continue, which starts the
 * detection again and then either moves on at once or keeps an overlay up for a while. #goOn picks
 * the next page from the list as it is at that moment.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import type { DetectedShc } from './detectedShcDevicesStore.ts';
import { FTUPage } from './pageShells.tsx';
import { SetupText } from './setupText.tsx';

interface State {
  detectedShcDevices: DetectedShc[];
  isLate: boolean;
  isScanning: boolean;
}

const { buttonGreenOrange, MEDIUM_TIMEOUT, SHCQ_STATUS, SHORT_TIMEOUT, updating } =
  staticConfig.generalStatic;

/** The unit is not ready yet: it fetches its software, or was not found at all. */
export class Updating extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { detectedShcDevices: [], isLate: false, isScanning: false };
    this.connect('detectedShcDevices', ({ detectedShcDevices }) => ({ detectedShcDevices }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The page of the numbers has ended the search, and a step back leads from there to the unit that is waited for.
    if (this.state.detectedShcDevices.length > 0) actions.detectShcDevices();
    else actions.endShcPolling();
    // The hint and the link to manual entry also need a unit that is still updating, so this flag
    // alone shows nothing.
    this.defer(() => this.setState({ isLate: true }), MEDIUM_TIMEOUT);
    // The timer that leads on is started in #continue, so a mount with isScanning already set has
    // to run that step again.
    if (this.state.isScanning) this.#continue();
  }

  #goOn = () => {
    // Evaluated when the timer fires, not when it is set, so a unit found during the scan still
    // leads to its own page.
    const isFound = this.state.detectedShcDevices.length > 0;
    this.goTo(isFound ? '/firstTimeUse/registerShcInfo' : '/firstTimeUse/registerShc');
  };

  #continue = () => {
    getStore('ftu').forgetTakenOver();
    actions.detectShcDevices();
    // The wait is for mobile devices with an empty list; otherwise the page changes without an
    // overlay.
    if (!isMobile() || this.state.detectedShcDevices.length > 0) return this.#goOn();
    this.setState({ isScanning: true });
    this.defer(this.#goOn, SHORT_TIMEOUT);
  };

  override render() {
    const { detectedShcDevices, isLate, isScanning } = this.state;
    const isAny = (status: string) =>
      detectedShcDevices.some(({ operationStatus }) => operationStatus === status);
    // One that is ready need not wait for another one, which may be the neighbour's.
    const isUpdating = isAny(SHCQ_STATUS.UPDATING) && !isAny(SHCQ_STATUS.REGISTERING);
    return (
      <FTUPage
        fullBleed
        title={coreLocalise('FTU.Updating.Title')}
        iframeSrc={isUpdating ? updating : buttonGreenOrange}
        handleNext={this.#continue}
        nextButtonDisabled={isUpdating}
        fullBleedPendingAnimation={isUpdating}
      >
        <SetupText tag={isUpdating ? 'FTU.Updating.Line1' : 'FTU.Updating.Line3'} />
        <SetupText tag={isUpdating ? 'FTU.Updating.Line2' : 'FTU.Updating.Line4'} />
        {isUpdating && isLate && (
          <>
            <SetupText tag="FTU.Updating.TooLong" />
            <ListItemLink
              link="/firstTimeUse/registerShc"
              title={coreLocalise('FTU.Updating.ManualInclusion')}
            />
          </>
        )}
        <PendingOverlay showOverlay={isScanning} pendingText="FTU.ScanningForSHC" />
      </FTUPage>
    );
  }
}

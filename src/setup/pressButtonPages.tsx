/*
 * Both pages here show how to press the button on a unit, while their common base class watches
 * the detected units. Store changes become component state, each update offers that state to the
 * 'ftu' store, and a successful takeOver there moves on to the validation. Subclasses supply only
 * the drawing and leave the lifecycle methods to the base.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import type { DetectedShc } from './detectedShcDevicesStore.ts';
import { FTUPage } from './pageShells.tsx';
import { SetupText } from './setupText.tsx';

const { buttonPressGreen, buttonPressOrange, SHCQ_STATUS } = staticConfig.generalStatic;

/** Waits until the user has pressed the button of a unit, and registers that one. */
abstract class PressButtonPage<P = {}> extends StoreConnectedPage<P, { detectedShcDevices: DetectedShc[] }> {
  constructor(props: P) {
    super(props);
    this.connect('detectedShcDevices', ({ detectedShcDevices }) => ({ detectedShcDevices }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The registration has ended the search, and this page may be shown again after it.
    actions.detectShcDevices();
    // Needed besides the check after updates: the button may have been pressed before this page
    // was mounted, and then no change need follow.
    this.#register();
  }

  /**
   * Runs after any update, not just one from the detected units, so takeOver is asked repeatedly
   * with the same list.
   */
  override componentDidUpdate(): void {
    this.#register();
  }

  #register(): void {
    const isPressed = getStore('ftu').takeOver(this.state.detectedShcDevices);
    // A step back to this page would find the button pressed already.
    if (isPressed) this.goInto('/firstTimeUse/validateConfiguration');
  }
}

/** The first search has found units. */
export class CentralUnitFound extends PressButtonPage<{ params: { shcFound?: string } }> {
  override render() {
    const { detectedShcDevices } = this.state;
    // Judged only for a single unit. With two or more, one that is updating doesn't change the
    // picture.
    const isUpdating =
      detectedShcDevices.length === 1 && detectedShcDevices[0]!.operationStatus === SHCQ_STATUS.UPDATING;
    // The parameter is text from the path: "1" counts as ready, while "2" or a missing one, which
    // becomes NaN, gives the orange picture and the second line of text.
    const isReady = Number(this.props.params.shcFound) === 1 && !isUpdating;
    return (
      <FTUPage
        title={coreLocalise('FTU.CentralUnitFound.Title')}
        iframeSrc={isReady ? buttonPressGreen : buttonPressOrange}
      >
        <SetupText tag="FTU.CentralUnitFound.Line1" />
        {!isReady && <SetupText tag="FTU.CentralUnitFound.Line2" />}
        <ListItemLink
          link="/firstTimeUse/gettingStarted"
          title={coreLocalise('FTU.CentralUnitFound.DoesNotWork')}
        />
        <ListItemLink
          link="/firstTimeUse/gettingStarted"
          title={coreLocalise('FTU.CentralUnitFound.RegisterAnotherUnit')}
        />
      </FTUPage>
    );
  }
}

/**
 * Reached without a count of units, so it shows the green picture in any case and offers typing
 * the numbers as the way out.
 */
export class RegisterShcInfo extends PressButtonPage {
  override render() {
    return (
      <FTUPage title={coreLocalise('FTU.RegisterShcInfo.Title')} iframeSrc={buttonPressGreen}>
        <SetupText tag="FTU.RegisterShcInfo.Line1" />
        <ListItemLink
          link="/firstTimeUse/registerShc"
          title={coreLocalise('FTU.RegisterShcInfo.NotWorking')}
        />
      </FTUPage>
    );
  }
}

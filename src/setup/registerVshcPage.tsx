/*
 * Registers a virtual unit for the account as soon as the page is shown, and opens the map once
 * the unit is connected. Two signs of that are used side by side, the connectivity event and
 * asking for the unit, and either one leads on. A failure in the registration or in the wait swaps
 * the overlay for a dialog, from which the user can try again, log out or return to the selection.
 */
import { waitForControllerConnectivityChanged } from '../data/domain/eventWaiters.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { TextDialog } from '../ui/dialogs/textDialog.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { askForUnit, runRegistration } from './registrationRun.ts';
import { registerVshc } from './unitRegistration.ts';

interface VshcRetryModalProps {
  show?: boolean;
  onClose?: () => void;
  titleText?: string;
  bodyText?: string;
  buttonText?: string;
  tryAgain?: () => void;
  showLogout?: boolean;
}

/**
 * Shown by default, so a caller may simply render it when needed. Without texts of its own both
 * the title and the button say that it is tried again.
 */
export function VshcRetryModal({ show = true, showLogout, ...props }: VshcRetryModalProps) {
  const again = coreLocalise('RetryingText');
  return (
    <TextDialog
      show={show}
      onHide={props.onClose}
      closeButton
      warning
      title={props.titleText ?? again}
      text={props.bodyText}
    >
      <Button onClick={props.tryAgain}>{props.buttonText ?? again}</Button>
      {showLogout && (
        <Button look="secondary" onClick={() => actions.logout()}>
          {coreLocalise('LogoutButtonTag')}
        </Button>
      )}
    </TextDialog>
  );
}

const register = async () => {
  // Only the wait may have failed the last time.
  if (!Credentials.serialNumber) await registerVshc();
};

/** Gives the account a virtual unit, and goes on when that is there. */
export class RegisterVShc extends PromiseTrackingPage<{}, { hasFailed: boolean }> {
  constructor(props: {}) {
    super(props);
    this.state = { hasFailed: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // A page that is shown again doesn't register by itself once more. If a unit was registered
    // before, only the asking is resumed.
    if (!this.hasRested) void this.#register();
    else if (Credentials.serialNumber) askForUnit(this, this.#goOn);
  }

  async #register(): Promise<void> {
    // Brings the overlay back when the dialog has called for another try.
    this.setState({ hasFailed: false });
    // Before the event stream is opened: the unit may be quick.
    const event = waitForControllerConnectivityChanged(true);
    // Nobody waits for it after a registration that failed.
    event.catch(() => {});
    // Both waits are inside, so an event that fails to come ends in the same dialog as a refused
    // registration.
    try {
      await this.whileHere(runRegistration(register));
      askForUnit(this, this.#goOn);
      await this.whileHere(event);
      this.#goOn();
    } catch (error) {
      log.warn('The virtual unit was not registered', error);
      this.setState({ hasFailed: true });
    }
  }

  #goOn = () => {
    // Ends the asking that was started for this page before leaving it.
    this.cancelAll();
    this.goTo('/welcomeScreen/map');
  };

  override render() {
    if (!this.state.hasFailed) return <PendingOverlay showOverlay pendingText="RegisteringTag" />;
    return (
      <VshcRetryModal
        titleText={coreLocalise('FTU.VshcSetup.TryAgain.Headline')}
        bodyText={coreLocalise('FTU.VshcSetup.TryAgain.Subline')}
        buttonText={coreLocalise('FTU.VshcSetup.TryAgain.Button')}
        showLogout
        tryAgain={() => void this.#register()}
        onClose={() => this.goTo('/firstTimeUse/selectShc')}
      />
    );
  }
}

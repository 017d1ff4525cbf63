import { staticConfig } from '../config/staticConfig.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { fromBase64, toPathSegment } from '../text/base64Text.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { ShcOfflineModal } from '../ui/dialogs/shcOfflineModal.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { askForUnit } from './registrationRun.ts';
import { SetupResultModal } from './setupResultModal.tsx';

interface Props {
  params: { nextStep?: string };
}

const { LONG_TIMEOUT, setupModalContents } = staticConfig.generalStatic;

/** Waits until the unit that was just registered is connected. */
export class PendingRegistrationPage extends StoreConnectedPage<Props, { isOnline?: boolean }> {
  constructor(props: Props) {
    super(props);
    let known = getStore('shc').state.connected;
    // Unknown, not offline: a new unit takes its time to connect.
    this.state = { isOnline: known || undefined };
    this.observe('shc', () => {
      const { connected } = getStore('shc').state;
      if (connected === known) return;
      known = connected;
      this.#tell(connected);
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.state.isOnline) return this.#goOn();
    askForUnit(this, () => this.#tell(true));
    this.defer(() => this.#tell(false), 2 * LONG_TIMEOUT);
  }

  #tell(isOnline: boolean): void {
    if (isOnline) this.cancelAll();
    this.setState({ isOnline });
    if (isOnline) this.#goOn();
  }

  /** The page that follows. Without one it is the home screen, which opens by a tap. */
  get #nextStep(): string | undefined {
    const { nextStep } = this.props.params;
    return nextStep && fromBase64(nextStep) !== 'setupComplete' ? nextStep : undefined;
  }

  /** In the place of this page: a step back to it would lead on once more. */
  #goOn(): void {
    if (this.#nextStep) this.goInto(`/loading/${encodeURIComponent(this.#nextStep)}`);
  }

  #openHome = () => {
    // The move to the new unit isn't over yet.
    const path = getStore('shc').state.migration ? `/${toPathSegment('/migrationHome')}` : '';
    this.goInto(`/loading${path}`);
  };

  override render() {
    const { isOnline } = this.state;
    if (isOnline === false) return <ShcOfflineModal />;
    if (!isOnline || this.#nextStep) return <PendingOverlay showOverlay pendingText="FTU.ApplySettings" />;
    return (
      <SetupResultModal
        modalParameters={{
          hideTransparency: true,
          isSuccessModal: true,
          modalTitle: setupModalContents.SetupCompleteTitle,
          modalBody: setupModalContents.SetupCompleteBody,
          buttons: { continueButtonText: 'ContinueButtonCaption' },
          actions: { continue: this.#openHome },
        }}
      />
    );
  }
}

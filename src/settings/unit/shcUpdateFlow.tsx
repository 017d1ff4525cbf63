/*
 * Leads the user through an update of the central unit in one dialog whose content changes. The
 * 'shc' store is copied into the component state, #step reduces it to one step, and the step picks
 * texts and buttons from a table. A tap to proceed first looks up whether the user has accepted
 * the latest terms, then either offers them or dispatches the update or migration. From there on
 * the store drives the dialog, and outside a migration the flow closes itself as soon as no step
 * is left.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { getUser } from '../../data/transport/accountOperations.ts';
import { log } from '../../log/log.ts';
import { redirectToTermsAndCondition } from '../../signIn/accountRedirects.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { TermsAcceptanceModal } from '../../ui/dialogs/termsAcceptanceModal.tsx';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { Markup } from '../../ui/markup.tsx';
import { oneAtATime } from '../../ui/oneAtATime.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';

interface ShcUpdateFlowProps {
  /**
   * Any non-empty value turns the update into a migration; 'installation' also makes cancelling a
   * logout.
   */
  params?: { fromMigration?: string };
  /** Of the page that shows the flow inside itself. */
  onHide?: () => void;
}

interface State {
  /**
   * Set once the update is dispatched from here. Before that, updating being false must not be
   * taken for the end of an update.
   */
  updateStarted: boolean;
  /** They have to be accepted before the update. */
  terms?: 'offered' | 'shown';
  updating: boolean;
  moving: boolean;
  restarting: boolean;
  /** The last tap has come to nothing. */
  hasFailed: boolean;
}

type Step = 'confirmation' | 'downloading' | 'restarting';

/** What each step says and offers. */
const steps: Record<Step, { title: TextTag; body: TextTag; proceed?: TextTag; cancel?: TextTag }> = {
  confirmation: {
    title: 'UpdateShcModalTitle',
    body: 'UpdateShcModalBody',
    proceed: 'UpdateButtonTag',
    cancel: 'CancelTag',
  },
  downloading: { title: 'DownloadingModalTitle', body: 'DownloadingModalBody' },
  restarting: {
    title: 'ShcRebootingModalTitle',
    body: 'ShcRebootingModalBody',
    proceed: 'ReconnectButtonTag',
    cancel: 'LogoutButtonTag',
  },
};

interface StepModalProps {
  step: Step;
  hasFailed: boolean;
  onProceed: () => void;
  onCancel: () => void;
}

/**
 * The downloading step gets neither buttons nor onHide, so it offers the user nothing to do. The
 * restarting step has buttons but no onHide, which leaves reconnecting or logging out.
 */
function StepModal({ step, hasFailed, onProceed, onCancel }: StepModalProps) {
  const { title, body, proceed, cancel } = steps[step];
  return (
    <TextDialog
      show
      onHide={step === 'confirmation' ? onCancel : undefined}
      warning
      picture={step === 'downloading' ? <InlinePendingAnimation /> : undefined}
      title={coreLocalise(title)}
      text={
        <>
          <Markup text={coreLocalise(body)} />
          {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </>
      }
    >
      {proceed && (
        <Button id={proceed} onClick={onProceed}>
          {coreLocalise(proceed)}
        </Button>
      )}
      {cancel && (
        <Button id={cancel} look="secondary" onClick={onCancel}>
          {coreLocalise(cancel)}
        </Button>
      )}
    </TextDialog>
  );
}

/** Asks before the central unit's software is updated, and follows the unit until it is back. */
export class ShcUpdateFlow extends StoreConnectedPage<ShcUpdateFlowProps, State> {
  readonly #fromMigration = this.props.params?.fromMigration;
  /**
   * Leaving twice would go back two pages: componentDidUpdate may run again before the component
   * is gone.
   */
  #isClosed = false;

  constructor(props: ShcUpdateFlowProps) {
    super(props);
    this.state = {
      updateStarted: false,
      updating: false,
      moving: false,
      restarting: false,
      hasFailed: false,
    };
    // Quorel and virtual units are restarting at 'shuttingDown', all others at 'Rebooting'. While
    // settings is missing, the comparison fails and the unit counts as not restarting.
    this.connect('shc', ({ updating, moving, settings }) => ({
      updating,
      moving,
      restarting: settings?.osState === (isShcQuorelOrVirtual() ? 'shuttingDown' : 'Rebooting'),
    }));
  }

  /**
   * Notices the end of an update. While the terms are open nothing closes, because updateStarted
   * is still false and the step is therefore 'confirmation'.
   */
  override componentDidUpdate(): void {
    if (!this.#step()) this.#close();
  }

  #step(): Step | undefined {
    const { updateStarted, updating, moving, restarting } = this.state;
    // A move goes on by itself, also when the page is left and opened again. One that has failed is offered again.
    if (this.#fromMigration) return moving ? 'downloading' : 'confirmation';
    if (!updateStarted) return 'confirmation';
    // Comes before updating: with both flags true the restart is shown. With both false after the
    // start, the result is undefined and the flow closes.
    if (restarting) return 'restarting';
    return updating ? 'downloading' : undefined;
  }

  #close = () => {
    if (this.#isClosed) return;
    this.#isClosed = true;
    if (this.props.onHide) this.props.onHide();
    else this.goBack();
  };

  #cancel = () => {
    if (this.#fromMigration === 'installation') actions.logout();
    else this.#close();
  };

  /**
   * A failure of the work ends here as a banner in the dialog, so callers can drop the promise
   * with void.
   */
  async #goOn(work: () => Promise<void>): Promise<void> {
    this.setState({ hasFailed: false });
    try {
      await work();
    } catch (error) {
      log.warn('The update does not go on', error);
      this.setState({ hasFailed: true });
    }
  }

  performUpdate = oneAtATime(() =>
    this.#goOn(async () => {
      const { data } = await this.whileHere(getUser());
      // The user may have cancelled while the request ran; an update must not start after that.
      if (this.#isClosed) return;
      if (data?.latestTaCAccepted !== true) {
        this.setState({ terms: 'offered' });
        return;
      }
      this.setState({ updateStarted: true });
      if (this.#fromMigration) actions.migrateShc();
      else actions.updateShc();
    }),
  );

  /**
   * The action reports through two callbacks. As a promise, its failure reaches #goOn and leaves
   * the restart dialog open for another tap.
   */
  #reconnect = oneAtATime(() =>
    this.#goOn(async () => {
      await this.whileHere(
        new Promise<void>((resolve, reject) => systemActions.updateShcData(resolve, reject)),
      );
      this.#close();
    }),
  );

  /** Nothing is asked while they are read. Then comes the question about the update again. */
  #showTerms = async () => {
    this.setState({ terms: 'shown' });
    let hasFailed = false;
    try {
      await this.whileHere(redirectToTermsAndCondition());
    } catch (error) {
      log.info('The terms were not accepted', error);
      // Whoever closes them leaves no error.
      hasFailed = error !== undefined;
    }
    // Leads back to the confirmation in either case. Acceptance is not assumed here: the next tap
    // on update asks getUser again.
    this.setState({ terms: undefined, hasFailed });
  };

  override render() {
    const { terms } = this.state;
    if (terms === 'shown') return null;
    if (terms) {
      return <TermsAcceptanceModal show onAccept={() => void this.#showTerms()} onClose={this.#cancel} />;
    }
    const step = this.#step();
    if (!step) return null;
    const common = { step, hasFailed: this.state.hasFailed };
    return step === 'restarting' ? (
      <StepModal {...common} onProceed={() => void this.#reconnect()} onCancel={() => actions.logout()} />
    ) : (
      <StepModal {...common} onProceed={() => void this.performUpdate()} onCancel={this.#cancel} />
    );
  }
}

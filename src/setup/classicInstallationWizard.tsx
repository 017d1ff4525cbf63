/*
 * Guides through four steps, numbered 0 to 3 in the route, and registers a classic central unit by
 * serial number and PIN. On mounting it asks the back end for a stored configuration, and step 3
 * first offers to restore one that exists. The numbers sit in a tracker at module level, outside
 * the component. After a successful registration the wizard waits for the unit by polling, by
 * store event and by a deadline, and the first of them leads to '/loading'. Failures end in a
 * modal, at the number fields or, when the rejection carries nothing, in a logout.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../data/domain/currentShc.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getUserShcConfiguration } from '../data/transport/accountOperations.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import type { ErrorRecord } from '../records/records.ts';
import { checkTerms } from '../signIn/userHelpers.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { ListItemImage } from '../ui/lists/listItems.tsx';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';
import { FullbleedContainer, MainContentFrame, WizardHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { NumberField } from './numberField.tsx';
import { AppHeader } from './pageShells.tsx';
import { failureModal, termsRefusedModal } from './registrationFailures.ts';
import { runRegistration } from './registrationRun.ts';
import { type ModalParameters, SetupResultModal } from './setupResultModal.tsx';
import { SetupText } from './setupText.tsx';
import { registerShc } from './unitRegistration.ts';

interface Props {
  params: { step?: string };
}

interface State {
  /** Whether an earlier unit has left settings; not known before the back end has answered. */
  stored: 'unknown' | 'none' | 'some' | 'unreadable';
  /** What the user wants to do with them. */
  restoring?: boolean;
  /**
   * Marks both number fields. Editing them doesn't clear it; the next attempt to register does.
   */
  showError: boolean;
  /** The back end has called the numbers wrong, as they stand. */
  isRefused: boolean;
  modalParameters?: ModalParameters;
  pendingText?: TextTag;
}

const { errorCodes, generalStatic, paths, constants } = staticConfig;
const { bodyTextContents, LONG_TIMEOUT, max8CharacterLimitation, productImageShcC, SHORT_TIMEOUT } =
  generalStatic;

const identificationStep = 3;
const serialLength = 12;
const resourceUrl = [paths.resourcesServerIp, 'SHC.zelvio', '2.0.27', constants.tenant].join('/');

/** Read from a sticker: a step back out of the wizard must not lose them. */
const tracker = new ChangeTracker({ serial: '', pin: '' });

/**
 * '2' gives 2, while a missing step, '7' or '12' gives 0, so the result stays in range for the
 * step arithmetic and for bodyTextContents.
 */
const stepOf = ({ params: { step } }: Props): number => (/^[0-3]$/.test(step ?? '') ? Number(step) : 0);

/** A 3.0 unit is known before it is connected; all others are there when they are known. */
function isStarting({ gateway }: Awaited<ReturnType<typeof getControllerStatus>>): boolean {
  // '3.0.14' without a connection is still starting; '3.1.2' or a connected '3.0.14' is not.
  // String keeps a missing version from throwing, and such a unit counts as there.
  const [major, minor] = String(gateway.appVersion).split('.');
  return !gateway.connected && major === '3' && minor === '0';
}

async function registerByNumbers(restoring = false): Promise<void> {
  // The numbers are read before the first await, so the whole attempt uses one pair. The restart
  // is reached only when both calls succeed; a failed attempt keeps what was typed.
  const { serial, pin } = tracker.currentValue;
  await checkTerms('BackToLandingScreenTag');
  await registerShc(serial, pin, restoring);
  tracker.restart();
}

/** Step by step to a classic central unit. */
export class ClassicInstallationWizard extends StoreConnectedPage<Props, State> {
  readonly #hasShc = Boolean(getStore('application').state.serialNumber);
  /**
   * True from the registration until #finish. Connection events before that pass without effect,
   * and #finish acts once per wait.
   */
  #isWaiting = false;

  constructor(props: Props) {
    super(props);
    this.state = { stored: 'unknown', showError: false, isRefused: false };
    this.observe('shc', ({ connected }) => {
      if (connected && this.#isWaiting) this.#finish();
    });
    this.follow(
      () => stepOf(this.props),
      // Whoever steps back is asked again: tapped by mistake, "Start from scratch" would cost them the home.
      () => this.setState({ restoring: undefined }),
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // A mount during the wait arms polling and deadline again. With hasRested set, the lookup
    // below isn't repeated.
    if (this.#isWaiting) this.#waitForUnit();
    if (this.hasRested) return;
    if (this.#hasShc) this.goInto('/home');
    else void this.#lookForConfiguration();
  }

  /**
   * The content of an answer is ignored: success means 'some', the code for no stored
   * configuration or an empty rejection means 'none', and other errors mean 'unreadable'. The
   * result is also returned, because setState doesn't promise to have updated this.state by the
   * time the caller goes on.
   */
  async #lookForConfiguration(): Promise<State['stored']> {
    let stored: State['stored'] = 'some';
    try {
      await this.whileHere(getUserShcConfiguration());
    } catch (error: any) {
      const isNone = !error || error.errorcode === errorCodes.noStoredConfiguration;
      stored = isNone ? 'none' : 'unreadable';
      if (!isNone) log.warn('getUserShcConfiguration error', error);
    }
    this.setState({ stored });
    return stored;
  }

  /**
   * Both answers, true and false, end the offer; only undefined keeps it open.
   */
  get #isOffering(): boolean {
    return (
      stepOf(this.props) === identificationStep &&
      this.state.stored === 'some' &&
      this.state.restoring === undefined
    );
  }

  /**
   * The first three steps are open. At the last one a serial number of 11 characters blocks, and
   * so do complete numbers that were refused, until one of them is edited.
   */
  get #canGoOn(): boolean {
    const { serial, pin } = tracker.currentValue;
    const isComplete = serial.length === serialLength && pin.length === max8CharacterLimitation;
    return stepOf(this.props) < identificationStep || (isComplete && !this.state.isRefused);
  }

  #goOn = () => {
    const step = stepOf(this.props);
    if (step < identificationStep) this.goTo(`/installation/${step + 1}`);
    else void this.#register();
  };

  async #register(): Promise<void> {
    this.setState({ showError: false });
    if (this.state.stored === 'unreadable') {
      // Registered without them, the settings would be lost.
      this.setState({ pendingText: 'RegisteringShcPendingModal' });
      // The second lookup decides: 'unreadable' shows a failure, 'some' lifts the overlay so that
      // the offer appears, and only 'none' goes on to register.
      const stored = await this.#lookForConfiguration();
      if (stored === 'unreadable') this.#fail({});
      else if (stored === 'some') this.setState({ pendingText: undefined });
      if (stored !== 'none') return;
    }
    await this.#send();
  }

  /** What the user has decided holds until the end, also after a step back. */
  async #send(restoring = this.state.restoring, refusal?: unknown): Promise<void> {
    this.setState({ pendingText: 'RegisteringShcPendingModal', modalParameters: undefined });
    try {
      await this.whileHere(runRegistration(() => registerByNumbers(restoring), refusal));
      // The overlay stays up while the unit is awaited; #finish only changes its text.
      this.#waitForUnit();
    } catch (error: any) {
      // The user has not accepted the terms.
      if (error) this.#fail(error, restoring);
      else actions.logout();
    }
  }

  #fail(error: Partial<ErrorRecord>, restoring?: boolean): void {
    const code = error.errorcode;
    this.setState({ pendingText: undefined });
    if (code === errorCodes.missingArgument) {
      // Wrong numbers are shown at the fields instead of in a modal. The refusal blocks the same
      // pair from being sent again until #note lifts it.
      this.setState({ showError: true, isRefused: true });
      return;
    }
    const isTaken = code === errorCodes.registrationFailure;
    // A registration failure is passed on without its code, like an error that has none. Reading
    // the terms sends again with the restoring of this attempt, even if the state has changed
    // since.
    const modalParameters = failureModal(isTaken ? undefined : code, {
      tryAgain: () => this.setState({ modalParameters: undefined }),
      readTerms: () => void this.#send(restoring, error),
      ignoreTerms: () => this.setState({ modalParameters: termsRefusedModal() }),
    });
    // When true, render leaves out the page behind the modal. Clearing the modal with tryAgain
    // brings the page back.
    const hideTransparency = code !== errorCodes.accessNotAllowed;
    this.setState({ modalParameters: { ...modalParameters, hideTransparency } });
  }

  /** Whatever comes first ends it: an answer, the event, or the time. */
  #waitForUnit(): void {
    this.#isWaiting = true;
    const ask = async () => {
      // A failed request counts as there: only an answer that describes a starting 3.0 unit
      // prolongs the wait.
      const isNotThereYet = await getControllerStatus().then(isStarting, () => false);
      if (!isNotThereYet) this.#finish();
    };
    this.repeat(() => void ask(), SHORT_TIMEOUT);
    this.defer(() => this.#finish(), LONG_TIMEOUT);
  }

  #finish(): void {
    // Poll, event and deadline can come in any order, and the first one clears the flag. If the
    // component isn't mounted, the flag stays set and the next mount takes up the wait.
    if (!this.#isWaiting || !this.componentIsMounted()) return;
    this.#isWaiting = false;
    this.cancelAll();
    this.setState({ modalParameters: undefined, pendingText: 'ConnectionPendingModal' });
    this.goInto('/loading');
  }

  #note = (field: 'serial' | 'pin') => (value: string) => {
    tracker.setChange(field, value);
    this.setState({ isRefused: false });
  };

  /**
   * The buttons only record the decision. With it #isOffering turns false, and the number fields
   * take the place of this form.
   */
  #offer() {
    return (
      <InputForm
        className="setup_form"
        saveText={coreLocalise('RestoreConfigButtonTag')}
        onSave={() => this.setState({ restoring: true })}
        intermediate={
          <Button look="secondary" onClick={() => this.setState({ restoring: false })}>
            {coreLocalise('StartFreshButtonTag')}
          </Button>
        }
      >
        <MainContentFrame>
          <SetupText tag="RestoreConfigPageBodyText" resourceUrl={resourceUrl} />
        </MainContentFrame>
      </InputForm>
    );
  }

  #identification() {
    const { serial, pin } = tracker.currentValue;
    const { showError } = this.state;
    // Whoever replaces a modern unit reads another sticker.
    const isModern = isShcQuorelOrVirtual();
    // Becomes the end of the text tags: 'EnterPinHeaderTag' for a modern unit,
    // 'EnterPinHeaderTagShcClassic' otherwise.
    const kind = isModern ? '' : 'ShcClassic';
    return (
      <>
        <SetupText tag={`IdentificationStepBodyTag${kind}`} resourceUrl={resourceUrl} />
        <NumberField
          label={coreLocalise('SerialNumberHeaderTag')}
          placeholder={isModern ? coreLocalise('SerialNumberTextBoxDefaultText') : ''}
          value={serial}
          length={serialLength}
          hasError={showError}
          onChange={this.#note('serial')}
        />
        <NumberField
          label={coreLocalise(`EnterPinHeaderTag${kind}`)}
          placeholder={isModern ? coreLocalise('EnterPinTextBoxDefaultText') : ''}
          value={pin}
          length={max8CharacterLimitation}
          hasError={showError}
          errorMessage={coreLocalise('SerialOrPinNotCorrectErrorText')}
          onChange={this.#note('pin')}
        />
        <SetupText tag={`IdentificationStepFinalBodyTag${kind}`} resourceUrl={resourceUrl} />
      </>
    );
  }

  #steps() {
    const step = stepOf(this.props);
    return (
      <InputForm noButton className="setup_form" disabled={!this.#canGoOn} onSave={this.#goOn}>
        <FullbleedContainer
          buttonText={coreLocalise('ContinueButtonCaption')}
          buttonDisabled={!this.#canGoOn}
          onButtonClick={this.#goOn}
        >
          {this.#header()}
          <MainContentFrame>
            {step === identificationStep ? (
              this.#identification()
            ) : (
              <>
                <ListItemImage src={productImageShcC} />
                <SetupText tag={bodyTextContents[step]!} resourceUrl={resourceUrl} />
              </>
            )}
          </MainContentFrame>
        </FullbleedContainer>
      </InputForm>
    );
  }

  #header() {
    // The progress beside the title is 25% at step 0 and 100% at step 3.
    const title = coreLocalise(this.#isOffering ? 'RestoreConfigTag' : 'InstallationTag');
    return (
      <WizardHeader title={title} progress={`${(stepOf(this.props) + 1) * 25}%`}>
        <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBack()} />
      </WizardHeader>
    );
  }

  override render() {
    const { modalParameters, stored } = this.state;
    // Step 3 can be reached before the lookup has answered. The overlay covers it until it is
    // known whether to offer the restore or to ask for the numbers.
    const isAsking = stepOf(this.props) === identificationStep && stored === 'unknown';
    const pendingText = this.state.pendingText ?? (isAsking ? 'RegisteringShcPendingModal' : undefined);
    return (
      <>
        {!modalParameters?.hideTransparency && (
          <div className="setup_frame">
            <AppHeader />
            {this.#isOffering ? (
              <>
                {this.#header()}
                {this.#offer()}
              </>
            ) : (
              this.#steps()
            )}
          </div>
        )}
        <PendingOverlay showOverlay={pendingText !== undefined} pendingText={pendingText} />
        <SetupResultModal modalParameters={modalParameters} />
      </>
    );
  }
}

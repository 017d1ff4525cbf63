/*
 * Takes the registration numbers from the store, looks for a stored configuration and registers
 * the unit with or without it. On mounting, the page either redirects or starts the lookup; a
 * result is shown as a choice, while a missing configuration leads straight to registration. Both
 * ways end in #register, which hands a callback to runRegistration and goes to a pending page that
 * carries the next step in its path. Failures go through #fail, which sends wrong numbers back to
 * the page where they are typed and shows a modal for the rest.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getUserShcConfiguration } from '../data/transport/accountOperations.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { toPathSegment } from '../text/base64Text.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { ConfigAvailablePage, ConfigIncompatiblePage } from './configurationPages.tsx';
import { failureModal, termsRefusedModal } from './registrationFailures.ts';
import { runRegistration } from './registrationRun.ts';
import { type ModalParameters, SetupResultModal } from './setupResultModal.tsx';
import { registerShc } from './unitRegistration.ts';

interface StoredConfiguration {
  config?: { hardwareType?: string };
}

interface State {
  /** Of an earlier unit; the user has to decide about it. */
  stored?: StoredConfiguration;
  pending: boolean;
  modalParameters?: ModalParameters;
}

const { errorCodes, generalStatic } = staticConfig;
const { CONFIG_TYPE, SHC_TYPE } = generalStatic;

/** Nothing for a configuration that does not fit the unit. */
function configTypeOf({ config }: StoredConfiguration, chosenKind?: string) {
  const isFromClassic = config?.hardwareType === SHC_TYPE.CLASSIC;
  // With CLASSIC chosen, a configuration of another hardware type gives undefined, and #page then
  // shows ConfigIncompatiblePage.
  if (!config || (chosenKind === SHC_TYPE.CLASSIC && !isFromClassic)) return undefined;
  // QUOREL chosen with a configuration of another type, or without a type, gives OLD_VERSION. With
  // no chosen kind, whatever configuration there is counts as CURRENT_VERSION.
  const isOlder = chosenKind === SHC_TYPE.QUOREL && config.hardwareType !== SHC_TYPE.QUOREL;
  return isOlder ? CONFIG_TYPE.OLD_VERSION : CONFIG_TYPE.CURRENT_VERSION;
}

/**
 * To the page that shows the numbers and what is wrong with them. It need not be the one before: a user who has pressed
 * the unit's button has typed none.
 */
const returnToNumbers = () => NavigationHistoryCache.giveWayTo('/firstTimeUse/registerShc');

/** Registers the unit whose numbers are known, with the settings of an earlier one if the user likes. */
export class ValidateConfiguration extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { pending: true };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // With hasRested set, neither the redirects nor the lookup run again.
    if (this.hasRested) return;
    actions.endShcPolling();
    const { registrationPin, registrationSerialNumber } = getStore('ftu').state;
    // The order matters: an application that already has a serial number goes home even if the
    // registration numbers are missing. The lookup starts only with both numbers present, and
    // #register relies on that where it asserts them.
    if (getStore('application').state.serialNumber) this.goInto('/home');
    else if (!registrationPin || !registrationSerialNumber) this.goInto('/firstTimeUse/registerShc');
    else void this.#lookForConfiguration();
  }

  /**
   * Computed anew at each access from the state and the ftu store. Before a configuration is
   * stored, the empty object yields undefined, so #register does not treat the run as a migration.
   */
  get #configType() {
    const ftu = getStore('ftu');
    const chosenKind = ftu.state.selectedShc;
    // A unit that was found by itself is no classic one, whichever road the user has looked at before.
    const isForeign = ftu.isTakenOver && chosenKind === SHC_TYPE.CLASSIC;
    return configTypeOf(this.state.stored ?? {}, isForeign ? undefined : chosenKind);
  }

  async #lookForConfiguration(): Promise<void> {
    try {
      const stored = await this.whileHere(getUserShcConfiguration());
      this.setState({ stored, pending: false });
    } catch (error: any) {
      // No stored configuration means there is nothing to ask the user, so registration starts at
      // once with keep set to false. The pending overlay stays up in between.
      if (!error || error.errorcode === errorCodes.noStoredConfiguration) return this.#keep(false);
      log.warn('getUserShcConfiguration error', error);
      // Registered without them, the settings would be lost.
      this.#showModal(false);
    }
  }

  #keep = (keep: boolean) => void this.#register(keep);

  async #register(keep: boolean, refusal?: unknown): Promise<void> {
    const { registrationPin, registrationSerialNumber: serialNumber } = getStore('ftu').state;
    // Settled before the run, because the callback uses it after resetRegistrationData has been
    // called.
    const isMigration = this.#configType !== undefined && getStore('shc').state.migration;
    const register = async () => {
      // The steps after this one run only when registration has succeeded; a failure leaves the
      // numbers in the store for another try.
      await registerShc(serialNumber!, registrationPin!, keep);
      // A unit goes on telling its PIN: it must not be taken for a new one.
      getStore('detectedShcDevices').forget(serialNumber!);
      actions.resetRegistrationData();
      if (isMigration) log.info('User migration!');
      else log.info(`Old user registration ${keep ? 'with' : 'without'} keep config!`);
      // This becomes the last segment of the pending page's path. Without migration, keep set to
      // true gives setupComplete and false gives preHomeSetup.
      return isMigration || keep ? 'setupComplete' : '/firstTimeUse/preHomeSetup';
    };
    // A second attempt from the terms modal must clear that modal, or it would stay beside the
    // overlay.
    this.setState({ pending: true, modalParameters: undefined });
    try {
      const nextStep = await this.whileHere(runRegistration(register, refusal));
      this.goTo(`/firstTimeUse/pendingRegistration/${toPathSegment(nextStep)}`);
    } catch (error: any) {
      this.#fail(keep, error);
    }
  }

  #fail(keep: boolean, error?: { errorcode?: number; messages?: string[] }): void {
    const code = error?.errorcode;
    const isPinWrong = code === errorCodes.missingArgument;
    const isNumberWrong = code === errorCodes.entityNotFound;
    // When one of the numbers is to blame, no modal is shown: the flags are stored first, then the
    // page of the numbers takes over and can show them.
    if (isPinWrong || isNumberWrong) {
      actions.setInvalidRegistrationData(isPinWrong, isNumberWrong);
      returnToNumbers();
      return;
    }
    if (code === errorCodes.registrationFailure) {
      const message = coreLocalise(generalStatic.setupModalContents.ShcAlreadyRegistered);
      // Both flags are false here, so the message is stored without marking the PIN or the serial
      // number as wrong.
      actions.setInvalidRegistrationData(false, false, message);
    } else if (error?.messages?.[0]) actions.setInvalidRegistrationData(false, false, error.messages[0]);
    this.#showModal(keep, error);
  }

  #showModal(keep: boolean, error?: { errorcode?: number }): void {
    const modalParameters = failureModal(error?.errorcode, {
      tryAgain: returnToNumbers,
      // The error that led to the modal goes along as the refusal, and runRegistration receives it
      // with the repeated attempt.
      readTerms: () => void this.#register(keep, error),
      ignoreTerms: () => this.setState({ modalParameters: termsRefusedModal() }),
    });
    // Both change together, so the overlay makes way for the modal in the same update.
    this.setState({ pending: false, modalParameters });
  }

  #page() {
    // Without a stored configuration there is nothing to choose, and the overlay or the modal
    // stands alone.
    if (!this.state.stored) return null;
    const configType = this.#configType;
    return configType ? (
      <ConfigAvailablePage keepConfig={this.#keep} configType={configType} />
    ) : (
      <ConfigIncompatiblePage keepConfig={this.#keep} />
    );
  }

  override render() {
    const { pending, modalParameters } = this.state;
    return (
      <>
        {!modalParameters?.hideTransparency && this.#page()}
        <PendingOverlay showOverlay={pending} pendingText="FTU.ApplySettings" />
        <SetupResultModal modalParameters={modalParameters} />
      </>
    );
  }
}

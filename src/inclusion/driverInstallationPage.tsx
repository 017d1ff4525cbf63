import type { ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { changeSlot, currentSlot } from '../data/domain/accountSlot.ts';
import { getShcType } from '../data/domain/currentShc.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { getPluginManufacturer } from '../plugins/deviceCatalogue.ts';
import {
  getPluginDescriptionFromPlugin,
  isAddIn,
  isShcResetNeeded,
} from '../plugins/devicePluginMetadata.ts';
import { getPluginByName } from '../plugins/pluginLookup.ts';
import { getProduct, isProductActive, isSet } from '../plugins/productHelpers.ts';
import { getInstallation, installAndConfirm, isProductReadyToUse } from '../plugins/productOperations.ts';
import type { ErrorRecord } from '../records/records.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { TermsAcceptanceModal } from '../ui/dialogs/termsAcceptanceModal.tsx';
import { WarningModal } from '../ui/dialogs/warningModal.tsx';
import { ListItemIFrame, ListItemMain } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { stagePath, stepPath } from './inclusionPaths.ts';
import { getPredetectContent } from './inclusionStagePages.ts';

interface DriverInstallationPageProps {
  params: { pluginId?: string; deviceUid?: string };
}

interface State {
  step: 'checking' | 'offered' | 'installing' | 'installed';
  /** Of the last attempt. */
  error?: ErrorRecord;
}

const { errorCodes, generalStatic } = staticConfig;

/** Sees to it that the central unit has the driver of a device. Its ways on leave no entry in the history. */
export class DriverInstallationPage extends StoreConnectedPage<DriverInstallationPageProps, State> {
  readonly #plugin = getPluginByName(this.props.params.pluginId ?? '');
  /** The unit did not have it when this page came. An order from here or from an earlier visit may be on its way. */
  #isAwaited = false;

  constructor(props: DriverInstallationPageProps) {
    super(props);
    this.state = { step: 'checking' };
    this.observe('products', () => this.forceUpdate());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.hasRested) void this.#check();
  }

  async #check(): Promise<void> {
    if (!this.#plugin || !isAddIn(this.#plugin)) return this.#goOn();
    this.#isAwaited = !this.#isOnUnit;
    const type = this.#plugin.ProductType;
    if (getInstallation(type!)) return this.#install();
    // One that is switched off gets switched on.
    const maySwitchOn = NavigationHistoryCache.isAskedFor() || isProductActive(getProduct(type));
    if (maySwitchOn && (await this.whileHere(isProductReadyToUse(type)))) this.#goOn();
    else this.setState({ step: 'offered' });
  }

  #goOn(): void {
    const plugin = this.#plugin;
    const { pluginId = '', deviceUid } = this.props.params;
    if (this.#needsRestart && currentSlot().isRestartDue) {
      this.goInto(stepPath('driverInstallationResetSHC', pluginId, deviceUid));
    } else if (plugin?.type === 'device' && getPredetectContent(plugin, deviceUid)?.length) {
      this.goInto(stagePath(pluginId, generalStatic.INCLUSION_STAGE_PREDETECT, 0, deviceUid));
    } else this.goInto(stepPath('addDevice', pluginId, deviceUid));
  }

  get #needsRestart(): boolean {
    return this.#plugin !== undefined && isShcResetNeeded(this.#plugin, this.props.params.deviceUid);
  }

  get #isOnUnit(): boolean {
    return isSet(getProduct(this.#plugin?.ProductType)?.provisioned);
  }

  /** Whoever leaves before it ends still has the restart to come. */
  async #order(): Promise<void> {
    const isSameUser = Credentials.untilSignOut();
    const { isRestartDue } = currentSlot();
    if (this.#needsRestart) changeSlot({ isRestartDue: true });
    try {
      await installAndConfirm(this.#plugin!.ProductType!);
    } catch (error) {
      if (failureOf(error) === 'refused' && isSameUser()) changeSlot({ isRestartDue });
      throw error;
    }
  }

  #install = async () => {
    this.setState({ step: 'installing', error: undefined });
    try {
      await this.whileHere(this.#order());
      this.setState({ step: 'installed' });
    } catch (error: any) {
      log.warn('The driver could not be installed', error);
      this.setState({ step: 'offered', error });
    }
  };

  /** Whoever closes the page with the terms is asked again. */
  #showTerms = async () => {
    try {
      await this.whileHere(redirectToTermsAndCondition());
      this.#forgetError();
    } catch (error) {
      log.info('The terms were not accepted', error);
    }
  };

  #forgetError = () => this.setState({ error: undefined });

  #giveUp = () => {
    this.#forgetError();
    this.goBack();
  };

  #failure(error: ErrorRecord): ReactNode {
    const { errorcode } = error;
    if (errorcode === errorCodes.termsAndConditions) {
      return <TermsAcceptanceModal show onAccept={() => void this.#showTerms()} onClose={this.#giveUp} />;
    }
    const failure = failureOf(error);
    if (failure === 'later') {
      return (
        <WarningModal
          show
          headerText={coreLocalise('InstallationRefusedTag')}
          bodyText={coreLocalise('AccountErrorTag')}
          buttonText={coreLocalise('OkTag')}
          onContinue={this.#forgetError}
          onClose={this.#forgetError}
        />
      );
    }
    if (failure === 'unheard') {
      return (
        <WarningModal
          show
          headerText={coreLocalise('InstallationTakesLongerTag')}
          bodyText={coreLocalise('InstallationTakesLongerDesc')}
          buttonText={coreLocalise('ContinueButtonCaption')}
          onContinue={() => this.goInto('/addDevice')}
          onClose={this.#forgetError}
        />
      );
    }
    const isUnknown = errorcode === errorCodes.entityNotFound;
    return (
      <WarningModal
        show
        headerText={coreLocalise(isUnknown ? 'InstallationFailedTag' : 'InstallationRefusedTag')}
        bodyText={coreLocalise(isUnknown ? 'InstallationFailedDesc' : 'InstallationRefusedDesc')}
        bodyText2={coreLocalise('InstallationFailedDesc2')}
        buttonText={coreLocalise('GoBackTag')}
        onContinue={this.#giveUp}
        onClose={this.#giveUp}
      />
    );
  }

  override render() {
    const { step, error } = this.state;
    // The unit may carry out an order that has failed: only the answer was lost.
    const isInstalled = step === 'installed' || (this.#isAwaited && this.#isOnUnit);
    if (error && !isInstalled) return this.#failure(error);
    if (step === 'checking') return <PendingOverlay showOverlay pendingText="CheckDriverInstalled" />;
    if (step === 'installing') return <PendingOverlay showOverlay pendingText="InstallingDriver" />;

    const picture = `${isInstalled ? 'installationCompleted' : 'installationStarted'}${getShcType()}`;
    const description = getPluginDescriptionFromPlugin(this.#plugin, this.props.params.deviceUid ?? '') ?? '';
    return (
      <FullbleedContainer
        buttonText={coreLocalise(isInstalled ? 'NextButtonCaption' : 'InstallNowTag')}
        onButtonClick={() => (isInstalled ? this.#goOn() : void this.#install())}
      >
        <Header localisedTitle={`${getPluginManufacturer(this.#plugin)} ${description}`} />
        <MainContentFrame>
          <ListItemIFrame src={(generalStatic as Record<string, any>)[picture]} />
          <ListItemMain>
            {coreLocalise(isInstalled ? 'DriverInstalledTag' : 'DriverInstallTextTag')}
          </ListItemMain>
        </MainContentFrame>
      </FullbleedContainer>
    );
  }
}

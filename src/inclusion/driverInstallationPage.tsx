import type { ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getShcType } from '../data/domain/currentShc.ts';
import { log } from '../log/log.ts';
import { getPluginManufacturer } from '../plugins/deviceCatalogue.ts';
import {
  getPluginDescriptionFromPlugin,
  isAddIn,
  isShcResetNeeded,
} from '../plugins/devicePluginMetadata.ts';
import { getPluginByName } from '../plugins/pluginLookup.ts';
import { getProduct, isSet } from '../plugins/productHelpers.ts';
import { installAndConfirm, isProductReadyToUse } from '../plugins/productOperations.ts';
import type { ErrorRecord } from '../records/records.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { TermsAcceptanceModal } from '../ui/dialogs/termsAcceptanceModal.tsx';
import { WarningModal } from '../ui/dialogs/warningModal.tsx';
import { ListItemIFrame, ListItemMain } from '../ui/lists/listItems.tsx';
import { EntriesOverPause } from '../ui/pages/entriesOverPause.ts';
import { FullbleedContainer, MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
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

/** What a pause, or the page with the terms, must not end. */
interface Entries {
  error?: ErrorRecord;
  /** The restart that some drivers ask for is still to come. */
  isInstalled?: boolean;
  installation?: Promise<unknown>;
  acceptance?: Promise<void>;
}

const { errorCodes, generalStatic } = staticConfig;

/** Sees to it that the central unit has the driver of a device. Its ways on leave no entry in the history. */
export class DriverInstallationPage extends PromiseTrackingPage<DriverInstallationPageProps, State> {
  readonly #entries = new EntriesOverPause<Entries>();
  readonly #plugin = getPluginByName(this.props.params.pluginId ?? '');
  #installation = this.#entries.before?.installation;
  #acceptance = this.#entries.before?.acceptance;

  constructor(props: DriverInstallationPageProps) {
    super(props);
    this.state = { step: 'checking', error: this.#entries.before?.error };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { before } = this.#entries;
    if (this.#acceptance) void this.#followAcceptance(this.#acceptance);
    // The news may have come while the phone was paused.
    const isThere = isSet(getProduct(this.#plugin?.ProductType)?.provisioned);
    if (this.#installation) void this.#followInstallation(isThere ? Promise.resolve() : this.#installation);
    else if (before?.isInstalled) this.setState({ step: 'installed' });
    else if (before?.error) this.setState({ step: 'offered' });
    else void this.#check();
  }

  override componentWillUnmount(): void {
    const { error, step } = this.state;
    const isInstalled = step === 'installed';
    this.#entries.keep({
      error,
      isInstalled,
      installation: this.#installation,
      acceptance: this.#acceptance,
    });
    super.componentWillUnmount();
  }

  async #check(): Promise<void> {
    if (!this.#plugin || !isAddIn(this.#plugin)) return this.#goOn();
    try {
      const isReady = await this.watch(isProductReadyToUse(this.#plugin.ProductType));
      if (isReady) this.#goOn();
      else this.setState({ step: 'offered' });
    } catch {
      // The page has gone.
    }
  }

  #goOn(allowRestart = false): void {
    const plugin = this.#plugin;
    const { pluginId = '', deviceUid } = this.props.params;
    if (allowRestart && plugin && isShcResetNeeded(plugin, deviceUid)) {
      this.goInto(stepPath('driverInstallationResetSHC', pluginId, deviceUid));
    } else if (plugin?.type === 'device' && getPredetectContent(plugin, deviceUid)?.length) {
      this.goInto(stagePath(pluginId, generalStatic.INCLUSION_STAGE_PREDETECT, 0, deviceUid));
    } else this.goInto(stepPath('addDevice', pluginId, deviceUid));
  }

  #install = () => {
    this.#installation = installAndConfirm(this.#plugin!.ProductType!);
    void this.#followInstallation(this.#installation);
  };

  async #followInstallation(installation: Promise<unknown>): Promise<void> {
    this.setState({ step: 'installing', error: undefined });
    try {
      await this.watch(installation);
      this.setState({ step: 'installed' });
    } catch (error: any) {
      if (error?.canceled) return;
      log.warn('The driver could not be installed', error);
      this.setState({ step: 'offered', error });
    }
    this.#installation = undefined;
  }

  #showTerms = () => {
    this.#acceptance = redirectToTermsAndCondition();
    void this.#followAcceptance(this.#acceptance);
  };

  /** Whoever closes the page with the terms is asked again. */
  async #followAcceptance(acceptance: Promise<void>): Promise<void> {
    try {
      await this.watch(acceptance);
      this.#forgetError();
    } catch (error: any) {
      if (error?.canceled) return;
      log.info('The terms were not accepted', error);
    }
    this.#acceptance = undefined;
  }

  #forgetError = () => this.setState({ error: undefined });

  #giveUp = () => {
    this.#forgetError();
    this.goBack();
  };

  #failure({ errorcode }: ErrorRecord): ReactNode {
    if (errorcode === errorCodes.termsAndConditions) {
      return <TermsAcceptanceModal show onAccept={this.#showTerms} onClose={this.#giveUp} />;
    }
    return errorcode === errorCodes.entityNotFound ? (
      <WarningModal
        show
        headerText={coreLocalise('InstallationFailedTag')}
        bodyText={coreLocalise('InstallationFailedDesc')}
        bodyText2={coreLocalise('InstallationFailedDesc2')}
        buttonText={coreLocalise('GoBackTag')}
        onContinue={this.#giveUp}
        onClose={this.#giveUp}
      />
    ) : (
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

  override render() {
    const { step, error } = this.state;
    if (error) return this.#failure(error);
    if (step === 'checking') return <PendingOverlay showOverlay pendingText="CheckDriverInstalled" />;
    if (step === 'installing') return <PendingOverlay showOverlay pendingText="InstallingDriver" />;

    const isInstalled = step === 'installed';
    const picture = `${isInstalled ? 'installationCompleted' : 'installationStarted'}${getShcType()}`;
    const description = getPluginDescriptionFromPlugin(this.#plugin, this.props.params.deviceUid ?? '') ?? '';
    return (
      <FullbleedContainer
        buttonText={coreLocalise(isInstalled ? 'NextButtonCaption' : 'InstallNowTag')}
        onButtonClick={isInstalled ? () => this.#goOn(true) : this.#install}
      >
        <PageHeader title={`${getPluginManufacturer(this.#plugin)} ${description}`}>
          <SvgButton icon="back" onClick={() => this.goBack()} />
        </PageHeader>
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

/*
 * Shows one service and lets a free one be installed. What is drawn is worked out on each render
 * from the product and plug-in found by the type in the route, topped up by local state for what
 * the stores cannot tell: a fetched service state, a running installation, its success and its
 * failure. Mounting fetches a missing state and joins an installation that is already under way.
 * The store observers set up in the constructor then withdraw local claims once newer news
 * arrives.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { type Failure, failureOf } from '../../data/transport/failureOf.ts';
import { pathOf } from '../../history/pathOf.ts';
import { log } from '../../log/log.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import { getProduct, isFreeProduct, isSet } from '../../plugins/productHelpers.ts';
import {
  getInstallation,
  getServiceStateCacheOrServer,
  installAndConfirm,
} from '../../plugins/productOperations.ts';
import {
  getPluginText,
  getProductDetailsInfoLinks,
  getServiceActiveState,
  getServiceName,
  getServicePluginByProduct,
} from '../../plugins/servicePluginHelpers.ts';
import type { ErrorRecord, Product } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { WarningModal } from '../../ui/dialogs/warningModal.tsx';
import { FullbleedContainer } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { InstallingServiceModal, ServiceDetailsPendingModal } from './productModals.tsx';
import { ServiceDetailsLayout } from './serviceDetailsLayout.tsx';

interface ServiceDetailsPageProps {
  params: { type: string; version: string };
}

interface State {
  /** The product's own, as the plug-in's page gets it. */
  serviceState: Product['state'];
  stateLoaded: boolean;
  /** The plug-in's page has nothing to go by. */
  isStateMissing: boolean;
  serviceInstalling: boolean;
  /** The user may hide that it is being installed. */
  showInstalling: boolean;
  /** The unit has told that it has the service. */
  isInstalled: boolean;
  /** Of the last attempt to install it. */
  error?: ErrorRecord;
}

const { generalStatic } = staticConfig;
const { ACTIVE, INACTIVE } = generalStatic.SERVICE_STATUS;

/**
 * Title and body for each kind of failure. The Record type makes the compiler demand an entry when
 * a kind is added. Two kinds share a title and differ only in their advice.
 */
const failureTexts: Record<Failure, [title: TextTag, body: TextTag]> = {
  refused: ['InsufficientMemoryTag', 'InsufficientMemoryDesc'],
  later: ['InsufficientMemoryTag', 'AccountErrorTag'],
  unheard: ['InstallationTakesLongerTag', 'ServiceStillComingDesc'],
};

/** What a service does, with the page that its plug-in brings; a free one can be installed here. */
export class ServiceDetailsPage extends StoreConnectedPage<ServiceDetailsPageProps, State> {
  constructor(props: ServiceDetailsPageProps) {
    super(props);
    const product = getProduct(props.params.type);
    // Nothing needs loading if the product is already held, even when its state is undefined, or
    // if the plug-in brings no page that would use the state.
    this.state = {
      serviceState: product?.state,
      stateLoaded: product?.type === props.params.type || !this.#plugin()?.Info?.CustomUiJsPage,
      isStateMissing: false,
      serviceInstalling: false,
      showInstalling: false,
      isInstalled: false,
    };
    // What is told of the products from now on is newer than what this page has seen: the service may be removed again.
    this.observe('products', () => this.setState({ isInstalled: false }));
    // The active state is computed while rendering and may depend on capabilities, so a redraw is
    // enough; there is no copy in the state to refresh.
    this.observe('capabilities', () => this.forceUpdate());
    // The unit may carry out an order that has failed: only the answer was lost.
    this.follow(
      () => isSet(getProduct(this.props.params.type)?.provisioned),
      (isThere) => isThere && this.#forgetError(),
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.state.stateLoaded) void this.#loadState();
    // A page opened anew starts with serviceInstalling false though the order may still be
    // running. Calling the install step again picks up that installation, with its dialog and its
    // outcome, and sends no second order.
    if (!this.state.serviceInstalling && getInstallation(this.props.params.type)) void this.#install();
  }

  #plugin() {
    return getServicePluginByProduct(getProduct(this.props.params.type));
  }

  async #loadState(): Promise<void> {
    try {
      const serviceState = await this.whileHere(getServiceStateCacheOrServer(this.props.params.type));
      this.setState({ serviceState, stateLoaded: true });
    } catch {
      // stateLoaded is set on failure too, otherwise the pending dialog would never go. The
      // plug-in's page is then left out and the rest is shown.
      this.setState({ isStateMissing: true, stateLoaded: true });
    }
  }

  #install = async () => {
    // showInstalling is set anew each time, so a dialog hidden during an earlier attempt comes
    // back for the next one.
    this.setState({ serviceInstalling: true, showInstalling: true });
    try {
      await this.whileHere(installAndConfirm(this.props.params.type));
      this.setState({ serviceInstalling: false, isInstalled: true });
      const plugin = this.#plugin();
      // Only the first included page is opened. Plug-in id T with page Welcome gives
      // /customContent/T/Welcome; without a page the user stays here and sees the service as
      // active.
      const page = plugin?.PostInclude?.Content?.[0]?.JsPageName;
      if (plugin && page) this.goTo(pathOf('customContent', plugin.id, page));
    } catch (error: any) {
      log.warn('The service could not be installed', error);
      this.setState({ serviceInstalling: false, error });
    }
  };

  #forgetError = () => this.setState({ error: undefined });

  /**
   * The error is cleared before navigating, so the dialog closes even if this page stays mounted.
   */
  #leave = () => {
    this.#forgetError();
    this.goBack();
  };

  #failure(error: ErrorRecord) {
    const failure = failureOf(error);
    const [title, body] = failureTexts[failure];
    // A refusal offers Cancel and leaves the page, as trying again at once would not help. After
    // the other failures OK only closes the dialog, and the install button is there for another
    // try.
    const isRefused = failure === 'refused';
    const goOn = isRefused ? this.#leave : this.#forgetError;
    return (
      <WarningModal
        show
        headerText={coreLocalise(title)}
        bodyText={coreLocalise(body)}
        buttonText={coreLocalise(isRefused ? 'CancelTag' : 'OkTag')}
        onContinue={goOn}
        onClose={goOn}
      />
    );
  }

  override render() {
    const { serviceState, serviceInstalling, showInstalling, isInstalled, error } = this.state;
    if (!this.state.stateLoaded) return <ServiceDetailsPendingModal show />;
    const { type, version } = this.props.params;
    const product = getProduct(type);
    const plugin = getServicePluginByProduct(product);
    const known = getServiceActiveState(product);
    // A confirmed installation bridges the time until the store catches up: INACTIVE is shown as
    // ACTIVE. Any other known status, such as a reported problem, is kept.
    const status = isInstalled && known === INACTIVE ? ACTIVE : known;
    const isFree = isFreeProduct(product);
    const name = getServiceName(plugin);
    // The live product wins over the state fetched at mounting. The empty object lets a plug-in's
    // page read fields even if nothing has been reported.
    const state = product?.state ?? serviceState ?? {};
    const Page = !this.state.isStateMissing && plugin?.Info?.CustomUiJsPage;
    // Install and settings exclude each other: a free service that is INACTIVE gets the button,
    // with any other status it gets the settings link, and one that is not free gets neither.
    return (
      <FullbleedContainer
        hideButton={!isFree || status !== INACTIVE}
        buttonText={coreLocalise('InstallNowTag')}
        buttonDisabled={serviceInstalling}
        onButtonClick={() => void this.#install()}
      >
        <ServiceDetailsLayout
          name={name}
          title={name}
          description={getPluginText(plugin, plugin?.Description)}
          status={status}
          links={getProductDetailsInfoLinks(plugin, status === ACTIVE)}
          settingsUrl={isFree && status !== INACTIVE ? pathOf('serviceSettings', type, version) : undefined}
        >
          {Page && (
            <PluginBoundary>
              <Page localisationMetadata={plugin.localization} state={state} active={status === ACTIVE} />
            </PluginBoundary>
          )}
        </ServiceDetailsLayout>
        <InstallingServiceModal
          show={serviceInstalling && showInstalling}
          onCancel={() => this.setState({ showInstalling: false })}
        />
        {error && this.#failure(error)}
      </FullbleedContainer>
    );
  }
}

/*
 * Presents a service from the catalogue and installs it if it is free. Product, plug-in and status
 * are read afresh in each render, and the `products` and `capabilities` stores force one when they
 * change. `#install` runs from the button, or on mount when an installation is already known, and
 * sets the state for the dialog and the failure text. Once the status allows it, the header leads
 * on to the settings.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { type Failure, failureOf } from '../../data/transport/failureOf.ts';
import { pathOf } from '../../history/pathOf.ts';
import { log } from '../../log/log.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import { PluginText } from '../../plugins/pluginText.tsx';
import { getProduct, isFreeProduct, isSet } from '../../plugins/productHelpers.ts';
import { getInstallation, installAndConfirm } from '../../plugins/productOperations.ts';
import {
  getPluginText,
  getServiceActiveState,
  getServiceDescription,
  getServiceName,
  getServicePluginByProduct,
} from '../../plugins/servicePluginHelpers.ts';
import { getFilePath } from '../../text/linkHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemIFrame, ListItemLinkContent } from '../../ui/lists/listItems.tsx';
import { ServiceStatusIndicator } from '../../ui/lists/serviceStatusIndicator.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { FullbleedContainer, MainContentFrame, PageWithHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { InstallingServiceModal } from './productModals.tsx';

interface ServiceCatalogDetailsPageProps {
  params: { serviceType: string };
}

interface State {
  /**
   * Disables the button until the attempt has ended, even if the dialog was hidden.
   */
  isInstalling: boolean;
  /** The user may hide that it is being installed. */
  showInstalling: boolean;
  /** Tag of what has become of the last attempt. */
  failure?: TextTag;
}

const { ACTIVE, INACTIVE } = staticConfig.generalStatic.SERVICE_STATUS;

/**
 * As a full `Record`, it stops compiling when a kind of failure is added without a text.
 */
const failureTags: Record<Failure, TextTag> = {
  refused: 'InsufficientMemoryTag',
  later: 'AccountErrorTag',
  unheard: 'ServiceStillComingDesc',
};

/** Presents a service; a free one can be installed here. */
export class ServiceCatalogDetailsPage extends StoreConnectedPage<ServiceCatalogDetailsPageProps, State> {
  constructor(props: ServiceCatalogDetailsPageProps) {
    super(props);
    this.state = { isInstalling: false, showInstalling: false };
    // `render` takes the product from helpers and not from the state, so React wouldn't notice a
    // change in the store without being forced.
    this.observe('products', () => this.forceUpdate());
    this.observe('capabilities', () => this.forceUpdate());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Picks up an installation that was begun before this page was made, so that its dialog and
    // outcome are shown here. `installAndConfirm` must therefore cope with being called while one
    // is running.
    if (!this.state.isInstalling && getInstallation(this.props.params.serviceType)) void this.#install();
  }

  #install = async () => {
    // A new attempt clears the old failure and shows the dialog again, even if the user had hidden
    // it during the last one.
    this.setState({ isInstalling: true, showInstalling: true, failure: undefined });
    try {
      await this.whileHere(installAndConfirm(this.props.params.serviceType));
      // `showInstalling` can stay as it is, since the dialog needs both flags.
      this.setState({ isInstalling: false });
    } catch (error: any) {
      log.warn('Service installation failed', error);
      // The error is reduced to one of the kinds in `failureTags`: `refused`, for example, shows
      // `InsufficientMemoryTag`. As `isInstalling` is reset too, the button can be used again.
      this.setState({ isInstalling: false, failure: failureTags[failureOf(error)] });
    }
  };

  override render() {
    const { isInstalling, showInstalling, failure } = this.state;
    const { serviceType } = this.props.params;
    const product = getProduct(serviceType);
    const plugin = getServicePluginByProduct(product);
    const status = getServiceActiveState(product);
    const isFree = isFreeProduct(product);
    const name = getServiceName(plugin);
    // `||` and not `??`, so that an empty name gets the general title too.
    const title = name || coreLocalise('SmartCode.ServiceDetails.TitleTag');
    const sideIcon = <ServiceStatusIndicator status={status} />;
    // When the plug-in brings its own details component, that takes the place of the standard row
    // with name, description and status.
    const Details = plugin?.Info?.ServiceDetailsCustomUiJsPage;
    // A free service can be installed while it is inactive, or in any status if it is marked as an
    // extension. A free, active one without that mark gives `false`: the button is hidden, and so
    // is a failure from an earlier attempt.
    const canInstall = isFree && (status === INACTIVE || isSet(product?.config?.isExtension));
    return (
      <FullbleedContainer
        hideButton={!canInstall}
        buttonText={coreLocalise('InstallNowTag')}
        buttonDisabled={isInstalling}
        onButtonClick={() => void this.#install()}
      >
        <PageWithHeader
          title={title}
          button="back"
          buttonHandler={() => this.goBackTo('/smartCodeServices')}
          action={
            product &&
            isFree &&
            status !== INACTIVE && (
              <SvgButton
                icon="settings"
                onClick={() => this.goTo(pathOf('serviceSettings', product.type, product.version))}
              />
            )
          }
        >
          <MainContentFrame>
            {plugin?.PresentationAsset && (
              <ListItemIFrame src={getFilePath(plugin, plugin.PresentationAsset)} isForeign />
            )}
            {plugin?.Description && <PluginText text={getPluginText(plugin, plugin.Description)} />}
            {Details ? (
              <PluginBoundary>
                <Details
                  plugin={plugin}
                  product={product}
                  title={title}
                  sideIcon={sideIcon}
                  active={status === ACTIVE}
                />
              </PluginBoundary>
            ) : (
              plugin && (
                <ListItemLinkContent
                  title={name}
                  description={getServiceDescription(plugin)}
                  side={sideIcon}
                  linked={false}
                  noHover
                  noArrow
                />
              )
            )}
            {failure && canInstall && <ErrorBanner text={coreLocalise(failure)} />}
          </MainContentFrame>
        </PageWithHeader>
        <InstallingServiceModal
          show={isInstalling && showInstalling}
          onCancel={() => this.setState({ showInstalling: false })}
        />
      </FullbleedContainer>
    );
  }
}

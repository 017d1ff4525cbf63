/*
 * Shows the settings of an installed service and carries out its update and removal. Product and
 * plug-in are read afresh on each render by the type in the route, while the state holds only how
 * the removal is going. The layout calls back to start the removal, and its result either leads
 * away from the page or returns as an error.
 */
import { getSmartCodesServicesLink } from '../../data/domain/servicesLink.ts';
import { log } from '../../log/log.ts';
import { getProduct, getProductUid, isUpdateAvailable } from '../../plugins/productHelpers.ts';
import { uninstallProduct } from '../../plugins/productOperations.ts';
import { getServicePluginByProduct, getServiceVersionLink } from '../../plugins/servicePluginHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { ProductUpdateButton } from './productUpdateButton.tsx';
import { ServiceSettingsLayout } from './serviceSettingsLayout.tsx';

interface ServiceSettingsPageProps {
  params: { type: string; version: string };
}

export class ServiceSettingsPage extends StoreConnectedPage<
  ServiceSettingsPageProps,
  { pendingDelete: boolean; hasFailed: boolean }
> {
  constructor(props: ServiceSettingsPageProps) {
    super(props);
    this.state = { pendingDelete: false, hasFailed: false };
    // The product is read during render and not copied into the state, so a change in the store
    // has to force a redraw.
    this.observe('products', () => this.forceUpdate());
  }

  #remove = async () => {
    // Clearing hasFailed here removes the old error as soon as a new attempt starts.
    this.setState({ pendingDelete: true, hasFailed: false });
    const isRemoved = await this.whileHere(uninstallProduct(this.props.params.type, true));
    // pendingDelete stays set on success, so the overlay covers the page until it is left.
    if (isRemoved) return this.goBackTo(getSmartCodesServicesLink());
    log.warn('Service failed to uninstall');
    this.setState({ pendingDelete: false, hasFailed: true });
  };

  override render() {
    const { type, version } = this.props.params;
    const product = getProduct(type);
    const plugin = getServicePluginByProduct(product);
    // The version reported by the product goes first, as the one in the route may date from before
    // an update. The update check below likewise uses the product's own version.
    const shownVersion = product?.state?.fullVersion ?? version;
    return (
      <ServiceSettingsLayout
        plugin={plugin}
        product={product}
        versionLink={{
          url: getServiceVersionLink(plugin)?.url,
          tag: `${coreLocalise('ServicesVersionTag')} ${shownVersion}`,
        }}
        pending={this.state.pendingDelete}
        hasFailed={this.state.hasFailed}
        onDelete={() => void this.#remove()}
      >
        {product && isUpdateAvailable(getProductUid(product.type, product.version)) && (
          <ProductUpdateButton
            productType={type}
            buttonName={coreLocalise('ServicesUpdateButton')}
            title={coreLocalise('UpdatingServiceTag')}
            description={coreLocalise('TimeNote5Mins')}
          />
        )}
      </ServiceSettingsLayout>
    );
  }
}

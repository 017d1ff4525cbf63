import { getSmartCodesServicesLink } from '../../data/domain/deviceMetadataHelpers.ts';
import { log } from '../../log/log.ts';
import { getProduct, getProductUid, isUpdateAvailable } from '../../plugins/productHelpers.ts';
import { removeProduct } from '../../plugins/productOperations.ts';
import { getServicePluginByProduct, getServiceVersionLink } from '../../plugins/servicePluginHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { ProductUpdateButton } from './productUpdateButton.tsx';
import { ServiceSettingsLayout } from './serviceSettingsLayout.tsx';

interface ServiceSettingsPageProps {
  params: { type: string; version: string };
}

export class ServiceSettingsPage extends PromiseTrackingPage<
  ServiceSettingsPageProps,
  { pendingDelete: boolean }
> {
  readonly #product = getProduct(this.props.params.type);
  readonly #plugin = getServicePluginByProduct(this.#product);

  constructor(props: ServiceSettingsPageProps) {
    super(props);
    this.state = { pendingDelete: false };
  }

  #remove = async () => {
    this.setState({ pendingDelete: true });
    try {
      await this.watch(removeProduct(this.props.params.type, true));
    } catch (error: any) {
      if (error?.canceled) return;
      log.warn('Service failed to uninstall', error);
    }
    this.goBackTo(getSmartCodesServicesLink());
  };

  override render() {
    const { type, version } = this.props.params;
    const shownVersion = this.#product?.state?.fullVersion ?? version;
    return (
      <ServiceSettingsLayout
        plugin={this.#plugin}
        product={this.#product}
        versionLink={{
          url: getServiceVersionLink(this.#plugin)?.url,
          tag: `${coreLocalise('ServicesVersionTag')} ${shownVersion}`,
        }}
        pending={this.state.pendingDelete}
        onBack={() => this.goBack()}
        onDelete={() => void this.#remove()}
      >
        {isUpdateAvailable(getProductUid(type, version)) && (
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

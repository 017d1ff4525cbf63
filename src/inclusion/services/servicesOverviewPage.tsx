import { filterServices } from '../../plugins/offeredServices.ts';
import {
  getAppServiceActiveState,
  getServiceActiveState,
  getServiceDescription,
  getServiceName,
  getServicePluginByProduct,
} from '../../plugins/servicePluginHelpers.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Product } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { pathOf } from '../../ui/choices/selectionComponentStore.ts';
import { ListItemLink } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { ServiceStatusIndicator } from '../../ui/lists/serviceStatusIndicator.tsx';
import { MenuButton } from '../../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { NoServices } from './noServices.tsx';

interface State {
  services: Product[];
  appServices: PluginRecord[];
}

/** The services of a classic unit, and those that live in the app alone. */
export class ServicesOverviewPage extends StoreConnectedPage<object, State> {
  constructor(props: object) {
    super(props);
    this.connect('products', ({ services, appServices }) => ({
      services: filterServices(services),
      appServices,
    }));
    // A service may be active because of what a device does.
    this.observe('capabilities', () => this.forceUpdate());
  }

  #item(plugin: PluginRecord | undefined, status: string, link: string) {
    return (
      <ListItemLink
        key={link}
        link={link}
        side={<ServiceStatusIndicator status={status} />}
        title={getServiceName(plugin)}
        description={getServiceDescription(plugin)}
      />
    );
  }

  override render() {
    const { services, appServices } = this.state;
    return (
      <>
        <PageHeader title={coreLocalise('ServicesPageHeader')}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          {services.length + appServices.length === 0 && <NoServices />}
          <RowList>
            {services.map((product) =>
              this.#item(
                getServicePluginByProduct(product),
                getServiceActiveState(product),
                pathOf('serviceDetails', product.type, product.version),
              ),
            )}
            {appServices.map((plugin) =>
              this.#item(plugin, getAppServiceActiveState(plugin), pathOf('appServiceDetails', plugin.id)),
            )}
          </RowList>
        </MainContentFrame>
      </>
    );
  }
}

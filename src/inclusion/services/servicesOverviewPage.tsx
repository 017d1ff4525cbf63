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
import { byName } from '../../text/nameOrder.ts';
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

  override render() {
    const { services, appServices } = this.state;
    const entries = [
      ...services.map((product) => ({
        plugin: getServicePluginByProduct(product),
        status: getServiceActiveState(product),
        link: pathOf('serviceDetails', product.type, product.version),
      })),
      ...appServices.map((plugin) => ({
        plugin,
        status: getAppServiceActiveState(plugin),
        link: pathOf('appServiceDetails', plugin.id),
      })),
    ].toSorted(byName(({ plugin }) => getServiceName(plugin)));
    return (
      <>
        <PageHeader title={coreLocalise('ServicesPageHeader')}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          {entries.length === 0 && <NoServices />}
          <RowList>
            {entries.map(({ plugin, status, link }) => (
              <ListItemLink
                key={link}
                link={link}
                side={<ServiceStatusIndicator status={status} />}
                title={getServiceName(plugin)}
                description={getServiceDescription(plugin)}
              />
            ))}
          </RowList>
        </MainContentFrame>
      </>
    );
  }
}

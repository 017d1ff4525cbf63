/*
 * Renders one alphabetical list of the services tied to products and those the app offers by
 * itself. Both come from the products store, are brought to one shape of plug-in, status and link,
 * and then sorted together. The rows read only that shape, so a third kind of service would need
 * just another mapping.
 */
import { pathOf } from '../../history/pathOf.ts';
import { filterServices } from '../../plugins/offeredServices.ts';
import {
  getAppServiceActiveState,
  getServiceActiveState,
  getServiceDescription,
  getServiceName,
  getServicePluginByProduct,
} from '../../plugins/servicePluginHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { ListItemLink } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { ServiceStatusIndicator } from '../../ui/lists/serviceStatusIndicator.tsx';
import { MenuButton } from '../../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { NoServices } from './noServices.tsx';

/** The services of a classic unit, and those that live in the app alone. */
export function ServicesOverviewPage() {
  const { services, appServices } = useStore('products', (state) => state);
  // A service may be active because of what a device does.
  useStore('capabilities', (state) => state);
  // The link doubles as the React key of a row, so it has to differ between entries: type and
  // version tell products apart, the plug-in id tells app services apart. Sorting comes after the
  // merge, otherwise app services would stay in a block at the end.
  const entries = [
    ...filterServices(services).map((product) => ({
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
  // With no entries the notice appears above a list without rows.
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

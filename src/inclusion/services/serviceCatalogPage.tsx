/*
 * Lists the services on offer as links to their details, sorted by shown name. The services come
 * from the products store and pass through the service filter; for each product the matching
 * plug-in supplies the name and description, while the product itself supplies the status. Nothing
 * is kept in the page, so a change in either observed store simply draws the list afresh.
 */
import { pathOf } from '../../history/pathOf.ts';
import { filterServices } from '../../plugins/offeredServices.ts';
import {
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

/** What there is for a modern unit, installed or not. */
export function ServiceCatalogPage() {
  // A service may be active because of what a device does.
  useStore('capabilities', (state) => state);
  // The raw service list is selected from the store and filtered afterwards. Sorting with toSorted
  // makes a new array, so the order chosen here never leaks back into shared data.
  const services = filterServices(useStore('products', (state) => state.services)).toSorted(
    byName((product) => getServiceName(getServicePluginByProduct(product))),
  );
  return (
    <>
      <PageHeader title={coreLocalise('SmartCode.ServicesList.TitleTag')}>
        <MenuButton />
      </PageHeader>
      <MainContentFrame>
        {services.length === 0 && <NoServices />}
        <RowList>
          {services.map((product) => {
            // Sorting has already looked up this plug-in once for the name, and the row looks it
            // up again, since only products are passed along.
            const plugin = getServicePluginByProduct(product);
            // The product type serves as both the row key and the link target, so two products of
            // one type must not appear in the list.
            return (
              <ListItemLink
                key={product.type}
                link={pathOf('smartCodeServiceDetails', product.type)}
                title={getServiceName(plugin)}
                description={getServiceDescription(plugin)}
                side={<ServiceStatusIndicator status={getServiceActiveState(product)} />}
              />
            );
          })}
        </RowList>
      </MainContentFrame>
    </>
  );
}

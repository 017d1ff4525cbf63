/*
 * Lists the installed drivers, each linking to its details, with either its version or a note that
 * an update is available. Products become entries through `toEntry`, and a single button for
 * updating appears above the list as soon as one entry has an update. That button gets no product
 * type, so it asks for the update of all products.
 */
import { pathOf } from '../../history/pathOf.ts';
import { getProductUid, isUpdateAvailable } from '../../plugins/productHelpers.ts';
import { getDrivers } from '../../plugins/productOperations.ts';
import { getDriverPlugin, getPluginText } from '../../plugins/servicePluginHelpers.ts';
import type { Product } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemLink, ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { ProductUpdateButton } from './productUpdateButton.tsx';
import './drivers.css';

interface DriverEntry {
  product: Product;
  name: string;
  updateAvailable: boolean;
}

/**
 * Gathers what a row needs, so that the check for updates runs once per driver and serves both the
 * button and the row.
 */
function toEntry(product: Product): DriverEntry {
  const plugin = getDriverPlugin(product.type);
  // The first supported device with a description that isn't empty. It counts only when the
  // plug-in has neither `AppName` nor `Description`: with `AppName` missing and `Description` set,
  // the latter is the name.
  const described = plugin?.SupportedDevices?.find(({ Description }) => Description);
  return {
    product,
    name: getPluginText(plugin, plugin?.AppName ?? plugin?.Description ?? described?.Description),
    updateAvailable: isUpdateAvailable(getProductUid(product.type, product.version)),
  };
}

/** The drivers on the central unit. */
export function DriversOverviewPage() {
  // Only the subscription matters here, not the value: a change of the products brings a new
  // render.
  useStore('products', (state) => state);
  // Reads the drivers afresh in each render, which is how an update or a removal reaches the list.
  const drivers = getDrivers().map(toEntry);
  return (
    <>
      <Header localisedTitle={coreLocalise('SettingsDriversTag')} />
      <MainContentFrame>
        {drivers.length === 0 && <ListItemMain title={coreLocalise('NoDriverInstalled')} />}
        {drivers.some(({ updateAvailable }) => updateAvailable) && (
          <ProductUpdateButton
            buttonName={coreLocalise('UpdateDriversTag')}
            title={coreLocalise('DriverUpdatingTag')}
            description={coreLocalise('DriverUpdateDescTag')}
          />
        )}
        <RowList>
          {drivers.map(({ product, name, updateAvailable }) => (
            <ListItemLink
              key={product.type}
              link={pathOf('driverDetails', product.type)}
              title={name}
              description={
                updateAvailable ? (
                  <strong className="driver_update">{coreLocalise('UpdateAvailable')}</strong>
                ) : (
                  `${coreLocalise('DriversVersionTag')} ${product.state?.fullVersion ?? ''}`
                )
              }
            />
          ))}
        </RowList>
      </MainContentFrame>
    </>
  );
}

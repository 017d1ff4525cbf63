import { cloneDeep } from 'es-toolkit';
import { assure } from '../data/domain/assure.ts';
import { waitForProvisioning, waitForRemoval } from '../data/domain/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf, unlessGone } from '../data/transport/failureOf.ts';
// oxlint-disable-next-line no-restricted-imports -- sent by `assure`
import * as server from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import type { Product } from '../records/records.ts';
import { isAddIn } from './devicePluginMetadata.ts';
import { getProduct, getProductsOf, isProductActive, isSet } from './productHelpers.ts';

const exactly = (wanted: string) => (product: Product) => product.type === wanted;

const isInstalled = (type: string): boolean => isSet(getProduct(type)?.provisioned);
const askProduct = async (type: string) => (await server.fetchProduct(type))[0];

const LONGEST_INSTALLATION = { driver: 120_000, service: 300_000 };

async function install(type: string): Promise<void> {
  // Then only the event tells that it was installed once more.
  const wasInstalled = isInstalled(type);
  const kind = getAddInProducts().some(exactly(type)) ? 'driver' : 'service';
  const product = await assure({
    send: () => server.provisionProduct(type),
    told: waitForProvisioning(type, LONGEST_INSTALLATION[kind]),
    read: () => askProduct(type),
    isIn: (stored) => !wasInstalled && isSet(stored?.provisioned),
  });
  if (product) systemActions.changeProduct(product);
}

const installations = new Map<string, Promise<void>>();
const installationKey = (type: string): string => `${Credentials.accountName} ${type}`;

/** The installation that is under way. Screens come and go meanwhile. */
export const getInstallation = (type: string): Promise<void> | undefined =>
  installations.get(installationKey(type));

/** Ends when the unit has the product. Nothing is installed twice at a time. */
export function installAndConfirm(type: string): Promise<void> {
  const key = installationKey(type);
  const installation = installations.get(key) ?? install(type).finally(() => installations.delete(key));
  installations.set(key, installation);
  return installation;
}

/** Every product without a type. */
export const updateProduct = (type?: string) => server.updateSHCWithNewVersionOfProduct(type);

/**
 * Never fails, but tells whether the unit has taken the order. With `keep` the product stays on the app's list, to be
 * installed again.
 */
export async function uninstallProduct(type: string, keep = false): Promise<boolean> {
  let isTaken = false;
  const remove = async () => {
    await server.removeProduct(type);
    isTaken = true;
  };
  try {
    await assure({
      send: remove,
      told: waitForRemoval(type),
      read: () => askProduct(type),
      isIn: (stored) => !isSet(stored?.provisioned),
    }).catch(unlessGone);
  } catch (error) {
    log.warn(`Could not remove product from server: ${type}`, error);
    // Then an event tells when it has gone.
    return isTaken && failureOf(error) === 'unheard';
  }
  const product = entityCache.products.first(exactly(type));
  if (!keep) systemActions.removeProducts([type]);
  else if (product) systemActions.changeProduct({ ...cloneDeep(product), provisioned: false });
  return true;
}

/** An installed product that is switched off gets switched on. */
export async function isProductReadyToUse(type: string | undefined): Promise<boolean> {
  const product = getProduct(type);
  if (!product || !isSet(product.provisioned)) return false;
  if (isProductActive(product)) return true;
  try {
    await server.activateProduct(product.type);
    return true;
  } catch (error) {
    log.warn(`The product ${type} could not be activated`, error);
    return false;
  }
}

/** Whether the unit runs the newest version. */
export const isUpdateOnShc = (type: string | undefined): boolean =>
  type !== undefined && isSet(entityCache.products.first(exactly(type))?.config?.activated);

export const getAddInProducts = (): Product[] => getProductsOf(entityCache.plugins.filter(isAddIn));

/** The drivers on the unit. */
export const getDrivers = (): Product[] =>
  getAddInProducts()
    .filter(({ provisioned }) => isSet(provisioned))
    .toReversed();

export async function getServiceStateCacheOrServer(type: string): Promise<Product['state']> {
  const cached = entityCache.products.first(exactly(type));
  return cached ? cached.state : (await askProduct(type))?.state;
}

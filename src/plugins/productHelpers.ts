/*
 * Reads products from `entityCache` and joins them to plug-ins by their product type, whose case
 * is ignored. Flags may arrive as booleans or as texts, so the checks go through `isSet` instead
 * of testing the value itself. Nothing here writes to the cache: `withReport` builds a changed
 * copy, and storing it is left to the caller.
 */
import { cloneDeep, uniqBy } from 'es-toolkit';
import { getProductFromUid } from '../data/domain/deviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { flag } from '../records/readRecords.ts';
import type { Product } from '../records/records.ts';

/**
 * The text "False" would be truthy by itself. A missing flag counts as not set.
 */
export const isSet = (value: unknown): boolean => flag(value) === true;

export function getProduct(type: string | undefined): Product | undefined {
  const wanted = type?.toLowerCase();
  return wanted ? entityCache.products.first((product) => product.type.toLowerCase() === wanted) : undefined;
}

export const getProductUid = (type: string, version: string): string => `${type}.${version}`;

/**
 * "a.1" finds the product of type "A" with version "1". Another version of the same type does not
 * match, and without a match the answer is false.
 */
export function isUpdateAvailable(productUid: string): boolean {
  const wanted = productUid.toLowerCase();
  const product = entityCache.products.first(
    ({ type, version }) => getProductUid(type, version).toLowerCase() === wanted,
  );
  return isSet(product?.state?.updateAvailable);
}

export const isFreeProduct = (product: Product | undefined): boolean =>
  product?.config?.productKind === 'Free';

/**
 * Looks at the user's switch alone: a product can be active by this and still not be provisioned.
 */
export const isProductActive = (product: Product | undefined): boolean =>
  isSet(product?.state?.enabledByUser);

/** "WenraDevices.ORX.HLL.1.0" belongs to the product "WenraDevices.ORX". */
export const getProductTypeFromDeviceDependency = getProductFromUid;

/** The products of the plug-ins, each once, in plug-in order. */
export function getProductsOf(plugins: PluginRecord[]): Product[] {
  // Plug-ins whose product is not in the cache drop out here.
  const found = plugins
    .map(({ ProductType }) => getProduct(ProductType))
    .filter((product) => product !== undefined);
  // Compares the products' own types, so plug-ins naming "X" and "x" lead to one entry, at the
  // place of the first.
  return uniqBy(found, ({ type }) => type);
}

/** The installed services. */
export const getServices = (): Product[] =>
  getProductsOf(entityCache.plugins.filter(({ type }) => type === 'service'));

/**
 * Holds for arrays too, whose keys are their indexes: `[]` is empty, as are `{}`, null and
 * undefined.
 */
const isEmpty = (value: object | undefined | null): boolean => !value || Object.keys(value).length === 0;

/** Services that live in the app alone: no product, nothing to include. */
export const getAppServices = (plugins: PluginRecord[]): PluginRecord[] =>
  plugins.filter(
    ({ type, ProductType, PostInclude, SupportedDevices }) =>
      type === 'service' && !ProductType && isEmpty(PostInclude) && isEmpty(SupportedDevices),
  );

/**
 * These are taken into the state even if the product has not had them so far. Other keys must
 * already exist in `config` or `state`, else they are dropped.
 */
const stateKeys = new Set([
  'enabledByUser',
  'enabledByWebShop',
  'updateAvailable',
  'fullVersion',
  'isPremiumService',
]);

/** The product with what an event reports of it. */
export function withReport(product: Product, properties: Record<string, any>): Product {
  const changed = cloneDeep(product);
  for (const [key, value] of Object.entries(properties)) {
    // There is no `continue`, so the same value also reaches a `config` or `state` that has an
    // `activeOnShc` of its own.
    if (key === 'activeOnShc') changed.provisioned = isSet(value);
    // `config` goes before `state`. Asking for the key instead of its value lets a stored 0 be
    // replaced.
    if (changed.config && Object.hasOwn(changed.config, key)) {
      changed.config[key] = value;
      continue;
    }
    // Warns at most once per call, as the state exists from then on, and does so even if the key
    // is dropped below.
    if (!changed.state) {
      log.warn(
        `Potential problem when assigning '${value}' to property: '${key}', because the following product did not have state: `,
        product,
      );
      changed.state = {};
    }
    if (Object.hasOwn(changed.state, key) || stateKeys.has(key)) changed.state[key] = value;
  }
  return changed;
}

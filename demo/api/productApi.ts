/*
 * Lists the products of a home and carries out the commands to install, activate, update and
 * remove them. A command looks up its products at once and returns, while the change itself
 * follows some seconds or less later through home.schedule, so an answer does not mean that the
 * work is done. Installing, activating and removing end in enable, which sets the state and
 * reports it; installing and updating also add a message.
 */
import { createHash } from 'node:crypto';
import { endpoints } from '../../src/config/endpoints.ts';
import type { Product } from '../../src/records/records.ts';
import { findIn, type Home } from '../home/home.ts';
import { addUnitMessage } from '../home/messages.ts';
import { managing, type UserRequest } from '../home/world.ts';
import { catalogue } from '../plugins/catalogue.ts';
import type { Handler } from '../server/routes.ts';

const api = endpoints.serviceApiEndPoint;
const path = api.PRODUCT_PATH;

/**
 * Types of the catalogue's entries that are services, as a set for the filter below.
 */
const services = new Set(
  Object.values(catalogue).flatMap(({ type, product }) => (type === 'service' ? [product] : [])),
);

/**
 * Flags occur as booleans and as the string "True"; anything else, even "true", counts as not set.
 */
const isSet = (flag: unknown) => flag === true || flag === 'True';

function available({ home, query }: UserRequest): Product[] {
  // A filter that the query leaves out lets everything pass. With Provisioned=false, only products
  // whose flag is not set remain; any value but "true", in whatever case, asks for that.
  const isAsked = (name: string, flag: boolean) => {
    const wanted = query.get(name);
    return wanted === null || flag === (wanted.toLowerCase() === 'true');
  };
  const kind = query.get('ProductKind');
  return [...home.products.values()].filter(
    ({ type, provisioned, config }) =>
      isAsked('Provisioned', isSet(provisioned)) &&
      isAsked('IsService', services.has(type)) &&
      (kind === null || config?.productKind === kind),
  );
}

/**
 * The state is replaced by a copy with the new flag, other fields kept. What is in news goes only
 * into the report, where it cannot override enabledByUser.
 */
function enable(home: Home, product: Product, enabledByUser: 'True' | 'False', news = {}): void {
  product.state = { ...product.state, enabledByUser };
  home.report(`/product/${product.type}`, { ...news, enabledByUser });
}

function provision({ home, params }: UserRequest): void {
  const product = findIn(home.products, params.type, 'product');
  home.schedule.after(4000, () => {
    product.provisioned = true;
    // Creates the config if the product has none, and otherwise keeps its other fields.
    Object.assign((product.config ??= {}), { activated: true });
    enable(home, product, 'True', { activeOnShc: true });
    addUnitMessage(home, 'AppAddedToShc', { product: product.type });
  });
}

function activate({ home, params }: UserRequest): void {
  const product = findIn(home.products, params.type, 'product');
  home.schedule.after(500, () => enable(home, product, 'True'));
}

function remove({ home, params }: UserRequest): void {
  const product = findIn(home.products, params.type, 'product');
  home.schedule.after(2000, () => {
    product.provisioned = false;
    enable(home, product, 'False', { activeOnShc: false });
  });
}

/** "1.2" becomes "1.3". */
const nextVersion = (version: string) => version.replace(/\d+$/, (last) => String(Number(last) + 1));

function update({ home, params }: UserRequest): void {
  // Without a type, all products that have an update waiting are taken. They are chosen when the
  // request comes, not when the timer fires.
  const products = params.type
    ? [findIn(home.products, params.type, 'product')]
    : [...home.products.values()].filter(({ state }) => isSet(state?.updateAvailable));
  home.schedule.after(4000, () => {
    for (const product of products) {
      product.version = nextVersion(product.version);
      product.config = { ...product.config, activated: true };
      product.state = { ...product.state, updateAvailable: 'False', fullVersion: `${product.version}.0.0` };
      addUnitMessage(home, 'AppUpdatedOnShc', { product: product.type });
    }
  });
}

/** Products: what can be installed on the unit. Its commands come as GET requests. */
export const productApi: Record<string, Handler<UserRequest>> = {
  [`GET ${path}`]: available,
  [`GET ${path}/:type`]: ({ home, params }) =>
    [...home.products.values()].filter(({ type }) => type === params.type),
  // Covers all products with all their fields, so the hash changes with any change to one and a
  // client can tell whether its list is still current.
  [`GET ${path}/hash`]: ({ home }) => ({
    hash: createHash('sha256')
      .update(JSON.stringify([...home.products.values()]))
      .digest('hex'),
  }),
  [`GET ${path}/${api.PROVISION_PRODUCT_PATH}/:type`]: managing(provision),
  [`GET ${path}/${api.ACTIVATE_PATH}/:type`]: managing(activate),
  [`GET ${path}/${api.UPDATE_PATH}/:type?`]: managing(update),
  [`DELETE ${path}/${api.REMOVE_PATH}/:type`]: managing(remove),
};

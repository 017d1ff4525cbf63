import { changeSlot } from '../data/domain/accountSlot.ts';
import { untilAnswered } from '../data/domain/askAgain.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { fetchProduct } from '../data/transport/homeOperations.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Product } from '../records/records.ts';
import { getAppServices, getProduct, getProductsOf, withReport } from './productHelpers.ts';

interface ProductsState {
  products: Product[];
  /** Of the type "service". */
  plugins: PluginRecord[];
  /** The products that those plug-ins name. */
  services: Product[];
  /** The service plug-ins without a product. */
  appServices: PluginRecord[];
}

const servicesOf = (plugins: PluginRecord[]) => ({
  plugins,
  services: getProductsOf(plugins),
  appServices: getAppServices(plugins),
});

/** The account's products, and the services among them. */
export class ProductsStore extends Store<ProductsState> {
  constructor() {
    super(() => ({ products: [], plugins: [], services: [], appServices: [] }), systemActions);
  }

  override reset(): void {
    void entityCache.products.clear();
    super.reset();
  }

  /** New records for the plug-ins, but the same components in them: a copied component would lose its state. */
  #publish(): void {
    // The stored list is no longer the one that the hash was told for.
    changeSlot({ productHash: '0' });
    const plugins = this.state.plugins.map((plugin) => ({ ...plugin }));
    this.setState({ products: [...entityCache.products.all()], ...servicesOf(plugins) });
  }

  onInitialized(): void {
    this.onRefreshProducts();
  }

  onRefreshProducts(): void {
    this.setState({
      products: [...entityCache.products.all()],
      ...servicesOf(entityCache.plugins.filter(({ type }) => type === 'service')),
    });
  }

  onAddServicePlugin(plugin: PluginRecord): void {
    entityCache.plugins.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.onRefreshProducts();
  }

  onAddProduct(product: Product): void {
    this.onChangeProduct(product);
  }

  onChangeProduct(product: Product): void {
    entityCache.products.replaceOrPush(product, ({ type }) => type === product.type);
    this.#publish();
  }

  onRemoveProducts(productTypes: string[]): void {
    entityCache.products.removeAll(({ type }) => productTypes.includes(type));
    this.#publish();
  }

  onUpdateProductState(productType: string, properties: Record<string, any>): void {
    const product = getProduct(productType);
    if (product) this.onChangeProduct(withReport(product, properties));
    else void loadProduct(productType);
  }
}

export const loadProduct = (type: string): Promise<unknown> =>
  untilAnswered(
    `product ${type}`,
    () => fetchProduct(type),
    ([product]) => {
      if (product) systemActions.changeProduct(product);
    },
  );

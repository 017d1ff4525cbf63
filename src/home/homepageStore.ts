import { getSortedCategories, isDropped } from '../categories/categoryHelpers.ts';
import { type CategoryItem, loadData } from '../categories/homeCategoryData.ts';
import { storeCategoryOrder } from '../categories/homepageUserOptions.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { log } from '../log/log.ts';
import type { SortedCategory } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

interface HomepageState {
  /** In the user's order. */
  categories: SortedCategory[];
  /** What each category shows. */
  categoryItems: CategoryItem[];
  /** How many are visible. */
  categoryCount: number;
  options: Record<string, CategoryOptions>;
  devices: Device[];
  scenarios: InteractionDto[];
}

/** The ids of the categories that their plug-ins take off the home screen: one waits for its service, for instance. */
const findDropped = (): string =>
  entityCache.categories
    .filter(isDropped)
    .map(({ id }) => id)
    .join();

/** The home screen's categories with their devices and rules, worked out once for any number of changes in one turn. */
export class HomepageStore extends Store<HomepageState> {
  #scheduled = false;
  #isStale = false;
  #dropped = '';

  constructor() {
    super(
      () => ({
        categories: [],
        categoryItems: [],
        categoryCount: 0,
        options: {},
        devices: [],
        scenarios: [],
      }),
      actions,
    );
    const schedule = () => this.#schedule();
    getStore('categories').subscribe(schedule);
    getStore('scenarios').subscribe(schedule);
    getStore('cloudStorage').subscribe(schedule);
    // Devices stand in the order of their rooms.
    getStore('locations').subscribe(schedule);
    getStore('products').subscribe(() => this.#schedule(false));
    getStore('devices').subscribe((change) => this.#schedule('devices' in change || 'plugins' in change));
  }

  /** On states, which change all the time, nothing depends but what their plug-ins take off the home screen. */
  onCapabilityStateChanged(): void {
    this.#schedule(false);
  }

  onRefreshCapabilityStates(): void {
    this.#schedule(false);
  }

  #schedule(isStale = true): void {
    this.#isStale ||= isStale;
    if (this.#scheduled) return;
    this.#scheduled = true;
    setTimeout(() => {
      this.#scheduled = false;
      if (!this.#isStale && findDropped() === this.#dropped) return;
      this.#isStale = false;
      try {
        this.#compute();
      } catch (error) {
        log.error('The home page cannot be worked out', error);
      }
    });
  }

  #compute(): void {
    const { homepage } = entityCache;
    this.#dropped = findDropped();
    const options = homepage.categoryOptions;
    const devices = entityCache.devices.getAll();
    const scenarios = entityCache.scenarios.getAll();
    const categories = getSortedCategories(entityCache.categories.all(), homepage.categoryOrderAndVisibility);
    this.setState({
      categories,
      ...loadData(categories, devices, scenarios, options, homepage.categoryStatus),
      options,
      devices,
      scenarios,
    });
  }

  onSortCategories(categories: SortedCategory[]): void {
    storeCategoryOrder(categories);
    this.setState({ categories });
  }
}

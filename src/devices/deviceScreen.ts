import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

/** Base of the screens of one device: a device that is gone takes its screens along. */
export abstract class DeviceScreen<P, S> extends StoreConnectedPage<P, S> {
  #isLeaving = false;

  /** Once: deleting one device may be told in several notices, and a second way back would lead further. */
  protected leave(): void {
    if (this.#isLeaving) return;
    this.#isLeaving = true;
    this.goBackTo(this.getFilteredBackUrl(['devices', 'statesOverview', 'home']));
  }
}

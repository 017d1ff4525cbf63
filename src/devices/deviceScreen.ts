import type { Device } from '../records/records.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

/** Base of the screens of one device: a device that is gone takes its screens along. */
export abstract class DeviceScreen<P, S> extends StoreConnectedPage<P, S> {
  protected abstract readonly device: Device | undefined;

  constructor(props: P) {
    super(props);
    this.follow(
      () => Boolean(this.device),
      (isThere) => isThere || this.leave(),
    );
  }

  protected leave(): void {
    this.goBackTo(this.getFilteredBackUrl(['devices', 'statesOverview', 'home']));
  }
}

import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';

interface ShcWaitProps {
  /** What the user is about to do to the central unit has happened. */
  until: (shc: { connected: boolean; settings?: Record<string, any> }) => boolean;
  next: string;
}

/** Draws nothing; opens the next page once the unit has followed, which may be before this is drawn. */
export class ShcWait extends StoreConnectedPage<ShcWaitProps> {
  #hasLeft = false;

  constructor(props: ShcWaitProps) {
    super(props);
    this.observe('shc', this.#look);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#look();
  }

  #look = () => {
    const { until, next } = this.props;
    if (this.#hasLeft || !until(getStore('shc').state)) return;
    this.#hasLeft = true;
    // Also when the page is gone by then. Whoever came back to it would be sent on at once.
    setTimeout(() => NavigationHistoryCache.giveWayTo(next), 0);
  };

  override render() {
    return null;
  }
}

import { getStore } from '../../data/stores/storeRegistry.ts';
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
    if (this.#hasLeft || !this.props.until(getStore('shc').state)) return;
    this.#hasLeft = true;
    this.goTo(this.props.next);
  };

  override render() {
    return null;
  }
}

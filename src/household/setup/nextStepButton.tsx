import { getStore } from '../../data/stores/storeRegistry.ts';
import { Button } from '../../ui/button.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';

export interface NextStepButtonProps {
  text: string;
  /** Else one step back. */
  route?: string;
  /** Begins a save of the answers; the way leads on when that has ended. */
  clickHandler?: () => void;
  /** Asked at each tap. */
  isHeldBack?: () => boolean;
}

/** The button at the foot of a step. */
export class NextStepButton extends StoreConnectedPage<NextStepButtonProps> {
  /** No state of the component: a save without changes ends before that would be in force. */
  #isBusy = false;

  constructor(props: NextStepButtonProps) {
    super(props);
    this.observe('welcomeScreen', () => {
      const { pending, hasFailed } = getStore('welcomeScreen').state;
      if (!this.#isBusy || pending) return;
      this.#isBusy = false;
      // The answer is still there, for another try.
      if (hasFailed) return;
      const { route } = this.props;
      if (route) this.goInto(route);
      else this.goBack();
    });
  }

  #press = () => {
    const { route, clickHandler, isHeldBack } = this.props;
    if (this.#isBusy || isHeldBack?.()) return;
    if (clickHandler) {
      this.#isBusy = true;
      clickHandler();
    } else if (route) this.goTo(route);
    else this.goBack();
  };

  override render() {
    return (
      <div className="fullbleed_footer">
        <Button onClick={this.#press}>{this.props.text}</Button>
      </div>
    );
  }
}

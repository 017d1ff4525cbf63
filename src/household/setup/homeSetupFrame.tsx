import type { ReactNode } from 'react';
import { homeSetupPages } from '../../config/illustrations.ts';
import { log } from '../../log/log.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import './homeSetup.css';

export interface HomeSetupFrameProps {
  step: keyof typeof homeSetupPages;
  text: string;
  footnote: string;
  /** The illustration can be called. */
  onAnimationReady?: () => void;
  /** What the question is answered with. */
  children?: ReactNode;
}

/** A question about the home, with a picture that shows the answer. */
export class HomeSetupFrame extends PromiseTrackingPage<HomeSetupFrameProps> {
  #onLoad = () => {
    this.defer(() => this.props.onAnimationReady?.(), 100);
  };

  override render() {
    const { step, text, footnote, children } = this.props;
    const address = homeSetupPages[step];
    return (
      <div className="home_setup_step">
        <iframe key={address} src={address} title="" aria-hidden tabIndex={-1} onLoad={this.#onLoad} />
        <h2>{text}</h2>
        <div className="home_setup_answer">
          {children}
          <p>{footnote}</p>
        </div>
      </div>
    );
  }
}

/** Calls a function of the picture. The frame may be gone, its page still on its way. */
export function callIllustration(name: string, ...values: number[]): void {
  try {
    const page = platformAdapter.currentAnimationFrame() as Record<string, any> | null | undefined;
    if (typeof page?.[name] === 'function') page[name](...values);
  } catch (error) {
    log.warn(`The illustration's ${name} failed`, error);
  }
}

/** Lets the picture of a counter, from 1 to 5, move on to a value. */
export function showAnimations(delta: number, value: number): void {
  if (delta === 0) return;
  const stretch = delta < 0 ? 9 - value : value === 1 ? 8 : value - 1;
  callIllustration(`myFunction0${stretch}`);
}

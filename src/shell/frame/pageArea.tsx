import { Component, type HTMLAttributes, Suspense, createRef } from 'react';
import { classes } from '../../ui/classes.ts';
import { leavePlace, returnToPlace, wayBack } from '../../ui/pages/formerPlace.ts';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { ScreenBoundary } from './screenBoundary.tsx';
import './pageArea.css';

interface PageAreaProps extends HTMLAttributes<HTMLElement> {
  path: string;
}

/** Holds the routed screen and scrolls it. */
export class PageArea extends Component<PageAreaProps> {
  readonly #element = createRef<HTMLElement>();

  override componentDidMount(): void {
    this.#arrive();
  }

  /** A new page begins at its top. This runs before the new screen may restore a position of its own. */
  override getSnapshotBeforeUpdate(before: PageAreaProps): null {
    const { current } = this.#element;
    if (before.path !== this.props.path && current) {
      leavePlace(before.path);
      current.scrollTo(0, 0);
      // Not when the banner goes: the page would move below the finger.
      current.style.removeProperty('--banner-room');
    }
    return null;
  }

  override componentDidUpdate({ path: before }: PageAreaProps): void {
    if (before !== this.props.path) this.#arrive();
  }

  override componentWillUnmount(): void {
    leavePlace(this.props.path);
  }

  /** After a step back the page is scrolled to where it was left. */
  #arrive(): void {
    const { path } = this.props;
    returnToPlace(path, wayBack(path));
  }

  override render() {
    const { path, className, children, ...others } = this.props;
    return (
      <main {...others} ref={this.#element} className={classes('main_page_wrapper', className)}>
        <ScreenBoundary path={path}>
          <Suspense fallback={<MainContentPendingAnimation />}>{children}</Suspense>
        </ScreenBoundary>
      </main>
    );
  }
}

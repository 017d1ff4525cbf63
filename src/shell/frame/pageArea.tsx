import { Component, type HTMLAttributes, Suspense, createRef } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { classes } from '../../ui/classes.ts';
import { MainContentPendingAnimation } from '../../ui/pages/progress.tsx';
import { returnTo } from '../../ui/pages/scrollArea.ts';
import { ScreenBoundary } from './screenBoundary.tsx';
import './pageArea.css';

interface PageAreaProps extends HTMLAttributes<HTMLElement> {
  path: string;
}

/** Holds the routed screen and scrolls it. */
export class PageArea extends Component<PageAreaProps> {
  readonly #element = createRef<HTMLElement>();
  /** Where each page stood when it was left. */
  readonly #positions = new Map<string, number>();
  #endReturn = (): void => {};

  /** A new page begins at its top. This runs before the new screen may restore a position of its own. */
  override getSnapshotBeforeUpdate(before: PageAreaProps): null {
    const { current } = this.#element;
    if (before.path !== this.props.path && current) {
      this.#endReturn();
      this.#positions.set(before.path, current.scrollTop);
      current.scrollTo(0, 0);
      // Not when the banner goes: the page would move below the finger.
      current.style.removeProperty('--banner-room');
    }
    return null;
  }

  /** Whoever comes back reads on where he was. */
  override componentDidUpdate({ path: before }: PageAreaProps): void {
    const { path } = this.props;
    const position = this.#positions.get(path);
    if (before === path || !position || NavigationHistoryCache.getHistoryObj().location.action !== 'POP')
      return;
    this.#endReturn = returnTo(this.#element.current!, position);
  }

  override componentWillUnmount(): void {
    this.#endReturn();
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

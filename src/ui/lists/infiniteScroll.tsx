import { Component, createRef, type ReactNode } from 'react';
import { log } from '../../log/log.ts';

export interface InfiniteScrollProps {
  hasMore?: boolean;
  /** Gets the number of the page wanted next, from 1 on. */
  loadMore: (page: number) => unknown;
  /** Shown below the list while there may be more. */
  loader?: ReactNode;
  /** Look for the end of the list right after the first display. */
  initialLoad?: boolean;
  /** How far below the window's bottom the end of the list may lie before more is wanted. */
  reserve?: number;
  children?: ReactNode;
}

/** A list that asks for its next page when its end comes near. */
export class InfiniteScroll extends Component<InfiniteScrollProps> {
  readonly #list = createRef<HTMLDivElement>();
  #page = 0;
  /** After a call: until the next update, or until the promise that it gave has settled. */
  #isSilent: boolean | 'promise' = false;
  /** The list's height when a page failed: while it stays, only a scroll asks again. */
  #failedAt?: number;

  override componentDidMount(): void {
    // The page scrolls inside the app's frame: only the capture phase hears that at the window.
    window.addEventListener('scroll', this.#measure, true);
    window.addEventListener('resize', this.#measure);
    // What was loaded while the list was hidden has come without an update.
    if (this.#isSilent !== 'promise') this.#isSilent = false;
    if (this.props.initialLoad ?? true) this.#measure();
  }

  override componentDidUpdate(): void {
    if (this.#isSilent !== 'promise') this.#isSilent = false;
    if (this.#list.current?.scrollHeight !== this.#failedAt) this.#measure();
  }

  override componentWillUnmount(): void {
    window.removeEventListener('scroll', this.#measure, true);
    window.removeEventListener('resize', this.#measure);
  }

  #measure = () => {
    const list = this.#list.current;
    const { hasMore, reserve = 250 } = this.props;
    // A hidden list has no end that could be near.
    if (!hasMore || this.#isSilent || !list?.getClientRects().length) return;
    if (list.getBoundingClientRect().bottom - window.innerHeight >= reserve) return;
    this.#isSilent = true;
    this.#failedAt = undefined;
    const answer = this.props.loadMore(++this.#page);
    if (answer instanceof Promise) void this.#waitFor(answer, list.scrollHeight);
  };

  async #waitFor(answer: Promise<unknown>, height: number): Promise<void> {
    this.#isSilent = 'promise';
    try {
      await answer;
    } catch (error) {
      log.warn('The next page of a list could not be loaded', error);
      this.#page--;
      this.#failedAt = height;
    }
    this.#isSilent = false;
    // The rows may have been drawn before the promise settled; without new ones only a scroll asks again.
    const list = this.#list.current;
    if (list && list.scrollHeight > height) this.#measure();
  }

  override render() {
    const { hasMore, loader, children } = this.props;
    return (
      <>
        <div ref={this.#list}>{children}</div>
        {hasMore && loader}
      </>
    );
  }
}

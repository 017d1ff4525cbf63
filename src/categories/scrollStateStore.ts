/*
 * Remembers how the list screens were left. The actions are handed to the base class, and
 * saveScrollPosition among them ends in onSaveScrollPosition here; the state is replaced through
 * setState and not changed in place.
 */
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';

interface ScrollState {
  categoryStatues: { categoryId: string; shouldCategoryCollapsed: boolean }[];
  position: number;
  tab?: string;
}

/** Collapsed groups, scroll position and tab of the list screens. */
export class ScrollStateStore extends Store<ScrollState> {
  constructor() {
    super(() => ({ categoryStatues: [], position: 0, tab: undefined }), actions);
  }

  /**
   * Keeps at most one entry per category: a changed one is dropped and added anew at the end. If
   * the value is the same, the very same array goes back into the state.
   */
  onScrollStateChanged(shouldCategoryCollapsed: boolean, categoryId: string): void {
    const { categoryStatues } = this.state;
    const known = categoryStatues.find((entry) => entry.categoryId === categoryId);
    this.setState({
      categoryStatues:
        known?.shouldCategoryCollapsed === shouldCategoryCollapsed
          ? categoryStatues
          : [...categoryStatues.filter((entry) => entry !== known), { categoryId, shouldCategoryCollapsed }],
    });
  }

  onSaveScrollPosition(tab?: string): void {
    // The frame scrolls its pages itself; the window stands still.
    const area = document.querySelector('.main_page_wrapper') ?? document.scrollingElement;
    // Without a tab the earlier one stays, and without any scrolling element the position is 0.
    this.setState({ position: area?.scrollTop ?? 0, tab: tab ?? this.state.tab });
  }

  onResetScrollState(): void {
    this.reset();
  }
}

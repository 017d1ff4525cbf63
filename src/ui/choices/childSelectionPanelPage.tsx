/*
 * Shows what a form offers on a page of its own and hands the chosen ids back through the
 * callbacks of an entry in `SelectionComponentStore`. The entry outlives the page and also keeps
 * its scroll position, so a page opened again starts where it was left. Without an entry nothing
 * is drawn, and the page gives way to the one behind it.
 */
import { createRef } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { UnsavedForm } from '../dialogs/unsavedForm.ts';
import { ListItemInfo } from '../lists/listItems.tsx';
import { Header } from '../pages/header.tsx';
import { MultiplePanelsPage } from '../pages/multiplePanelsPage.tsx';
import { MainContentFrame } from '../pages/pageElements.tsx';
import { followScrolling, scrollAreaOf } from '../pages/scrollArea.ts';
import { StoreConnectedPage } from '../pages/storeConnectedPage.ts';
import { currentItems, SelectionComponentStore } from './selectionComponentStore.ts';

export interface ChildSelectionPanelPageProps {
  params: { componentName?: string };
}

const topOf = (element: Element | null | undefined): number => element?.getBoundingClientRect().top ?? 0;

/** The page on which a form's choice is made: what it offers stands in the selection entry that the route names. */
export class ChildSelectionPanelPage extends StoreConnectedPage<ChildSelectionPanelPageProps> {
  /**
   * Looked up once, when the page is made: another entry stored later under the same name is not
   * picked up.
   */
  readonly #entry = SelectionComponentStore.get(this.props.params.componentName ?? '');
  readonly #content = createRef<HTMLDivElement>();
  /**
   * Set by `#restorePosition`, so it is still missing if the page goes before that has run.
   */
  #stopFollowing?: () => void;

  override componentDidMount(): void {
    super.componentDidMount();
    // `#restorePosition` needs both the entry and the drawn content, and without an entry `render`
    // draws none.
    if (this.#entry) this.defer(() => this.#restorePosition(), 0);
    else this.defer(() => NavigationHistoryCache.giveWayTo(NavigationHistoryCache.getBackUrl()), 0);
  }

  override componentWillUnmount(): void {
    this.#stopFollowing?.();
    super.componentWillUnmount();
  }

  #restorePosition(): void {
    const area = scrollAreaOf(this.#content.current!);
    const entry = this.#entry!;
    // A kept position of 0 is used as it is, since `??` falls back only when there is none.
    area.scrollTo({ top: entry.scrollPosition ?? this.#positionOfChoice(), behavior: 'instant' });

    this.#stopFollowing = followScrolling(area, (position) => {
      entry.scrollPosition = position;
    });
  }

  /**
   * An arrow function, so that `this` still holds when it is passed on as `onItemSelected`.
   */
  #choose = (parentId: string | undefined, childId: string): void => {
    this.#entry!.selectedCallback?.(parentId, childId);
    // An owner that saves it at once may take a while: meanwhile the row is marked.
    this.forceUpdate();
  };

  /** The chosen row with its panel's heading above it, just below the page header. */
  #positionOfChoice(): number {
    // Row and content move together, so their distance does not depend on how far the page is
    // scrolled. With the row at 900, the content at 100 and a heading of 48 the result is 752. The
    // first rows could fall below 0 and are held there; without a chosen row it is 0 as well.
    const content = this.#content.current!;
    const row = content.querySelector('.list_group_item.active');
    const heading = content.querySelector('.panel_header')?.getBoundingClientRect().height ?? 0;
    return row ? Math.max(0, topOf(row) - topOf(content) - heading) : 0;
  }

  override render() {
    const entry = this.#entry;
    if (!entry) return null;
    return (
      <div>
        {entry.isFormUnsaved && <UnsavedForm />}
        <Header localisedTitle={entry.backPageText} onClick={() => entry.cancelledCallback?.()} />
        <div ref={this.#content}>
          <MainContentFrame>
            {entry.newItemHeaderText && <ListItemInfo>{entry.newItemHeaderText}</ListItemInfo>}
            <MultiplePanelsPage
              items={currentItems(entry.items)}
              selectedItem={entry.selectedItem}
              selectedChildItem={entry.selectedChildItem}
              hideCollapsible={entry.hideCollapsible}
              isSortedList={entry.isSortedList}
              hideChildItemIcon={entry.hideChildItemIcon}
              hideChildArrow={entry.hideChildArrow}
              editScrollTop={entry.editScrollTop}
              onItemSelected={this.#choose}
            />
          </MainContentFrame>
        </div>
      </div>
    );
  }
}

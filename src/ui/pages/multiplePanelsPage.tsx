/*
 * Draws groups of choices, either as collapsible panels or standing open, and reports what is
 * picked. A tap on a child follows its link if it has one, else the parent and child ids go to
 * onItemSelected. Toggling a panel may scroll its block to the top, for which the rendered blocks
 * are kept by parent id. The selection itself comes from the props; it marks the chosen child and
 * decides which panel starts open.
 */
import { Component, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { pathOf } from '../../history/pathOf.ts';
import { byName } from '../../text/nameOrder.ts';
import type { SelectionChild, SelectionParent } from '../choices/selectionComponentStore.ts';
import { ListGroup, ListGroupItem } from '../lists/listGroup.tsx';
import { Panel } from '../lists/panel.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { MainContentWithSides } from './pageElements.tsx';
import { scrollAreaOf, wantsLessMotion } from './scrollArea.ts';

export interface MultiplePanelsPageProps {
  items: SelectionParent[];
  selectedItem?: string;
  selectedChildItem?: string;
  onItemSelected?: (parentId: string, childId: string) => void;
  /** The groups stand open, without panels. */
  hideCollapsible?: boolean;
  /** The children keep their order. */
  isSortedList?: boolean;
  hideChildItemIcon?: boolean;
  hideChildArrow?: boolean;
  /** Opening a panel doesn't scroll. */
  editScrollTop?: boolean;
  /** Ids of further parents that start open. */
  expandedCategories?: string[];
  /** A true answer: the page doesn't scroll. */
  toggleExpand?: (parent: SelectionParent) => unknown;
}

const byLabel = byName<SelectionChild>(({ label }) => label);

/** Brings an opened panel to the top of what the page header leaves free. */
function scrollTo(panel: Element): void {
  // scrollBy takes a distance, so the target is measured against the visible top of the area. A
  // panel at 500 in an area starting at 100 with a header 60 high scrolls by 340.
  const area = scrollAreaOf(panel);
  const header = area.querySelector('.page_header')?.getBoundingClientRect().height ?? 0;
  // The top of the document's own scrolling element moves as the page scrolls, so the edge of the
  // window, 0, is used for it.
  const areaTop = area === document.scrollingElement ? 0 : area.getBoundingClientRect().top;
  area.scrollBy({
    top: panel.getBoundingClientRect().top - areaTop - header,
    behavior: wantsLessMotion() ? 'instant' : 'smooth',
  });
}

/** Things to choose from, in groups that open and close. */
export class MultiplePanelsPage extends Component<MultiplePanelsPageProps> {
  readonly #blocks = new Map<string, HTMLElement>();

  #toggle(parent: SelectionParent): void {
    // toggleExpand comes first so that the caller hears of the toggle even when editScrollTop
    // forbids scrolling.
    if (this.props.toggleExpand?.(parent) || this.props.editScrollTop) return;
    // Once the panel has its new height.
    setTimeout(() => {
      // Looked up only now, since the block may have been removed while the timer waited.
      const block = this.#blocks.get(parent.id);
      if (block) scrollTo(block);
    });
  }

  #choose(parent: SelectionParent, { id, link }: SelectionChild): void {
    // A link takes precedence: onItemSelected is not called for such a child.
    if (link) {
      const { locationTypeId, componentName } = link.params;
      NavigationHistoryCache.goTo(pathOf(link.url, locationTypeId, componentName));
    } else this.props.onItemSelected?.(parent.id, id);
  }

  #mark(isChosen: boolean): ReactNode {
    const { Check, Next } = staticConfig.generalStatic.System;
    if (isChosen) return <SvgIcon iconName={Check} />;
    return !this.props.hideChildArrow && <SvgIcon iconName={Next} />;
  }

  #child(parent: SelectionParent, child: SelectionChild, position: number): ReactNode {
    const { selectedItem, selectedChildItem, hideChildItemIcon } = this.props;
    // The parent has to match as well, because the same child id can occur in several groups.
    // Without a selected child nothing is marked, even in the selected group.
    const isChosen =
      Boolean(selectedChildItem) && parent.id === selectedItem && child.id === selectedChildItem;
    return (
      <ListGroupItem
        // Several children may share an id, such as countries their calling code.
        key={`${child.id} ${position}`}
        id={`${parent.label.replace(' ', '')}${position}`}
        active={isChosen}
        onClick={() => this.#choose(parent, child)}
      >
        <MainContentWithSides
          side={!hideChildItemIcon && child.icon && <SvgIcon iconName={child.icon} />}
          action={this.#mark(isChosen)}
        >
          {child.label}
          {child.manufacturer && <p>{child.manufacturer}</p>}
        </MainContentWithSides>
      </ListGroupItem>
    );
  }

  #children(parent: SelectionParent): ReactNode {
    const { children = [], placeHolder } = parent;
    if (children.length === 0 && placeHolder) {
      return (
        <ListGroup>
          <ListGroupItem disabled>{placeHolder}</ListGroupItem>
        </ListGroup>
      );
    }
    // toSorted returns a new array and leaves the caller's items as they were. Positions are
    // counted after sorting, so the keys and ids of the rows follow the order shown.
    const shown = this.props.isSortedList ? children : children.toSorted(byLabel);
    return <ListGroup>{shown.map((child, position) => this.#child(parent, child, position))}</ListGroup>;
  }

  override render() {
    const { items, selectedItem, expandedCategories = [], hideCollapsible } = this.props;
    return (
      <div>
        {items.map((parent) => (
          <div
            key={parent.id}
            id={parent.id}
            ref={(block) => {
              // React runs the returned cleanup instead of calling the ref with null. As this
              // function is new on each render, the entry is removed and set again every time, and
              // it is gone once the block is.
              if (block) this.#blocks.set(parent.id, block);
              return () => void this.#blocks.delete(parent.id);
            }}
          >
            {hideCollapsible ? (
              this.#children(parent)
            ) : (
              <Panel
                className={parent.id}
                header={parent.label}
                defaultExpanded={parent.id === selectedItem || expandedCategories.includes(parent.id)}
                onToggle={() => this.#toggle(parent)}
              >
                {this.#children(parent)}
              </Panel>
            )}
          </div>
        ))}
      </div>
    );
  }
}

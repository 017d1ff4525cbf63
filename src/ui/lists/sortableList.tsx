import { Component, createRef, type KeyboardEvent, type PointerEvent, type ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../classes.ts';
import { scrollAreaOf } from '../pages/scrollArea.ts';
import { SvgIcon } from '../svgIcon.tsx';
import './sortableList.css';

interface SortableListProps<T> {
  items: T[];
  keyOf: (item: T) => string;
  /** What a screen reader calls the row. */
  nameOf: (item: T) => string;
  /** Symbol of the handle, and its meaning. */
  handleIcon: string;
  handleAlt: TextTag;
  children: (item: T) => ReactNode;
  onMove: (items: T[]) => void;
}

interface Dragging {
  from: number;
  to: number;
  /** How far the finger has gone, in pixels of the list. */
  way: number;
}

/** Pixels by which a finger trembles while it taps. */
const tremor = 4;

/** Pixels from the edge of the page within which it scrolls along. */
const edge = 64;

/**
 * Rows that the user brings into an order by their handles: dragged, with the arrow keys, or up by one with a tap. A
 * phone's screen reader can do nothing else.
 */
export class SortableList<T> extends Component<SortableListProps<T>, { dragging?: Dragging }> {
  override state: { dragging?: Dragging } = {};
  readonly #list = createRef<HTMLUListElement>();
  #start = 0;
  #finger = 0;
  /** How far the page can be scrolled: a row pulled beyond its end makes it longer. */
  #scrollEnd = 0;
  #wasDragged = false;
  #frame = 0;

  override componentWillUnmount(): void {
    cancelAnimationFrame(this.#frame);
    // The row would hang between its places when the page is back.
    this.setState({ dragging: undefined });
  }

  #rows(): HTMLElement[] {
    return [...this.#list.current!.children] as HTMLElement[];
  }

  #move(from: number, to: number): void {
    const { items, onMove } = this.props;
    if (to === from || to < 0 || to >= items.length) return;
    onMove(items.toSpliced(from, 1).toSpliced(to, 0, items[from]!));
  }

  #positionOf = (clientY: number): number => clientY - this.#list.current!.getBoundingClientRect().top;

  #begin(event: PointerEvent, from: number): void {
    event.currentTarget.setPointerCapture(event.pointerId);
    this.#finger = event.clientY;
    this.#start = this.#positionOf(event.clientY);
    const { scrollHeight, clientHeight } = scrollAreaOf(this.#list.current!);
    this.#scrollEnd = scrollHeight - clientHeight;
    this.setState({ dragging: { from, to: from, way: 0 } });
    this.#frame = requestAnimationFrame(this.#follow);
  }

  /** Each picture, since the page may scroll below a resting finger. */
  #follow = (): void => {
    const { dragging } = this.state;
    if (!dragging) return;
    const area = scrollAreaOf(this.#list.current!);
    const { top, bottom } = area.getBoundingClientRect();
    if (this.#finger < top + edge) area.scrollTop -= 6;
    if (this.#finger > Math.min(bottom, window.innerHeight) - edge)
      area.scrollTop = Math.min(area.scrollTop + 6, this.#scrollEnd);

    const { way, to } = this.#underFinger(dragging.from);
    if (way !== dragging.way || to !== dragging.to) this.setState({ dragging: { ...dragging, way, to } });
    this.#frame = requestAnimationFrame(this.#follow);
  };

  #underFinger(from: number): Pick<Dragging, 'way' | 'to'> {
    const way = this.#positionOf(this.#finger) - this.#start;
    const rows = this.#rows();
    const own = rows[from]!;
    const middle = own.offsetTop + own.offsetHeight / 2 + way;
    // The rows that the middle of this one has passed.
    const to = rows.filter(
      (row, index) => index !== from && row.offsetTop + row.offsetHeight / 2 < middle,
    ).length;
    return { way, to };
  }

  #end = (isDropped: boolean): void => {
    const { dragging } = this.state;
    if (!dragging) return;
    cancelAnimationFrame(this.#frame);
    // A quick finger lets go before the next picture.
    const { to, way } = this.#underFinger(dragging.from);
    this.#wasDragged = Math.abs(way) > tremor;
    // A mouse clicks right after the drag. A finger doesn't, and what comes next is a tap.
    setTimeout(() => {
      this.#wasDragged = false;
    });
    this.setState({ dragging: undefined });
    if (isDropped) this.#move(dragging.from, to);
  };

  #onKeyDown = (event: KeyboardEvent, from: number): void => {
    const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (!step) return;
    event.preventDefault();
    this.#move(from, from + step);
  };

  /** The others make room. */
  #shift(index: number): number {
    const { dragging } = this.state;
    if (!dragging) return 0;
    const { from, to, way } = dragging;
    if (index === from) return way;
    const rows = this.#rows();
    const room = rows.length > 1 ? rows[1]!.offsetTop - rows[0]!.offsetTop : 0;
    if (index > from && index <= to) return -room;
    return index < from && index >= to ? room : 0;
  }

  override render() {
    const { items, keyOf, nameOf, handleIcon, handleAlt, children } = this.props;
    const { dragging } = this.state;
    return (
      <ul className={classes('sortable_list', dragging && 'dragging')} ref={this.#list}>
        {items.map((item, index) => (
          <li
            key={keyOf(item)}
            className={classes('list_item content_with_sides', dragging?.from === index && 'dragged')}
            style={dragging && { translate: `0 ${this.#shift(index)}px` }}
          >
            <button
              type="button"
              className="button_icon sortable_handle"
              onPointerDown={(event) => this.#begin(event, index)}
              onPointerMove={({ clientY }) => {
                this.#finger = clientY;
              }}
              onPointerUp={({ clientY }) => {
                this.#finger = clientY;
                this.#end(true);
              }}
              onPointerCancel={() => this.#end(false)}
              onClick={() => this.#wasDragged || this.#move(index, index - 1)}
              onKeyDown={(event) => this.#onKeyDown(event, index)}
              aria-description={`${index + 1} / ${items.length}`}
            >
              <SvgIcon iconName={handleIcon} />
              <span className="only_heard">{`${coreLocalise(handleAlt)}: ${nameOf(item)}`}</span>
            </button>
            {children(item)}
          </li>
        ))}
      </ul>
    );
  }
}

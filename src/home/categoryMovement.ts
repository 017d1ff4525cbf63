import { scrollAreaOf, wantsLessMotion } from '../ui/pages/scrollArea.ts';

/** In milliseconds. */
const openingTime = 500;
const closingTime = 350;
/** After a picture that took longer, such as the first one on a slow phone, the movement goes on where it was. */
const longestStep = 50;
/** The last picture stays that long: a finger comes down where its owner saw something a moment before. */
const lastPicture = 120;

/** All that makes room for an open category, from top to bottom. */
const cards = ':scope > :is(.carousel, .temperature_animation, .home_foot), .category_panel';

/** Where a card is seen, in pixels from the top of the page. */
interface Place {
  top: number;
  /** Where the rows of a category begin. The first ones may lie behind its header. */
  rows: number;
  bottom: number;
  headerHeight: number;
  /** So much of the screen is above its rows while its header stays at the top. */
  roomOfName: number;
}

interface Card extends Place {
  element: HTMLElement;
  /** Holds the rows of a category that is open or, then it is inert, still seen to close. */
  body: HTMLElement | null;
}

function shift(place: Place, distance: number): void {
  place.top += distance;
  place.rows += distance;
  place.bottom += distance;
}

/** Leaves out what is beyond the screen of an open category: its many rows would rush by. */
function shorten(places: Place[], { scrollTop, clientHeight }: Element): Place[] {
  const shortened = places.map((place) => ({ ...place }));
  for (const [index, { top, bottom, headerHeight, roomOfName }] of places.entries()) {
    const begin = top + headerHeight;
    const above = Math.max(0, Math.min(bottom, scrollTop + roomOfName) - begin);
    const below = Math.max(0, bottom - Math.max(begin, scrollTop + clientHeight));
    for (const place of shortened.slice(0, index)) shift(place, above);
    shortened[index]!.top += above;
    shortened[index]!.bottom -= below;
    for (const place of shortened.slice(index + 1)) shift(place, -below);
  }
  return shortened;
}

function between(from: Place, to: Place, part: number): Place {
  const mix = (edge: 'top' | 'rows' | 'bottom') => from[edge] + (to[edge] - from[edge]) * part;
  return { ...to, top: mix('top'), rows: mix('rows'), bottom: mix('bottom') };
}

const easeInOut = (part: number): number => (part < 0.5 ? 2 * part ** 2 : 1 - 2 * (1 - part) ** 2);

/** A short page doesn't scroll, but the buttons above must look for rows below them. */
const lookAgain = (): void => void window.dispatchEvent(new Event('scroll'));

/**
 * Lets categories open and close in one movement with all around them. The page has its new layout and scroll position at
 * once; the cards are only seen on their way there. So a finger can scroll meanwhile, and more rows can come.
 */
export class CategoryMovement {
  readonly #screen: HTMLElement;
  readonly #area: Element;
  #frame = 0;
  #from = new Map<HTMLElement, Place>();
  /** In the latest picture of the movement. */
  readonly #seen = new Map<HTMLElement, Place>();
  #wasOpen: HTMLElement | null = null;

  constructor(list: HTMLElement) {
    this.#screen = list.closest<HTMLElement>('.home_screen')!;
    this.#area = scrollAreaOf(list);
  }

  /** In their layout, wherever they are seen. */
  #cards(): Card[] {
    return [...this.#screen.querySelectorAll<HTMLElement>(cards)].map((element) => {
      const body = element.querySelector<HTMLElement>(':scope > .panel_body:not([hidden])');
      const top = element.offsetTop;
      const bottom = top + element.offsetHeight;
      const rows = bottom - (body?.offsetHeight ?? 0);
      const headerHeight = rows - top;
      // "auto" where it doesn't stay.
      const topOfName = body ? getComputedStyle(element.firstElementChild!).top : 'auto';
      const roomOfName = topOfName === 'auto' ? 0 : Number.parseFloat(topOfName) + headerHeight;
      return { element, body, top, rows, bottom, headerHeight, roomOfName };
    });
  }

  /** To be called right before the change. Tells whether a movement will follow. */
  begin(): boolean {
    cancelAnimationFrame(this.#frame);
    this.#wasOpen = this.#screen.querySelector('.category_panel.open');
    if (wantsLessMotion()) return false;
    const all = this.#cards();
    const seen = all.map((card) => this.#seen.get(card.element) ?? card);
    const places = shorten(seen, this.#area);
    for (const place of places) shift(place, -this.#area.scrollTop);
    this.#from = new Map(all.map(({ element }, index) => [element, places[index]!]));
    this.#fade(':scope > .home_buttons', '::before');
    this.#fade(':scope > .carousel');
    for (const { element, body, rows, bottom } of all) {
      element.style.willChange = 'transform';
      if (body) body.style.height = `${bottom - rows}px`;
    }
    this.#screen.classList.add('moving');
    return true;
  }

  /** These fade as the page scrolls, which it does at once. */
  #fade(selector: string, pseudoElement?: string): void {
    const element = this.#screen.querySelector(selector);
    if (!element) return;
    const { opacity } = getComputedStyle(element, pseudoElement);
    const timing = { duration: closingTime, easing: 'ease-in-out', pseudoElement };
    element.animate([{ opacity, offset: 0 }], timing);
  }

  /** To be called right after the change, of which it takes all measures from one layout. */
  run(isOpening: boolean, onEnd: () => void): void {
    for (const body of this.#screen.querySelectorAll<HTMLElement>(
      '.category_panel > .panel_body:not([hidden])',
    )) {
      // The rows of a category that closes take no room any more.
      body.parentElement!.style.marginBottom = body.inert ? `-${body.style.height}` : '';
      if (!body.inert) body.style.height = '';
    }
    const { scrollTop } = this.#area;
    const clear = this.#clearOfButtons(isOpening) ?? scrollTop;
    // Closed from further down, it stands there, too. One pixel lets all who follow the scrolling look again.
    this.#area.scrollTop = isOpening ? clear : Math.min(clear, scrollTop) + 1;
    if (!this.#screen.matches('.moving')) return lookAgain();

    for (const place of this.#from.values()) shift(place, this.#area.scrollTop);
    this.#show(0);
    const duration = isOpening ? openingTime : closingTime;
    let elapsed = 0;
    let last: number | undefined;
    const move = (now: number) => {
      elapsed += Math.min(now - (last ?? now), longestStep);
      last = now;
      this.#show(easeInOut(Math.min(1, elapsed / duration)));
      if (elapsed < duration + lastPicture) this.#frame = requestAnimationFrame(move);
      else {
        this.end();
        onEnd();
        lookAgain();
      }
    };
    this.#frame = requestAnimationFrame(move);
  }

  /** Where the page shows the category that opens or closes just below the buttons. */
  #clearOfButtons(isOpening: boolean): number | undefined {
    // One that is hidden counts as the last.
    const opened = () => this.#screen.querySelector<HTMLElement>('.category_panel:is(.open, :last-child)');
    const panel = isOpening ? opened() : this.#wasOpen;
    return panel ? panel.offsetTop - Number.parseFloat(getComputedStyle(panel).scrollMarginTop) : undefined;
  }

  #show(part: number): void {
    const all = this.#cards();
    const goals = all.map((card) => (card.body?.inert ? { ...card, bottom: card.rows } : card));
    for (const [index, to] of shorten(goals, this.#area).entries()) {
      const { element, body, top, bottom, headerHeight } = all[index]!;
      const from = this.#from.get(element) ?? to;
      // Its rows are new, and the header may have become higher with the pencil.
      if (from.rows === from.bottom) from.rows = from.top + headerHeight;
      // The header comes in from the top of the screen, over the rows, which go on with what follows them.
      if (body?.inert && from.rows < from.top + headerHeight) to.rows = from.rows + to.bottom - from.bottom;
      const seen = between(from, to, part);
      this.#seen.set(element, seen);
      element.style.transform = `translateY(${seen.top - top}px)`;
      if (!body) continue;
      const hidden = bottom - top - (seen.bottom - seen.top);
      // Its shadow lies around it.
      element.style.clipPath = `inset(-4px -4px ${hidden}px round calc(var(--radius) + 4px))`;
      const covered = seen.top + headerHeight - seen.rows;
      body.style.transform = `translateY(${-covered}px)`;
      body.style.clipPath = `inset(${covered}px 0 0)`;
    }
  }

  /** Lets everything be seen in its place at once. */
  end(): void {
    cancelAnimationFrame(this.#frame);
    for (const element of this.#screen.querySelectorAll(`${cards}, .category_panel > .panel_body`)) {
      element.removeAttribute('style');
    }
    this.#seen.clear();
    this.#screen.classList.remove('moving');
  }
}

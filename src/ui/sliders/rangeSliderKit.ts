import { cloneDeep, isEqual } from 'es-toolkit';
import { type API, create, type Options, PipsMode } from 'nouislider';

export type { Options as RangeSliderOptions };

/** A scale with five values. */
export const scaleInQuarters = (textOf: (value: number) => string): Options['pips'] => ({
  mode: PipsMode.Positions,
  values: [0, 25, 50, 75, 100],
  density: 4,
  stepped: true,
  format: { to: textOf },
});

/** Each gets the values as numbers and the index of the handle concerned. */
export type RangeSliderHandler = (values: number[], handle: number) => void;
export type RangeSliderEvent = 'start' | 'slide' | 'update' | 'change' | 'end';

type Scale = Pick<Options, 'range' | 'step'>;

/** Pixels by which a finger trembles. */
const tremor = 4;

/** Of two handles closer than that, the one on top covers the middle of the other (see the touch areas in slider.css). */
const coveredWidth = 16;

const numbers = (values: (number | string)[]): number[] => values.map(Number);

const isOnHandle = ({ target }: Event): boolean => (target as Element).closest('.noUi-handle') !== null;

/** An iPhone moves a tap close by onto the slider: that must not take the place of an older finger. */
function untilNextFinger(forget: () => void): void {
  // In the bubbling phase, the window would hear the very finger that is to be remembered.
  window.addEventListener('pointerdown', forget, { capture: true, once: true });
}

/** A finger that comes down beside the handles may be about to scroll the page: the package learns only of its taps. */
function tapOnly(track: HTMLElement): void {
  let finger: PointerEvent | undefined;
  const begin = (event: PointerEvent) => {
    if (event.pointerType === 'mouse' || isOnHandle(event)) return;
    finger = event;
    untilNextFinger(() => {
      finger = undefined;
    });
  };
  const holdBack = (event: Event) => {
    if (finger) event.stopPropagation();
  };
  track.addEventListener('pointerdown', begin, { capture: true });
  track.addEventListener('touchstart', holdBack, { capture: true, passive: true });
  // After a tap, phones imitate a mouse.
  track.addEventListener('mousedown', holdBack, { capture: true });
  // Not "pointerup": a busy phone sends that after a quick flick, too.
  track.addEventListener('click', (event) => {
    if (!finger || isOnHandle(event)) return;
    // The browser may have moved the click to the middle of something.
    const { target, clientX, clientY } = finger;
    finger = undefined;
    for (const type of ['mousedown', 'mouseup']) {
      target!.dispatchEvent(new MouseEvent(type, { bubbles: true, buttons: 1, clientX, clientY }));
    }
  });
}

/** One that comes down on a handle may scroll, too: the package learns of its way once that leads aside. */
function followAside(handle: HTMLElement): void {
  let [x, y] = [0, 0];
  let isAside = false;
  handle.addEventListener('touchstart', ({ changedTouches: [finger] }) => {
    [x, y] = [finger!.clientX, finger!.clientY];
    isAside = false;
  });
  handle.addEventListener('touchmove', (event) => {
    const { clientX, clientY } = event.changedTouches[0]!;
    isAside ||= Math.abs(clientX - x) > Math.abs(clientY - y) + tremor;
    if (!isAside) event.stopPropagation();
  });
}

/** The one place that knows the range slider package. */
export class RangeSliderKit {
  readonly element: HTMLElement;
  readonly #api: API;
  #scale: Scale;
  #asked?: readonly number[];
  #settled?: number[];
  #hasSlid = false;

  constructor(
    element: HTMLElement,
    options: Options,
    handlers: Record<RangeSliderEvent, RangeSliderHandler>,
    /** A tap beside a handle's middle moves it by one step. */
    stepsByTap: boolean,
  ) {
    this.element = element;
    this.#scale = cloneDeep({ range: options.range, step: options.step });
    // The package's own animation would refuse the finger while it runs.
    this.#api = create(element, { ...options, animate: false });
    // All listeners are on parts that the package has made, and go with them: a page that has rested makes a new kit on
    // the same element.
    const track = element.querySelector<HTMLElement>('.noUi-base')!;
    const begin = () => {
      // A second finger.
      if (track.querySelector('.noUi-active')) return;
      // A tap is animated all the same.
      element.classList.remove('gliding', 'noUi-state-tap');
      // Not with the package's "start": after a touch it may come a second time, with the phone's imitation of a mouse.
      this.#hasSlid = false;
    };
    track.addEventListener('pointerdown', begin, { capture: true });
    tapOnly(track);
    for (const handle of this.#handles()) {
      if (options.orientation !== 'vertical') followAside(handle);
      if (stepsByTap) this.#stepByTap(handle);
      // The package knows no interrupted touch: the drag would never end.
      handle.addEventListener('touchcancel', () =>
        document.documentElement.dispatchEvent(new MouseEvent('mouseup')),
      );
    }
    this.#api.on('slide', () => {
      this.#hasSlid = true;
    });
    const forgetSlide = () => {
      this.#hasSlid = false;
    };
    this.#api.on('change', () => untilNextFinger(forgetSlide));
    for (const event of Object.keys(handlers) as RangeSliderEvent[]) {
      this.#api.on(event, (values, handle) => {
        // The package calls a mere touch a change: it would light a lamp that is off.
        if (event !== 'change' || this.#hasSlid) handlers[event](numbers(values), handle);
      });
    }
    const origins = this.#api.getOrigins() as HTMLElement[];
    for (const origin of origins) {
      // The handle pressed last lies on top; two at one end could not be parted otherwise.
      origin.addEventListener('pointerdown', () => this.#raise(origin));
    }
    if (origins.length === 2 && options.orientation !== 'vertical')
      this.#letPass(track, origins, options.margin);
  }

  get values(): number[] {
    return numbers([this.#api.get()].flat());
  }

  /** The handles' distances from the start of the track, in pixels. */
  get offsets(): number[] {
    return this.#api.getPositions().map((percent) => (percent / 100) * this.element.offsetWidth);
  }

  /** Its owner may have learned the limits later, or changed them in place. */
  rescale(scale: Scale): void {
    if (isEqual(scale, this.#scale)) return;
    this.#scale = cloneDeep(scale);
    // The old scale may have kept a handle from the value asked for.
    this.#asked = undefined;
    this.#api.updateOptions(scale, false);
  }

  /** Does nothing when it was asked the same before and no handle has moved since: each setting is announced. */
  moveTo(values: readonly number[]): void {
    if (isEqual(values, this.#asked) && isEqual(this.values, this.#settled)) return;
    this.#asked = values;
    this.element.classList.add('gliding');
    this.#api.set([...values]);
    this.#settled = this.values;
  }

  setDisabled(disabled: boolean): void {
    if (disabled) this.#api.disable();
    else this.#api.enable();
    for (const handle of this.#handles()) handle.ariaDisabled = String(disabled);
  }

  /** What a screen reader says for the values: the package asks for it only when a handle moves. */
  setTexts(texts: string[]): void {
    for (const [index, handle] of this.#handles().entries()) handle.ariaValueText = texts[index]!;
  }

  destroy(): void {
    // All of them: a drag that is not over yet would end with the next tap, on whatever page that is.
    this.#api.off('');
    this.#api.destroy();
  }

  #handles(): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>('.noUi-handle')];
  }

  /** A step may be narrower than what the browser takes for a drag. So a short way of the finger is a step, too. */
  #stepByTap(handle: HTMLElement): void {
    let from: number | undefined;
    let to = 0;
    handle.addEventListener('pointerdown', ({ clientX }) => {
      from = clientX;
      untilNextFinger(() => {
        from = undefined;
      });
    });
    handle.addEventListener('pointerup', ({ clientX }) => {
      to = clientX;
    });
    handle.addEventListener('click', ({ detail }) => {
      // A screen reader presses without a finger, and at no place.
      if (this.#hasSlid || from === undefined || detail === 0) return;
      const { left, width } = handle.getBoundingClientRect();
      const way = Math.abs(to - from) > tremor ? to - from : to - (left + width / 2);
      if (Math.abs(way) <= tremor) return;
      const key = way < 0 ? 'ArrowLeft' : 'ArrowRight';
      handle.dispatchEvent(new KeyboardEvent('keydown', { key }));
    });
  }

  /** The handle on top may be held up by the one below it, which the finger means: that one is on top for the next try. */
  #letPass(track: HTMLElement, origins: HTMLElement[], margin = 0): void {
    let from = 0;
    let isDrag = false;
    let wasClose = false;
    track.addEventListener('pointerdown', ({ clientX }) => {
      const [low, high] = this.offsets;
      wasClose = high! - low! < coveredWidth;
      from = clientX;
      isDrag = false;
    });
    track.addEventListener('pointermove', ({ clientX }) => {
      isDrag ||= Math.abs(clientX - from) > tremor;
    });
    // The package tells it of a handle that could not move, too.
    this.#api.on('change', (values, handle) => {
      const [low, high] = numbers(values);
      // 20.3 - 20.2 is a little more than 0.1.
      const distance = Number((high! - low!).toFixed(2));
      const isHeldUp = (isDrag || this.#hasSlid) && distance <= margin;
      if (wasClose && isHeldUp) this.#raise(origins[1 - handle]!);
    });
  }

  #raise(origin: HTMLElement): void {
    const track = origin.parentElement!;
    const order = Number(track.dataset.order ?? 10) + 1;
    track.dataset.order = String(order);
    // A custom property for the styles: the package sets the order itself anew after each move.
    origin.style.setProperty('--order', String(order));
  }
}

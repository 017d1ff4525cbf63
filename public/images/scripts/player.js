/*
 * Plays the illustrations. A page loads the style sheet and this player, and hands its data to `play`. Times are
 * milliseconds, places px of the stage:
 *
 *   play({
 *     stage: 'landscape',     'portrait' or 'weather': see illustration.css
 *     length: 8000,           of the timeline
 *     repeat: 0,              at its end it goes on from this time; without it, it plays once
 *     still: 5000,            where it stands for those who want no motion; without it, at its start
 *     easing: 'ease-in-out',  of spans that name none; without it, linear
 *     parts: [                from the lowest to the highest
 *       {
 *         draw: 'setup#Finger',            a symbol of setup.symbol.svg; '#Finger' is one of the page's own
 *         box: [60, 0, 87, 141],           left, top, width, height in what holds it
 *         style: { scale: -2.8 },          other styles, as they are at first
 *         move: {                          for each property its spans: [start, end, first value, last value, easing]
 *           top: [[2500, 4000, 0, 384], [4800, 6300, 384, 0]],
 *           opacity: [[6300, 7300, 1, 0]],
 *           shown: [[2500, 6300]],         visible from when to when; the last one may stay
 *         },
 *       },
 *       { box: [0, 0, 320, 100], clock: { length: 45000, repeat: 0, start: 3000 }, parts: [] },
 *     ],
 *   });
 *
 * A part may hold parts. With a `clock` of its own, it and they run on that one, from `start` on. `place` moves a part
 * both ways: [[0, 500, [0, 22], [-8, 10], 'spring']]; one of `left`, `top` and `place` is enough for a part. What isn't
 * listed in `properties` is a property of the style sheet, with values as they stand there.
 *
 * With `stops`, a timeline waits at its start for the page's `functions`, and halts wherever it comes to a stop. They
 * get its clock, and what they were called with. `play` returns that clock; `clocks` holds all of them.
 */
const ownAddress = document.currentScript.src;
const lessMotion = matchMedia('(prefers-reduced-motion: reduce)');
const clocks = [];

// Swings to and fro, which no single Bézier curve can.
const spring = `linear(0, 0.145 1.9%, 0.368 3.8%, 0.633 5.9%, 0.902 8.2%, 1.139 10.8%, 1.308 13.7%, 1.373 16.9%,
  1.345 19.2%, 1.273 21.4%, 1.174 23.7%, 1.067 26.1%, 0.968 28.9%, 0.896 32%, 0.868 35.6%, 0.881 38.2%, 0.914 40.9%,
  0.957 43.7%, 1.001 46.8%, 1.034 50.4%, 1.047 54.4%, 1.037 58.3%, 1.015 62.2%, 0.994 67%, 0.984 73.1%, 0.99 78.8%,
  1 84.4%, 1.006 91.9%, 1.003 97.2%, 1)`;
const easings = {
  // Web views of 2023 refuse it: there it swings once.
  spring: CSS.supports('transition-timing-function', spring) ? spring : 'cubic-bezier(0.3, 1.8, 0.6, 1)',
};

/** The style for a value. The browser moves `translate` without laying out the page anew. */
const properties = {
  left: (value, [left]) => ({ translate: `${value - left}px` }),
  top: (value, [, top]) => ({ translate: `0 ${value - top}px` }),
  place: ([x, y], [left, top]) => ({ translate: `${x - left}px ${y - top}px` }),
  rotate: (value) => ({ rotate: `${value}deg` }),
  shown: (value) => ({ visibility: value ? 'visible' : 'hidden' }),
};

/** A timeline with all that it moves. */
class Clock {
  animations = [];

  constructor({ name, length, repeat, start = 0, still = start, easing = 'linear', stops = [] }) {
    Object.assign(this, { name, length, repeat, start, still, easing, stops });
    clocks.push(this);
  }

  move(element, box, property, spans) {
    const style = properties[property] ?? ((value) => ({ [property]: value }));
    const points =
      property === 'shown'
        ? [[0, false], ...spans.flatMap(([from, to]) => [[from, true], ...(to ? [[to, false]] : [])])]
        : spans.flatMap(([from, to, first, last, easing = this.easing]) => [
            [from, first, easings[easing] ?? easing],
            [to, last],
          ]);
    // Between two spans a property keeps its value.
    const frames = points.map(([time, value, easing = 'step-end']) => ({
      time,
      easing,
      ...style(value, box),
    }));
    this.animate(element, frames, 0, { fill: 'both', iterations: this.repeat === 0 ? Infinity : 1 });
    if (this.repeat) this.animate(element, frames, this.repeat, { delay: this.length, iterations: Infinity });
  }

  /** Moves by what the timeline holds from a time on, at which no span is under way. */
  animate(element, frames, from, timing) {
    const first = frames.findLast(({ time }) => time <= from) ?? { ...frames[0], easing: 'step-end' };
    const later = frames.filter(({ time }) => time > from && time <= this.length);
    const last = { ...(later.at(-1) ?? first), time: this.length };
    const duration = this.length - from;
    const keyframes = [{ ...first, time: from }, ...later, last].map(({ time, ...frame }) => ({
      ...frame,
      offset: (time - from) / duration,
    }));
    const animation = element.animate(keyframes, { duration, ...timing });
    animation.pause();
    this.animations.push(animation);
  }

  /** Plays from a time on, forwards or, at the rate −1, backwards, as far as the next stop. */
  run(time, rate = 1) {
    const from = this.stops.findLast((stop) => stop < time) ?? 0;
    const to = this.stops.find((stop) => stop > time) ?? this.length;
    if (lessMotion.matches) {
      this.stand(rate > 0 ? to : from);
      return;
    }
    for (const animation of this.animations) {
      if (this.stops.length) {
        // The animations themselves end at the stops: halted from here, they would show a piece of what comes next.
        // Played backwards by their rate, they would run past their start. There, a hair's breadth before the stop,
        // nothing is left of what begins at it. WebKit takes any less for the stop itself.
        const [direction, before, after] =
          rate > 0 ? ['normal', from, this.length - to] : ['reverse', this.length - to, from - 0.01];
        animation.effect.updateTiming({ direction, delay: -before, endDelay: -after });
        animation.currentTime = rate > 0 ? time - from : to - time;
      } else {
        animation.playbackRate = rate;
        animation.currentTime = time;
      }
      animation.play();
    }
  }

  /** Goes to a time and stands there. */
  stand(time) {
    for (const animation of this.animations) {
      if (this.stops.length) animation.effect.updateTiming({ direction: 'normal', delay: 0, endDelay: 0 });
      animation.currentTime = Math.min(Math.max(time, 0), this.length);
      animation.pause();
    }
  }
}

/** The files of symbols that the page uses, on their way into it. */
const files = {};

/** Used out of another file, a drawing loses its gradients, patterns and clips in WebKit. */
async function bring(file) {
  const answer = await fetch(new URL(`${file}.symbol.svg`, ownAddress));
  if (answer.ok) document.body.insertAdjacentHTML('afterbegin', await answer.text());
}

function picture(symbol) {
  const [file, name] = symbol.split('#');
  if (file) files[file] ??= bring(file);
  const element = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  const drawing = document.createElementNS('http://www.w3.org/2000/svg', 'use');
  drawing.setAttribute('href', `#${name}`);
  element.append(drawing);
  return element;
}

function build({ draw, box, style, move = {}, clock: own, parts = [] }, clock) {
  // Not the drawing itself moves: the browser would paint it anew for each step.
  const element = document.createElement('div');
  if (draw) element.append(picture(draw));
  const [left, top, width, height] = box.map((length) => `${length}px`);
  Object.assign(element.style, { left, top, width, height }, style);
  const runsOn = own ? new Clock(own) : clock;
  for (const [property, spans] of Object.entries(move)) runsOn.move(element, box, property, spans);
  element.append(...parts.map((part) => build(part, runsOn)));
  return element;
}

/** A group of a landscape stage keeps its form, and its place in proportion to the page. */
function fit(groups, parts) {
  const [across, down] = [innerWidth / 1280, innerHeight / 768];
  for (const [index, { box }] of parts.entries()) {
    const [left, top] = [`${Math.ceil(box[0] * across)}px`, `${Math.ceil(box[1] * down)}px`];
    Object.assign(groups[index].style, { left, top, scale: Math.min(across, down) });
  }
}

function play({ stage, parts, functions = {}, ...timeline }) {
  const clock = new Clock(timeline);
  const holder = document.createElement('div');
  holder.id = 'stage';
  holder.append(...parts.map((part) => build(part, clock)));
  document.body.className = stage;
  document.body.append(holder);
  if (stage === 'landscape') {
    fit(holder.children, parts);
    addEventListener('resize', () => fit(holder.children, parts));
  }
  for (const [name, command] of Object.entries(functions)) {
    // A picture never troubles the screen that shows it.
    window[name] = (...values) => {
      try {
        command(clock, ...values);
      } catch {
        // It stays as it was.
      }
    };
  }
  return clock;
}

/** Scrolled away, a picture costs nothing, and goes on from there when it is back. */
function restUnseen(animations) {
  let resting = [];
  new IntersectionObserver((changes) => {
    if (changes.at(-1).isIntersecting) for (const animation of resting.splice(0)) animation.play();
    else {
      resting = animations.filter(({ playState }) => playState === 'running');
      for (const animation of resting) animation.pause();
    }
  }).observe(document.documentElement);
}

addEventListener('load', async () => {
  // At once: whoever waits for the page may call its functions from now on.
  if (lessMotion.matches) clocks.forEach((clock) => clock.stand(clock.still));
  await Promise.allSettled(Object.values(files));
  document.body.classList.add('ready');
  if (lessMotion.matches) return;
  const endless = clocks.filter(({ stops }) => !stops.length);
  for (const clock of endless) clock.run(clock.start);
  restUnseen(endless.flatMap(({ animations }) => animations));
});

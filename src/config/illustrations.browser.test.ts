/*
 * Opens the illustration pages in a frame and checks which of their drawings can be seen, and
 * when. Each test gets a new frame, and open waits until the page calls itself ready. After that a
 * test calls the page's functions by name or moves its animations, and seen tells what is in view.
 * Where exact times matter, the animations are paused and set by hand, so the results don't hang
 * on the speed of the machine.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { cdp, page as screen } from 'vitest/browser';
import { homeSetupPages, illustrations } from './illustrations.ts';

/**
 * The pages offer their functions as globals, which the tests call by name.
 */
type Page = Window & Record<string, (time?: unknown) => void>;

let frame: HTMLIFrameElement;

beforeEach(() => {
  frame = document.createElement('iframe');
  frame.width = '390';
  document.body.append(frame);
});
// The motion setting belongs to the browser and not to the frame, so without taking it back it
// would reach the next test.
afterEach(async () => {
  frame.remove();
  await lessMotion(false);
});

/**
 * Speaks the DevTools protocol, so it needs a browser that offers it. An empty list takes the
 * preference back.
 */
const lessMotion = (value: boolean) =>
  (cdp() as any).send('Emulation.setEmulatedMedia', {
    features: value ? [{ name: 'prefers-reduced-motion', value: 'reduce' }] : [],
  });

async function open(address: string, height = 234): Promise<Page> {
  frame.height = String(height);
  // Listens before the address is set, so that the load can't slip by.
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  frame.src = `/${address}`;
  await loaded;
  // Loading is not enough: the page's script sets this class when it is ready.
  await expect.poll(() => frame.contentDocument!.body.className).toContain('ready');
  return frame.contentWindow as unknown as Page;
}

/**
 * Includes a finished animation only while it still holds its effect.
 */
const animations = () => frame.contentDocument!.getAnimations();

function setClock(time: number): void {
  for (const animation of animations()) {
    // Paused first, so that the time stays where the next line puts it.
    animation.pause();
    animation.currentTime = time;
  }
}

/**
 * Cuts off the leading "#": "#check" becomes "check", the id of the drawing in its page.
 */
const nameOf = (drawing: Element) => drawing.getAttribute('href')!.slice(1);

/** The drawings that a user sees, from the lowest to the highest. */
function seen(): string[] {
  const page = frame.contentDocument!;
  // One from another file would have no colours in WebKit.
  const drawn = [...page.querySelectorAll('#stage use')].filter((use) => page.getElementById(nameOf(use)));
  return drawn
    .filter((drawing) => {
      const { x, y, width, height } = drawing.getBoundingClientRect();
      // Being partly in view is enough; a drawing that merely touches the edge from outside is not
      // seen.
      const inView = x < frame.clientWidth && x + width > 0 && y < frame.clientHeight && y + height > 0;
      return (
        inView && drawing.parentElement!.checkVisibility({ opacityProperty: true, visibilityProperty: true })
      );
    })
    .map(nameOf);
}

const residents = () => seen().filter((name) => name.includes('Step02')).length;

test('each call moves the picture to the next answer, and not a frame further', async () => {
  const page = await open(homeSetupPages.people, 300);
  expect(residents()).toBe(1);
  // From 1 to 5 by the slider, and back.
  const calls = [1, 2, 3, 4, 5, 6, 7, 8].map((number) => {
    // Calls 1 to 4 each add a resident, from 1 to 5, and calls 5 to 8 each take one away again.
    page[`myFunction0${number}`]!();
    // Jumps to the end instead of waiting. It would throw for an animation that repeats for ever.
    for (const animation of animations()) animation.finish();
    return residents();
  });
  expect(calls).toEqual([2, 3, 4, 5, 4, 3, 2, 1]);
});

test('whoever steps back leaves the others standing', async () => {
  const page = await open(homeSetupPages.people, 300);
  // What the browser shows: it moves the drawings by itself, and asks nobody where they are.
  const pictureAfter = async (call: string) => {
    page[call]!();
    // Here the animations run their course, unlike in the test before, because the picture itself
    // is compared.
    await expect.poll(() => animations().every(({ playState }) => playState === 'finished')).toBe(true);
    return screen.screenshot({ element: frame, save: false });
  };
  const four = await pictureAfter('myFunction03');
  expect(await pictureAfter('myFunction04')).not.toBe(four);
  // The fifth call takes back what the fourth added, so the picture must match the one with four
  // residents exactly.
  expect(await pictureAfter('myFunction05')).toBe(four);
});

test('the living area puts the picture at a time, and ignores what is none', async () => {
  const page = await open(homeSetupPages.size, 300);
  const chair = frame.contentDocument!.querySelector('[href$="Step04_b"]')!.closest('div')!;
  const width = () => Math.round(chair.getBoundingClientRect().width);
  // What is no number must leave the width alone: "soon" keeps the 192 of time 0, and undefined
  // keeps the 123 of 450.
  const widths = [0, 'soon', 450, undefined, 950, 4000].map((time) => {
    page.myFunction01!(time);
    return width();
  });
  expect(widths).toEqual([192, 192, 123, 123, 46, 38]);
  // The picture is put at its time and does not play towards it.
  expect(animations().every(({ playState }) => playState !== 'running')).toBe(true);
});

test('a timeline goes on from where it says', async () => {
  await open(illustrations.updating);
  // The part that repeats is 3 s long: 4100 looks like 1100 with one mark, and 5200 and 8200 both
  // look like 2200 with four.
  const marksAt = (time: number) => {
    setClock(time);
    return seen().filter((name) => name === 'connection').length;
  };
  // At 4 s it jumps back to 1 s.
  expect([500, 1100, 2200, 3900, 4100, 5200, 8200].map(marksAt)).toEqual([0, 1, 4, 0, 1, 4, 4]);
});

test('what comes from above is not there before, however high the frame', async () => {
  const hand = () => seen().includes('Finger');
  // A higher frame shows more of the space above the picture, where the hand might already be
  // visible.
  for (const height of [234, 700]) {
    await open(illustrations.buttonPressOrange, height);
    // The last time lies 8367 ms after the third and must give the same answer, a round later.
    const times = [100, 4000, 5800, 7900, 8367 + 5800].map((time) => {
      setClock(time);
      return hand();
    });
    expect(times, `${height} px`).toEqual([false, false, true, false, true]);
  }
});

test('between its rounds a picture shows the table on which the unit stands', async () => {
  for (const address of [illustrations.buttonPressGreen, illustrations.shcqCompatible]) {
    await open(address);
    setClock(0);
    expect(seen(), address).toEqual(['tabletop']);
  }
});

test('without motion, a picture stands where it tells all', async () => {
  await lessMotion(true);
  await open(illustrations.installationCompletedQuorel);
  expect(seen()).toContain('check');
  const page = await open(homeSetupPages.people, 300);
  page.myFunction04!();
  // One call has to show all five at once, with no animation to finish first.
  expect(residents()).toBe(5);
  expect(animations().every(({ playState }) => playState !== 'running')).toBe(true);
});

const weather = (name: string) => illustrations.weatherType.find((address) => address.includes(name))!;

/** Puts all timelines of a page, which begin at different times, this long after its start. */
function letPass(page: Page, time: number): void {
  // Runs inside the page, where its clocks are known. Each clock counts from its own start, so the
  // time is added to that and not set alike for all.
  (page as any).eval(`for (const clock of clocks) clock.run(clock.start + ${time})`);
  // Comes after the clocks have run, and keeps the picture still while it is measured.
  for (const animation of animations()) animation.pause();
}

// Each row holds a part of the address, a pattern for the drawings' ids, and the number of matches
// expected at each time in milliseconds. The pattern "Storm-0[23]" counts Storm-02 and Storm-03
// together.
test.each([
  ['0b_Katze', 'kueche_hitze', { 0: 0, 2900: 0, 3200: 1, 15200: 1, 15600: 0, 31200: 1 }],
  ['2_Bright', 'Bright-0', { 0: 4, 40000: 3, 95000: 0 }],
  ['11_Clouds', 'Bright-0', { 0: 4, 95000: 5 }],
  ['5_Storm', 'Storm-0[23]', { 0: 0, 400: 0, 700: 2 }],
  ['7_Rain', 'Rain-0', { 0: 2, 300: 3 }],
  ['8_Snow', 'Snow', { 0: 1, 50000: 1 }],
])('the weather %s shows its %s in time', async (name, drawing, expected) => {
  frame.width = '1024';
  const page = await open(weather(name), 135);
  const counts = Object.keys(expected).map((time) => {
    letPass(page, Number(time));
    return [time, seen().filter((id) => new RegExp(drawing).test(id)).length];
  });
  expect(Object.fromEntries(counts)).toEqual(expected);
});

test('a touched dog puts its head down, and leaves it there', async () => {
  frame.width = '1024';
  const page = await open(
    'images/svg_single/weather/GR_ORX_WEATHER_0b_OnlyTemperature/GR_ORX_WEATHER_0b_OnlyTemperature.html',
    155,
  );
  const head = frame.contentDocument!.querySelector('[href$="hund"]')!.closest('div')!;
  const top = () => head.getBoundingClientRect().top;
  letPass(page, 0);
  const down = top();
  // Two rounds of 16945 ms and one second more: the head is then 3.5 px higher than at the start.
  letPass(page, 2 * 16945 + 1000);
  expect(top()).toBeCloseTo(down - 3.5);
  // Sent to the very element, since this event does not bubble.
  head.dispatchEvent(new PointerEvent('pointerenter'));
  const [animation] = head.getAnimations();
  // A precision of -2 allows a difference of less than 50 ms, so the new animation must begin near
  // 1000 and not at 0.
  expect(animation!.currentTime).toBeCloseTo(1000, -2);
  // A busy browser may keep the frame's clock waiting.
  animation!.finish();
  expect(top()).toBeCloseTo(down);
});

test('a picture rests while it is out of sight, also when it loads there', async () => {
  // Each state is named once, so a single entry means that all animations agree and that there is
  // at least one.
  const states = () => [...new Set(animations().map(({ playState }) => playState))];
  // Puts the frame below the visible part before the page loads.
  frame.style.marginTop = '3000px';
  await open(weather('7_Rain'), 135);
  await expect.poll(states).toEqual(['paused']);
  frame.scrollIntoView();
  await expect.poll(states).toEqual(['running']);
  scrollTo(0, 0);
  await expect.poll(states).toEqual(['paused']);
});

test('without motion, the weather stands as it began', async () => {
  await lessMotion(true);
  for (const address of illustrations.weatherType) {
    await open(address, 135);
    // Compares the list and not its length, so a failure shows which animations were not paused.
    expect(animations().filter(({ playState }) => playState !== 'paused')).toEqual([]);
  }
  await open(weather('7_Rain'), 135);
  // Resting is not the same as standing at 0: some of these animations begin further on in their
  // course.
  expect(animations().map(({ currentTime }) => currentTime)).toEqual([0, 0, 1200, 1200, 600, 600]);
});

/*
 * Tests the carousel in a real browser, with true layout, scrolling and touch. Each test draws
 * slides, moves them by a drag, a dot or a redraw with other props, and then polls until the slide
 * expected stands at the left edge. One shared mock records what the carousel reports, which must
 * be moves by the user only.
 */
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { clearDrawing, drag, draw, tap } from '../../gallery/draw.tsx';
import { languageService } from '../../text/languageService.ts';
import { Carousel, type CarouselProps } from './carousel.tsx';

/**
 * Shared by the tests, so its calls are cleared before each of them; the lists of calls below
 * count from the start of their own test.
 */
const onChange = vi.fn();

beforeEach(() => {
  languageService.setLanguage('en');
  onChange.mockReset();
});
afterEach(clearDrawing);

const slides = (names: string[], props: CarouselProps = {}) => (
  <Carousel speed={50} onSlideChange={onChange} {...props}>
    {names.map((name) => (
      <p key={name} style={{ height: 200 }}>
        {name}
      </p>
    ))}
  </Carousel>
);
/**
 * Index of the slide at the window's left edge, give or take 2 pixels, or -1 while none is there.
 * It counts the slides that are drawn, so it tells the true index only without onlyNear.
 */
const shown = () =>
  page
    .getByRole('group')
    .elements()
    .findIndex((slide) => Math.abs(slide.getBoundingClientRect().left) < 2);

test('a carousel reports where the user has moved it by a swipe or a dot', async () => {
  draw(slides(['one', 'two', 'three']));
  await drag(page.getByText('one').element(), -250);
  await expect.poll(() => onChange.mock.calls).toEqual([[1]]);
  await tap(page.getByRole('button', { name: 'Page 3' }).element());
  await expect.poll(() => onChange.mock.calls).toEqual([[1], [2]]);
  expect(shown()).toBe(2);
});

test('a long carousel makes the slides near the one shown, each in its place', async () => {
  const names = Array.from({ length: 500 }, (_, index) => `slide ${index}`);
  draw(slides(names, { slideIndex: 300, hideDots: true, onlyNear: true }));
  // In steps of ten pixels, so that a small remainder of the movement still counts as 0.
  const place = (name: string) =>
    Math.round(page.getByText(name, { exact: true }).element().getBoundingClientRect().left / 10);
  await expect.poll(() => place('slide 300')).toBe(0);
  await drag(page.getByText('slide 300').element(), -250);
  await expect.poll(() => onChange.mock.calls).toEqual([[301]]);
  await expect.poll(() => place('slide 301')).toBe(0);
  // The slide shown and two on either side: 299 to 303 around 301.
  expect(page.getByRole('group').elements()).toHaveLength(5);
});

test('a carousel follows its owner silently and falls back when slides disappear', async () => {
  const redraw = draw(slides(['one', 'two', 'three'], { slideIndex: 1 }));
  expect(shown()).toBe(1);
  redraw(slides(['one', 'two', 'three'], { slideIndex: 2 }));
  await expect.poll(shown).toBe(2);
  // The owner still asks for index 2, but with two slides left the last one, index 1, is shown.
  redraw(slides(['one', 'two'], { slideIndex: 2 }));
  await expect.poll(shown).toBe(1);
  await expect.element(page.getByRole('button', { name: 'Page 2' })).toHaveAttribute('aria-current', 'true');
  // Scroll events come later than the redraw; without this wait a wrong report could arrive after
  // the check.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(onChange).not.toHaveBeenCalled();
});

test('a slide that is left alone is no stop for whoever uses keys or listens', async () => {
  const redraw = draw(slides(['one', 'two']));
  const track = document.querySelector<HTMLElement>('.carousel_track')!;
  expect(track.tabIndex).toBe(0);
  redraw(slides(['two']));
  // A div without a tabIndex attribute reads as -1.
  await expect.poll(() => track.tabIndex).toBe(-1);
  expect(page.getByRole('group').element().ariaLabel).toBeNull();
});

test('a long carousel stays in its place when a slide goes, also for who wants less motion', async () => {
  // Sets media features through the browser's debugging protocol; called without any, it takes
  // them back.
  const prefer = (...features: object[]) => (cdp() as any).send('Emulation.setEmulatedMedia', { features });
  await prefer({ name: 'prefers-reduced-motion', value: 'reduce' });
  // Also runs when the test fails, so that the setting doesn't reach the tests after it.
  onTestFinished(() => prefer());
  const names = Array.from({ length: 80 }, (_, index) => `slide ${index}`);
  const props = { slideIndex: 70, hideDots: true, onlyNear: true };
  const redraw = draw(slides(names, props));
  // The name counts from 1, so this is index 70, both as "71 / 80" and as "71 / 79".
  const left = () => page.getByRole('group', { name: /^71 / }).element().getBoundingClientRect().left;
  await expect.poll(left).toBeCloseTo(0, 0);
  // Takes out "slide 70". The index stays, so "slide 71" moves up into its place.
  redraw(slides(names.toSpliced(70, 1), props));
  await expect.element(page.getByRole('group', { name: '71 / 79' })).toHaveTextContent('slide 71');
  await expect.poll(left).toBeCloseTo(0, 0);
});

test('a carousel waits for its slides, and misses one that its owner leaves out', async () => {
  const some = (slideIndex: number, ...content: ReactNode[]) => (
    <Carousel slideIndex={slideIndex} onSlideChange={onChange}>
      {content}
    </Carousel>
  );
  const redraw = draw(some(0));
  // Index 2 is asked for while there are no slides yet; it must be remembered until they come.
  redraw(some(2));
  redraw(some(2, <p key="1">one</p>, <p key="2">two</p>, <p key="3">three</p>));
  await expect.poll(shown).toBe(2);
  // The false stands for a slide left out by a condition and isn't counted, so index 1 is now the
  // last.
  redraw(some(2, <p key="1">one</p>, <p key="2">two</p>, false));
  await expect.poll(shown).toBe(1);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(onChange).not.toHaveBeenCalled();
});

/*
 * Tests the parts of the interface that move or grow, in a real browser: tabs, lists that load or
 * draw more on scrolling, and the carousel. A test draws a component, acts on it by touch,
 * keyboard or scroll, or redraws it with other props as its owner would, and then checks positions
 * and reports. The tabs and the carousel report to one shared mock, which is emptied before each
 * test. Moves take time, so their results are polled, while a fixed wait comes before a check that
 * nothing more has happened.
 */
import { type ReactNode, useState } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { clearDrawing, drag, draw, tap } from '../../gallery/draw.tsx';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { RestingPage } from '../pages/restingPage.tsx';
import { TabControl } from '../pages/tabControl.tsx';
import { Carousel, type CarouselProps } from './carousel.tsx';
import { GrowingList } from './growingList.tsx';
import { InfiniteScroll } from './infiniteScroll.tsx';

const onChange = vi.fn();

beforeEach(() => {
  // The tests find buttons by their English names, such as "Page 3".
  languageService.setLanguage('en');
  onChange.mockReset();
});
afterEach(clearDrawing);

const tabs = [
  { id: 'a', title: 'All' },
  { id: 'b', title: 'Hidden', hide: true },
  { id: 'c', title: 'Rooms' },
];

test('tabs report by touch and keyboard, never the tab shown, and follow their owner', async () => {
  const redraw = draw(<TabControl tabs={tabs} onChange={onChange} />);
  const tab = (name: string) => page.getByRole('tab', { name });
  await tap(tab('All').element());
  await tap(tab('Rooms').element());
  await expect.element(tab('Rooms')).toHaveAttribute('aria-selected', 'true');
  await userEvent.keyboard('{ArrowLeft}');
  // The tap on "All" is missing, as that tab was already shown. next is the position among all
  // tabs with the hidden one counted: "Rooms" is 2, and the arrow key goes from there past the
  // hidden 1 to 0.
  expect(onChange.mock.calls).toEqual([[{ tab: tabs[2], next: 2 }], [{ tab: tabs[0], next: 0 }]]);
  redraw(<TabControl tabs={tabs} selectedTab={2} onChange={onChange} />);
  await expect.element(tab('Rooms')).toHaveAttribute('aria-selected', 'true');
  // Still the two reports from before: a change that comes from the owner is not reported back to
  // it.
  expect(onChange).toHaveBeenCalledTimes(2);
});

test('the selected tab is in sight, and a hidden one keeps no keyboard out', async () => {
  const names = ['Overview', 'Living room', 'Kitchen', 'Bathroom', 'Garden', 'Hallway', 'Cellar', 'Attic'];
  // The first tab is the hidden one. If it were the one that the Tab key reaches, the keyboard
  // could not get into the row at all.
  const many = names.map((name, index) => ({ id: name, title: name, hide: index === 0 }));
  const redraw = draw(
    <div style={{ width: 300 }}>
      <TabControl tabs={many} />
    </div>,
  );
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement?.textContent).toBe('Living room');
  // "Attic" is the last of seven visible tabs, which do not fit into 300 pixels, so the row has to
  // scroll to show it.
  redraw(
    <div style={{ width: 300 }}>
      <TabControl tabs={many} selectedTab={7} />
    </div>,
  );
  const right = () => page.getByRole('tab', { name: 'Attic' }).element().getBoundingClientRect().right;
  await expect.poll(right).toBeLessThanOrEqual(300);
});

/** The page scrolls in an area of its own, as inside the app's frame. */
const InFrame = ({ children }: { children: ReactNode }) => (
  <div data-testid="area" style={{ height: '100dvh', overflow: 'auto' }}>
    {children}
  </div>
);
const row = <div style={{ height: 300 }}>Row</div>;

test('a list grows until its end is out of reach, then with each scroll to the end', async () => {
  const pages = vi.fn();
  function List() {
    const [rows, setRows] = useState(1);
    // The state is set just before the promise settles. Whichever comes last, the update or the
    // settled promise, has to make the list measure again, or it would stop growing.
    const loadMore = async (next: number) => {
      pages(next);
      await Promise.resolve();
      setRows((count) => count + 1);
    };
    return (
      <InFrame>
        <InfiniteScroll hasMore={rows < 6} loadMore={loadMore} loader={<p>More</p>}>
          {Array.from({ length: rows }, (_, index) => (
            <div key={index}>{row}</div>
          ))}
        </InfiniteScroll>
      </InFrame>
    );
  }
  draw(<List />);
  // Rows are added while the list's end is less than 250 pixels below the window. At a height of
  // 600: 850 / 300 = 2.83, so 3 rows and the calls [1] and [2]. The sixth row ends the list, so
  // one more than wanted must not exceed 6.
  const wanted = Math.ceil((window.innerHeight + 250) / 300);
  await expect.poll(() => page.getByText('Row').elements().length).toBe(wanted);
  // Time for a request too many, which would show up in the calls below.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(pages.mock.calls).toEqual(Array.from({ length: wanted - 1 }, (_, index) => [index + 1]));

  page.getByTestId('area').element().scrollTo(0, 10_000);
  await expect.poll(() => page.getByText('Row').elements().length).toBe(wanted + 1);
});

test('a long list draws its rows as they come near, and each of them once', async () => {
  const items = Array.from({ length: 40 }, (_, index) => ({ id: String(index) }));
  const drawRow = vi.fn(() => row);
  draw(
    <InFrame>
      <GrowingList items={items} row={drawRow} />
    </InFrame>,
  );
  const rows = () => page.getByText('Row').elements().length;
  expect(rows()).toBeLessThan(items.length);
  await expect
    .poll(() => {
      // One jump is not enough: the area ends at the rows drawn so far, so each poll scrolls to
      // the new end.
      page.getByTestId('area').element().scrollTo(0, 100_000);
      return rows();
    })
    .toBe(items.length);
  // One call for each item proves that rows already drawn are not drawn again when others join
  // them.
  expect(drawRow).toHaveBeenCalledTimes(items.length);
});

test('a list that was hidden before its next page came asks again when it is back', () => {
  const loadMore = vi.fn();
  const list = (isAway = false) => (
    <RestingPage path="/" instead={isAway && <p>away</p>}>
      <InfiniteScroll hasMore loadMore={loadMore} />
    </RestingPage>
  );
  const redraw = draw(list());
  redraw(list(true));
  // The first request gave no promise and no update followed, so the list is still silent when it
  // goes. Mounting again ends that silence and measures anew.
  redraw(list());
  expect(loadMore).toHaveBeenCalledTimes(2);
});

test('a page that failed is asked for again by the next scroll, not in a loop', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const loadMore = vi.fn();
  function List() {
    const [isLoading, setLoading] = useState(false);
    // Fails only after the loader has come and gone, so the list updates around the failure
    // without growing. Such updates must not lead to a new request.
    const load = async (next: number) => {
      loadMore(next);
      setLoading(true);
      await new Promise((resolve) => setTimeout(resolve, 5));
      setLoading(false);
      throw new Error('offline');
    };
    return (
      <InFrame>
        <InfiniteScroll hasMore loadMore={load} loader={isLoading && <p>More</p>}>
          {[row, row, row, row].map((content, index) => (
            <div key={index}>{content}</div>
          ))}
        </InfiniteScroll>
      </InFrame>
    );
  }
  draw(<List />);
  page.getByTestId('area').element().scrollTo(0, 10_000);
  await expect.poll(() => loadMore.mock.calls.length).toBeGreaterThan(0);
  await new Promise((resolve) => setTimeout(resolve, 50));
  // The count is taken instead of expecting 1, since both the first display and the scroll may
  // have asked.
  const before = loadMore.mock.calls.length;
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(loadMore).toHaveBeenCalledTimes(before);
  // Ten pixels up is still within the reserve of 250, so this scroll event is enough to ask again.
  page.getByTestId('area').element().scrollBy(0, -10);
  await expect.poll(() => loadMore.mock.calls.length).toBe(before + 1);
  // Still page 1, because a failed page does not count.
  expect(loadMore).toHaveBeenLastCalledWith(1);
});

/**
 * The props come last, so a test can replace the speed or the handler set here.
 */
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
 * Position of the first slide whose left edge is within 2 pixels of the window's, or -1 while none
 * is, as in the middle of a move. It counts only the slides in the document, so the tests with
 * onlyNear measure by name instead.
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
  // Dots are named from 1 on, but reports count from 0: "Page 3" is reported as 2.
  await expect.poll(() => onChange.mock.calls).toEqual([[1], [2]]);
  expect(shown()).toBe(2);
});

test('a long carousel makes the slides near the one shown, each in its place', async () => {
  const names = Array.from({ length: 500 }, (_, index) => `slide ${index}`);
  draw(slides(names, { slideIndex: 300, hideDots: true, onlyNear: true }));
  // Rounding to tens of pixels makes a slide that is about 5 pixels off still count as in place.
  const place = (name: string) =>
    Math.round(page.getByText(name, { exact: true }).element().getBoundingClientRect().left / 10);
  await expect.poll(() => place('slide 300')).toBe(0);
  await drag(page.getByText('slide 300').element(), -250);
  await expect.poll(() => onChange.mock.calls).toEqual([[301]]);
  await expect.poll(() => place('slide 301')).toBe(0);
  // Of 500 slides only five are in the document.
  expect(page.getByRole('group').elements()).toHaveLength(5);
});

test('a carousel follows its owner silently and falls back when slides disappear', async () => {
  const redraw = draw(slides(['one', 'two', 'three'], { slideIndex: 1 }));
  expect(shown()).toBe(1);
  redraw(slides(['one', 'two', 'three'], { slideIndex: 2 }));
  await expect.poll(shown).toBe(2);
  redraw(slides(['one', 'two'], { slideIndex: 2 }));
  // Position 2 no longer exists among two slides, so the last one, at 1, is shown.
  await expect.poll(shown).toBe(1);
  await expect.element(page.getByRole('button', { name: 'Page 2' })).toHaveAttribute('aria-current', 'true');
  // A late report would arrive within this time; neither the owner's moves nor the fall back may
  // cause one.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(onChange).not.toHaveBeenCalled();
});

test('a long carousel stays in its place when a slide goes, also for who wants less motion', async () => {
  const prefer = (...features: object[]) => (cdp() as any).send('Emulation.setEmulatedMedia', { features });
  await prefer({ name: 'prefers-reduced-motion', value: 'reduce' });
  // The emulated setting belongs to the browser page, so it is taken back with an empty list, or
  // later tests would run with it too.
  onTestFinished(() => prefer());
  const names = Array.from({ length: 80 }, (_, index) => `slide ${index}`);
  const props = { slideIndex: 70, hideDots: true, onlyNear: true };
  const redraw = draw(slides(names, props));
  // Names count from 1, so the slide at 70 is "71 / 80" and, after the removal, "71 / 79". The
  // pattern fits both.
  const left = () => page.getByRole('group', { name: /^71 / }).element().getBoundingClientRect().left;
  await expect.poll(left).toBeCloseTo(0, 0);
  // Takes out "slide 70", the one shown. "slide 71" moves up to position 70 and has to stand in
  // the same place.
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
  // The owner asks for the third slide before there are any. The wish must outlast the empty
  // carousel and be met when the slides come.
  redraw(some(2));
  redraw(some(2, <p key="1">one</p>, <p key="2">two</p>, <p key="3">three</p>));
  await expect.poll(shown).toBe(2);
  // A false child is no slide: two remain, and the carousel goes back from 2 to 1.
  redraw(some(2, <p key="1">one</p>, <p key="2">two</p>, false));
  await expect.poll(shown).toBe(1);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(onChange).not.toHaveBeenCalled();
});

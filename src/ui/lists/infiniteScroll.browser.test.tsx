/*
 * Tests InfiniteScroll and GrowingList in a real browser, since both depend on measured heights
 * and scroll events. Each test draws a list of rows 300 pixels high, mostly inside a scrolling
 * area, and counts what the list asks for or draws. Results that come after a scroll or a promise
 * are polled, and fixed waits give an unwanted extra request the time to show itself.
 */
import { type ReactNode, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { log } from '../../log/log.ts';
import { RestingPage } from '../pages/restingPage.tsx';
import { GrowingList } from './growingList.tsx';
import { InfiniteScroll } from './infiniteScroll.tsx';

afterEach(clearDrawing);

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
    const loadMore = async (next: number) => {
      // Only the number is recorded here; the row comes a microtask later, so the list has to cope
      // with a promise that is still open.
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
  // The list stops asking once its end lies 250 pixels, the default reserve, or more below the
  // window. With a window of 800 pixels: 1050 / 300 = 3.5, so 4 rows, the first of which was there
  // from the start.
  const wanted = Math.ceil((window.innerHeight + 250) / 300);
  await expect.poll(() => page.getByText('Row').elements().length).toBe(wanted);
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
      // Scrolls anew at each poll, because the end moves further down whenever rows are added.
      page.getByTestId('area').element().scrollTo(0, 100_000);
      return rows();
    })
    .toBe(items.length);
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
  redraw(list());
  // The mock gives no promise, so the first call silences the list until it updates or mounts
  // again. The second call has to come from its return.
  expect(loadMore).toHaveBeenCalledTimes(2);
});

test('a page that failed is asked for again by the next scroll, not in a loop', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const loadMore = vi.fn();
  function List() {
    const [isLoading, setLoading] = useState(false);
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
  // Four rows are 1200 pixels, which may be enough for a tall reserve: the scroll brings the end
  // near in any case.
  page.getByTestId('area').element().scrollTo(0, 10_000);
  await expect.poll(() => loadMore.mock.calls.length).toBeGreaterThan(0);
  await new Promise((resolve) => setTimeout(resolve, 50));
  const before = loadMore.mock.calls.length;
  await new Promise((resolve) => setTimeout(resolve, 50));
  // Hiding the loader updates the list too, but its height is still the one at which the page
  // failed, so that update asks for nothing.
  expect(loadMore).toHaveBeenCalledTimes(before);
  page.getByTestId('area').element().scrollBy(0, -10);
  await expect.poll(() => loadMore.mock.calls.length).toBe(before + 1);
  // A failure takes the page number back, so the same page is wanted again instead of the second.
  expect(loadMore).toHaveBeenLastCalledWith(1);
});

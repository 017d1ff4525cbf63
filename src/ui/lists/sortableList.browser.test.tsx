/*
 * Tests the sortable list from the gallery by finger, mouse and keyboard. Each test starts with
 * the order Light, Climate, Doors, Energy, moves a row by its handle and reads the order back from
 * the headings. Handles are looked up anew for each use, as a move may change the elements.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { choiceExamples } from '../../gallery/choiceExamples.tsx';
import { clearDrawing, drag, draw, tap } from '../../gallery/draw.tsx';
import { languageService } from '../../text/languageService.ts';

const order = () =>
  page
    .getByRole('heading')
    .elements()
    .map(({ textContent }) => textContent)
    .join(' ');
const handle = (name: string) => page.getByRole('button', { name: `Move: ${name}` }).element() as HTMLElement;

beforeEach(() => {
  languageService.setLanguage('en');
  draw(choiceExamples.SortableList!());
});
afterEach(clearDrawing);

test('a finger moves a row to where it lets go', async () => {
  const height = document.querySelector('li')!.offsetHeight;
  // A little over two rows down takes "Light" past "Climate" and "Doors" but not past "Energy".
  await drag(handle('Light'), 0, 2.2 * height);
  await expect.poll(order).toBe('Climate Doors Light Energy');
  // Further than the list is long: the row stops at the first place.
  await drag(handle('Energy'), 0, -5 * height);
  await expect.poll(order).toBe('Energy Climate Doors Light');
  // Less than half a row is too little to change places.
  await drag(handle('Climate'), 0, 0.3 * height);
  expect(order()).toBe('Energy Climate Doors Light');
});

test('a row that is held at the edge of the screen scrolls no further than the page goes', async () => {
  // The list drawn before each test has to go, as this one needs a page tall enough to scroll.
  clearDrawing();
  draw([
    <div key="above" style={{ height: 2000 }} />,
    <div key="list">{choiceExamples.SortableList!()}</div>,
  ]);
  const area = document.scrollingElement!;
  // The furthest that the page can scroll before the drag. A held row must not stretch the page
  // beyond it.
  const end = area.scrollHeight - area.clientHeight;
  let position = 0;
  await drag(handle('Light'), 0, window.innerHeight / 2 - 5, async () => {
    await expect.poll(() => area.scrollTop).toBeGreaterThanOrEqual(end);
    // Holds the row at the edge a while longer, so that scrolling on past the end would show.
    await new Promise((resolve) => setTimeout(resolve, 300));
    position = area.scrollTop;
  });
  expect(position).toBeLessThan(end + 1);
  expect(order()).toBe('Climate Doors Energy Light');
});

test('a tap brings a row up by one, and its place is told', async () => {
  await tap(handle('Doors'));
  await expect.poll(order).toBe('Light Doors Climate Energy');
  expect(handle('Doors').getAttribute('aria-description')).toBe('2 / 4');
});

test('a mouse that gives up a drag leaves the row, though it clicks when it lets go', async () => {
  const row = handle('Climate');
  // Listens before the drag starts, or the click that ends it could be missed.
  const clicks = new Promise((resolve) => document.addEventListener('click', resolve, { once: true }));
  await userEvent.dragAndDrop(row, row, { targetPosition: { x: 20, y: 40 } });
  await clicks;
  expect(order()).toBe('Light Climate Doors Energy');
});

test('the arrow keys move a row, which keeps the focus, as far as the ends', async () => {
  handle('Climate').focus();
  // The first key brings the row to the top; the second finds no place above and changes nothing.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  expect(order()).toBe('Climate Light Doors Energy');
  expect(document.activeElement).toBe(handle('Climate'));
  // Three steps reach the end, and the fourth has no effect.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}');
  expect(order()).toBe('Light Doors Energy Climate');
});

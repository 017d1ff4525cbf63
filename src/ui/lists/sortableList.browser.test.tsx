import { useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, drag, draw } from '../../gallery/draw.tsx';
import { languageService } from '../../text/languageService.ts';
import { SortableList } from './sortableList.tsx';

function Rows() {
  const [items, setItems] = useState(['Light', 'Climate', 'Doors', 'Energy']);
  return (
    <SortableList
      items={items}
      keyOf={(item) => item}
      nameOf={(item) => item}
      handleIcon="system_move"
      handleAlt="SvgAlt_HomeScreen_EditCatMove"
      onMove={setItems}
    >
      {(item) => <h3 className="content_main">{item}</h3>}
    </SortableList>
  );
}

const order = () =>
  page
    .getByRole('heading')
    .elements()
    .map(({ textContent }) => textContent)
    .join(' ');
const handle = (name: string) => page.getByRole('button', { name: `Move: ${name}` }).element() as HTMLElement;

beforeEach(() => {
  languageService.setLanguage('en');
  draw(<Rows />);
});
afterEach(clearDrawing);

test('a finger moves a row to where it lets go', async () => {
  const height = document.querySelector('li')!.offsetHeight;
  await drag(handle('Light'), 0, 2.2 * height);
  await expect.poll(order).toBe('Climate Doors Light Energy');
  await drag(handle('Energy'), 0, -5 * height);
  await expect.poll(order).toBe('Energy Climate Doors Light');
  await drag(handle('Climate'), 0, 0.3 * height);
  expect(order()).toBe('Energy Climate Doors Light');
});

test('the arrow keys move a row, which keeps the focus, as far as the ends', async () => {
  handle('Climate').focus();
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  expect(order()).toBe('Climate Light Doors Energy');
  expect(document.activeElement).toBe(handle('Climate'));
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}');
  expect(order()).toBe('Light Doors Energy Climate');
});

/*
 * Checks the tab strip in a browser: what it reports for taps and arrow keys, how it follows the
 * owner's selectedTab, and how hidden tabs affect focus and scrolling. The tests draw the control,
 * act on it as a user would, and redraw it with other props.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { TabControl } from './tabControl.tsx';

afterEach(clearDrawing);

const onChange = vi.fn();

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
  // The tap on 'All' reports nothing, as index 0 was already selected. The arrow goes from index 2
  // to 0, past the hidden tab at 1.
  expect(onChange.mock.calls).toEqual([[{ tab: tabs[2], next: 2 }], [{ tab: tabs[0], next: 0 }]]);
  redraw(<TabControl tabs={tabs} selectedTab={2} onChange={onChange} />);
  await expect.element(tab('Rooms')).toHaveAttribute('aria-selected', 'true');
  expect(onChange).toHaveBeenCalledTimes(2);
});

test('the selected tab is in sight, and a hidden one keeps no keyboard out', async () => {
  const names = ['Overview', 'Living room', 'Kitchen', 'Bathroom', 'Garden', 'Hallway', 'Cellar', 'Attic'];
  const many = names.map((name, index) => ({ id: name, title: name, hide: index === 0 }));
  const redraw = draw(
    <div style={{ width: 300 }}>
      <TabControl tabs={many} />
    </div>,
  );
  await userEvent.keyboard('{Tab}');
  // Index 0 is selected but hidden, so the first visible tab takes the keyboard's focus.
  expect(document.activeElement?.textContent).toBe('Living room');
  redraw(
    <div style={{ width: 300 }}>
      <TabControl tabs={many} selectedTab={7} />
    </div>,
  );
  const right = () => page.getByRole('tab', { name: 'Attic' }).element().getBoundingClientRect().right;
  // Polled, because the strip may scroll there smoothly.
  await expect.poll(right).toBeLessThanOrEqual(300);
});

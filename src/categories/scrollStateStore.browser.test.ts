/*
 * Checks in a real browser that the scroll store, reached through the shared actions, reads its
 * position from the scrolling frame.
 */
import { expect, test } from 'vitest';
import { actions } from '../data/stores/actionSets.ts';
import { ScrollStateStore } from './scrollStateStore.ts';

test('the saved position is that of the page in its frame', () => {
  // Comes before the action, since the constructor is what hands the actions to the store.
  const store = new ScrollStateStore();
  const frame = document.createElement('main');
  frame.className = 'main_page_wrapper';
  frame.style.cssText = 'height: 100px; overflow: auto';
  frame.innerHTML = '<div style="height: 1000px"></div>';
  document.body.append(frame);
  // A page of 1000 px in a frame of 100 px scrolls by up to 900, so 321 is kept as set.
  frame.scrollTop = 321;
  actions.saveScrollPosition('location');
  expect(store.state).toMatchObject({ position: 321, tab: 'location' });
  frame.remove();
});

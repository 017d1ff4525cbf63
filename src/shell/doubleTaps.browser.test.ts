import { expect, test } from 'vitest';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import './doubleTaps.ts';

test('the second tap of a double one does nothing on the next page', () => {
  const pressed: string[] = [];
  const show = (name: string) => {
    document.body.innerHTML = `<button>${name}</button>`;
    document.querySelector('button')!.addEventListener('click', () => pressed.push(name));
  };
  const tap = (time: number) => {
    const event = new MouseEvent('click', { detail: 1, bubbles: true });
    Object.defineProperty(event, 'timeStamp', { value: time });
    document.querySelector('button')!.dispatchEvent(event);
  };
  show('Continue');
  tap(1000);
  // On the same page somebody may be in a hurry.
  tap(1100);
  NavigationHistoryCache.goTo('/next');
  show('Save');
  tap(1250);
  tap(1400);
  expect(pressed).toEqual(['Continue', 'Continue']);
  tap(1800);
  expect(pressed).toEqual(['Continue', 'Continue', 'Save']);
});

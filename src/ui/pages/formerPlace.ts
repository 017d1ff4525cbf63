import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import type { HistoryLocation } from '../../history/hashHistory.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { returnTo } from './scrollArea.ts';

/** How far down a page was scrolled, by path, while it rests or scrolls back to there. */
const places = new Map<string, number>();
onDeInitialize(() => places.clear());

let endReturn = (): void => {};

const shown = (): HistoryLocation => NavigationHistoryCache.getHistoryObj().location;
/** The navigation that leads to where another page was left. */
let taken: HistoryLocation | undefined;

const pageArea = (): Element | null => document.querySelector('.main_page_wrapper');

/** To be called while the page is still there. One that is left while it scrolls back keeps its earlier place. */
export function leavePlace(path: string): number {
  endReturn();
  const position = places.get(path) ?? pageArea()?.scrollTop ?? 0;
  places.set(path, position);
  return position;
}

export function returnToPlace(path: string, position: number): void {
  const area = pageArea();
  const forget = () => void places.delete(path);
  if (!position || !area) return forget();
  places.set(path, position);
  endReturn = returnTo(area, position, forget);
}

/** For the constructor of a page that goes on where another one was left. A step back has a place of its own. */
export function takePlaceOf(path: string): void {
  const position = places.get(path);
  if (shown().action === 'POP' || !position) return;
  taken = shown();
  places.set(taken.pathname, position);
}

/** How far down a page that comes is about to scroll. A long list draws its rows up to there at once. */
export function wayBack(path = shown().pathname): number {
  const leadsBack = shown().action === 'POP' || shown() === taken;
  return (leadsBack && places.get(path)) || 0;
}

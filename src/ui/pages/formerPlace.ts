import { onDeInitialize } from '../../data/deInitialisation.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { returnTo } from './scrollArea.ts';

/** How far down a page was scrolled, by path, while it rests or scrolls back to there. */
const places = new Map<string, number>();
onDeInitialize(() => places.clear());

let endReturn = (): void => {};

const pageArea = (): Element | null => document.querySelector('.main_page_wrapper');

/** To be called while the page is still there. One that is left while it scrolls back keeps its earlier place. */
export function leavePlace(path: string): number {
  endReturn();
  const position = places.get(path) ?? pageArea()?.scrollTop ?? 0;
  places.set(path, position);
  return position;
}

export function returnToPlace(path: string, position = places.get(path)): void {
  const area = pageArea();
  if (!position || !area) return forgetPlace(path);
  places.set(path, position);
  endReturn = returnTo(area, position, () => forgetPlace(path));
}

/** For a page that begins anew. */
export function forgetPlace(path: string): void {
  places.delete(path);
}

/** How far down the page shown is about to scroll. A long list draws its rows up to there at once. */
export function wayBack(): number {
  const { pathname, action } = NavigationHistoryCache.getHistoryObj().location;
  return action === 'POP' ? (places.get(pathname) ?? 0) : 0;
}

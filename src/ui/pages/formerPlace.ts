import { onDeInitialize } from '../../data/deInitialisation.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { returnTo } from './scrollArea.ts';

/** How far down the pages stood that are away, or on their way back. */
const places = new Map<string, number>();
onDeInitialize(() => places.clear());

let endReturn = (): void => {};

const pageArea = (): Element | null => document.querySelector('.main_page_wrapper');

/** To be called while the page is still there. Whoever leaves it before it is back finds its earlier place. */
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

/** How far down the page shown is about to go: a long list draws as much at once. */
export function wayBack(): number {
  const { pathname, action } = NavigationHistoryCache.getHistoryObj().location;
  return action === 'POP' ? (places.get(pathname) ?? 0) : 0;
}

import type { HistoryLocation } from '../../history/hashHistory.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { pathOf } from '../../history/pathOf.ts';

const screen = 'childSelectionPanelPage';

export const getChoicePagePath = (
  parentId: string | undefined,
  childId: string | undefined,
  componentName: string,
): string => pathOf(screen, parentId, childId, componentName);

export const isChoicePage = (path = ''): boolean => path.startsWith(`/${screen}/`);

type Place = Pick<HistoryLocation, 'pathname' | 'search'>;

/** Whether the page stands there in the history, and behind it that of a choice that it offers. */
function isOpenerAt(index: number, { pathname, search }: Place): boolean {
  const { items } = NavigationHistoryCache;
  return items[index] === pathname + search && isChoicePage(items[index + 1]);
}

/** The page at this place was not left: in view is one of its choices, which has taken its place. */
export const hasMadeWayForChoice = (page: Place): boolean =>
  isOpenerAt(NavigationHistoryCache.currentIndex - 1, page);

/**
 * For a page that isn't drawn any more while its plug-in is still at work. After a choice it is in view again, made anew:
 * then the user has not left it, either.
 */
export const wasLeft = (page: Place): boolean =>
  !hasMadeWayForChoice(page) && !isOpenerAt(NavigationHistoryCache.currentIndex, page);

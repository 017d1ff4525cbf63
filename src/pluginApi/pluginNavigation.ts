import { type NavigationHistory, NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/**
 * The ways through the app. Plug-ins write `onClick={links.goBack}`: the functions need no `this`, and pass on only
 * what is theirs, not the click.
 */
export const pluginNavigation = {
  goBack: () => NavigationHistoryCache.goBack(),
  goTo: (path: string) => NavigationHistoryCache.goTo(path),
  goForward: () => NavigationHistoryCache.goForward(),
  goInto: (path: string) => NavigationHistoryCache.goInto(path),
  goBackTo: (path: string) => NavigationHistoryCache.goBackTo(path),
  getBackUrl: (from?: string) =>
    from ? NavigationHistoryCache.getBackUrlFrom(from) : NavigationHistoryCache.getBackUrl(),
  getFilteredBackUrl: (allowed: string[], denied: string[]) =>
    NavigationHistoryCache.getFilteredBackUrl(allowed, denied),
  wasNavigatedRecently: (...search: Parameters<NavigationHistory['wasNavigatedRecently']>) =>
    NavigationHistoryCache.wasNavigatedRecently(...search),
};

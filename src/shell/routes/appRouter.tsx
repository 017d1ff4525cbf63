/*
 * Draws the screen for the current address. The router redraws when the history changes, matches
 * the path against the two route tables and nests the matched chain of screens inside its shell.
 * Screens are looked up by name, wrapped in their guard and kept in a map for reuse. Loading the
 * module also subscribes to the history, to pass location changes to the stores.
 */
import { useSyncExternalStore } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { HistoryLocation } from '../../history/hashHistory.ts';
import { loggablePath } from '../../history/loggablePath.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { PlainPageShell } from '../frame/plainPageShell.tsx';
import { ftuRouteTable } from './ftuRouteTable.ts';
import { mainRouteTable } from './mainRouteTable.ts';
import { PluginRouteResolver } from './pluginRouteResolver.tsx';
import { rightExclusive } from './routeGuards.tsx';
import { createRouteMatcher, type GuardedScreen, type Screen } from './routeTable.ts';
import { screenNamed } from './screenNamed.ts';

const history = NavigationHistoryCache.getHistoryObj();
history.listen((location) => actions.routeChanged(location));

const logRoute = ({ pathname, search }: HistoryLocation): void =>
  log.info(`Route changed: ${loggablePath(pathname + search)}`);
if (staticConfig.constants.debugModeEnabled) history.listen(logRoute);

const matchRoute = createRouteMatcher(ftuRouteTable, mainRouteTable);

/** Made once for each route: a new component type would lose the screen's state at every drawing. */
const guarded = new Map<GuardedScreen, Screen>();

function screenOf(route: GuardedScreen, isStep: boolean): Screen {
  // The route object alone is the key, so isStep counts only when a route is first drawn.
  let screen = guarded.get(route);
  if (!screen) {
    screen = screenNamed(route.screen, isStep);
    // A route's own guard wins over rightExclusive, which steps in when only a right is named.
    const guard = route.guard ?? (route.needs && rightExclusive);
    if (guard) screen = guard(screen, route.needs);
    guarded.set(route, screen);
  }
  return screen;
}

export function AppRouter() {
  const location = useSyncExternalStore(
    (redraw) => history.listen(redraw),
    () => history.location,
  );
  const found = matchRoute(location.pathname);
  if (!found) return <PluginRouteResolver location={location} params={{}} />;

  const { shell: Shell, chain, params } = found;
  // Folds from the last route to the first: for a chain of [a, b], b is built first and becomes
  // the child of a.
  const page = chain.reduceRight<React.ReactNode>((inner, route) => {
    const Screen = screenOf(route, Shell === PlainPageShell);
    return (
      <Screen location={location} params={params}>
        {inner}
      </Screen>
    );
  }, undefined);
  return (
    <Shell location={location} params={params}>
      {page}
    </Shell>
  );
}

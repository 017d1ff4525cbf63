import { useEffect } from 'react';
import { loggablePath } from '../../history/loggablePath.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { getRoute } from '../../plugins/pluginLookup.ts';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { MenuPageShell } from '../frame/menuPageShell.tsx';
import { PlainPageShell } from '../frame/plainPageShell.tsx';
import { useLateFind } from './lateFind.tsx';
import { shcOnline } from './routeGuards.tsx';
import type { ScreenProps } from './routeTable.ts';

const usePluginRoute = ({ location }: ScreenProps) =>
  useLateFind(location, () => getRoute(location.pathname));

/** An unknown path leads home. */
const PluginScreen = shcOnline((props) => {
  const { location } = props;
  const { found: route, isAwaited } = usePluginRoute(props);
  const unknownPath = route || isAwaited ? undefined : location.pathname;

  useEffect(() => {
    if (unknownPath === undefined) return;
    log.info('Unknown URL - redirecting', loggablePath(unknownPath));
    setTimeout(() => NavigationHistoryCache.goInto('/home'), 0);
  }, [unknownPath]);

  if (isAwaited) return <PendingAnimation show overlay />;
  return route ? <route.component {...props} /> : null;
});

/**
 * Shows the screen that a plug-in offers under the path. The shell stands outside the guard, as around every other screen:
 * an alarm lies over the guard's notices.
 */
export function PluginRouteResolver(props: ScreenProps) {
  const Shell = usePluginRoute(props).found?.menu ? MenuPageShell : PlainPageShell;
  return (
    <Shell {...props}>
      <PluginScreen {...props} />
    </Shell>
  );
}

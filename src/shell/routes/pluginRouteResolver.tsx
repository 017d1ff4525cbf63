import { useEffect } from 'react';
import { loggablePath } from '../../history/loggablePath.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { getRoute } from '../../plugins/pluginLookup.ts';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { MenuPageShell } from '../frame/menuPageShell.tsx';
import { PlainPageShell } from '../frame/plainPageShell.tsx';
import { useLateFind } from './lateFind.tsx';
import type { ScreenProps } from './routeTable.ts';

/** Shows the screen that a plug-in offers under the path. An unknown path leads home. */
export function PluginRouteResolver(props: ScreenProps) {
  const { location } = props;
  const { found: route, isAwaited } = useLateFind(location, () => getRoute(location.pathname));
  const unknownPath = route || isAwaited ? undefined : location.pathname;

  useEffect(() => {
    if (unknownPath === undefined) return;
    log.info('Unknown URL - redirecting', loggablePath(unknownPath));
    setTimeout(() => NavigationHistoryCache.goInto('/home'), 0);
  }, [unknownPath]);

  if (isAwaited) return <PendingAnimation show overlay />;
  if (!route) return null;
  const Shell = route.menu ? MenuPageShell : PlainPageShell;
  const PluginScreen = route.component;
  return (
    <Shell {...props}>
      <PluginScreen {...props} />
    </Shell>
  );
}

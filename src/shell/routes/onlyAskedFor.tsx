import { type ComponentType, useEffect, useState } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { ScreenProps } from './routeTable.ts';

/**
 * Shows the screen only where a tap in the app has led, and else leads to the other page, or one step back. The place keeps
 * that, as the screen may be drawn later, or again, such as after a pause.
 */
export function onlyAskedFor(Screen: ComponentType<any>, otherwise?: string): ComponentType<ScreenProps> {
  function AskedFor(props: ScreenProps) {
    const [isAskedFor] = useState(props.location.isAskedFor);
    useEffect(() => {
      if (!isAskedFor) NavigationHistoryCache.giveWayTo(otherwise ?? NavigationHistoryCache.getBackUrl());
    }, [isAskedFor]);
    return isAskedFor ? <Screen {...props} /> : null;
  }
  return (props) => <AskedFor key={props.location.pathname} {...props} />;
}

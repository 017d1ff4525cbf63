/*
 * Frames a screen with the shared layers and the scrolling page area, all given the same path.
 */
import type { ScreenProps } from '../routes/routeTable.ts';
import { PageArea } from './pageArea.tsx';
import { PageLayers } from './pageLayers.tsx';
import { pageName } from './pageName.ts';

/** Around sign-in, first-time set-up and migration: no side menu. */
export function PlainPageShell({ location: { pathname }, children }: ScreenProps) {
  // The first part of the path names the page's class: '/a/b' gives page_name_a.
  return (
    <div className={`main-container ${pageName(pathname)}`}>
      <PageLayers path={pathname}>
        <PageArea path={pathname}>{children}</PageArea>
      </PageLayers>
    </div>
  );
}

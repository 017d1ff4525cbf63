import type { ComponentType, ReactNode } from 'react';
import type { HistoryLocation } from '../../history/hashHistory.ts';
import type { Right } from './guardDecisions.ts';
import { type RouteParams, type RoutePattern, routePattern } from './routePattern.ts';

/** What every screen and page shell gets from the router. */
export interface ScreenProps {
  location: HistoryLocation;
  params: RouteParams;
  children?: ReactNode;
}

export type Screen = ComponentType<ScreenProps>;
export type Guard = (screen: Screen, needs?: Right) => Screen;

/** The screen is named, so that a table stays plain data: `screens.ts` knows where it lives. */
export interface Route {
  path: string;
  screen: string;
  guard?: Guard;
  /** The right without which nobody sees the screen and its children. */
  needs?: Right;
  /** Shown inside the screen at the route's own path. */
  index?: string;
  /** Their paths continue this one; they are drawn inside its screen. */
  children?: Route[];
}

export interface RouteTable {
  shell: Screen;
  routes: Route[];
}

export type GuardedScreen = Pick<Route, 'screen' | 'guard' | 'needs'>;

interface RouteMatch {
  shell: Screen;
  /** From the outermost screen to the innermost. */
  chain: GuardedScreen[];
  params: RouteParams;
}

type Candidate = Omit<RouteMatch, 'params'> & { pattern: RoutePattern };

function candidatesOf(shell: Screen, route: Route): Candidate[] {
  const root = route.path.startsWith('/') ? route.path : `/${route.path}`;
  const inner = (route.children ?? []).map((child) => ({
    shell,
    pattern: routePattern(`${root}/${child.path}`),
    chain: [route, child],
  }));
  const own = {
    shell,
    pattern: routePattern(root),
    chain: [route, ...(route.index ? [{ screen: route.index }] : [])],
  };
  return [own, ...inner];
}

/** The first route that matches the whole path wins, in the order of the tables. */
export function createRouteMatcher(...tables: RouteTable[]): (path: string) => RouteMatch | undefined {
  const candidates = tables.flatMap(({ shell, routes }) =>
    routes.flatMap((route) => candidatesOf(shell, route)),
  );
  return (path) => {
    for (const { pattern, ...match } of candidates) {
      const params = pattern.match(path);
      if (params) return { ...match, params };
    }
    return undefined;
  };
}

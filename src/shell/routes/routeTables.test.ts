import { expect, test } from 'vitest';
import { ftuRouteTable } from './ftuRouteTable.ts';
import { mainRouteTable } from './mainRouteTable.ts';
import { createRouteMatcher } from './routeTable.ts';
import { earlyScreens } from './screenNamed.ts';
import { inside } from './screens.ts';

const matchRoute = createRouteMatcher(ftuRouteTable, mainRouteTable);

function found(path: string) {
  const match = matchRoute(path);
  return match && [match.chain.map(({ screen }) => screen).join(' > '), match.params];
}

test.each([
  ['/', 'SplashPage', {}],
  ['/landingScreenWizard/true', 'LandingScreenWizard', { openLandingOnWeb: 'true' }],
  ['/home', 'HomeScreen', {}],
  ['/home/LightingId', 'HomeScreen', { activeCategory: 'LightingId' }],
  ['/auth/code', 'AuthRedirectPage', { tokenCode: 'code' }],
  ['/load/a%2Fb%3Fc%23%2B%3D/state', 'TokenCodeLoadPage', { tokenCode: 'a/b?c#+=', state: 'state' }],
  ['/load/100%/state', 'TokenCodeLoadPage', { tokenCode: '100%', state: 'state' }],
  ['/deviceIntro/upgradeNeeded/setup', 'UpgradeNeededPage', { setup: 'setup' }],
  ['/deviceIntro/lamps/x', 'DeviceIntroPage', { pluginId: 'lamps', deviceUid: 'x' }],
  ['/wlanSettingsDeleted', 'WlanSettingsDeletedPage', {}],
  ['/homeSetup', 'Wrapper > Menu', {}],
  ['/homeSetup/floors', 'Wrapper > HomeSetupFloorsSettings', {}],
  ['/welcomeScreen/finish/new', 'Index > FinishFTU', { installation: 'new' }],
  ['/firstTimeUse', 'Main', {}],
  ['/firstTimeUse/registerShc', 'Main > RegisterShc', {}],
])('%s shows %s', (path, screens, params) => {
  expect(found(path)).toEqual([screens, params]);
});

test.each(['/home/', '/Home', '/homeScreen', '/device', '/home/a/b', '/map'])(
  '%s is nobody’s path',
  (path) => {
    expect(found(path)).toBeUndefined();
  },
);

test('no two patterns of the main table match the same path', () => {
  for (const { path, screen } of mainRouteTable.routes) {
    const longest = path.replaceAll(/[()]/g, '').replaceAll(/:\w+/g, 'x');
    const shortest = path.replaceAll(/\([^)]*\)/g, '').replaceAll(/:\w+/g, 'x');
    for (const example of [longest, shortest]) {
      expect(matchRoute(example)?.chain[0], example).toMatchObject({ screen, path });
    }
  }
});

test('the tables name the screens that exist, and no others', () => {
  const named = [ftuRouteTable, mainRouteTable].flatMap(({ routes }) =>
    routes.flatMap(({ screen, index, children = [] }) => [
      screen,
      index,
      ...children.map((child) => child.screen),
    ]),
  );
  expect(new Set(named.filter(Boolean))).toEqual(new Set([...earlyScreens, ...Object.keys(inside)]));
});

/*
 * Checks both route tables against the matcher, the list of screens, the rights of three roles,
 * the settings menus and the links in the sources. The patterns of the tables are turned into
 * example paths by putting "x" for each name. These examples run through the same matcher and the
 * same `decide` that the app uses, and the first segments of what a role may open are compared
 * with written lists. A new route that every signed-in user or only the owner may open therefore
 * has to be entered in those lists too, unless its first segment is there already.
 */
import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { generalStatic } from '../../config/generalStatic.ts';
import { ftuRouteTable } from './ftuRouteTable.ts';
import { decide, type GuardState } from './guardDecisions.ts';
import { mainRouteTable } from './mainRouteTable.ts';
import { createRouteMatcher } from './routeTable.ts';
import { earlyScreens } from './screenNamed.ts';
import { inside } from './screens.ts';

/**
 * The order counts, as the first match wins. `/deviceIntro/upgradeNeeded/setup` also fits
 * `/deviceIntro/:pluginId(/:deviceUid)` of the main table, and with the tables swapped it would
 * show `DeviceIntroPage` with the plug-in "upgradeNeeded".
 */
const matchRoute = createRouteMatcher(ftuRouteTable, mainRouteTable);

/**
 * Joins the chain from the outermost screen to the innermost, such as "Wrapper > Menu". A path
 * without a match stays undefined.
 */
function found(path: string) {
  const match = matchRoute(path);
  return match && [match.chain.map(({ screen }) => screen).join(' > '), match.params];
}

// The two `/load` cases hold the order of matching and decoding: the pattern sees the raw path, so
// "%2F" does not split a segment and becomes "/" only in the value. "100%" cannot be decoded and
// is handed over unchanged.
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

// One case for each way to miss: a "/" at the end with nothing behind it, another letter case, a
// longer word, a required value left out, a segment too many, and a child's path without its
// parent.
test.each(['/home/', '/Home', '/homeScreen', '/device', '/home/a/b', '/map'])(
  '%s is nobody’s path',
  (path) => {
    expect(found(path)).toBeUndefined();
  },
);

test('no two patterns of the main table match the same path', () => {
  for (const { path, screen } of mainRouteTable.routes) {
    // The two extremes of a pattern, with all optional parts and with none:
    // `/home(/:activeCategory)` gives `/home/x` and `/home`.
    const longest = path.replaceAll(/[()]/g, '').replaceAll(/:\w+/g, 'x');
    const shortest = path.replaceAll(/\([^)]*\)/g, '').replaceAll(/:\w+/g, 'x');
    for (const example of [longest, shortest]) {
      // The path is compared as well as the screen, since `DeviceNamingPage` and some others stand
      // under two patterns. As the matcher asks the other table first, this also fails if a
      // pattern there takes one of these examples.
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
  // Comparing sets fails both ways: for a name in a table that has no screen, and for a screen
  // that no route names. The filter drops the undefined `index` of routes that have none.
  expect(new Set(named.filter(Boolean))).toEqual(new Set([...earlyScreens, ...Object.keys(inside)]));
});

/**
 * The roles differ only in these two fields of the guard state, which the guards otherwise take
 * from the "user" store.
 */
const roles = {
  owner: { owner: true, friend: false },
  configuring: { owner: false, friend: true },
  switching: { owner: false, friend: false },
};
type Role = keyof typeof roles;

/** What the roles see of a path whose other guards let everybody through. */
function mayOpen(role: Role, path: string): boolean {
  // Only the fields that matter here are filled in, hence the cast. `rightExclusive` stands in for
  // the route's own guard, so that being offline or a pending load plays no part.
  const state = { loggedIn: true, hasShc: true, knowsRights: true, ...roles[role] } as GuardState;
  // The whole chain must let the role through. `/homeSetup/floors` is closed to a guest because
  // its outer route needs "owner", though the child names no right. A path that matches nothing
  // throws here instead of counting as closed.
  return matchRoute(path)!.chain.every(({ needs }) => !decide('rightExclusive', state, needs));
}

/**
 * The empty end stands for the route's own path, so `/homeSetup` yields itself, `/homeSetup/map`
 * and so on. A missing "/" in front is added as the matcher does it.
 */
const patterns = [mainRouteTable, ftuRouteTable].flatMap(({ routes }) =>
  routes.flatMap(({ path, children = [] }) =>
    ['', ...children.map((child) => `/${child.path}`)].map(
      (end) => `${path.startsWith('/') ? '' : '/'}${path}${end}`,
    ),
  ),
);
const allPaths = patterns.map((path) => path.replaceAll(/\([^)]*\)/g, '').replaceAll(/:\w+/g, 'x'));
/**
 * Item 0 of the split is the empty text before the first "/". Sorting goes by character code,
 * capitals first, so "addUser" comes before "addedUsers", and the written lists below must keep
 * that order.
 */
const firstSegments = (paths: string[]) => [...new Set(paths.map((path) => path.split('/')[1]!))].toSorted();

test('a guest who may only switch things sees these screens of the home, and no others', () => {
  // A match does not tell its table, but the shell does.
  const inMain = (path: string) => matchRoute(path)!.shell === mainRouteTable.shell;
  const seen = allPaths.filter((path) => inMain(path) && mayOpen('switching', path));
  expect(firstSegments(seen)).toEqual(
    `childSelectionPanelPage device deviceInfo deviceReport devices editCategoryDevices generalSettings home
    imageArchive imageViewer imprint insightDetail languageSelection legal messages pluginPage pushNotifications
    registerShc reports scenarioSummaryView scenarios selectCamera selectDevice selectReport selectScenario selectStatus
    settings statesOverview summaryViewAbstractScenario support users`.split(/\s+/),
  );
});

test('what only the owner sees', () => {
  const own = allPaths.filter((path) => mayOpen('owner', path) && !mayOpen('configuring', path));
  // First segments can stand for a part of their paths only: "deviceIntro" is here for a path of
  // the first table, while `/deviceIntro/:pluginId` in the main table needs no more than
  // "configure".
  expect(firstSegments(own)).toEqual(
    `addUser addedUsers advanceLogging compareReports configureWifi connectToTheInternet connectedToTheInternet
    currentConnectionDetails deleteWlanSettings deviceIntro factoryReset finishMigration firstTimeUse homeSetup
    manageNetworkSettings migrate preparation reconnected softwareUpdate switchToLan switchedToLan updateFlow
    welcomeScreen wlanConfigured wlanConnectedDetails wlanSettingsDeleted`.split(/\s+/),
  );
  expect(own).toContain('/homeSetup/floors');
  // The list above shows just "firstTimeUse", so this pins down which of its paths is meant.
  expect(own.filter((path) => path.startsWith('/firstTimeUse'))).toEqual(['/firstTimeUse/migrate']);
  // A path closed to the owner too would be missing from `own` without a sign.
  expect(allPaths.filter((path) => !mayOpen('owner', path))).toEqual([]);
});

const { full, user, friends } = generalStatic.settingsMenu;
test.each<[Role, typeof full]>([
  ['owner', full],
  ['configuring', user],
  ['switching', friends],
])('the settings offer the role "%s" all that it may open, and nothing else', (role, menu) => {
  // Filtering keeps the order of `full`, so the shorter menus must list their entries in that
  // order too.
  expect(full.filter(({ link }) => mayOpen(role, link))).toEqual(menu);
});

/** Names by which the way back is looked up are no links. */
const pathInText =
  /(?<!BackUrl(?:From)?\(|isLastPage\(|startsWith\(|url: )(['"`])#?(\/[a-z][\w/]*)(\1|\$\{)/g;
/** Paths of the back end, and the page that a plug-in brings along. */
const elsewhere = /^\/(api|capability|data|entity|hash|location|product|tac|buildingBlocks)\b/;
/** The sources join these with what follows them in a list. */
const joined = ['/browsingByCategory', '/compareReports'];

/** Any text may stand for a segment that the pattern names. */
function isBeginning(text: string): boolean {
  // A word before a "/" may be itself or a value: `/messages/` becomes `/(messages|:\w+)/`. The
  // last word, with no "/" behind it, must begin the pattern's text there as written. There is no
  // end mark, so the rest of the pattern is free.
  const start = new RegExp(`^${text.replaceAll(/\w+(?=\/)/g, '($&|:\\w+)')}`);
  return patterns.some((pattern) => start.test(pattern.replaceAll(/[()]/g, '')));
}

test('each link in the sources leads to a screen', () => {
  // Tests are left out because they hold paths that lead nowhere on purpose, such as `/map` above.
  // The globs are relative, so the run has to start in the project's root folder.
  const exclude = ['**/*.test.*', 'src/gallery/**'];
  const links = globSync('{src,demo/plugins}/**/*.{ts,tsx}', { exclude }).flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(pathInText)].map(
      ([, , path, end]) => [path!, end!, file] as const,
    ),
  );
  const lost = links.filter(([path, end]) => {
    if (elsewhere.test(path)) return false;
    // Text that stops at "${" is only the start of a path, so it needs a pattern that begins like
    // it. Text closed by its quote is a complete path and must match as a whole, except for those
    // that are joined later: `/compareReports` alone lacks three required segments.
    return end === '${' || joined.includes(path) ? !isBeginning(path) : !matchRoute(path);
  });
  // Without this the test would pass on nothing, if the globs found no files or the expression no
  // longer fitted the way links are written.
  expect(links.length).toBeGreaterThan(200);
  expect(lost).toEqual([]);
});

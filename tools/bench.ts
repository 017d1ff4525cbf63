// Prints how much the app's own work costs, as ratios within one run, so that the machine's speed doesn't matter.
import { gzipSync } from 'node:zlib';
import type { Browser, Page, Response } from 'playwright-core';
import type * as BenchPage from './benchPage.ts';
import { fail, readOptions } from './commandLine.ts';

readOptions('npm run bench: measures the app. It has no options.', {});

declare global {
  /** The exports of the page's script. */
  // oxlint-disable-next-line no-var
  var benchPage: typeof BenchPage;
}

// Loaded late, so that a wrong option is answered at once.
const { chromium } = await import('playwright-core');
const { build } = await import('vite');
const { startDemoHome } = await import('../demo/demoHome.ts');
const { bundleScript } = await import('../demo/server/bundle.ts');
const { browserPath } = await import('./browser.ts');

const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!;

type Measure = () => Promise<number>;

/** Both are measured in every round, side by side, since other programs slow the machine down for a while. */
async function ratio(rounds: number, measure: Measure, base: Measure): Promise<number> {
  const warmUp = 3;
  const ratios: number[] = [];
  for (let round = -warmUp; round < rounds; round++) {
    const time = await measure();
    const baseTime = await base();
    if (round >= 0) ratios.push(time / baseTime);
  }
  return median(ratios);
}

async function openBenchPage(browser: Browser, origin: string, content: string): Promise<Page> {
  const page = await browser.newPage();
  const address = `${origin}/bench`;
  const body = '<script src="/settings.js"></script><script src="/phone.js"></script>';
  await page.route(address, (route) => route.fulfill({ contentType: 'text/html', body }));
  await page.goto(address);
  await page.addScriptTag({ content });
  return page;
}

/** Scripts and styles that a new phone fetches for the first screen, in KB. */
async function firstLoad(browser: Browser, origin: string): Promise<number> {
  const page = await browser.newPage();
  const responses: Response[] = [];
  page.on('response', (response) => responses.push(response));
  await page.goto(origin, { waitUntil: 'networkidle' });
  const files = responses.filter((response) => /\/assets\/.*\.(js|css)$/.test(response.url()));
  const sizes = await Promise.all(files.map(async (file) => gzipSync(await file.body()).length));
  if (!sizes.length) throw new Error('The app did not load');
  await page.close();
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}

/** What the side menu leads to. */
const mainScreens = [
  'HomeScreen',
  'DevicesScreen',
  'ScenariosPage',
  'ReportsPage',
  'StatesOverviewPage',
  'MessageListPage',
  'SettingsPage',
];

/** Each main screen in a large home / in a small one; the screen that costs most decides. */
async function compareScreens(small: Page, large: Page): Promise<{ open: number; event: number }> {
  await Promise.all([small, large].map((page) => page.evaluate(() => benchPage.enterHome())));
  const worst = { open: 0, event: 0 };
  for (const screen of mainScreens) {
    const open = (page: Page) => () => page.evaluate((name) => benchPage.openScreen(name), screen);
    const change = (page: Page) => () => page.evaluate(() => benchPage.changeStates());
    worst.open = Math.max(worst.open, await ratio(21, open(large), open(small)));
    worst.event = Math.max(worst.event, await ratio(21, change(large), change(small)));
  }
  return worst;
}

const executablePath = await browserPath().catch((error: Error) => fail(error.message));
console.log('Building the app and measuring it. This takes a minute.');
await build({ root: `${import.meta.dirname}/..`, logLevel: 'error' });
const home = await startDemoHome({ seed: 'devices:1000', built: true, drift: false });
const [fewDevices, manyDevices] = await Promise.all(
  ['full:100', 'full:1000'].map((seed) => startDemoHome({ seed, built: true, drift: false })),
);
const browser = await chromium.launch({ executablePath });
try {
  const script = await bundleScript({ entry: `${import.meta.dirname}/benchPage.ts`, name: 'benchPage' });
  const openPage = () => openBenchPage(browser, home.origin, script);
  const [page, small, large] = await Promise.all([openPage(), openPage(), openPage()]);
  await small.evaluate(() => benchPage.fillHome(100));
  await large.evaluate(() => benchPage.fillHome(10_000));
  const applyEvents = (to: Page) => () => to.evaluate(() => benchPage.applyEvents(10_000));
  const notify = (listeners: number) => () =>
    page.evaluate((count) => benchPage.notifyListeners(count), listeners);
  const loadHome = () => page.evaluate(() => benchPage.loadHome());
  const fetchBare = () => page.evaluate(() => benchPage.fetchBare());

  const events = await ratio(51, applyEvents(large), applyEvents(small));
  const notifications = await ratio(51, notify(1000), notify(100));
  const chart = await ratio(
    31,
    () => page.evaluate(() => benchPage.drawReport()),
    () => page.evaluate(() => benchPage.drawBare()),
  );
  const [few, many] = [50, 1000];
  for (const [to, devices] of [[small, few] as const, [large, many] as const]) {
    await to.evaluate((count) => {
      benchPage.fillHome(3 * count);
      benchPage.fillRules();
    }, devices);
  }
  const editRule = (to: Page) => () => to.evaluate(() => benchPage.editRule());
  const rules = await ratio(21, editRule(large), editRule(small));
  const [smallHome, largeHome] = await Promise.all([openPage(), openPage()]);
  for (const [to, devices] of [[smallHome, 100] as const, [largeHome, 1000] as const]) {
    await to.evaluate((count) => {
      benchPage.fillHome(3 * count);
      return benchPage.fillCategories();
    }, devices);
  }
  const openHome = (to: Page) => () => to.evaluate(() => benchPage.openHomeScreen());
  const switchLamps = (to: Page) => () => to.evaluate(() => benchPage.switchLamps());
  const homeScreen = await ratio(21, openHome(largeHome), openHome(smallHome));
  const lamps = await ratio(51, switchLamps(largeHome), switchLamps(smallHome));
  await Promise.all([smallHome.close(), largeHome.close()]);
  const screens = await compareScreens(
    await openBenchPage(browser, fewDevices!.origin, script),
    await openBenchPage(browser, manyDevices!.origin, script),
  );
  const load = await ratio(11, loadHome, fetchBare);
  const size = await firstLoad(browser, home.origin);

  const rows = [
    ['', 'measured', 'wanted'],
    ['Load a home of 1,000 devices / fetch and parse the same answers', load.toFixed(1), 'at most 1.5'],
    ['A state event among 10,000 capabilities / among 100', events.toFixed(2), 'at most 1.5'],
    ['A notification, per listener: 1,000 listeners / 100', notifications.toFixed(2), 'at most 1.5'],
    ['A chart of 10,000 points / by the bare chart library', chart.toFixed(2), 'at most 1.5'],
    ['Open, change and save a rule: 1,000 devices / 50', rules.toFixed(2), 'at most 2'],
    ['Open the home screen: 1,000 devices / 100', homeScreen.toFixed(2), 'at most 2'],
    ['A state event on the home screen: 1,000 devices / 100', lamps.toFixed(2), 'at most 1.5'],
    ['Open any main screen: 1,000 devices / 100', screens.open.toFixed(2), 'at most 3'],
    ['A state event on any main screen: 1,000 devices / 100', screens.event.toFixed(2), 'at most 3'],
    ['Scripts and styles of the first screen, gzipped', `${size.toFixed(0)} KB`, 'at most 140 KB'],
  ];
  console.log();
  for (const [what, measured, wanted] of rows) {
    console.log(`  ${what!.padEnd(64)}${measured!.padStart(9)}   ${wanted}`);
  }
} finally {
  await browser.close();
  await Promise.all([home, fewDevices!, manyDevices!].map((each) => each.stop()));
}

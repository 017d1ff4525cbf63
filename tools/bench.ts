// Shows how much the app's own work costs, as ratios within one run, so that the machine's speed doesn't matter. Fails
// when one of them is higher than wanted.
import { resolve } from 'node:path';
import { gzipSync } from 'node:zlib';
import { memoize } from 'es-toolkit';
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
const { startDemoHome } = await import('../demo/demoHome.ts');
const { bundleScript } = await import('../demo/server/bundle.ts');
const { compareFiles } = await import('./benchFiles.ts');
const { prepareStarts } = await import('./benchStart.ts');
const { browserPath } = await import('./browser.ts');

/**
 * `toSorted` leaves the array that `ratio` goes on filling in its order. Of 11 values it takes
 * index 5, of 22 the upper middle one at index 11. An empty list gives undefined in spite of the
 * `!`.
 */
const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!;

/** In seconds. */
type Measure = (times: number) => Promise<number>;

/**
 * Both are measured in every round, side by side, since other programs slow the machine down for a while. What is too high
 * gets more rounds: chance evens out in them, and work that has grown stays too high.
 */
async function ratio(limit: number, measure: Measure, base: Measure): Promise<number> {
  const warmUp = 3;
  let shortest = Infinity;
  // Single runs of both sides, of which the shortest sets how often each is repeated per reading:
  // 0.004 s gives 13 runs, 0.05 s or more gives one, and a reading of zero ends at the cap of 20.
  for (let round = 0; round < warmUp; round++) shortest = Math.min(shortest, await measure(1), await base(1));
  // Others take more from short work than from long: it finds the processor's caches filled with what is theirs.
  const times = Math.min(20, Math.ceil(0.05 / shortest));
  const ratios: number[] = [];
  // At least 11 rounds and, as long as the median is over the limit, further batches of 11 up to
  // 55. Earlier ratios stay in, so the median is of all rounds and not of the last batch.
  do {
    for (let round = 0; round < 11; round++) ratios.push((await measure(times)) / (await base(times)));
  } while (median(ratios) > limit && ratios.length < 55);
  return median(ratios);
}

/** How long the page's own thread has worked, drawing included. What it waits for, the processor too, doesn't count. */
const meterOf = memoize(async (page: Page) => {
  // `memoize` keeps one reader per page, so the session is opened and the metrics are switched on
  // once, however often `workOf` asks.
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    // A running total in seconds, so only the difference between two readings says something.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value;
  };
});

/**
 * Turns an action into a `Measure`. The reader is fetched before the first reading, so setting it
 * up isn't counted. The result is the sum of all runs, not the cost of one; `ratio` gives both
 * sides the same `times`, so that cancels out.
 */
const workOf =
  (page: Page, run: (page: Page) => Promise<unknown>): Measure =>
  async (times) => {
    const read = await meterOf(page);
    const before = await read();
    for (let time = 0; time < times; time++) await run(page);
    return (await read()) - before;
  };

/**
 * The route answers this address itself with a near-empty page on the home's own origin, so the
 * script can call the home's server without the app's start page. The script is added last, once
 * `goto` has loaded the two that the page names.
 */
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
  // Listening begins before the page is opened, or the first files would go uncounted.
  page.on('response', (response) => responses.push(response));
  await page.goto(origin, { waitUntil: 'networkidle' });
  const files = responses.filter((response) => /\/assets\/.*\.(js|css)$/.test(response.url()));
  // Packed here, so the figure doesn't depend on how the server sends the files.
  const sizes = await Promise.all(files.map(async (file) => gzipSync(await file.body()).length));
  // Without this a page that loaded nothing would count as 0 KB and meet the limit.
  if (!sizes.length) throw new Error('The app did not load');
  await page.close();
  return sizes.reduce((sum, size) => sum + size, 0) / 1000;
}

/** Each screen of the side menu in a large home / in a small one; the one that costs most decides. */
async function compareScreens(
  limit: number,
  pages: [large: Page, small: Page],
  prepare: (page: Page, screen: string) => Promise<void>,
  run: (page: Page, screen: string) => Promise<void>,
): Promise<number> {
  let worst = 0;
  for (const screen of await pages[0].evaluate(() => benchPage.menuScreens())) {
    // Done before the meter is read and so not part of the cost. It runs once per screen, not once
    // per round.
    for (const page of pages) await prepare(page, screen);
    const [inLarge, inSmall] = pages.map((page) => workOf(page, () => run(page, screen)));
    worst = Math.max(worst, await ratio(limit, inLarge!, inSmall!));
  }
  return worst;
}

/**
 * Set by `report` and never taken back, so one figure over its limit marks the whole run while the
 * rest are still measured and printed.
 */
let isSlow = false;

async function report(
  what: string,
  limit: number,
  measure: (limit: number) => Promise<number>,
  unit = '',
): Promise<void> {
  const measured = await measure(limit);
  // Decided before rounding: 140.3 KB against 140 is too high though it's printed as 140 KB, and a
  // value equal to the limit passes.
  const isOver = measured > limit;
  isSlow ||= isOver;
  const shown = unit ? measured.toFixed(0) + unit : measured.toFixed(2);
  console.log(
    `  ${what.padEnd(64)}${shown.padStart(11)}   at most ${limit}${unit}${isOver ? '   TOO HIGH' : ''}`,
  );
}

/**
 * Asked for before the long build, so a machine without a usable browser learns it at once.
 */
const executablePath = await browserPath().catch((error: Error) => fail(error.message));
console.log('Building the app and measuring it. This takes three minutes.\n');
const filesRatio = await compareFiles(resolve(import.meta.dirname, '..'));
const seeds = ['devices:1000', 'full:100', 'full:1000'];
const homes = await Promise.all(seeds.map((seed) => startDemoHome({ seed, built: true, drift: false })));
/**
 * The order follows `seeds`; `homes[1]` further down relies on it too.
 */
const [thermostats, smallHome, largeHome] = homes.map(({ origin }) => origin);
const browser = await chromium.launch({ executablePath });
try {
  const script = await bundleScript({ entry: `${import.meta.dirname}/benchPage.ts`, name: 'benchPage' });
  const openPage = (origin = thermostats!) => openBenchPage(browser, origin, script);

  /** The same work in two pages of their own: the first one is made large, the other small. */
  async function comparePages(
    [large, small]: [number, number],
    fill: (page: Page, size: number) => Promise<void>,
    works: Record<string, { limit: number; run: (page: Page) => Promise<unknown> }>,
  ): Promise<void> {
    // Both pages are filled once and then serve all works in the order given, so a later work
    // finds them as the earlier one left them.
    const [largePage, smallPage] = await Promise.all([openPage(), openPage()]);
    await fill(largePage, large);
    await fill(smallPage, small);
    for (const [what, { limit, run }] of Object.entries(works)) {
      await report(what, limit, () => ratio(limit, workOf(largePage, run), workOf(smallPage, run)));
    }
    await Promise.all([largePage.close(), smallPage.close()]);
  }

  const firstScreen = () => firstLoad(browser, thermostats!);
  await report('Scripts and styles of the first screen, gzipped', 140, firstScreen, ' KB');
  await report('What any other screen fetches / what it needs of that', 1.1, async () => filesRatio);

  const { intoHome, ofNewcomer, restyled } = await prepareStarts(browser, homes[1]!, meterOf);
  await report("Start with a stored home / a newcomer's start", 4.5, (limit) =>
    ratio(limit, intoHome, ofNewcomer),
  );
  await report('What a tap on a lamp restyles, once there was a dialog', 100, restyled, ' elements');

  const page = await openPage();
  const compare = (run: () => Promise<unknown>, bare: () => Promise<unknown>) => (limit: number) =>
    ratio(limit, workOf(page, run), workOf(page, bare));
  await report(
    'Load a home of 1,000 devices / fetch and parse the same answers',
    5,
    compare(
      () => page.evaluate(() => benchPage.loadHome()),
      () => page.evaluate(() => benchPage.fetchBare()),
    ),
  );

  const pages: [Page, Page] = [await openPage(largeHome), await openPage(smallHome)];
  for (const each of pages) await each.evaluate(() => benchPage.enterHome());
  const openScreen = (on: Page, screen: string) => on.evaluate((name) => benchPage.openScreen(name), screen);
  const openGroup = async (on: Page, screen: string) => {
    await openScreen(on, screen);
    await on.evaluate(() => benchPage.openGroup());
  };
  const changeStates = (on: Page) => on.evaluate(() => benchPage.changeStates());
  // Opening is both the preparation and the work, so the first opening of a screen goes
  // unmeasured.
  await report('Open any main screen: 1,000 devices / 100', 3, (limit) =>
    compareScreens(limit, pages, openScreen, openScreen),
  );
  await report('A state event on any main screen: 1,000 devices / 100', 2, (limit) =>
    compareScreens(limit, pages, openGroup, changeStates),
  );
  await Promise.all(pages.map((each) => each.close()));

  const fillCategories = (to: Page, devices: number) =>
    to.evaluate((count) => {
      benchPage.fillHome(3 * count);
      return benchPage.fillCategories();
    }, devices);
  await comparePages([1000, 100], fillCategories, {
    'Open a category of the home screen: 1,000 devices / 100': {
      limit: 2,
      run: (on) => on.evaluate(() => benchPage.openHomeScreen()),
    },
    'A state event in an open category: 1,000 devices / 100': {
      limit: 1.5,
      run: (on) => on.evaluate(() => benchPage.switchLamps()),
    },
  });

  const fillHome = (to: Page, capabilities: number) =>
    to.evaluate((count) => benchPage.fillHome(count), capabilities);
  await comparePages([10_000, 100], fillHome, {
    'A state event among 10,000 capabilities / among 100': {
      limit: 1.5,
      // Both pages get the same 10,000 events, so only the size of the home sets them apart.
      run: (on) => on.evaluate(() => benchPage.applyEvents(10_000)),
    },
  });

  const fillRules = (to: Page, devices: number) =>
    to.evaluate((count) => {
      benchPage.fillHome(3 * count);
      benchPage.fillRules();
    }, devices);
  await comparePages([1000, 50], fillRules, {
    'Open, change and save a rule: 1,000 devices / 50': {
      limit: 2,
      run: (on) => on.evaluate(() => benchPage.editRule()),
    },
  });

  const notify = (listeners: number) => () =>
    page.evaluate((count) => benchPage.notifyListeners(count), listeners);
  await report(
    'A notification, per listener: 1,000 listeners / 100',
    1.5,
    compare(notify(1000), notify(100)),
  );
  await report(
    'A chart of 10,000 points / by the bare chart library',
    2,
    compare(
      () => page.evaluate(() => benchPage.drawReport()),
      () => page.evaluate(() => benchPage.drawBare()),
    ),
  );
} finally {
  // Also reached when a measurement throws. The browser goes first, with the pages still open,
  // then the homes they talk to.
  await browser.close();
  await Promise.all(homes.map((home) => home.stop()));
}
// Sets the code instead of exiting, so that what is still to be printed gets out.
if (isSlow) process.exitCode = 1;

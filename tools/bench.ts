// Shows how much the app's own work costs, as ratios within one run, so that the machine's speed doesn't matter. Fails
// when one of them is higher than wanted.
import { resolve } from 'node:path';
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
const { startDemoHome } = await import('../demo/demoHome.ts');
const { bundleScript } = await import('../demo/server/bundle.ts');
const { compareFiles } = await import('./benchFiles.ts');
const { prepareStarts } = await import('./benchStart.ts');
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

/** How long the page's own thread has worked, drawing included. What it waits for, the processor too, doesn't count. */
async function workMeter(page: Page): Promise<Measure> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value;
  };
}

/** Each screen of the side menu in a large home / in a small one; the one that costs most decides. */
async function compareScreens(
  pages: [large: Page, small: Page],
  prepare: (page: Page, screen: string) => Promise<void>,
  run: (page: Page, screen: string) => Promise<void>,
): Promise<number> {
  const meters = await Promise.all(pages.map(workMeter));
  let worst = 0;
  for (const screen of await pages[0].evaluate(() => benchPage.menuScreens())) {
    for (const page of pages) await prepare(page, screen);
    const [inLarge, inSmall] = pages.map((page, index) => async () => {
      const before = await meters[index]!();
      await run(page, screen);
      return (await meters[index]!()) - before;
    });
    const found = await ratio(11, inLarge!, inSmall!);
    worst = Math.max(worst, found);
  }
  return worst;
}

let isSlow = false;

/**
 * A busy machine stretches some work more than other, so what is too high is measured again: work that has grown stays
 * too high.
 */
async function report(what: string, limit: number, measure: Measure, unit = ''): Promise<void> {
  let measured = await measure();
  for (let attempt = 1; measured > limit && attempt < 3; attempt++) {
    measured = Math.min(measured, await measure());
  }
  const isOver = measured > limit;
  isSlow ||= isOver;
  const shown = unit ? measured.toFixed(0) + unit : measured.toFixed(2);
  console.log(
    `  ${what.padEnd(64)}${shown.padStart(11)}   at most ${limit}${unit}${isOver ? '   TOO HIGH' : ''}`,
  );
}

const executablePath = await browserPath().catch((error: Error) => fail(error.message));
console.log('Building the app and measuring it. This takes three minutes.\n');
const filesRatio = await compareFiles(resolve(import.meta.dirname, '..'));
const seeds = ['devices:1000', 'full:100', 'full:1000'];
const homes = await Promise.all(seeds.map((seed) => startDemoHome({ seed, built: true, drift: false })));
const [thermostats, smallHome, largeHome] = homes.map(({ origin }) => origin);
const browser = await chromium.launch({ executablePath });
try {
  const script = await bundleScript({ entry: `${import.meta.dirname}/benchPage.ts`, name: 'benchPage' });
  const openPage = (origin = thermostats!) => openBenchPage(browser, origin, script);

  /** The same work in two pages of their own: the first one is made large, the other small. */
  async function comparePages(
    rounds: number,
    [large, small]: [number, number],
    fill: (page: Page, size: number) => Promise<void>,
    works: Record<string, { limit: number; run: (page: Page) => Promise<number> }>,
  ): Promise<void> {
    const [largePage, smallPage] = await Promise.all([openPage(), openPage()]);
    await fill(largePage, large);
    await fill(smallPage, small);
    for (const [what, { limit, run }] of Object.entries(works)) {
      const compare = () =>
        ratio(
          rounds,
          () => run(largePage),
          () => run(smallPage),
        );
      await report(what, limit, compare);
    }
    await Promise.all([largePage.close(), smallPage.close()]);
  }

  const firstScreen = () => firstLoad(browser, thermostats!);
  await report('Scripts and styles of the first screen, gzipped', 140, firstScreen, ' KB');
  await report('What any other screen fetches / what it needs of that', 1.1, async () => filesRatio);

  const { intoHome, ofNewcomer, restyled } = await prepareStarts(browser, homes[1]!, workMeter);
  await report("Start with a stored home, slowed down / a newcomer's start", 4, () =>
    ratio(7, intoHome, ofNewcomer),
  );
  await report('What a tap on a lamp restyles, once there was a dialog', 100, restyled, ' elements');

  const page = await openPage();
  const loadHome = () => page.evaluate(() => benchPage.loadHome());
  const fetchBare = () => page.evaluate(() => benchPage.fetchBare());
  await report('Load a home of 1,000 devices / fetch and parse the same answers', 1.5, () =>
    ratio(21, loadHome, fetchBare),
  );

  const pages: [Page, Page] = [await openPage(largeHome), await openPage(smallHome)];
  for (const each of pages) await each.evaluate(() => benchPage.enterHome());
  const openScreen = (on: Page, screen: string) => on.evaluate((name) => benchPage.openScreen(name), screen);
  const openGroup = async (on: Page, screen: string) => {
    await openScreen(on, screen);
    await on.evaluate(() => benchPage.openGroup());
  };
  const changeStates = (on: Page) => on.evaluate(() => benchPage.changeStates());
  await report('Open any main screen: 1,000 devices / 100', 3, () =>
    compareScreens(pages, openScreen, openScreen),
  );
  await report('A state event on any main screen: 1,000 devices / 100', 1.5, () =>
    compareScreens(pages, openGroup, changeStates),
  );
  await Promise.all(pages.map((each) => each.close()));

  const fillCategories = (to: Page, devices: number) =>
    to.evaluate((count) => {
      benchPage.fillHome(3 * count);
      return benchPage.fillCategories();
    }, devices);
  await comparePages(31, [1000, 100], fillCategories, {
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
  await comparePages(51, [10_000, 100], fillHome, {
    'A state event among 10,000 capabilities / among 100': {
      limit: 1.5,
      run: (on) => on.evaluate(() => benchPage.applyEvents(10_000)),
    },
  });

  const fillRules = (to: Page, devices: number) =>
    to.evaluate((count) => {
      benchPage.fillHome(3 * count);
      benchPage.fillRules();
    }, devices);
  await comparePages(21, [1000, 50], fillRules, {
    'Open, change and save a rule: 1,000 devices / 50': {
      limit: 2,
      run: (on) => on.evaluate(() => benchPage.editRule()),
    },
  });

  const notify = (listeners: number) => () =>
    page.evaluate((count) => benchPage.notifyListeners(count), listeners);
  await report('A notification, per listener: 1,000 listeners / 100', 1.5, () =>
    ratio(51, notify(1000), notify(100)),
  );
  const drawReport = () => page.evaluate(() => benchPage.drawReport());
  const drawBare = () => page.evaluate(() => benchPage.drawBare());
  await report('A chart of 10,000 points / by the bare chart library', 1.5, () =>
    ratio(31, drawReport, drawBare),
  );
} finally {
  await browser.close();
  await Promise.all(homes.map((home) => home.stop()));
}
if (isSlow) process.exitCode = 1;

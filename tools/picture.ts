// Takes the picture at the top of README.md anew, from the demo home: npm run picture
import { join } from 'node:path';
import { mock } from 'node:test';
import { chromium } from 'playwright-core';
import { startDemoHome } from '../demo/demoHome.ts';
import { browserPath } from './browser.ts';

// An evening, whenever this runs: lamps are on, and the day's chart is nearly full.
const now = Date.parse('2026-12-16T18:40Z');
// Makes whole pixels of all sizes below: pictures between them would be blurred, and larger files.
const deviceScaleFactor = 1.25;

const browser = await chromium.launch({ executablePath: await browserPath() });
const phone = await browser.newContext({
  viewport: { width: 400, height: 600 },
  isMobile: true,
  hasTouch: true,
  locale: 'en-US',
  reducedMotion: 'reduce',
  deviceScaleFactor,
});
// Before the clock of this process stands still: the phone's is set by it.
await phone.clock.install({ time: now });
mock.timers.enable({ apis: ['Date'], now });
const demo = await startDemoHome();
for (const lamp of ['Floor lamp', 'Fairy lights']) demo.operate(lamp, { onState: true });

const page = await phone.newPage();
const screens: string[] = [];
async function take(): Promise<void> {
  // A chart is drawn a moment after its page.
  await page.waitForTimeout(1500);
  const picture = await page.screenshot();
  screens.push(`<img src="data:image/png;base64,${picture.toString('base64')}">`);
}

await page.goto(demo.origin);
await page.getByRole('button', { name: 'Sign in' }).tap();
await page.frameLocator('.demo_browser iframe.current').getByRole('button', { name: 'Anna' }).tap();
await page.getByText('2 new messages').waitFor();
await page.getByRole('button', { name: 'Close', exact: true }).tap();
await take();
await page.getByRole('button', { name: /^Climate/ }).tap();
// Sooner, the app takes the next tap for the second of a double one.
await page.waitForTimeout(300);
await page.getByRole('link', { name: /^Living room/ }).tap();
await page.emulateMedia({ colorScheme: 'dark' });
await take();
await page.emulateMedia({ colorScheme: 'light' });
await page.getByRole('link', { name: /^Terrace door open/ }).tap();
await take();

const sheet = await browser.newPage({ viewport: { width: 1320, height: 640 }, deviceScaleFactor });
await sheet.setContent(`${screens.join('')}<style>
  body { display: flex; justify-content: space-between; margin: 12px 20px 28px }
  img { width: 400px; border-radius: 32px; box-shadow: 0 0 0 1px #8886, 0 8px 20px #0003 }
</style>`);
await sheet.screenshot({ path: join(import.meta.dirname, 'picture.png'), omitBackground: true });

await browser.close();
await demo.stop();

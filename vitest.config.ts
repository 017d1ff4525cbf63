import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { installedBrowser } from './tools/browser.ts';

const setupFiles = [
  'tools/freshLocalStorage.ts',
  'tools/frozenRecords.ts',
  'tools/loggedFaults.ts',
  // Tests see all texts, whichever screen brings them.
  'src/config/laterTexts.ts',
];

export default defineConfig({
  test: {
    // What passing tests log would bury the words of the one that failed.
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'unit',
          environment: 'node',
          pool: 'threads',
          include: ['{src,demo,tools}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts'],
          setupFiles: ['tools/englishPhone.ts', ...setupFiles],
          // Some start processes; a busy machine takes its time.
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 10_000 } },
          restoreMocks: true,
          unstubGlobals: true,
        },
      },
      {
        // Packages found only when a test already runs would reload its page.
        optimizeDeps: { entries: ['src/**/*.{ts,tsx}'], include: ['react/jsx-dev-runtime'] },
        test: {
          name: 'components',
          globalSetup: 'tools/browser.ts',
          // What comes with a first use, such as the chart library, takes its time on a busy machine, and so do clicks.
          testTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
          include: ['{src,demo}/**/*.browser.test.{ts,tsx}'],
          // The page, too, has these styles first: they name the order of the layers.
          setupFiles: ['src/styles/main.css', ...setupFiles],
          restoreMocks: true,
          unstubGlobals: true,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: { executablePath: await installedBrowser() },
              contextOptions: { hasTouch: true, locale: 'en-US' },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
          },
        },
      },
      {
        test: {
          name: 'journeys',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tools/browser.ts',
          // A few seconds each, unless all cores are busy.
          testTimeout: 240_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 60_000 } },
        },
      },
    ],
  },
});

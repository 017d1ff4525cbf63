import { test } from 'vitest';
import { atHome, demo, openHome } from './phone.ts';

test("a plug-in's page is built on the app's own components and stores", async () => {
  const page = await openHome();
  await page.goto(`${demo.origin}/#/holiday`);
  await page.getByRole('heading', { name: 'Days until you leave' }).waitFor();
  await page.getByText('14').waitFor();
  await page.getByRole('button', { name: 'A day later' }).tap();
  await page.getByText('15').waitFor();
  await page.getByRole('button', { name: 'Back' }).tap();
  await atHome(page);
});

test.each(['forge', 'break'])('one bad plug-in leaves the others alone: %s', async (fault) => {
  demo.plugins({ [fault]: ['Holiday'] });
  const page = await openHome();
  await page.goto(`${demo.origin}/#/holiday`);
  await page.waitForURL('**/#/home');
  await atHome(page);
});

/*
 * Checks in a browser that what users tell about their home and their presence is saved or reaches
 * the other phones. The first test answers the questions of a new home, then opens the settings
 * again and moves the pin on the map. It reads the saves from the demo's request log, in the order
 * they were sent. The second test keeps two people's pages open side by side and acts on one while
 * watching the other.
 */
import { expect, test } from 'vitest';
import { demo, newPhone, openHome, startApp } from './phone.ts';

const savedSetups = () =>
  demo
    .requests()
    .filter(({ method, path }) => method === 'PUT' && path.startsWith('/api/v1/homesetup/'))
    .map(({ body }) => (body as any).config);

test('a new home is asked about, and stands on the map where the user put it', async () => {
  demo.reset('empty');
  demo.time(0);
  const page = await startApp(await newPhone('anna.berg'));
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  await press('Continue');

  const address = page.getByRole('combobox');
  // The phone's own position comes first.
  await expect.poll(() => address.inputValue()).toMatch(/Berlin/);
  // Typed only after the phone's position has filled the field, since a late position could
  // otherwise replace the new text.
  await address.fill('Gartenstraße 3');
  await page.getByRole('option', { name: 'Hamburg' }).tap();
  await expect.poll(() => address.inputValue()).toBe('Gartenstraße 3, 20095 Hamburg');
  await press('Continue');
  await page.getByText('In an apartment').tap();
  await press('Continue');
  await page.getByRole('heading', { name: 'How many people live there?' }).waitFor();
  await press('Skip');
  await page.getByRole('heading', { name: 'How many floors are there?' }).waitFor();
  await press('Continue');
  await page.getByRole('heading', { name: 'How large is your home?' }).waitFor();
  await press('Continue');
  await press('To your home');
  await page.waitForURL(/#\/home$/);
  // The skipped question is saved as 0 persons, while the two pages passed without a change give 1
  // floor and 100 for the area. The place is a single text, latitude before longitude.
  const config = {
    geoLocation: '53.5503,10.0007',
    postCode: '20095',
    country: 'Deutschland',
    householdType: 'Appartment',
    numberOfPersons: 0,
    numberOfFloors: 1,
    livingArea: 100,
  };
  await expect.poll(savedSetups).toEqual([config]);

  await page.goto(`${demo.origin}/#/homeSetup`);
  await page.getByRole('button', { name: 'Change' }).first().tap();
  await expect.poll(() => address.inputValue()).toBe('Gartenstraße 3, 20095 Hamburg');
  const pin = page.locator('.map_pin');
  await pin.focus();
  await page.keyboard.press('ArrowUp');
  // The address takes its time; until then, nothing can be saved.
  await press('Save');
  await page.getByRole('heading', { name: 'My home' }).waitFor();
  await expect.poll(savedSetups).toHaveLength(2);
  const [, moved] = savedSetups();
  // One step up changes the latitude, and the longitude may come back as 10.0007 or, through
  // rounding, as 10.00069999. The pattern would fit the old place too, so the next line asks for a
  // real difference.
  expect(moved).toEqual({ ...config, geoLocation: expect.stringMatching(/^53\.55\d+,10\.000(7|69999)/) });
  expect(moved.geoLocation).not.toBe(config.geoLocation);
});

test('who is at home, and on which phone, is seen on the other phones', async () => {
  const [anna, ben] = [await openHome('anna.berg'), await openHome('ben.berg')];
  for (const page of [anna, ben]) await page.goto(`${demo.origin}/#/whoIsHome`);
  await ben.getByText('At home · Nordlicht 7').waitFor();
  await anna.getByRole('button', { name: 'Use this phone' }).tap();
  // Ben's page is not touched in between, so the new phone's name has to reach it by itself.
  await ben.getByText('At home · Demo phone').waitFor();
  await anna.getByRole('radio', { name: 'Nobody is at home' }).click();
  await ben.getByRole('radio', { name: 'Nobody is at home', checked: true }).waitFor();
});

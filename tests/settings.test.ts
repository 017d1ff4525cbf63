/*
 * Checks the settings pages where something else changes under them: the central unit restarts, an
 * owner alters a guest's rights, another phone edits the same data. The app runs in one or two
 * pages, while a TestClient acts or looks from outside. Much depends on order: a request is held
 * or the stream cut before the tap that needs it, and let go once the state in between has been
 * seen. The page's clock is moved by hand with pause or runFor.
 */
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { atHome, demo, openHome, pause, soon } from './phone.ts';

test('the central unit is updated without a further tap, also when nobody tells that it went and came back', async () => {
  const page = await openHome();
  await page.goto(`${demo.origin}/#/softwareUpdate`);
  await page.getByText('1.2 - 79').waitFor();
  await page.getByRole('button', { name: 'Update' }).tap();
  // Has to stand before the confirming tap, so that the request is caught and the page can be seen
  // while the update has not begun.
  demo.hold('POST', '/api/v1/action');
  await page.getByRole('dialog').getByRole('button', { name: 'Update' }).tap();
  await page.getByText('Your central unit is updating').waitFor();
  // The stream is cut while the request is still held. When the release lets the update begin, no
  // event can tell the page about it.
  demo.stream({ refuse: true, drop: true });
  demo.release();
  // A second user reads the version directly, so the test knows when the unit is done without
  // asking the page.
  const somebodyElse = await new TestClient(demo.origin).signIn('ben.berg');
  const unit = async () =>
    (await somebodyElse.get('device')).find(({ config }: any) => config.softwareVersion);
  await expect.poll(async () => (await unit()).config.softwareVersion).toBe('80');
  // The stream may return only after version 80 is there. The whole change thus falls into the
  // time without events, and the page has to find it out by itself.
  demo.stream({ refuse: false });
  await soon(page, page.getByText('1.2 - 80'));
});

test('a guest finds what his rights allow, until the owner takes them back', async () => {
  const anna = await openHome();
  await anna.goto(`${demo.origin}/#/users`);
  await anna.getByRole('button', { name: 'Add' }).tap();
  await anna.getByRole('textbox').fill('noah.lind');
  await anna.getByRole('checkbox', { name: /^Configure/ }).tap();
  await anna.getByRole('button', { name: 'Invite' }).tap();
  await anna.getByRole('link', { name: 'noah.lind' }).waitFor();

  const noah = await openHome('noah.lind');
  await noah.goto(`${demo.origin}/#/settings`);
  await noah.getByRole('link', { name: 'Users' }).waitFor();
  // count does not wait. The link to the users, awaited before, shows that the page is drawn, so a
  // 0 means that the entry is withheld and not merely late.
  expect(await noah.getByRole('link', { name: 'Central unit' }).count()).toBe(0);
  await noah.goto(`${demo.origin}/#/support`);
  await noah.getByText('Ask others').waitFor();
  expect(await noah.getByText('Troubleshooting').count()).toBe(0);

  await anna.getByRole('link', { name: 'noah.lind' }).tap();
  await anna.getByRole('button', { name: 'Remove guest' }).tap();
  await anna.getByRole('dialog').getByRole('button', { name: 'Remove' }).tap();
  // Another guest's link shows that the list is back on the screen; without it, the missing link
  // would prove nothing.
  await anna.getByRole('link', { name: 'clara.voss' }).waitFor();
  await anna.getByRole('link', { name: 'noah.lind' }).waitFor({ state: 'detached' });
  await noah.goto(`${demo.origin}/#/home`);
  // Keeps one request of the lost home unanswered, so that its refusal can be made to come after
  // the guest has already been told.
  demo.hold('GET', '/api/v1/message');
  await pause(noah, 12);
  await noah.getByText('No access to this home').waitFor();
  // The slow answer for the token widens the moment after OK, so that the late refusal can fall
  // into it.
  demo.delay('POST', '/auth/token', 1000);
  await noah.getByRole('button', { name: 'OK' }).tap();
  // What else was asked of this home is refused only now, and is no news to him.
  demo.release();
  await noah.getByText('Your home is one step away').waitFor();
  await expect.poll(() => noah.getByRole('dialog').count()).toBe(0);
});

test('a guest who may no longer configure is told so at his next change, until he may again', async () => {
  const ben = await openHome('ben.berg');
  await ben.goto(`${demo.origin}/#/myLocationsSettings`);
  await ben.getByRole('link', { name: 'Kitchen' }).tap();
  const anna = await new TestClient(demo.origin).signIn('anna.berg');
  // Replaces the guest's permissions as a whole: 'DeviceControl' alone takes away the right to
  // configure, 'DeviceControl,DeviceFull' gives it back. It returns the promise, so it can be
  // awaited or handed to pause.
  const allow = (permission: string) => {
    const config = { name: 'Ben', permission };
    return anna.send('PUT', '/account/1.1/friends', { accountName: 'ben.berg', config });
  };
  await allow('DeviceControl');
  // The rights are read only once the page has told of the failure: in the same moment, a notice would tell of it as well.
  demo.hold('GET', '*/relationship');
  await ben.getByRole('textbox').fill('Canteen');
  await ben.getByRole('button', { name: 'Save' }).tap();
  await ben.getByText('That did not work').waitFor();
  // Moves the page's clock while the rights are still held back, so that what the page does on a
  // timer after the failure has its turn first.
  await ben.clock.runFor(500);
  demo.release();
  await ben.getByText('You may not configure this home').waitFor();
  await ben.getByRole('button', { name: 'To the home screen' }).tap();
  await atHome(ben);
  const add = ben.locator('#home_add_device');
  expect(await add.count()).toBe(0);
  // The right is given back during the pause, so the button has to appear on the return, without a
  // reload.
  await pause(ben, 1, () => allow('DeviceControl,DeviceFull'));
  await add.waitFor();
  await allow('DeviceControl');
  await pause(ben, 1);
  await add.waitFor({ state: 'detached' });
  await ben.goto(`${demo.origin}/#/addDevice`);
  await ben.getByText('You may not configure this home').waitFor();
  await allow('DeviceControl,DeviceFull');
  // No pause this time: the page stays open and just its clock goes on for 10 seconds, after which
  // it must have noticed the new right.
  await ben.clock.runFor(10_000);
  await ben.getByText('Add a device').waitFor();
});

test('after a pause a page has what others changed meanwhile, and what was entered here', async () => {
  const page = await openHome();
  const other = await new TestClient(demo.origin).signIn('anna.berg');
  const name = page.getByRole('textbox');

  await page.goto(`${demo.origin}/#/addedUsers/ben.berg`);
  // Typed but not saved. This entry must outlive the refresh that follows.
  await name.fill('Benno');
  await pause(page, 1, () => {
    const config = { name: 'Ben B.', permission: 'DeviceControl' };
    return other.send('PUT', '/account/1.1/friends', { accountName: 'ben.berg', config });
  });
  // The cleared box proves that the other phone's change has reached the page. The name is
  // compared only then, because before the refresh it would be 'Benno' in any case.
  await page.getByRole('checkbox', { name: /^Configure/, checked: false }).waitFor();
  expect(await name.inputValue()).toBe('Benno');

  await page.goto(`${demo.origin}/#/homeSetup/people`);
  const count = page.locator('.top_slider_label');
  // The old number must be on the screen before the pause, so that the 4 afterwards is a change
  // and not a first load.
  await count.waitFor();
  await pause(page, 1, async () => {
    // Takes the first record whether the answer is one object or a list: wrapping and flattening
    // turns both into a list.
    const [setup] = [await other.get('homesetup')].flat();
    const config = { ...setup.config, numberOfPersons: 4 };
    await other.send('PUT', `homesetup/${setup.id}`, { ...setup, config });
  });
  await expect.poll(() => count.textContent()).toBe('4');
});

test('consents and the language of mails are kept on the way to the choice and after saving', async () => {
  const page = await openHome();
  await page.goto(`${demo.origin}/#/users`);
  const openAccount = () => page.getByRole('link', { name: 'anna.berg' }).tap();
  const news = page.getByRole('checkbox', { name: /news and tips/ });
  const language = (name: string) => page.getByRole('link', { name });
  await openAccount();
  await news.tap();
  // The link is named after the current language, so its name changing from Deutsch to English
  // shows that the choice has come back to the form.
  await language('Deutsch').tap();
  await page.getByText('English').tap();
  await language('English').waitFor();
  // The box was ticked before the way to the languages and has not been saved yet, so this checks
  // that the form kept it.
  expect(await news.isChecked()).toBe(true);
  await page.getByRole('button', { name: 'Save' }).tap();
  await openAccount();
  // The account is opened anew after saving, so the same two values are checked a second time, now
  // as saved ones.
  await language('English').waitFor();
  expect(await news.isChecked()).toBe(true);
});

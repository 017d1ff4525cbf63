/*
 * Walks through setting up a central unit: finding and registering one, bringing one into the
 * Wi-Fi, moving from a classic unit and giving up a virtual one. The tests tap through the steps
 * as a user does and jump by address where earlier steps do not matter. Several of them interrupt
 * the flow, by going back or by pausing the app, and then check that it goes on at the right step
 * and sends nothing twice.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { demo, newPhone, soon, startApp } from './phone.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole('heading', { name });
/**
 * Changes the hash alone, so the app goes to another page without being loaded again. `void` keeps
 * the assigned string from being returned.
 */
const open = (page: Page, path: string) => page.evaluate((hash) => void (location.hash = hash), path);
const registrations = () =>
  demo.requests().filter(({ method, path }) => method === 'POST' && path.endsWith('/relationship'));

test('a newcomer comes back to press the button of his unit, and a pause meanwhile registers it once', async () => {
  const page = await startApp(await newPhone('noah.lind'));
  await button(page, 'Get started').tap();
  // Unhurried: the units have five seconds to answer.
  await heading(page, 'Central unit found').waitFor();
  await page.getByText('Nothing happens').tap();
  await page.waitForURL('**/#/firstTimeUse/gettingStarted');
  await page.goBack();
  await heading(page, 'Central unit found').waitFor();
  demo.hold('POST', '*/relationship');
  demo.pressUnitButton();
  await soon(page, page.getByText('getting to know you'));
  // The request must be on its way, with its answer held back, before the app is paused. Otherwise
  // the pause would not fall into the middle of the registration.
  await expect.poll(registrations).toHaveLength(1);
  await page.evaluate(() => {
    window.demoPhone.pause();
    window.demoPhone.resume();
  });
  demo.release();
  await soon(page, heading(page, 'Your central unit is ready'));
  // Coming back from the pause must not send a second one.
  expect(registrations()).toHaveLength(1);
  await button(page, 'Continue').tap();
  await page.waitForURL('**/#/welcomeScreen/map');
  // Not to steps that are done, which would only lead here again.
  await button(page, 'Back').tap();
  await page.waitForURL('**/#/welcomeScreen');
});

test('a unit without a cable gets into the Wi-Fi, after a wrong password, and is found there', async () => {
  const phone = await newPhone('noah.lind');
  // Init scripts run before those of the page, so the platform is set by the time the app starts.
  // It has to be added before startApp.
  await phone.addInitScript(() => Object.assign(window, { demoPhoneStart: { platform: 'iOS' } }));
  const page = await startApp(phone);
  await button(page, 'Get started').waitFor();
  await open(page, '/firstTimeUse/networkConnection');
  await button(page, 'By Wi-Fi').tap();
  await button(page, 'Continue').tap();
  // Anybody can name a network.
  await soon(page, page.getByText('<b>Café</b> $&'));
  // The name must show letter by letter: its tags may not turn into bold type, and `$&`, which
  // String.replace would fill with the matched text, has to stay.
  await page.getByText('<b>Café</b> $&').tap();
  for (const password of ['wrong', 'secret']) {
    await page.getByLabel('Wi-Fi password').fill(password);
    await button(page, 'Continue').tap();
    // The refusal is awaited before the loop types the right password, so the second try starts
    // from a finished first one.
    if (password === 'wrong') await soon(page, page.getByText('Is the password right?'));
  }
  // The unit gets into its network while the phone is put away.
  await page.evaluate(() => window.demoPhone.pause());
  for (let second = 0; second < 10; second++) {
    await page.clock.fastForward(1000);
    // The clock of the page is moved by hand. This short real wait lets work that does not hang on
    // that clock go on between two steps.
    await page.waitForTimeout(50);
  }
  await page.evaluate(() => window.demoPhone.resume());
  await soon(page, heading(page, 'Ready to look for it?'));
  const written = await page.evaluate(() => window.demoPhone.notes.bluetooth.map(({ value }) => value));
  // The right password was written once, so resuming did not send it again.
  expect(written.filter((value) => value === 'secret')).toHaveLength(1);
  await button(page, 'Continue').tap();
  await soon(page, heading(page, 'Press the button'));
});

test('a home moves from a classic unit to a new one, with its rooms', async () => {
  demo.reset('classic30');
  demo.time(0);
  const page = await startApp(await newPhone('anna.berg'));
  await button(page, 'Menu').waitFor();
  await open(page, '/migrate');
  await page.getByText('I have a new central unit').tap();
  await button(page, 'Start the move').tap();
  for (const step of ['Unpack your new central unit', 'Put it together', 'Plug it in']) {
    // Each step has the same Continue button. Waiting for the heading makes sure that the tap
    // belongs to this step.
    await heading(page, step).waitFor();
    await button(page, 'Continue').tap();
  }
  await button(page, 'By network cable').tap();
  await heading(page, 'Connect the cable').waitFor();
  await button(page, 'Continue').tap();
  await heading(page, 'Ready to look for it?').waitFor();
  await button(page, 'Continue').tap();
  await soon(page, heading(page, 'Press the button'));
  demo.pressUnitButton();
  await soon(page, button(page, 'Bring them along'));
  await button(page, 'Bring them along').tap();
  await soon(page, heading(page, 'All set'));
  await button(page, 'Continue').tap();
  await soon(page, heading(page, 'Welcome to the new home'));
  // Nowhere: all steps before this one are done.
  await page.goBack();
  await page.waitForURL('**/#/migrationHome');
  await button(page, 'Continue').tap();
  await button(page, 'Bring your home over').tap();
  await button(page, 'Update').tap();
  await soon(page, heading(page, 'About you'));
  // Six steps that a user takes are left out: until the home is loaded there are no rooms to show.
  await expect
    .poll(async () => {
      // Opened anew on each try, in case the app has led elsewhere meanwhile. isVisible answers at
      // once, so the waiting is done by the poll.
      await open(page, '/migrationLocations');
      return page.getByText('Living room').isVisible();
    })
    .toBe(true);
});

test('whoever gives up his virtual unit for a real one goes on at its box, not at the first question', async () => {
  demo.reset('virtual');
  demo.time(0);
  const page = await startApp(await newPhone('anna.berg'));
  await button(page, 'Menu').waitFor();
  await open(page, '/deviceIntro/upgradeNeeded');
  await button(page, 'Set up a central unit').tap();
  await page.getByText('your guests have to be invited again').waitFor();
  await button(page, 'Set up now').tap();
  await heading(page, 'Put it together').waitFor();
  await button(page, 'Continue').tap();
  await heading(page, 'Plug it in').waitFor();
});

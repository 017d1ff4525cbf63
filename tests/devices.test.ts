/*
 * Drives the app in a phone's browser against a demo home and checks what a user sees when devices
 * are renamed, operated or out of reach. The tests start from the page that openHome returns and
 * act through taps on accessible names. `demo` plays the other side: it operates devices, makes
 * requests fail and lists the requests it received, so a test can check the screen as well as the
 * orders that were sent.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { staticConfig } from '../src/config/staticConfig.ts';
import { category, demo, openHome, pause } from './phone.ts';

/**
 * Exact, because Playwright otherwise matches part of a name in any case: 'Lock: Front door lock'
 * would also find 'Unlock: Front door lock'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const text = (page: Page, words: string) => page.getByText(words, { exact: true });

/**
 * Needs a page that shows the menu button. It returns right after the last tap, so the caller's
 * next locator does the waiting.
 */
async function openDevice(page: Page, room: string, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: 'Devices' }).tap();
  await button(page, room).tap();
  await page.getByRole('link', { name }).tap();
}

test('a device gets a new name, another use and a room that is made on the way', async () => {
  const page = await openHome();
  await openDevice(page, 'Kitchen', 'Coffee machine');
  await page.getByRole('link', { name: 'Settings' }).tap();
  await page.getByRole('textbox', { name: 'Name' }).fill('Espresso machine');
  await text(page, 'Kitchen').tap();
  await button(page, 'Add a room').tap();
  await text(page, 'Dining room').tap();
  await page.getByRole('textbox', { name: 'Name' }).fill('Breakfast room');
  await button(page, 'OK').tap();
  await text(page, 'Breakfast room').waitFor();

  await text(page, 'Other device').tap();
  await button(page, 'Light').tap();
  await text(page, 'Lamp').tap();
  await text(page, 'Lamp').waitFor();
  await pause(page, 1);
  // The name was typed before the room and the use were chosen and is not saved yet, so it has to
  // survive both detours.
  await expect.poll(() => page.getByRole('textbox', { name: 'Name' }).inputValue()).toBe('Espresso machine');
  await button(page, 'Save').tap();
  await page.getByRole('heading', { name: 'Espresso machine', level: 1 }).waitFor();

  await button(page, 'Back').tap();
  await button(page, 'Breakfast room').tap();
  await page.getByRole('switch', { name: 'Espresso machine' }).waitFor();
});

test('a heating that is low names the open window behind it, also one of the next room', async () => {
  const page = await openHome();
  await openDevice(page, 'Bedroom', 'Bedroom radiator');
  const window = page.getByRole('link', { name: /^Mia's window/ });
  // The order matters, because count() below does not wait. With the terrace door opened first,
  // the link of the later window shows that the news had time to arrive, and 0 then means left
  // out, not late.
  demo.operate('Terrace door', { isOpen: true });
  demo.operate("Mia's window", { isOpen: true });
  await window.waitFor();
  expect(await page.getByRole('link', { name: 'Terrace door' }).count()).toBe(0);
  await window.tap();
  await page.getByRole('heading', { name: "Mia's window", level: 1 }).waitFor();
  await button(page, 'Back').tap();
  await window.waitFor();
  demo.operate("Mia's window", { isOpen: false });
  await window.waitFor({ state: 'detached' });
});

test('a door opens with its PIN alone, and not after three wrong ones', async () => {
  const page = await openHome();
  await openDevice(page, 'Hall', 'Front door lock');
  await button(page, 'Unlock: Front door lock').tap();
  // Looked up inside the dialog, since 'Unlock' without exact also matches the button behind it.
  await page.getByRole('dialog').getByRole('button', { name: 'Unlock' }).tap();
  const enter = async (pin: string) => {
    for (const digit of pin) await button(page, digit).tap();
  };
  await enter('1111');
  // The fourth digit submits the PIN. Waiting for the answer keeps the digits of the next try from
  // running into this one.
  await text(page, 'Wrong PIN. Attempts left: 2').waitFor();
  await enter('2222');
  await text(page, 'Wrong PIN. Attempts left: 1').waitFor();
  await enter('3333');
  await page.getByRole('dialog', { name: 'Too many attempts' }).getByRole('button', { name: 'OK' }).tap();
  await text(page, 'Locked').first().waitFor();
});

test('a door that has missed the order to unlock does not open behind its owner, who has locked it since', async () => {
  const page = await openHome();
  await openDevice(page, 'Hall', 'Front door lock');
  const { controllerOffline } = staticConfig.errorCodes;
  demo.fail('POST', '*/action', { errorcode: controllerOffline });
  await button(page, 'Unlock: Front door lock').tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Unlock' }).tap();
  for (const digit of '1234') await button(page, digit).tap();
  // Keeps 'Unlock' and 'Lock' by their common ending, in the order sent; requests without a body
  // or a type drop out.
  const orders = () =>
    demo
      .requests()
      .map(({ body }) => (body as { type?: string } | undefined)?.type)
      .filter((type) => type?.endsWith('ock'));
  await expect.poll(orders).toEqual(['Unlock']);
  await button(page, 'Close').tap();
  await button(page, 'Lock: Front door lock').tap();
  await expect.poll(orders).toEqual(['Unlock', 'Lock']);
  // Steps of one second, because a single jump fires a due timer at most once and would cut short
  // a chain of retries.
  for (let second = 0; second < 40; second++) await page.clock.fastForward(1000);
  expect(orders()).toEqual(['Unlock', 'Lock']);
});

test('the cameras look when somebody opens their category; a picture can be renewed and kept', async () => {
  const page = await openHome();
  const snapshots = () =>
    demo.requests().filter(({ body }) => (body as { type?: string } | undefined)?.type === 'TakeSnapshot')
      .length;
  await category(page, 'Security').tap();
  const picture = page.getByRole('button', { name: 'Front door camera' }).first();
  await picture.waitFor();
  // Both first pictures are awaited, so that 3 and 4 below stand for the two taps on Refresh.
  await expect.poll(snapshots).toBe(2);
  await picture.tap();
  const image = page.locator('.viewer_slides img');
  const first = await image.getAttribute('src');

  // A camera that fails leaves the former picture.
  demo.snapshot({ errorCode: 'CameraBusy' });
  await button(page, 'Refresh').tap();
  await expect.poll(snapshots).toBe(3);
  await expect.poll(() => image.getAttribute('src')).toBe(first);
  await button(page, 'OK').tap();
  await button(page, 'Refresh').tap();
  await expect.poll(snapshots).toBe(4);
  await image.waitFor();
  await button(page, 'Share').tap();
  await page.getByText('The picture is saved').waitFor();
  expect(await page.evaluate(() => window.demoPhone.notes.pictures.length)).toBe(1);
});

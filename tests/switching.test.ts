/*
 * Follows one tap on a device from the waiting state to the confirmed one, with the home answering
 * late, partly or not at all. Before each test a fresh page is opened and the lamp seen off and
 * settled, and shows then waits for a state of that shared tile. Faults and holds have to be set
 * before the tap, because the request leaves with it.
 */
import type { Locator } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import type { ActionDto } from '../src/records/ruleRecords.ts';
import { category, demo, openHome, tile } from './phone.ts';

const actions = () => demo.requests().filter(({ path }) => path === '/api/v1/action');

let lamp: Locator;
/**
 * The three conditions must hold for the same element, so a tile that is on but still waiting does
 * not pass for a settled one.
 */
const shows = (state: { checked: boolean; pending: boolean }) =>
  lamp
    .and(lamp.page().locator(state.pending ? '.state_pending' : ':not(.state_pending)'))
    .and(lamp.page().getByRole('switch', { checked: state.checked }))
    .waitFor();

beforeEach(async () => {
  lamp = tile(await openHome(), 'Floor lamp');
  await shows({ checked: false, pending: false });
});

test('a lamp waits until the home confirms the tap', async () => {
  demo.hold('POST', '/api/v1/action');
  await lamp.tap();
  await shows({ checked: false, pending: true });
  demo.release();
  await shows({ checked: true, pending: false });
  expect(actions()).toHaveLength(1);
  // The request names the wanted state and not a change of it, so sending it twice would not turn
  // the lamp off again.
  expect(actions()[0]!.body).toMatchObject({ type: 'SetState', params: { onState: { value: true } } });

  // Somebody at home turns it off by hand.
  demo.operate('Floor lamp', { onState: false });
  await shows({ checked: false, pending: false });
});

test.each([
  ['confirms it shows as it is by then', true, () => demo.confirm(false)],
  ['answers it stays as it was', false, () => demo.silence('POST', '/api/v1/action')],
])('a lamp that was tapped: when the home never %s', async (_what, checked, fault) => {
  fault();
  await lamp.tap();
  await shows({ checked: false, pending: true });
  // Skips 10 seconds of the page's clock, after which the app has to stop waiting and settle on
  // what it knows by then.
  await lamp.page().clock.fastForward(10_000);
  await shows({ checked, pending: false });
  expect(actions()).toHaveLength(1);
});

test('a shutter that is stopped at once stands still, also if its start comes to the home only after the stop', async () => {
  const page = lamp.page();
  await category(page, 'Shutters').tap();
  const down = page.getByRole('button', { name: 'Down: Terrace shutter' });
  const line = Promise.withResolvers<void>();
  // Holds back the first request alone; the stop that follows finds no route any more and goes
  // straight to the home.
  await page.route('**/api/v1/action', (route) => line.promise.then(() => route.continue()), { times: 1 });
  await down.tap();
  // Begins to listen before the tap, so that a quick answer to the stop cannot be missed.
  const stopped = page.waitForResponse('**/api/v1/action');
  await down.and(page.locator('.active')).tap();
  await stopped;
  line.resolve();
  const types = () => actions().map(({ body }) => (body as ActionDto).type);
  // The first stop overtakes the held start, so the start would leave the shutter moving. The app
  // has to send a second stop after it.
  await expect.poll(types).toEqual(['StopRamp', 'StartRamp', 'StopRamp']);
});

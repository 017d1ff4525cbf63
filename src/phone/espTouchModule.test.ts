/*
 * Calls the module under its global id, first with a stubbed phone, then with none.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { provideEspTouch } from './espTouchModule.ts';

provideEspTouch();
const espTouch: any = globalThis.bridgeModules?.['zelvio-plugin-esptouchx.esptouch'];
const network = ['home', false, 'aa:bb', false, '192.168.1.9', 'secret', false, true, 1];

afterEach(() => vi.unstubAllGlobals());

test('the phone gets nine texts and answers the plug-in', async () => {
  const phone = { start: vi.fn((_network, found) => found({ ip: '1' })), stop: vi.fn(async () => {}) };
  vi.stubGlobal('nativePhone', { espTouch: phone });
  const [found, stopped] = [vi.fn(), vi.fn()];
  espTouch.start(...network, found);
  // The booleans and the number arrive as texts, such as false as "false" and 1 as "1".
  expect(phone.start.mock.calls[0]?.[0]).toEqual(network.map(String));
  expect(found).toHaveBeenCalledExactlyOnceWith({ ip: '1' });
  espTouch.stop(stopped);
  // The answer comes through a promise, so only after `stop` has returned.
  await expect.poll(() => stopped).toHaveBeenCalledOnce();
});

test('a phone that cannot do it says so', () => {
  const failed = vi.fn();
  // With the stub removed, `phone()` yields a record without `espTouch`.
  espTouch.start(...network, undefined, failed);
  espTouch.stop(undefined, failed);
  expect(failed).toHaveBeenCalledTimes(2);
});

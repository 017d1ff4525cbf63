/*
 * Checks the object that a plug-in's script receives as its core, mostly through one instance
 * built while the module loads. Spies and stubs come after it, so they work only because the
 * instance looks up its targets at each call. The last test signs out and so ends the run behind
 * the shared instance; a test that needs its timers has to come before that.
 */
import { expect, test, vi } from 'vitest';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { customContentStore } from './customContentStore.ts';
import { createCoreApi } from './pluginCoreApi.ts';
import { pluginEvents } from './pluginEvents.ts';
import { PluginRun } from './pluginRun.ts';

vi.mock('../data/storage/localDatabase.ts');

const raw = { id: 'My lamp', version: '1', type: 'device', content: '' };
const createCore = () => createCoreApi(raw, new PluginRun(raw.id));
const core = createCore();

test('plug-ins see each other, and share one record', () => {
  entityCache.plugins.set([{ id: 'Lamp' } as PluginRecord]);
  entityCache.tips.set([{ id: 'Tip' } as PluginRecord]);
  // The getter builds a new array at each read, so this takes nothing from the cache: the next
  // read has both records again.
  core.plugins.pop();
  expect(core.plugins.map(({ id }) => id)).toEqual(['Lamp', 'Tip']);
  core.shared.seen = true;
  expect(createCore().shared.seen).toBe(true);
});

test('links work as handlers of a tap, and lead to pages of the plug-in', () => {
  const goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
  const onClick: (event: unknown) => void = core.links.goBack;
  // A tap passes its event along, which must not reach the history as an argument.
  onClick({ type: 'click' });
  expect(goBack).toHaveBeenCalledExactlyOnceWith();
  expect(core.links.custom('settings/2')).toBe('/customContent/My%20lamp/settings/2');
  expect(core.links.custom('settings', 'Q')).toBe('/customContent/Q/settings');
});

test('a plug-in finds its pictures', () => {
  const { resources, replacePlaceholders } = core.links;
  expect(resources).toContain('/My%20lamp/1/');
  expect(replacePlaceholders('{resourceUrl}/lamp.svg')).toBe(`${resources}/lamp.svg`);
});

test('requests go through the global function of that moment', async () => {
  const request = vi.fn(async () => new Response('fine'));
  vi.stubGlobal('fetch', request);
  const { fetch } = core;
  expect(await (await fetch('/x', { method: 'PUT' })).text()).toBe('fine');
  expect(request).toHaveBeenCalledWith('/x', { method: 'PUT' });
});

test('dates are read and moved in UTC, through any change of the clocks', () => {
  const { date } = core;
  expect(date.at('2026-03-28T12:00:00')).toBe('2026-03-28T12:00:00.000Z');
  // In the night after this noon the clocks change in much of Europe, yet the UTC day keeps its 24
  // hours. Below, 23:30+02:00 is 21:30 UTC, and a 31 February is cut back to the 28th.
  expect(date.add('2026-03-28T12:00:00Z', 1, 'day')).toBe('2026-03-29T12:00:00.000Z');
  expect(date.subtract('2026-03-31T23:30:00+02:00', 1, 'month')).toBe('2026-02-28T21:30:00.000Z');
  expect([date.at('soon'), date.valueOf('soon'), date.valueOf('1970-01-01T00:00:01')]).toEqual([
    null,
    null,
    1000,
  ]);
});

test.each([
  [0, '00:00', '12:00 AM'],
  [425, '07:05', '7:05 AM'],
  [720, '12:00', '12:00 PM'],
  [785, '13:05', '1:05 PM'],
  [1440, '24:00', '12:00 AM'],
])('minute %i of a day is %s or %s', (minutes, long, short) => {
  // Minute 785 is 13 hours and 5 minutes: 13 % 12 is 1, and 13 is above 11, hence 1:05 PM. For 0,
  // 720 and 1440 the remainder is 0, which is shown as 12.
  expect([core.date.clock(minutes), core.date.clock(minutes, true)]).toEqual([long, short]);
});

test('a handler that was added twice is removed once', () => {
  const handler = vi.fn();
  core.on('', handler);
  core.on('done', handler);
  core.on('done', handler);
  core.off('done', handler);
  // Never added, so its position is -1 and the list stays as it is.
  core.off('done', () => {});
  pluginEvents.emit('done', 1);
  expect(handler).toHaveBeenCalledExactlyOnceWith(1);
});

test('the timers and notes of a plug-in end with the sign-out', async () => {
  vi.useFakeTimers();
  const late = vi.fn();
  core.timer.delay(late, 1000);
  core.timer.period(late, 400);
  customContentStore.setCustomContentData({ pin: '1234' });
  vi.advanceTimersByTime(500);
  // By 500 ms only the period of 400 has come round; the delay of 1000 is still waiting when the
  // sign-out comes.
  expect(late).toHaveBeenCalledOnce();
  deInitialize();
  // Its script goes on all the same, with an answer that comes only now.
  core.timer.delay(late, 100);
  core.timer.period(late, 100);
  vi.advanceTimersByTime(5000);
  expect(late).toHaveBeenCalledOnce();
  createCore().timer.delay(late, 100);
  vi.advanceTimersByTime(100);
  expect(late).toHaveBeenCalledTimes(2);
  expect(customContentStore.getCustomContentData()).toEqual({});
  vi.useRealTimers();
});

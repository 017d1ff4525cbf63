/*
 * Sends back-end events through the app's own message processing and checks which plug-in handlers
 * they reach. A registration files its handler under the lower-case event type; the handler then
 * works out which ids the event concerns and calls the plug-in only for its own id. The entries
 * belong to a run and go with it, which the last two tests look at.
 */
import { expect, test, vi } from 'vitest';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { processMessage } from '../data/events/eventSequencer.ts';
import type { WebSocketEvent } from '../data/events/webSocketEvent.ts';
import { createEventNotifications } from './pluginEventNotifications.ts';
import { PluginRun } from './pluginRun.ts';

vi.mock('../data/storage/localDatabase.ts');

const { registerEventNotification, unregisterEventNotification } = createEventNotifications(
  new PluginRun('any'),
);

const change = (data: object): WebSocketEvent => ({ type: '/event/ConfigurationChanged', data });
/**
 * One event that changes two entities and deletes a third: the changed ids are "lamp" and "home",
 * the deleted one is "plug". A list and a single object are both accepted as a value.
 */
const mixed = change({ devices: [{ id: 'lamp' }], deleted: ['/device/plug'], home: { id: 'home' } });

// Each row gives the event, then the id, type, status and optional data key of the registration,
// then whether it is heard. For "lamp" with "Deleted" the only group that holds the id is the one
// of changes, so nothing is heard. A state says neither, so it takes on whatever the status asks
// for. The id 000 consists of zeros only, so the type stands in for it.
test.each<[string, WebSocketEvent, [id: string, type: string, status: string, key?: string], boolean]>([
  ['a change', mixed, ['lamp', 'configurationchanged', 'Updated'], true],
  [
    'a change is no deletion, whatever else was deleted',
    mixed,
    ['lamp', 'ConfigurationChanged', 'Deleted'],
    false,
  ],
  ['a deletion', mixed, ['plug', 'ConfigurationChanged', 'Deleted'], true],
  ['a deletion is no change', mixed, ['plug', 'ConfigurationChanged', 'Updated'], false],
  ['a change, without a status', mixed, ['lamp', 'ConfigurationChanged', undefined as never], true],
  ['a change, by another status', mixed, ['lamp', 'ConfigurationChanged', 'Changed'], true],
  ['the home', mixed, ['home', 'ConfigurationChanged', 'Updated'], true],
  ['a list by its name', mixed, ['lamp', 'ConfigurationChanged', 'Updated', 'devices'], true],
  ['one entity by its name', mixed, ['home', 'ConfigurationChanged', 'Updated', 'home'], true],
  ['another list', mixed, ['lamp', 'ConfigurationChanged', 'Updated', 'locations'], false],
  ['a state', { type: 'StateChanged', source: '/capability/c1' }, ['c1', 'StateChanged', 'any'], true],
  [
    'a found device, by its product',
    { type: 'DeviceFound', data: { id: 'new', product: 'Glow.Lumora', version: '2.0' } },
    ['Glow.Lumora.2.0', 'DeviceFound', ''],
    true,
  ],
  ['a product', { type: 'Told', source: '/product/core.ORX/1.0' }, ['core.ORX.1.0', 'Told', ''], true],
  ['no entity', { type: 'Told', source: '/home/000' }, ['Told', 'Told', ''], true],
])('plug-ins hear of %s', (_what, event, [id, type, status, key], isHeard) => {
  const handler = vi.fn();
  registerEventNotification(id, type, status, handler, key);
  processMessage(event);
  // Upper case finds the entry too, since both calls lower the type. Id and status have to be the
  // same as before; the data key isn't asked for. The second message must then add no call.
  unregisterEventNotification(id, type.toUpperCase(), status);
  processMessage(event);
  expect(handler.mock.calls).toEqual(isHeard ? [[event]] : []);
});

test('nobody hears anything after the sign-out', () => {
  const handler = vi.fn();
  registerEventNotification('c1', 'StateChanged', '', handler);
  // Ending the run removes its entries from the registry as well, so the message below finds no
  // handler.
  deInitialize();
  processMessage({ type: 'StateChanged', source: '/capability/c1' });
  expect(handler).not.toHaveBeenCalled();
});

test('a plug-in that ends its watch leaves that of another one', () => {
  const alarm = vi.fn();
  createEventNotifications(new PluginRun('alarm')).registerEventNotification(
    'door',
    'StateChanged',
    '',
    alarm,
  );
  registerEventNotification('door', 'StateChanged', '', () => {});
  // Only entries of the caller's own run are removed, so the alarm's stays, although id, type and
  // status are equal.
  unregisterEventNotification('door', 'StateChanged', '');
  processMessage({ type: 'StateChanged', source: '/capability/door' });
  expect(alarm).toHaveBeenCalledOnce();
});

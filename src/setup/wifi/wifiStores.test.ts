/*
 * Sends real actions to fresh stores and reads their state, to show that reports are merged by
 * address, scan and slot, and that each change builds a new state.
 */
import { expect, test, vi } from 'vitest';
import { btActions } from '../../data/stores/actionSets.ts';
import { wifiListActions } from './wifiActions.ts';
import { WifiBtSetupStore } from './wifiBtSetupStore.ts';
import { WifiListStore } from './wifiListStore.ts';

test('a unit that is reported twice is listed once, and only the first report is news', () => {
  const store = new WifiBtSetupStore();
  const told = vi.fn();
  store.subscribe(told);
  // Still empty at the end, which proves that the list was replaced and not added to in place.
  const before = store.state.detectedShcDevices;
  for (const name of ['one', 'two']) {
    btActions.addDetectedShcDevice({ address: 'a', name, serialNumber: '1' });
  }
  // The second report has the same address "a", so the store returns before setState and
  // subscribers hear nothing.
  expect(told).toHaveBeenCalledOnce();
  expect(store.state.detectedShcDevices.map(({ name }) => name)).toEqual(['one']);
  expect(before).toEqual([]);
  btActions.changeBtPendingState(false);
  btActions.reset();
  expect(store.state).toMatchObject({ detectedShcDevices: [], loading: true });
});

test('facts are filed by scan and slot, and a scan goes as a whole', () => {
  const store = new WifiListStore();
  wifiListActions.addWifiToList('s1', 102, '2', 'Lind');
  // Held to show that the second fact does not alter the state that was handed out earlier.
  const early = store.state.detectedWifiNetworks;
  wifiListActions.addWifiToList('s1', 102, '4', 3);
  wifiListActions.addWifiToList('s2', 101, '5', '');
  expect(store.state.detectedWifiNetworks).toEqual({
    s1: { 102: { ssid: 'Lind', signalStrength: 3 } },
    s2: { 101: { security: '' } },
  });
  expect(early).toEqual({ s1: { 102: { ssid: 'Lind' } } });
  wifiListActions.removeWifiNetworks('s1');
  expect(Object.keys(store.state.detectedWifiNetworks)).toEqual(['s2']);
});

/*
 * Fires system actions and checks what the device store and the central unit's store make of them.
 * Both live for the whole file, so the reset before each test keeps devices and states of one test
 * out of the next.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device } from '../../records/records.ts';
import { ShcStore } from '../../settings/unit/shcStore.ts';
import { systemActions } from '../stores/actionSets.ts';
import { DevicePluginStore } from './devicesStore.ts';

vi.mock('../storage/localDatabase.ts');

const devices = new DevicePluginStore();
const shc = new ShcStore();

const lamp: Device = { id: 'lamp', product: 'P', type: 'Lamp', version: '1', config: {} };

beforeEach(() => {
  devices.reset();
  shc.reset();
});

test('devices hear a change before the central unit does, which therefore reads the new state', () => {
  const order: string[] = [];
  const unit = { ...lamp, id: 'unit', type: staticConfig.generalStatic.SHC_QUOREL };
  const leave = [devices.subscribe(() => order.push('devices')), shc.subscribe(() => order.push('shc'))];
  systemActions.addOrUpdateDevice(unit);
  expect(order).toEqual(['devices', 'shc']);
  for (const end of leave) end();
  // The cache holds the unit by now. On loading, the device store filters it out, while the other
  // store keeps it.
  systemActions.initialized();
  expect(devices.state.devices).toEqual({});
  expect(shc.state.device).toBe(unit);
});

test('a device state takes the changed values over, and a full list replaces them all', () => {
  systemActions.updateDeviceState('lamp', { a: { value: 1 }, b: { value: 1 } });
  // Only b is sent, so a survives through the merge; the full list below drops the lamp
  // altogether.
  systemActions.updateDeviceState('lamp', { b: { value: 2 } });
  expect(devices.state.states).toEqual({ lamp: { a: { value: 1 }, b: { value: 2 } } });
  systemActions.setDeviceStates([{ id: 'plug', state: {} }]);
  expect(devices.state.states).toEqual({ plug: {} });
});

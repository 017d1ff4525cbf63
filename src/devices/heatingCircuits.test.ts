/*
 * Checks what happens to the heating circuits of a room when a valve leaves it or is removed.
 * Leaving has two stages: findCircuitsToLeave looks while the valve is still in the room, and the
 * function it returns calls the plug-in later, when the records have changed. The plug-in's hooks
 * and the listener for notices are mocks, so the tests can follow the calls and their order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { log } from '../log/log.ts';
import type { Device } from '../records/records.ts';
import { deleteHeatingCircuits, findCircuitsToLeave } from './heatingCircuits.ts';

vi.mock('../data/storage/localDatabase.ts');

const { deviceUIds, JLX_INTERACTION } = staticConfig.generalStatic;
const RemapClimateHierarchy = vi.fn();
const DeleteHeatingCircuits = vi.fn();
const notices = vi.fn();
// Registered once for all tests; the reset before each of them clears the calls but leaves the
// listener in place.
listenTo({ onNewTakeOver: notices }, actions);

function install(id: string, uid: string, config: object = {}): void {
  // The first group is greedy, so the split is at the last dot: 'a.b.c' gives product 'a.b' and
  // type 'c'. A uid without a dot throws.
  const [, product, type] = /^(.*)\.(.*)$/.exec(uid)!;
  const device = { id, product, type, version: '1.0', config } as Device;
  entityCache.devices.define(id, device);
}

/**
 * The action targets the valve's capability, which ties the circuit to the valve. The evening
 * scenario has the same target under another name, so finding this rule alone shows that the
 * target is not enough.
 */
const rule = {
  id: 'circuit',
  name: JLX_INTERACTION,
  rules: [{ id: 'r', actions: [{ id: 'a', target: '/capability/valve c' }] }],
};

// The tests change the room and remove the controller, so all entries are defined anew. mockReset
// also drops return values, or the rejection set in one test would last into the next.
beforeEach(() => {
  for (const hook of [RemapClimateHierarchy, DeleteHeatingCircuits, notices]) hook.mockReset();
  entityCache.devicePluginByDeviceId.define('valve', {
    supportedDevice: { IsHeatingDevice: true, RemapClimateHierarchy, DeleteHeatingCircuits },
  } as never);
  // The family's own.
  entityCache.scenarios.define('evening', { ...rule, id: 'evening', name: 'Warm evening' } as never);
  entityCache.scenarios.define('circuit', rule as never);
  void entityCache.capabilityConfigs.set([
    { id: 'valve', capabilityId: 'valve c', device: '/device/valve', type: 'ThermostatActuator', config: {} },
  ]);
  install('valve', deviceUIds.KLN);
  install('other', deviceUIds.KLN);
  install('controller', 'WenraDevices.ORX.JLX8');
  install('room', deviceUIds.VRCC, { underlyingDeviceIds: 'valve' });
});

test('a valve that has left its room leaves the circuits of that room, one step after the other', async () => {
  const first = Promise.withResolvers<void>();
  RemapClimateHierarchy.mockReturnValueOnce(first.promise);
  const leave = findCircuitsToLeave('valve', 'hall')!;
  // Now the room has no valve left, which is what makes the notice due once the circuits are left.
  install('room', deviceUIds.VRCC, { underlyingDeviceIds: '' });
  expect(notices).not.toHaveBeenCalled();
  // Not awaited, because the first plug-in call hangs on its promise. Until that is resolved there
  // must be one call only; the second, which excludes the valve, has to wait for it.
  const done = leave();
  expect(notices).toHaveBeenCalledOnce();
  expect(RemapClimateHierarchy.mock.calls).toEqual([
    [{ locationId: 'hall', interaction: rule, deviceId: 'valve' }],
  ]);
  first.resolve();
  await done;
  expect(RemapClimateHierarchy).toHaveBeenLastCalledWith({ locationId: 'hall', excludedDeviceId: 'valve' });
});

test('a room that keeps another valve needs no notice, unless the plug-in fails', async () => {
  install('room', deviceUIds.VRCC, { underlyingDeviceIds: 'valve,other' });
  await findCircuitsToLeave('valve', 'hall')!();
  expect(RemapClimateHierarchy).toHaveBeenCalledTimes(2);
  expect(notices).not.toHaveBeenCalled();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  // The failure does not reach the caller, or the await below would throw. It shows as a notice
  // instead, even though the other valve stays.
  RemapClimateHierarchy.mockRejectedValue('The unit is away');
  await findCircuitsToLeave('valve', 'hall')!();
  expect(notices).toHaveBeenCalledOnce();
});

test('without a controller nothing happens at all', async () => {
  // The controller is the only thing taken away: valve, room and circuit are still there, yet
  // there is nothing to leave or delete.
  void entityCache.devices.undefine('controller');
  expect(findCircuitsToLeave('valve', 'hall')).toBeUndefined();
  await deleteHeatingCircuits('valve');
  expect(DeleteHeatingCircuits).not.toHaveBeenCalled();
  expect(notices).not.toHaveBeenCalled();
});

test('a removed valve takes its circuits along, and says so', async () => {
  await deleteHeatingCircuits('valve');
  expect(DeleteHeatingCircuits).toHaveBeenCalledExactlyOnceWith({ heatingControllerInteractions: [rule] });
  expect(notices).toHaveBeenCalledOnce();
});

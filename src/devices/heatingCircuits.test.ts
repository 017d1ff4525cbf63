import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { Device } from '../records/records.ts';
import { deleteHeatingCircuits, remapHeatingCircuits } from './heatingCircuits.ts';

vi.mock('../data/storage/localDatabase.ts');

const { deviceUIds, JLX_INTERACTION } = staticConfig.generalStatic;
const RemapClimateHierarchy = vi.fn();
const DeleteHeatingCircuits = vi.fn();
const notices = vi.fn();
listenTo({ onNewTakeOver: notices }, actions);

function install(id: string, uid: string, config: object = {}): void {
  const [, product, type] = /^(.*)\.(.*)$/.exec(uid)!;
  const device = { id, product, type, version: '1.0', config } as Device;
  entityCache.devices.define(id, device);
}

const rule = {
  id: 'circuit',
  name: JLX_INTERACTION,
  rules: [{ id: 'r', actions: [{ id: 'a', target: '/capability/valve c' }] }],
};

beforeEach(() => {
  for (const hook of [RemapClimateHierarchy, DeleteHeatingCircuits, notices]) hook.mockReset();
  entityCache.devicePluginByDeviceId.define('valve', {
    supportedDevice: { IsHeatingDevice: true, RemapClimateHierarchy, DeleteHeatingCircuits },
  } as never);
  entityCache.scenarios.define('circuit', rule as never);
  void entityCache.capabilityConfigs.set([
    { id: 'valve', capabilityId: 'valve c', device: '/device/valve', type: 'ThermostatActuator', config: {} },
  ]);
  install('valve', deviceUIds.KLN);
  install('other', deviceUIds.KLN);
  install('controller', 'WenraDevices.ORX.JLX8');
  install('room', deviceUIds.VRCC, { underlyingDeviceIds: 'valve' });
});

test('a valve that leaves its room leaves the circuits of that room, one step after the other', async () => {
  const first = Promise.withResolvers<void>();
  RemapClimateHierarchy.mockReturnValueOnce(first.promise);
  const done = remapHeatingCircuits('valve', 'hall');
  expect(notices).toHaveBeenCalledOnce();
  expect(RemapClimateHierarchy.mock.calls).toEqual([
    [{ locationId: 'hall', interaction: rule, deviceId: 'valve' }],
  ]);
  first.resolve();
  await done;
  expect(RemapClimateHierarchy).toHaveBeenLastCalledWith({ locationId: 'hall', excludedDeviceId: 'valve' });
});

test('a room that keeps another valve needs no notice; without a controller nothing happens at all', async () => {
  install('room', deviceUIds.VRCC, { underlyingDeviceIds: 'valve,other' });
  await remapHeatingCircuits('valve', 'hall');
  expect(RemapClimateHierarchy).toHaveBeenCalledTimes(2);
  void entityCache.devices.undefine('controller');
  await remapHeatingCircuits('valve', 'hall');
  await deleteHeatingCircuits('valve');
  expect(RemapClimateHierarchy).toHaveBeenCalledTimes(2);
  expect(DeleteHeatingCircuits).not.toHaveBeenCalled();
  expect(notices).not.toHaveBeenCalled();
});

test('a removed valve takes its circuits along, and says so', async () => {
  await deleteHeatingCircuits('valve');
  expect(DeleteHeatingCircuits).toHaveBeenCalledExactlyOnceWith({ heatingControllerInteractions: [rule] });
  expect(notices).toHaveBeenCalledOnce();
});

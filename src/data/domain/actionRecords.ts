import type { Device, Location } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { newId } from '../../text/uniqueId.ts';
import { getStore } from '../stores/storeRegistry.ts';
import { getShc } from './shcDeviceHelpers.ts';

const toParameters = (values: Record<string, unknown>): ActionDto['params'] =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { type: 'Constant', value }]));

const createAction = (
  type: string,
  namespace: string,
  target: string,
  values?: Record<string, unknown>,
): ActionDto => ({
  id: newId(),
  type,
  namespace,
  target,
  // An action without parameters has no such field; {} is one with an empty map.
  ...(values && { params: toParameters(values) }),
});

/** The cache may just have been emptied, and a tap must not be lost: the store still knows. */
export function cachedShc(): Device {
  const shc = getShc() ?? getStore('shc').state.device;
  if (!shc) throw new Error('Missing SHC device.');
  return shc;
}

/** An action of the central unit itself. Throws while the unit isn't cached. */
export function createShcAction(type: string, values?: Record<string, unknown>): ActionDto {
  const { id, product } = cachedShc();
  return createAction(type, product, `/device/${id}`, values);
}

/** Asks a capability to change one of its states. */
export const postStateRequest = (capabilityId: string, property: string, value: unknown): ActionDto =>
  createAction('SetState', cachedShc().product, `/capability/${capabilityId}`, { [property]: value });

export const prepareRequestForDiscoveryActive = (type: string, productType?: string): ActionDto =>
  createShcAction(type, productType ? { product: `/product/${productType}` } : {});

export const createActivateDeviceDiscoveryRequest = (productType?: string): ActionDto =>
  prepareRequestForDiscoveryActive('ActivateDeviceDiscovery', productType);

export const createDeactivateDeviceDiscoveryRequest = (): ActionDto =>
  prepareRequestForDiscoveryActive('DeactivateDeviceDiscovery');

/** The namespace is the camera's product, not the central unit's. */
export const createSnapshotFromCameraRequest = (capabilityId: string, namespace: string): ActionDto =>
  createAction('TakeSnapshot', namespace, `/capability/${capabilityId}`);

/** The record of a new or changed room. */
export const createDeviceLocationDTO = (room: { id?: string; name: string; type: string }): Location => ({
  id: room.id || newId(),
  config: { name: room.name, type: room.type },
  tags: {},
});

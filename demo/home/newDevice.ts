/*
 * Builds device records and their first states from an entry, a key and the defaults that belong
 * to its uid. Nothing is put into a home here: callers install or offer the record and store the
 * states themselves.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Device, StateMap } from '../../src/records/records.ts';
import type { DeviceEntry } from '../data/household.ts';
import { digitsOf, idOf } from './chance.ts';
import { kindOf } from './deviceKinds.ts';
import { uidOf } from './home.ts';

const { DeviceReadyStates } = generalStatic;

/** A new device that stands nowhere yet, as a unit proposes it. */
export function makeDevice(entry: DeviceEntry, key: string): Device {
  // "Presence.ORX.PresenceDevice.1.0" gives the product Presence.ORX, the type PresenceDevice and
  // the parts 1 and 0, which are joined to "1.0" again below.
  const [maker, family, type = '', ...version] = entry.uid.split('.');
  const kind = kindOf(entry.uid);
  const { typeCategory, type: use } = kind ?? {};
  // Later spreads win: the kind's settings replace the general ones, and the entry's replace both.
  // Id and serial number come from the key alone, so different devices need different keys.
  return {
    id: idOf(`device ${key}`),
    serialNumber: digitsOf(`serial ${key}`, 12),
    product: `${maker}.${family}`,
    type,
    version: version.join('.'),
    manufacturer: kind?.manufacturer ?? 'ORX',
    config: {
      name: entry.name,
      protocolId: kind?.protocolId ?? (maker === 'BLEDevices' ? 'BLE' : 'Zelvio'),
      timeOfDiscovery: '2025-03-08T10:24:11.000Z',
      ...kind?.config,
      ...entry.config,
    },
    tags: { ...(typeCategory && { typeCategory, type: use }), ...entry.tags },
    capabilities: [],
  };
}

export function makeDeviceStates(device: Device, differing: Record<string, unknown> = {}): StateMap {
  const kind = kindOf(uidOf(device));
  const { InclusionState, ConfigurationState, Reachability, BatteryStatus } = DeviceReadyStates;
  // What differs comes last, so a caller can replace any default.
  const values: Record<string, unknown> = {
    [InclusionState.name]: InclusionState.value,
    [ConfigurationState.name]: ConfigurationState.value,
    [Reachability.name]: Reachability.value,
    firmwareVersion: '1.9',
    updateState: 'UpToDate',
    ...(kind?.battery && { [BatteryStatus.name]: 84 }),
    ...differing,
  };
  // 26 hours back, so that nothing seems to have changed within the last day.
  const day = new Date(Date.now() - 26 * 3_600_000).toISOString();
  return Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, { value, lastChanged: day }]),
  );
}

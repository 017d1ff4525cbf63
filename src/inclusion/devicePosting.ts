import { cloneDeep, merge, omit } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { changeRecord } from '../data/domain/changeRecord.ts';
import { addDevice, isHalvexDevice } from '../data/domain/deviceOperations.ts';
import { waitForDeviceState } from '../data/domain/eventWaiters.ts';
import { getFirstIdFromLocationPathArray, getLocationById } from '../data/domain/locationHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { Device } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';

export interface DevicePosting {
  device: Device;
  /** The app did not know the device before. */
  isNew: boolean;
  /** Ends when the unit has confirmed the device, or fails with its refusal. */
  saved: Promise<unknown>;
  /** Only of a device that checks a PIN: whether it was right, as far as anybody knows. Never fails. */
  pinAccepted?: Promise<boolean | undefined>;
}

/** The device that was sent last, and when it may be sent again. */
let last: { id: string; end: Promise<unknown> } | undefined;

async function checkPin(id: string): Promise<boolean | undefined> {
  try {
    const { properties } = await waitForDeviceState(id, staticConfig.generalStatic.LONG_TIMEOUT);
    return properties?.deviceInclusionState !== 'InclusionFailed';
  } catch {
    log.warn(`Device ${id} inclusion state validation timeout reached`);
    return undefined;
  }
}

/** One that is there already knows its capabilities, and what others have set: the device as it was found does not. */
function send(device: Device, isNew: boolean): Promise<unknown> {
  if (isNew) return addDevice(device);
  const chosen = omit(device, ['capabilities']);
  return changeRecord('device', device.id, (stored) => merge(stored, chosen));
}

/** `prepare` may still change the device. */
function start(selected: Device, prepare: () => void): DevicePosting {
  const pinAccepted = isHalvexDevice(selected) ? checkPin(selected.id) : undefined;
  prepare();
  const device = cloneDeep(selected);
  const known = entityCache.devices.get(device.id);
  const isNew = !known?.id;
  // The chosen room may have gone since.
  if (!getLocationById(getFirstIdFromLocationPathArray(device.location))) device.location = known?.location;
  return { device, isNew, saved: send(device, isNew), pinAccepted };
}

/**
 * Sends the device to the central unit. A user who steps back meanwhile may send it again with other settings: the former
 * ones must not arrive last.
 */
export async function sendDevice(selected: Device, prepare: () => void): Promise<DevicePosting> {
  if (last?.id === selected.id) await last.end;
  const posting = start(selected, prepare);
  const saved = posting.saved.catch(() => {});
  // The unit may never confirm a device with a wrong PIN: the right one must not wait for that.
  const judged = posting.pinAccepted?.then((isAccepted) => (isAccepted === false ? undefined : saved));
  last = { id: selected.id, end: Promise.race([saved, judged ?? saved]) };
  return posting;
}

/** Whether the app has the device with all that it can do. */
export function hasArrived({ id }: Device): boolean {
  const device = entityCache.devices.get(id);
  const known = new Set(getAllConfigs(id).map(({ capabilityId }) => capabilityId));
  return (
    Boolean(device?.id) && (device!.capabilities ?? []).every((link) => known.has(getIdFromLinkPath(link)))
  );
}

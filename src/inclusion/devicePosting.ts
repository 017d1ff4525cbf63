import { cloneDeep, isEqual } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { isHalvexDevice, saveChangedDevice, saveDeviceOnServer } from '../data/domain/deviceOperations.ts';
import { getIdFromLinkPath } from '../data/domain/linkHelpers.ts';
import { waitForDeviceState, waitForDeviceUpdated } from '../data/events/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { Device } from '../records/records.ts';

export interface DevicePosting {
  device: Device;
  /** The app did not know the device before. */
  isNew: boolean;
  /** Ends when the unit has confirmed the device, or fails with its refusal. */
  saved: Promise<unknown>;
  /** Only of a device that checks a PIN: whether it was right. Never fails. */
  pinAccepted?: Promise<boolean>;
}

let underWay: DevicePosting | undefined;

async function checkPin(id: string): Promise<boolean> {
  try {
    const { properties } = await waitForDeviceState(id, staticConfig.generalStatic.LONG_TIMEOUT);
    return properties?.deviceInclusionState !== 'InclusionFailed';
  } catch {
    log.warn(`Device ${id} inclusion state validation timeout reached`);
    return true;
  }
}

function send(device: Device, isNew: boolean): Promise<unknown> {
  if (!isNew) return saveChangedDevice(device);
  const updated = waitForDeviceUpdated(device.id);
  return saveDeviceOnServer(device).then(() => updated);
}

/** `prepare` may still change the device. */
function start(selected: Device, prepare: () => void): DevicePosting {
  const pinAccepted = isHalvexDevice(selected) ? checkPin(selected.id) : undefined;
  prepare();
  const device = cloneDeep(selected);
  const isNew = !entityCache.devices.get(device.id)?.id;
  return { device, isNew, saved: send(device, isNew), pinAccepted };
}

/**
 * Sends the device to the central unit. A pause of the phone makes the screen anew, which then finds the posting that is
 * still under way: nothing may be posted twice.
 */
export async function postDeviceOnce(selected: Device, prepare: () => void): Promise<DevicePosting> {
  if (underWay && isEqual(underWay.device, selected)) return underWay;
  // Sent with other settings: those of before must not arrive last.
  if (underWay?.device.id === selected.id) await underWay.saved.catch(() => {});
  const posting = start(selected, prepare);
  underWay = posting;
  const end = () => {
    if (underWay === posting) underWay = undefined;
  };
  posting.saved.then(end, end);
  // The unit may never confirm a device with a wrong PIN: the right one must not wait for that.
  void posting.pinAccepted?.then((isAccepted) => isAccepted || end());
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

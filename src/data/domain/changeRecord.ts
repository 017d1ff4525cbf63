import { cloneDeep, isEqual, isEqualWith, isPrimitive } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Capability, Device, HomeSetup, Location } from '../../records/records.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { replaceLostEvent } from '../events/eventSequencer.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { getHomeSetup, putHomeSetup } from '../transport/accountOperations.ts';
import { Credentials } from '../transport/credentials.ts';
import * as home from '../transport/homeOperations.ts';
import { askStored, assure } from './assure.ts';
import { getCapability, transformCapability, updateCapabilityConfig } from './capabilityHelpers.ts';
import {
  waitForCapabilityUpdated,
  waitForDeviceUpdated,
  waitForHomeSetupConfigChange,
  waitForInteractionUpdated,
} from './eventWaiters.ts';

interface Kind<T> {
  /** `asStored`: without what is still on its way. */
  fetch: (id: string, asStored?: boolean) => Promise<T>;
  find: (id: string) => T | undefined;
  send: (record: T) => Promise<unknown>;
  /** Where the unit may still refuse what the back end has taken. */
  told?: (id: string) => Promise<unknown>;
  keep: (record: T) => void;
}

interface Records {
  device: Device;
  capability: Capability;
  location: Location;
  homeSetup: HomeSetup;
  interaction: InteractionDto;
}

function findCapability(capabilityId: string): Capability | undefined {
  const { device, type, config } = getCapability(capabilityId) ?? {};
  return device && type ? { id: capabilityId, device, type, config: config ?? {} } : undefined;
}

const HOME_SETUP_TIMEOUT = 15_000;

const kinds: { [K in keyof Records]: Kind<Records[K]> } = {
  device: {
    fetch: home.fetchDevice,
    find: (id) => entityCache.devices.get(id),
    send: home.putDevice,
    told: waitForDeviceUpdated,
    keep: (device) => replaceLostEvent({ devices: [device] }),
  },
  capability: {
    fetch: home.fetchCapability,
    find: findCapability,
    send: home.putCapability,
    told: waitForCapabilityUpdated,
    keep: (capability) => updateCapabilityConfig(capability.id, transformCapability(capability)),
  },
  location: {
    fetch: home.fetchLocation,
    find: (id) => entityCache.locations.get(id),
    send: home.putLocation,
    keep: systemActions.changeLocation,
  },
  homeSetup: {
    fetch: getHomeSetup,
    find: () => entityCache.homeSetup.get(),
    send: putHomeSetup,
    told: (id) => waitForHomeSetupConfigChange(id, HOME_SETUP_TIMEOUT),
    keep: systemActions.setSetup,
  },
  interaction: {
    fetch: home.getScenarioById,
    find: (id) => entityCache.scenarios.get(id),
    send: home.putScenario,
    told: (id) => waitForInteractionUpdated(id, staticConfig.generalStatic.MEDIUM_TIMEOUT),
    keep: systemActions.changeInteraction,
  },
};

/** What is sent once, such as a camera's password, is never stored. */
const withoutVolatile = <T extends object>({ volatile: _sentOnce, ...stored }: T & { volatile?: unknown }) =>
  stored as T;

/** Some back ends store a number or a flag as its text. */
export const isSame = (one: unknown, other: unknown): boolean =>
  isEqualWith(one, other, (a, b) =>
    isPrimitive(a) && isPrimitive(b) && typeof a !== typeof b
      ? String(a).toLowerCase() === String(b).toLowerCase()
      : undefined,
  );

/**
 * Changes a record of the home, and hands out what the home has then. `edit` gets a copy of the newest one, perhaps more
 * than once, and changes nothing but what the user has changed. The app's own record follows when the home has it. Fails
 * when the home refuses, the record is gone or somebody else is signed in.
 */
export async function changeRecord<K extends keyof Records>(
  kind: K,
  id: string,
  edit: (copy: Records[K]) => void,
): Promise<Records[K]> {
  const { fetch, find, send, told, keep }: Kind<Records[K]> = kinds[kind];
  const withEdit = (record: Records[K]) => {
    const copy = cloneDeep(record);
    edit(copy);
    return copy;
  };

  const isSignedIn = Credentials.untilSignOut();
  const answer = await askStored(() => fetch(id));
  const newest = answer ? answer.stored : find(id);
  if (!newest || !isSignedIn()) {
    const { entityNotFound } = staticConfig.errorCodes;
    throw { errorcode: entityNotFound, description: `There is no ${kind} ${id} any more` };
  }
  const changed = withEdit(newest);
  if (isEqual(changed, newest)) {
    // Another phone was faster, and its event may have got lost.
    keep(newest);
    return newest;
  }

  let isTaken = false;
  const stored = await assure({
    send: async () => {
      await send(changed);
      isTaken = true;
    },
    told: told?.(id),
    read: () => fetch(id, true),
    isIn: (now) => {
      if (!now) return false;
      const wanted = withEdit(now);
      return isSame(isTaken ? withoutVolatile(wanted) : wanted, now);
    },
  });
  const record = stored ?? withoutVolatile(changed);
  // An event that has confirmed it brought the record, too.
  if (stored || !told) keep(record);
  return record;
}

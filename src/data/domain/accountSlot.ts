import type { AccountSlot } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { Credentials } from '../transport/credentials.ts';
import type { ControllerStatus } from '../transport/homeOperations.ts';

/** The bookkeeping of the signed-in account: what it saw of the home when it last loaded it. */
export const currentSlot = (): Partial<AccountSlot> =>
  entityCache.slots.get()?.[Credentials.accountName] ?? {};

/** As the slot notes it. Some units tell none. */
export const configVersionOf = ({ gateway }: ControllerStatus): number => Number(gateway.configVersion) || 0;

/** Does nothing while nobody is signed in. */
export function changeSlot(change: Partial<AccountSlot>): void {
  const slots = entityCache.slots.get();
  const slot = slots?.[Credentials.accountName];
  if (!slot) return;
  Object.assign(slot, change);
  entityCache.slots.set(slots);
}

/** For an account that is no more. */
export function deleteSlot(accountName: string): void {
  const { [accountName]: _deleted, ...others } = entityCache.slots.get() ?? {};
  entityCache.slots.set(others);
}

export function getUserDataVersion(): number {
  const version: unknown = currentSlot().userDataVersion;
  return typeof version === 'number' ? version : 0;
}

export const setUserDataVersion = (version: number): void => changeSlot({ userDataVersion: version });

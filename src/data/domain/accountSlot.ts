import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { AccountSlot } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { Credentials } from '../transport/credentials.ts';
import type { ControllerStatus } from '../transport/homeOperations.ts';
import type { TokenClaims } from '../transport/tokenClaims.ts';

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

/** The account whose data gives way. Never the one that signs in, even if the phone's clock was put back. */
function leastRecentlySeen(slots: Record<string, AccountSlot>, except: string): string {
  const others = Object.keys(slots).filter((account) => account !== except);
  return others.reduce((oldest, account) => (slots[account]!.seen < slots[oldest]!.seen ? account : oldest));
}

/** Tells whether the phone has seen another account since, or this one never. */
export function noteSignIn({ accountName, serialNumber = '' }: TokenClaims): boolean {
  const slots = { ...entityCache.slots.get() };
  const known = slots[accountName];
  const seen = new Date().toISOString();
  const isDifferent = !known || Object.values(slots).some((slot) => slot.seen > known.seen);
  if (!known) log.info(`Welcome for the first time user ${accountName} !`);
  else if (isDifferent) log.info(`User changed to: ${accountName}`);
  slots[accountName] = known ? { ...known, seen } : { config: -1, serial: serialNumber, seen };
  while (Object.keys(slots).length > staticConfig.generalStatic.maxAccounts) {
    const account = leastRecentlySeen(slots, accountName);
    void entityCache.destroy(account);
    delete slots[account];
  }
  entityCache.slots.set(slots);
  return isDifferent;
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

import { validateEmail } from '../../data/domain/validationHelpers.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { log } from '../../log/log.ts';
import type { User } from '../../records/records.ts';
import { saveUser } from '../../signIn/userHelpers.ts';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { type OwnAccountValues, userWith, valuesOf } from './ownAccount.ts';
import { type Partner, putOptins } from './partnerOptins.ts';

export interface FormValues extends OwnAccountValues {
  /** Consents that the user has changed, by their id. */
  optins: Record<number, boolean>;
}

/** What the user has entered about himself. */
export const tracker = new ChangeTracker<FormValues>({
  firstName: '',
  lastName: '',
  email: '',
  mobileNumber: '',
  selectedCountryCode: '',
  language: '',
  dataChecked: false,
  optins: {},
});

// What was not touched is not judged: it may be older than the rules.
export const isWrongNumber = (): boolean =>
  tracker.isChanged('mobileNumber') && /\D/.test(tracker.getCurrent('mobileNumber'));
export const isWrongEmail = (): boolean =>
  tracker.isChanged('email') && !validateEmail(tracker.getCurrent('email'));

/** Another phone may have changed it. What is entered here stays. */
export function takeRecord(user: User): void {
  const values = valuesOf(user);
  // The picker gives a user without a country that of the home, once.
  values.selectedCountryCode ||= tracker.getDefault('selectedCountryCode');
  tracker.follow({ ...values, optins: tracker.getDefault('optins') });
}

const optinsOf = (partners: readonly Partner[]) => partners.flatMap(({ optins }) => optins ?? []);

/** The server's partners, with the consents that the user has changed meanwhile. */
export function withChangedOptins(loaded: readonly Partner[]): Partner[] {
  const changed = tracker.getCurrent('optins');
  return loaded.map((partner) => ({
    ...partner,
    optins: partner.optins?.map((optin) => ({ ...optin, accepted: changed[optin.id] ?? optin.accepted })),
  }));
}

export function noteOptins(loaded: readonly Partner[], partners: readonly Partner[]): void {
  const before = new Map(optinsOf(loaded).map(({ id, accepted = false }) => [id, accepted]));
  const changed = optinsOf(partners).filter(({ id, accepted = false }) => accepted !== before.get(id));
  tracker.setChange('optins', Object.fromEntries(changed.map(({ id, accepted = false }) => [id, accepted])));
}

/** Whether the server has taken the record. */
export async function saveRecord(user: User): Promise<boolean> {
  const isSameUser = Credentials.untilSignOut();
  const changed = userWith(user, tracker);
  const hasNewAddress = tracker.isChanged('email');
  const { optins: _ownWay, ...saved } = tracker.currentValue;
  if (!(await saveUser(changed)) || !isSameUser()) return false;
  tracker.setDefault(saved);
  systemActions.setUser(changed);
  // Whether it is confirmed only the server knows.
  if (hasNewAddress) systemActions.updateUserInfos();
  return true;
}

/** Whether nothing is left to save of the consents. Others may have been taken back on another phone meanwhile. */
export async function saveOptins(): Promise<boolean> {
  try {
    await putOptins(tracker.getCurrent('optins'));
    return true;
  } catch (error) {
    log.warn('The consents were not saved', error);
    return false;
  }
}

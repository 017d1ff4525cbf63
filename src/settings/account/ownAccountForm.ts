import { validateEmail } from '../../data/domain/validationHelpers.ts';
import type { User } from '../../records/records.ts';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { type OwnAccountValues, saveOwnAccount, valuesOf } from './ownAccount.ts';
import { type Partner, putOptins } from './partnerOptins.ts';

export interface FormValues extends OwnAccountValues {
  /** Consents that the user has changed, by their id. */
  optins: Record<number, boolean>;
}

/** What the user has entered about themselves. */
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
  tracker.setStored(values);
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

/**
 * Fails when record or consents were not saved. The record goes first: a consent must not be in force when the user reads that
 * this has failed, and discards it.
 */
export async function saveForm(): Promise<void> {
  await tracker.send(async ({ optins = {}, ...edits }, stored) => {
    // The country that was only proposed counts once there is a number.
    if ('mobileNumber' in edits) edits.selectedCountryCode = tracker.getCurrent('selectedCountryCode');
    const fields = Object.keys(edits) as (keyof FormValues)[];
    if (fields.length > 0) await saveOwnAccount(edits);
    stored(...fields);
    await putOptins(optins);
  });
  tracker.setStored({ optins: {} });
}

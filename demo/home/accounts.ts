import { generalStatic } from '../../src/config/generalStatic.ts';
import type { User, UserStorageEntry } from '../../src/records/records.ts';
import type { Home } from './home.ts';

export interface Account {
  accountName: string;
  user: User;
  /** The unit of the home this account sees. */
  serialNumber?: string;
  /** "All" for the owner, else the names of a guest's rights, joined by ",". */
  permission?: string;
  /** How the owner calls a guest. */
  friendlyName?: string;
  /** The home around an earlier unit, to be taken over by the next one. */
  storedHome?: Home;
  storage: UserStorageEntry[];
  subscriptions: PushSubscription[];
  /** Data that the account lets the server keep. */
  dataSubscriptions: { type: string; subTypes?: { type: string }[] }[];
  /** Older presence was deleted. */
  presenceSince?: number;
  /** Consents to partners, by their id. */
  optIns: Record<number, boolean>;
}

export interface PushSubscription {
  id: string;
  channel?: string;
  [field: string]: unknown;
}

const guestRights = {
  configure: generalStatic.configureRights.join(','),
  control: generalStatic.controlAndExecuteRights.join(','),
};

const isConfiguring = (rights: string[]) => rights.length > 1 && rights.includes('DeviceFull');
export const isOwner = ({ permission }: Account) => permission === 'All';
export const mayConfigure = (account: Account) =>
  isOwner(account) || isConfiguring(account.permission?.split(',') ?? []);

/** The bits of the access token; the last digit says whether the account may change anything. */
export const permissionBits = (account: Account) =>
  isOwner(account) ? generalStatic.fullOwner : mayConfigure(account) ? '0000FFF7' : '00000F01';

interface Person {
  first: string;
  last: string;
  gender: string;
  /** How the sign-in page introduces the account. */
  about: readonly [english: string, german: string];
  permission?: string;
  /** What their account knows about them. */
  details?: Record<string, unknown>;
}

export const people: Record<string, Person> = {
  'anna.berg': {
    first: 'Anna',
    last: 'Berg',
    gender: 'Female',
    about: ['Owner of the home', 'Eigentümerin des Zuhauses'],
    permission: 'All',
    details: { storeAccountName: 'a.berg', mobileTelephoneNumber: '+4915155510207' },
  },
  'ben.berg': {
    first: 'Ben',
    last: 'Berg',
    gender: 'Male',
    about: ['Guest, may also configure', 'Gast, darf auch einrichten'],
    permission: guestRights.configure,
    details: { isEmailConfirmed: false },
  },
  'clara.voss': {
    first: 'Clara',
    last: 'Voss',
    gender: 'Female',
    about: ['Guest, may switch things', 'Gast, darf schalten'],
    permission: guestRights.control,
    details: { countryCode: 'CA', culture: 'en-GB' },
  },
  'noah.lind': {
    first: 'Noah',
    last: 'Lind',
    gender: 'Male',
    about: ['Has no central unit yet', 'Hat noch keine Zentrale'],
  },
};

/** Friends and neighbours to invite. Nobody signs in as one of them. */
const neighbours = [
  'Emma Wolf',
  'Paul Wolf',
  'Lina Horn',
  'Oskar Horn',
  'Greta Stein',
  'Felix Stein',
  'Ida Roth',
];

export function makeAccount(accountName: string, details: Record<string, unknown> = {}): Account {
  return {
    accountName,
    user: {
      accountName,
      tenantId: 'demo',
      password: '',
      data: {
        emailAddress: `${accountName}@example.com`,
        title: '',
        street: 'Lindenweg',
        number: '7',
        postalCode: '10115',
        location: 'Berlin',
        telephoneNumber: '',
        mobileTelephoneNumber: '',
        culture: 'de-DE',
        countryCode: 'DE',
        newsletterSubscribed: false,
        latestTaCAccepted: true,
        isEmailConfirmed: true,
        partner: '',
        ...details,
      },
    },
    storage: [],
    subscriptions: [],
    dataSubscriptions: [{ type: 'device' }, { type: 'utility' }],
    optIns: { 2: true },
  };
}

export function makeAccounts(serialNumber: string): Map<string, Account> {
  const accounts = new Map<string, Account>();
  for (const [name, { first, last, gender, permission, details }] of Object.entries(people)) {
    const account = makeAccount(name, { firstName: first, lastName: last, gender, ...details });
    if (permission) Object.assign(account, { permission, serialNumber });
    accounts.set(name, account);
  }
  for (const neighbour of neighbours) {
    const name = neighbour.toLowerCase().replace(' ', '.');
    const [firstName, lastName] = neighbour.split(' ');
    accounts.set(name, makeAccount(name, { firstName, lastName }));
  }
  return accounts;
}

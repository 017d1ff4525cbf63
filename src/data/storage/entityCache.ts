import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { LogEntry } from '../../log/logUpload.ts';
import { GlobalValue } from '../../phone/globalValue.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { InsightRecord } from '../../records/insightRecord.ts';
import type { MessageTemplates } from '../../records/messageRecord.ts';
import type { DevicePluginEntry, PluginRecord } from '../../records/pluginRecord.ts';
import type {
  AccountSlot,
  CapabilityConfig,
  CapabilityStateEntry,
  Device,
  Friend,
  Home,
  HomeSetup,
  Location,
  Member,
  PluginMetadata,
  Product,
  RawPlugin,
  Relationship,
  StateMap,
  StateValue,
  User,
  UserStorageEntry,
} from '../../records/records.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import type { TipRecord } from '../../records/tipRecord.ts';
import { chosenLanguage } from '../../text/languageService.ts';
import { Credentials } from '../transport/credentials.ts';
import type { LoginToken } from '../transport/tokenClaims.ts';
import { CryptoValue, type Transform } from './cryptoValue.ts';
import { type CategoryOrder, Homepage, readStoredJson } from './homepage.ts';
import { IndexedArray } from './indexedArray.ts';
import { KeyPartitionTable, type TableEntry } from './keyPartitionTable.ts';
import { LocalDatabase } from './localDatabase.ts';
import { PersistentArray } from './persistentArray.ts';
import { PersistentBlock } from './persistentBlock.ts';
import { PersistentValue } from './persistentValue.ts';
import { ScenarioData } from './scenarioData.ts';
import { VolatileArray } from './volatileArray.ts';
import { VolatileBlock } from './volatileBlock.ts';
import { VolatileValue } from './volatileValue.ts';

/**
 * What the compiler refuses to change. Lists stay as they are, or no record would fit where a plain `Device` is wanted.
 * There it could still be changed: tests freeze the records, too.
 */
type Frozen<T> = T extends unknown[]
  ? T
  : T extends object
    ? { readonly [Key in keyof T]: Frozen<T[Key]> }
    : T;

const asJson: Transform<any> = { to: (value) => JSON.stringify(value), from: (text) => JSON.parse(text) };

/**
 * Kept in the signed-in account's database, loaded when that is opened, in this order. What belongs to a configuration
 * of the central unit comes last: by then the back end may have said that it is outdated.
 */
const persistent = {
  relationships: new PersistentArray<Frozen<Relationship>>('relationships'),
  /** Ids of messages that were read here, while the back end doesn't know it yet. */
  readMessages: new PersistentArray<string>('readMessages'),
  /** The user storage as last loaded or uploaded. */
  userStorage: new PersistentArray<UserStorageEntry>('userStorage'),
  products: new PersistentArray<Frozen<Product>>('products'),
  pluginMetadata: new PersistentValue<PluginMetadata>('pluginMetadata'),
  /** As downloaded, before evaluation. */
  rawPlugins: new PersistentArray<RawPlugin>('rawPlugins'),
  home: new PersistentValue<Frozen<Home>>('home'),
  homeSetup: new PersistentValue<Frozen<HomeSetup>>('homeSetup'),
  homeMembers: new PersistentArray<Frozen<Member>>('homeMembers'),
  locations: new PersistentBlock<Frozen<Location>>('locations'),
  scenarios: new PersistentBlock<Frozen<InteractionDto>>('scenarios'),
  devices: new PersistentBlock<Frozen<Device>>('devices'),
  capabilityConfigs: new PersistentArray<Frozen<CapabilityConfig>>('capabilityConfigs'),
};

/** In memory, and about one account: nothing of it may reach the next one. */
const ofAccount = {
  /** The states of the CAPABILITIES; its records are also found by these two fields at once. */
  deviceStates: new IndexedArray<CapabilityStateEntry, 'id' | 'capabilityId'>('deviceStates', [
    'id',
    'capabilityId',
  ]),
  /** The states of the DEVICES, by device id. */
  deviceConfigs: new VolatileBlock<StateMap>('deviceConfigs'),
  homeStates: new VolatileBlock<StateValue>('homeStates'),
  /** By member id. */
  memberStates: new VolatileBlock<StateMap>('memberStates'),
  scenarioData: new ScenarioData(),
  devicePluginByDeviceId: new VolatileBlock<DevicePluginEntry>('devicePluginByDeviceId'),
  devicePluginByUid: new VolatileBlock<DevicePluginEntry>('devicePluginByUid'),
  messagesTemplate: new VolatileValue<MessageTemplates>('messagesTemplate'),
  /** Additional settings of a plug-in's device settings, by device id. */
  extended: new VolatileBlock<any>('extended'),
};

/** In memory; the stores empty what belongs to an account. */
const inMemory = {
  plugins: new VolatileArray<PluginRecord>('plugins'),
  categories: new VolatileArray<CategoryRecord>('categories'),
  insights: new VolatileArray<InsightRecord>('insights'),
  tips: new VolatileArray<TipRecord>('tips'),
  predefinedScenarios: new VolatileArray<ScenarioTemplate>('predefinedScenarios'),
  user: new VolatileValue<User>('user'),
  friends: new VolatileArray<Friend>('friends'),
  logs: new VolatileArray<LogEntry>('logs', 2000),
  /** What plug-ins share. */
  shared: new VolatileBlock<any>('shared'),
  shcDevices: new VolatileArray<any>('shcDevices'),
  wifiNetworks: new VolatileArray<any>('wifiNetworks'),
};

/** Kept in the phone's secure key store, readable after `unlock`. */
const secure = {
  credentials: new CryptoValue<LoginToken>('credentials', asJson),
  /** The state value of the sign-in under way. */
  antiForgeryToken: new CryptoValue<string>('antiForgeryToken', asJson),
  /** The path to go to after sign-in. */
  pageLeftMemory: new CryptoValue<string>('pageLeftMemory', asJson),
};

/** Kept in local storage for the whole phone. */
const global = {
  /** By account name. */
  slots: new GlobalValue<Record<string, AccountSlot>>('brivola.slots'),
  appVersion: new GlobalValue<string>('brivola.appVersion'),
  appRating: new GlobalValue<{ lastShown?: string }>('brivola.appRating'),
  usage: new GlobalValue<UsageCounters>('brivola.usage'),
  /** Unix seconds. */
  termsLastCheck: new GlobalValue<number>('brivola.termsLastCheck'),
  /** Minutes. */
  utcOffset: new GlobalValue<number>('brivola.utcOffset'),
  /** What the phone's push subscription asks for. */
  notificationInfo: new GlobalValue<string | string[]>('brivola.notificationInfo'),
  language: chosenLanguage,
};

export interface UsageCounters {
  time: number;
  errors: number;
  warnings: number;
  exceptions: number;
}

const storedOrder = (key: string) => readStoredJson<CategoryOrder>(key, 'Category');

/** Late answers may fill containers after the stores were reset: emptied at the end of a use and before the next. */
function forgetAccount(): void {
  for (const container of Object.values(persistent)) container.unload();
  for (const container of Object.values(ofAccount)) container.clear();
  // The defaults name devices and rules of the account.
  entityCache.homepage.clearDefault();
  KeyPartitionTable.clearAll();
}

let opening = Promise.resolve();

/** All data that the app keeps: the entities of the signed-in account and a few values of the phone. */
export const entityCache = {
  ...persistent,
  ...ofAccount,
  ...inMemory,
  ...secure,
  ...global,
  homepage: new Homepage(staticConfig.generalStatic.allCategories, storedOrder),

  /** Makes the secure values readable. Never fails: one that cannot be read counts as none. */
  async unlock(): Promise<void> {
    await Promise.all(
      Object.values(secure).map((value) =>
        value.load().catch((error: unknown) => {
          log.error(`The secure value ${value.key} cannot be loaded`, error);
        }),
      ),
    );
  },

  open(accountName: string): Promise<void> {
    if (accountName !== LocalDatabase.account) forgetAccount();
    opening = LocalDatabase.open(accountName);
    return opening;
  },

  /** Completes when everything that the phone keeps of the account has been read. */
  opened: (): Promise<void> => opening,

  /** For the time of a load. Returns the function that ends it. */
  holdWrites: (): (() => void) => LocalDatabase.holdWrites(),

  /** Ends the use of the account's data; what is stored stays. */
  close(): void {
    forgetAccount();
    LocalDatabase.close();
  },

  /** Empties the caches of the signed-in account, whose database may not be open yet. */
  async clear(): Promise<void> {
    forgetAccount();
    await LocalDatabase.clear(Credentials.accountName);
  },

  /** Deletes what is stored of an account, except its slot. */
  async destroy(accountName: string): Promise<void> {
    try {
      await LocalDatabase.destroy(accountName);
    } catch (error) {
      log.error('The local data of an account cannot be deleted', error);
    }
  },

  /** The changes of the user storage since the last call. */
  pullChanges(): TableEntry[] {
    return KeyPartitionTable.save();
  },
};

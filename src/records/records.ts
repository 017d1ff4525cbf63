/** The records of the back end, as it sends them. Fields that only one place reads are declared there. */

export interface StateValue {
  value: any;
  lastChanged?: string;
}
export type StateMap = Record<string, StateValue>;

/** Of a device or a capability. */
export interface EntityState {
  id: string;
  /** Of a capability, where those of one device are asked for. */
  type?: string;
  state: StateMap;
}

export interface Device {
  id: string;
  serialNumber?: string;
  /** Dotted, such as "WenraDevices.ORX". */
  product: string;
  type: string;
  version: string;
  manufacturer?: string;
  config: { name?: string; underlyingDeviceIds?: string; protocolId?: string; [setting: string]: any };
  tags?: { type?: string; typeCategory?: string; [tag: string]: any };
  /** A link, "/location/{id}". */
  location?: string;
  /** Links, "/capability/{id}". */
  capabilities?: string[];
  /** Sent once, never stored. */
  volatile?: Record<string, unknown>;
}

/** A function of a device, as the back end sends it. */
export interface Capability {
  id: string;
  type: string;
  /** A link, "/device/{id}". */
  device?: string;
  config: {
    name?: string;
    activityLogActive?: boolean;
    underlyingCapabilityIds?: string;
    [setting: string]: any;
  };
}

/** The app's own record of a capability. Its `id` is that of the DEVICE. */
export interface CapabilityConfig {
  id: string;
  capabilityId: string;
  /** A link, "/device/{id}". */
  device: string;
  type: string;
  config: Capability['config'];
}

/** One property of a capability, as the app follows it. */
export interface CapabilityState {
  /** A change to `targetValue` was requested and is not yet confirmed. */
  pending: boolean;
  /** The property's name and its pair. */
  stateEntity: StateMap;
  targetValue?: any;
  /** What was requested before `targetValue` while the state was pending: the home still answers these, too. */
  askedBefore?: unknown[];
  /** The running roll-back timer, while pending. */
  timeout?: ReturnType<typeof setTimeout>;
  /** Only in the copies handed out to screens. */
  capabilityId?: string;
}

/** The states of one capability. Its `id` is that of the DEVICE. */
export interface CapabilityStateEntry {
  id: string;
  capabilityId: string;
  capabilityType?: string;
  state: CapabilityState[];
}

export interface Location {
  id: string;
  config: { name?: string; type?: string };
  tags?: Record<string, string>;
}

export interface Message {
  id: string;
  type: string;
  namespace?: string;
  class?: string;
  read: boolean;
  timestamp: string;
  devices?: string[];
  capabilities?: string[];
  properties?: Record<string, any>;
}

export interface Product {
  type: string;
  version: string;
  provisioned?: boolean | string;
  config?: {
    productKind?: string;
    activated?: boolean | string;
    isExtension?: boolean | string;
    [key: string]: any;
  };
  state?: Record<string, any>;
}

/** In degrees. */
export interface Coordinates {
  lat: number;
  lng: number;
}
export interface Address {
  /** The whole address in one line; the back end doesn't keep it. */
  text: string;
  postCode?: string;
  country?: string;
}

export interface Home {
  id: string;
  config: Record<string, any>;
}
export interface HomeSetup {
  id: string;
  config: Record<string, any>;
}
/** What the user has said about the home. An answer that is missing leaves the stored value; an empty one clears it. */
export interface HomeSetupAnswers {
  geoLocation?: Partial<Coordinates>;
  postCode?: string;
  country?: string;
  householdType?: string;
  /** 5 stands for five or more. */
  numberOfPersons?: number;
  numberOfFloors?: number;
  /** Square metres. */
  livingArea?: number;
}
export interface Member {
  id: string;
  config: { accountName?: string; role?: string; name?: string; presenceDeviceId?: string };
}
export interface User {
  accountName: string;
  tenantId?: string;
  password?: string;
  data?: Record<string, any>;
}
export interface Friend {
  accountName: string;
  config: { name?: string; permission?: string };
}
export interface Relationship {
  id?: string;
  accountName?: string;
  serialNumber?: string;
  config?: { permission?: string; name?: string; [setting: string]: any };
  [key: string]: any;
}
export interface UserStorageEntry {
  partition: string;
  key: string;
  value: string;
  modifiedTime?: string;
  /** Only in the phone's own copy: the back end doesn't have it yet. */
  changed?: boolean;
}

/** A plug-in as the resource server delivers it. */
export interface RawPlugin {
  id: string;
  version: string;
  type: string;
  content: string;
  signature?: string;
  author?: string;
}

/** What every failed REST call and every failed event wait rejects with. */
export interface ErrorRecord {
  errorcode: number;
  /** Of the answer: servers that stand in between know no codes. */
  status?: number;
  description?: string;
  data?: any;
  messages?: string[];
  code?: number;
  /** Sends the same call again; the code counts as one of its earlier failures. */
  retry?: (code: number) => Promise<any>;
}

/** What a phone notes about one account across runs. */
export interface AccountSlot {
  /** The unit's configuration version last seen; -1 in a new slot. */
  config: number;
  /** Of its central unit when it last loaded the home. */
  serial: string;
  /** When the account last signed in, ISO time. */
  seen: string;
  userDataVersion?: number;
  productHash?: string;
  pluginMetadataHash?: string;
  shcFullVersion?: string;
  shcType?: string;
  pushSubscriptionFilters?: string;
  /** The app itself has sent the unit away: before that time nobody needs to look after it. */
  unitBackBy?: number;
  /** When the unit last gave up an update, by its own clock. */
  updateGivenUp?: string;
  /** A new driver works only after the unit's next restart. */
  isRestartDue?: boolean;
}

/** By plug-in id. Only the first of the versions counts. */
export type PluginMetadata = Record<
  string,
  {
    type: string;
    versions: Record<
      string,
      {
        dependencies?: { device?: Record<string, unknown>; product?: Record<string, unknown> };
        banned_shc?: string[];
      }
    >;
  }
>;

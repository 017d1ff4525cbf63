import { generalStatic } from '../config/generalStatic.ts';
import type {
  Capability,
  Device,
  EntityState,
  Friend,
  Home,
  HomeSetup,
  Location,
  Member,
  Message,
  PluginMetadata,
  Product,
  RawPlugin,
  Relationship,
  StateMap,
  StateValue,
  User,
  UserStorageEntry,
} from './records.ts';
import type {
  ActionDto,
  ConstraintDto,
  EquationPart,
  InteractionDto,
  RecordTags,
  RuleDto,
  TriggerDto,
} from './ruleRecords.ts';

const { CategoryTag, DescriptionTag, TEMPLATE_ID } = generalStatic;

/**
 * The back end hands on what others have written: another app, a plug-in, a guest with a script. So each record passes
 * here when it arrives, and is trusted after. A member of a wrong type is left out, and so is an entry of a list that is
 * of no use: it harms its own record alone. Members that no shape names stay as they come.
 */
export type Reader<T> = (value: unknown) => T | undefined;

/** How often something was left out, or read as what it wasn't. */
let repairs = 0;

/** Without it a list has one entry less. */
const isKept = <T>(entry: T): entry is NonNullable<T> => {
  if (entry !== undefined && entry !== null) return true;
  repairs++;
  return false;
};

/** A number is its own text. Null stays: some records say so that they have none. */
export const text = (value: unknown): string | undefined => {
  if (typeof value === 'number') {
    repairs++;
    return String(value);
  }
  return typeof value === 'string' || value === null ? (value as string) : undefined;
};

/** Marks that turn the direction of writing would garble the sentence around the name. */
export const name: Reader<string> = (value) => {
  const known = text(value);
  return known && known.replace(/[\u202A-\u202E\u2066-\u2069]/g, '');
};

/** All times are in UTC, but some come without the "Z" and would be read in the phone's zone. */
export const time: Reader<string> = (value) =>
  (typeof value === 'string' && /T[\d:.]+$/.test(value) ? `${value}Z` : value) as string;

/** Some write "false" for false. */
export const flag: Reader<boolean> = (value) => {
  const known = String(value).toLowerCase();
  return known === 'true' || (known === 'false' ? false : undefined);
};

export const list =
  <T>(read: Reader<T>): Reader<T[]> =>
  (value) => {
    if (!Array.isArray(value)) return undefined;
    // As a rule nothing changes, and a home has thousands of entries.
    let hasGaps = false;
    for (let index = 0; index < value.length; index++) {
      const entry = read(value[index]);
      if (entry !== value[index] && !Reflect.set(value, index, entry)) return list(read)([...value]);
      hasGaps ||= entry === undefined || entry === null;
    }
    return hasGaps ? value.filter(isKept) : value;
  };

/** What JSON has as an object. */
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Each list needs its reader: whoever looks through one that isn't any would fail. */
type Shape<T> = { [Member in keyof T]?: Reader<T[Member]> } & {
  [
    Member in keyof T as unknown extends T[Member]
      ? never
      : NonNullable<T[Member]> extends readonly unknown[]
        ? Member
        : never
  ]-?: Reader<T[Member]>;
};

/**
 * Changes the members where they stand. What refuses that goes on as a copy: a bundler makes a module of a plug-in's JSON
 * file. Without one of the `needed` ones the record is of no use.
 */
export const record = <T extends object>(
  shape: Shape<NoInfer<T>>,
  ...needed: (keyof T & string)[]
): Reader<T> => {
  const members = Object.entries(shape) as [member: string, read: Reader<unknown>][];
  const readMembers: Reader<T> = (value) => {
    if (!isRecord(value)) return undefined;
    for (const [member, read] of members) {
      const given = value[member];
      const known = read(given);
      // There are thousands, and each change of a record costs time.
      if (known === given) continue;
      if (known === undefined && given !== null) repairs++;
      const isChanged =
        known === undefined ? Reflect.deleteProperty(value, member) : Reflect.set(value, member, known);
      if (!isChanged) return readMembers({ ...value });
    }
    return needed.some((member) => value[member] === undefined || value[member] === null)
      ? undefined
      : (value as T);
  };
  return readMembers;
};

/**
 * Values by names of their own. They change in a copy: of one file with all languages, a bundler may make a module that
 * has the whole file a second time, as its `default`.
 */
export const map =
  <T>(read: Reader<T>): Reader<Record<string, T>> =>
  (value) => {
    if (!isRecord(value)) return undefined;
    let known = value;
    for (const key in value) {
      const entry = read(value[key]);
      const isToStay = isKept(entry);
      if (isToStay && entry === value[key]) continue;
      if (known === value) known = { ...value };
      if (isToStay) known[key] = entry;
      else delete known[key];
    }
    return known as Record<string, T>;
  };

/** Its members are judged where they are used. */
export const object: <T extends object>(value: unknown) => T | undefined = record<any>({});

const orEmpty =
  <T extends object>(read: Reader<T>): Reader<T> =>
  (value) =>
    read(value) ?? ({} as T);

// The home

const deviceConfig = record<Device['config']>({
  name,
  underlyingDeviceIds: text,
  protocolId: text,
});
/** Much is filed by the ids of devices in plain objects, and these have members such as "constructor" from the start. */
const deviceId: Reader<string> = (value) => {
  const id = text(value);
  return id && id in {} ? undefined : id;
};
export const readDevice = record<Device>(
  {
    id: deviceId,
    serialNumber: text,
    product: text,
    type: text,
    version: text,
    manufacturer: text,
    config: orEmpty(deviceConfig),
    tags: record({ type: text, typeCategory: text }),
    location: text,
    capabilities: list(text),
  },
  'id',
);

const capabilityConfig = record<Capability['config']>({ name, underlyingCapabilityIds: text });
export const readCapability = record<Capability>(
  { id: text, type: text, device: text, config: orEmpty(capabilityConfig) },
  'id',
);

export const readLocation = record<Location>(
  { id: text, config: record<Location['config']>({ name, type: text }), tags: object },
  'id',
);

const memberConfig = record<Member['config']>({
  accountName: text,
  role: text,
  name,
  presenceDeviceId: text,
});
export const readMember = record<Member>({ id: text, config: orEmpty(memberConfig) }, 'id');
export const readHome = record<Home>({ id: text, config: orEmpty(object) });
export const readHomeSetup = record<HomeSetup>({ id: text, config: orEmpty(object) });

export const readMessage = record<Message>({
  id: text,
  type: text,
  namespace: text,
  read: flag,
  timestamp: time,
  devices: list(text),
  capabilities: list(text),
  properties: object,
});

export const readStates: Reader<StateMap> = map(record<StateValue>({ lastChanged: time }));
export const readEntityState = record<EntityState>({ id: text, state: orEmpty(readStates) }, 'id');

// Rules. Their operands, which stand in each other, are read where they are understood

const operand = record<EquationPart>({
  params: (value) => operands(value) ?? (value as EquationPart['params']),
});
const operands: Reader<Record<string, EquationPart>> = map(operand);
const constraint = record<ConstraintDto>({ type: text, params: operands, tags: object });
const trigger = record<TriggerDto>({
  type: text,
  source: text,
  eventType: text,
  conditions: list(constraint),
  properties: object,
  tags: object,
});
const ruleAction = record<ActionDto>({ type: text, target: text, params: operands, tags: object });
const rule = record<RuleDto>({
  id: text,
  triggers: list(trigger),
  constraints: list(constraint),
  actions: list(ruleAction),
  tags: object,
});
const interactionTags = record<RecordTags>({
  [DescriptionTag]: text,
  [CategoryTag]: text,
  [TEMPLATE_ID]: text,
});
export const readInteraction = record<InteractionDto>(
  {
    id: text,
    name: (value) => name(value) ?? '',
    tags: interactionTags,
    rules: (value) => list(rule)(value) ?? [],
  },
  'id',
);

export const readHash = record<{ hash: string }>({ hash: text });

// Products, plug-ins and the account

export const readProduct = record<Product>(
  { type: text, version: text, config: object, state: object },
  'type',
);
export const readPlugin = record<RawPlugin>(
  { id: text, version: text, type: text, content: text },
  'id',
  'version',
  'type',
  'content',
);
type PluginVersions = PluginMetadata[string]['versions'];
export const readPluginMetadata: Reader<PluginMetadata> = map(
  record<PluginMetadata[string]>({
    type: text,
    versions: map(record<PluginVersions[string]>({ dependencies: object, banned_shc: list(text) })),
  }),
);
export const readStorageEntry = record<UserStorageEntry>(
  { partition: text, key: text, value: text },
  'partition',
  'key',
  'value',
);
const rights = record<Friend['config']>({ name, permission: text });
export const readRelationship = record<Relationship>({ config: rights });
export const readFriend = record<Friend>({ accountName: text, config: orEmpty(rights) }, 'accountName');

export const readUser = record<User>({ accountName: text, data: object });

// Answers

const repaired = new WeakSet<object>();

/** Whether the answer was used as it came. What was not is to be asked for again, though nothing new is told of it. */
export const isWhole = (answer: object): boolean => !repaired.has(answer);

/**
 * What is no record at all fails the request: taken for an empty one, it would delete what is known. Nothing, though, is
 * an answer.
 */
export const answerOf =
  <T extends object>(read: Reader<T>) =>
  (answer: unknown): T => {
    if (answer === null || answer === undefined) return answer as unknown as T;
    const before = repairs;
    const known = read(answer);
    if (known === undefined) throw new TypeError('The answer cannot be read');
    if (repairs > before) repaired.add(known);
    return known;
  };

export const answersOf = <T extends object>(read: Reader<T>) => answerOf(list(read));

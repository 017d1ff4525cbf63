import { deviceVocabulary } from '../../src/config/deviceVocabulary.ts';
import { shellVocabulary } from '../../src/config/shellVocabulary.ts';
import type {
  Capability,
  Device,
  Home as HomeRecord,
  HomeSetup,
  Location,
  Member,
  Message,
  Product,
  StateMap,
} from '../../src/records/records.ts';
import type { InteractionDto } from '../../src/records/ruleRecords.ts';
import { germanTexts } from '../data/germanTexts.ts';
import { Refusal } from '../server/answers.ts';
import type { Schedule } from '../server/schedule.ts';
import { kindOf, sameStates } from './deviceKinds.ts';
import { type HomeEvent, HomeEvents } from './homeEvents.ts';
import { type Change, lastChange, type Signal, steady } from './signals.ts';
import type { UnitKind } from './unitKinds.ts';

const { internalStateId, internalStates } = deviceVocabulary;
const { SHC_CONFIG } = shellVocabulary;

export const uidOf = ({ product, type, version }: Device) => `${product}.${type}.${version}`;
export const idOfLink = (link: string) => link.slice(link.lastIndexOf('/') + 1);

/** Entities of one kind, in their order, and what the configuration events call them. */
const lists = {
  devices: 'device',
  capabilities: 'capability',
  locations: 'location',
  interactions: 'interaction',
} as const;
type ListName = keyof typeof lists;

export interface ConfigurationChange {
  devices?: Device[];
  capabilities?: Capability[];
  locations?: Location[];
  interactions?: InteractionDto[];
  home?: HomeRecord;
  homeSetups?: HomeSetup[];
  homeMembers?: Member[];
  deleted?: string[];
}

export function findIn<T>(map: Map<string, T>, id: string, what: string): T {
  const found = map.get(id);
  if (!found) throw new Refusal('entityNotFound', `There is no ${what} ${id}`);
  return found;
}

/** Something that a capability or a device tells. */
export interface ThingEvent {
  type: string;
  source: string;
  properties: Record<string, unknown>;
}

/** The course of one state: made up from when its device was found until it came here, then what really happened. */
interface Track {
  signal: Signal;
  found: number;
  since: number;
  changes: Change[];
  /** Sensors follow their signal; this is its value at the last look. */
  last?: { value: unknown };
}

/** One home: its records, the states of its things, and the events that tell its apps what happened. */
export class Home {
  readonly serialNumber: string;
  readonly unit: UnitKind;
  readonly schedule: Schedule;
  readonly events = new HomeEvents();

  configVersion = 1;
  connected = true;
  /** Its rooms and devices come from a classic unit, and the software update that ends the move is still to come. */
  hasMoved = false;
  /** Up, but unable to serve states yet. */
  answering = true;

  readonly devices = new Map<string, Device>();
  readonly capabilities = new Map<string, Capability>();
  readonly locations = new Map<string, Location>();
  readonly interactions = new Map<string, InteractionDto>();
  readonly messages = new Map<string, Message>();
  /** The accounts that a message is for, by its id, if it isn't for all. In lower case. */
  readonly recipients = new Map<string, readonly string[]>();
  readonly products = new Map<string, Product>();
  readonly members = new Map<string, Member>();
  readonly memberStates = new Map<string, StateMap>();
  readonly deviceStates = new Map<string, StateMap>();
  readonly capabilityStates = new Map<string, StateMap>();
  home: HomeRecord = { id: '', config: {} };
  homeSetup: HomeSetup = { id: '', config: {} };
  homeState: StateMap = {};

  /** Devices that wait to be found, as the unit proposes them. */
  readonly undiscovered: Device[] = [];
  discoveryFailure: string | undefined;
  /** The next device or rule set gets this refusal. */
  refusal: { entityType: string; errorCode: string; errorParameters?: unknown[] } | undefined;

  /** Older data was deleted. */
  readonly keptSince = { activities: 0, meters: 0, presence: 0 };

  readonly #tracks = new Map<string, Track>();
  readonly #listeners: ((event: ThingEvent) => void)[] = [];
  readonly #clocks: ((from: number, to: number) => void)[] = [];
  #lastLook = Date.now();

  constructor(serialNumber: string, unit: UnitKind, schedule: Schedule) {
    this.serialNumber = serialNumber;
    this.unit = unit;
    this.schedule = schedule;
  }

  get unitDevice(): Device {
    const unit = [...this.devices.values()].find(({ type }) => type === this.unit.type);
    if (!unit) throw new Refusal('entityNotFound', 'The unit is gone');
    return unit;
  }

  /**
   * Adds a device with its capabilities and their present states; raises nothing. The climate control of a room measures
   * what one of its thermostats does.
   */
  install(device: Device, now = Date.now(), measuring = device.id): Capability[] {
    const kind = kindOf(uidOf(device));
    const isPresence = device.tags?.[internalStateId] === internalStates.homeAway;
    const found = Date.parse(device.config.timeOfDiscovery) || 0;
    const capabilities = (kind?.capabilities ?? []).map((capability, index): Capability => {
      const id = idOfLink(device.capabilities?.[index] ?? '') || `${device.id.slice(0, -2)}c${index}`;
      const owner = capability.isCommon ? (device.location ?? measuring) : `${measuring}/${index}`;
      const states: StateMap = {};
      for (const [name, makeSignal] of Object.entries(capability.states)) {
        // Whoever sets up a home is in it.
        const signal = (isPresence ? steady(true) : makeSignal)(`${owner}/${sameStates[name] ?? name}`);
        const value = signal.at(this.schedule.beginsAt ?? now);
        const last = capability.senses ? { value } : undefined;
        this.#tracks.set(`${id}/${name}`, { signal, found, since: now, changes: [], last });
        states[name] = { value, lastChanged: new Date(lastChange(signal, now)).toISOString() };
      }
      this.capabilityStates.set(id, states);
      return {
        id,
        type: capability.type,
        device: `/device/${device.id}`,
        config: { name: capability.type, activityLogActive: true, ...capability.config },
      };
    });
    for (const capability of capabilities) this.capabilities.set(capability.id, capability);
    const links = capabilities.map(({ id }) => `/capability/${id}`);
    this.devices.set(device.id, { ...device, capabilities: links });
    return capabilities;
  }

  /** What a state was worth in that time, oldest first. */
  history(capabilityId: string, name: string, from: number, to: number): Change[] {
    const track = this.#tracks.get(`${capabilityId}/${name}`);
    if (!track) return [];
    const { signal, found, since, changes } = track;
    const before = from < since ? signal.changes(Math.max(from, found), Math.min(to, since)) : [];
    return [...before, ...changes.filter(({ time }) => time >= from && time <= to)];
  }

  /** Removes what the links name; a device takes its capabilities along. */
  remove(list: ListName, id: string): void {
    const gone = findIn<unknown>(this[list], id, lists[list]);
    const deleted = [`/${lists[list]}/${id}`];
    if (list === 'devices') {
      for (const link of (gone as Device).capabilities ?? []) {
        deleted.push(link);
        this.capabilities.delete(idOfLink(link));
        this.capabilityStates.delete(idOfLink(link));
      }
      this.deviceStates.delete(id);
    }
    this[list].delete(id);
    this.configure({ deleted });
  }

  /** A write happened: the version goes up and everybody hears of it. */
  configure(change: ConfigurationChange, properties?: Record<string, unknown>): void {
    this.configVersion++;
    const unit = this.unitDevice;
    const states = this.deviceStates.get(unit.id);
    if (states?.configVersion) {
      states.configVersion = { value: this.configVersion, lastChanged: new Date().toISOString() };
    }
    this.events.send({
      type: 'ConfigurationChanged',
      source: `/device/${unit.id}`,
      data: { configVersion: this.configVersion, ...change },
      ...(properties && { properties }),
    });
  }

  /** New values of a capability or device: stored, told to the rules and sent to the apps. */
  report(source: string, changes: Record<string, unknown>): void {
    const states = this.#statesOf(source);
    const properties = { ...changes };
    for (const [name, other] of Object.entries(sameStates)) {
      if (states?.[name] && (name in changes || other in changes))
        properties[name] = properties[other] = changes[other] ?? changes[name];
    }
    const now = Date.now();
    const timestamp = new Date(now).toISOString();
    if (states) {
      const id = idOfLink(source);
      const isRecorded = this.#isRecorded(id);
      for (const [name, value] of Object.entries(properties)) {
        states[name] = { value, lastChanged: timestamp };
        if (isRecorded) this.#tracks.get(`${id}/${name}`)?.changes.push({ time: now, value });
      }
    }
    this.#tell({ type: 'StateChanged', source, properties }, timestamp);
  }

  /** The owner can switch it off for all, and for each device. */
  #isRecorded(capabilityId: string): boolean {
    const { activityLogEnabled } = this.unitDevice.config;
    const { activityLogActive } = this.capabilities.get(capabilityId)?.config ?? {};
    return activityLogEnabled !== false && activityLogActive !== false;
  }

  #tell(event: ThingEvent, timestamp = new Date().toISOString()): void {
    this.events.send({ ...event, timestamp });
    for (const listener of this.#listeners) listener(event);
  }

  /** By hand: each state goes to the capability that has it. */
  operate(device: string, states: Record<string, unknown>): void {
    const found = this.deviceNamed(device);
    const sources = [`/device/${found.id}`, ...(found.capabilities ?? [])];
    for (const [name, value] of Object.entries(states)) {
      const source = sources.findLast((link) => this.#statesOf(link)?.[name]);
      if (!source) throw new Refusal('invalidParameter', `${device} has no state ${name}`);
      this.report(source, { [name]: value });
    }
  }

  /** Somebody presses a button of a wall switch or a remote control. */
  press(device: string, index: number): void {
    const source = this.deviceNamed(device).capabilities?.[0];
    if (source) this.#tell({ type: 'ButtonPressed', source, properties: { index } });
  }

  /** By its id or its name, the English one in any language. */
  deviceNamed(name: string): Device {
    const names = [name, germanTexts[name]];
    const found = [...this.devices.values()].find(
      ({ id, config }) => id === name || names.includes(config.name!),
    );
    if (!found) throw new Refusal('entityNotFound', `There is no device ${name}`);
    return found;
  }

  #statesOf(source: string): StateMap | undefined {
    const [, kind, id = ''] = source.split('/');
    return (kind === 'capability' ? this.capabilityStates : this.deviceStates).get(id);
  }

  onEvent(listener: (event: ThingEvent) => void): void {
    this.#listeners.push(listener);
  }

  /** Rules wait for what happens: this home begins with some windows open, and they hear of them. */
  tellOpenWindows(): void {
    for (const [id, { isOpen }] of this.capabilityStates) {
      const event = { type: 'StateChanged', source: `/capability/${id}`, properties: { isOpen: true } };
      if (isOpen?.value) for (const listener of this.#listeners) listener(event);
    }
  }

  /** Called now and then with the time that has gone by. */
  onClock(listener: (from: number, to: number) => void): void {
    this.#clocks.push(listener);
  }

  /** Sensors follow their signals: what changed since the last look is reported. */
  drift(now = Date.now()): void {
    for (const clock of this.#clocks) clock(this.#lastLook, now);
    this.#lastLook = now;
    if (!this.connected) return;
    for (const [id, states] of this.capabilityStates) {
      const properties: Record<string, unknown> = {};
      for (const name of Object.keys(states)) {
        const track = this.#tracks.get(`${id}/${name}`);
        if (!track?.last) continue;
        const value = track.signal.at(now);
        // Compared with the signal itself: what somebody operated stays until the next change.
        if (value !== track.last.value) properties[name] = track.last.value = value;
      }
      if (Object.keys(properties).length > 0) this.report(`/capability/${id}`, properties);
    }
  }

  endMove(): void {
    this.hasMoved = false;
    const states = this.deviceStates.get(this.unitDevice.id)!;
    states.deviceConfigurationState = {
      value: SHC_CONFIG.MIGRATED,
      lastChanged: new Date().toISOString(),
    };
  }

  setConnected(connected: boolean, announce = true): void {
    this.connected = connected;
    if (announce) this.announceConnection();
  }

  announceConnection(): void {
    this.events.send({
      type: 'ControllerConnectivityChanged',
      properties: { serialNumber: this.serialNumber, isConnected: this.connected },
    });
  }

  addMessage(message: Message, accounts: readonly string[] = []): void {
    this.messages.set(message.id, message);
    const event = { type: 'MessageCreated', data: message };
    if (accounts.length === 0) return this.events.send(event);
    const names = accounts.map((name) => name.toLowerCase());
    this.recipients.set(message.id, names);
    this.events.sendTo(names, event);
  }

  messagesFor(accountName: string): Message[] {
    const name = accountName.toLowerCase();
    return [...this.messages.values()].filter(({ id }) => this.recipients.get(id)?.includes(name) ?? true);
  }

  send(event: HomeEvent): void {
    this.events.send(event);
  }
}

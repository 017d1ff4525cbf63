/*
 * Plays a phone's Bluetooth in memory: scanning, connections, and the writes that send a unit into
 * a Wi-Fi network. The units found and the outcome of joining come from the demo server;
 * everything else lives in the module's state, which the returned adapter shares with the switches
 * at the end. A connection goes from connect through disconnect or loss to reconnect or close. To
 * hear how joining went, the app subscribes, writes the network's data and then writes to CONNECT.
 */
import { setupVocabulary } from '../../src/config/setupVocabulary.ts';
import type { BluetoothFailure, BluetoothLowEnergy, ScanResult } from '../../src/phone/phone.ts';
import { wifiNetworks } from '../home/wifiNetworks.ts';
import { notes } from './notes.ts';

const { BLUETOOTH } = setupVocabulary;

/**
 * Switching the adapter off blocks scans and connections. The permission and the location switch
 * are just reported; no method here refuses its work because of them.
 */
const phoneState = {
  isEnabled: true,
  isLocationEnabled: true,
  hasPermission: true,
};

/**
 * There is one listener for the adapter: a second initialize replaces the first one's.
 */
let adapterListener: ((state: { isEnabled: boolean }) => void) | undefined;
let scan: ReturnType<typeof setInterval> | undefined;

interface Connection {
  isConnected: boolean;
  isDiscovered: boolean;
  statusListener?: (answer: { value?: string }) => void;
  /** What was written since the unit left its last network. */
  written: Record<string, string>;
}
/** By address. Closed ones are gone. */
const connections = new Map<string, Connection>();

/**
 * Throws a plain object with a code, not an Error. The type `never` lets it stand on the right of
 * `??`.
 */
const fail = (error: BluetoothFailure['error'], message: string): never => {
  throw { error, message } satisfies BluetoothFailure;
};

function checkAdapter(): void {
  if (!phoneState.isEnabled) fail('enable', 'Bluetooth is off');
}

/**
 * The order of checks decides the error: an adapter that is off hides an unknown address, and only
 * a known one can count as lost.
 */
function connectionTo(address: string): Connection {
  checkAdapter();
  const connection = connections.get(address);
  // The `return` is for the compiler: a bare call of this constant, which has no type annotation
  // of its own, would not narrow `connection` below.
  if (!connection) return fail('neverConnected', 'There was no connection');
  if (!connection.isConnected) return fail('service', 'The connection is lost');
  return connection;
}

/**
 * Cuts the common start and end off a UUID. A middle of "0103" then gives networkIn 103 - 101 = 2,
 * the third network.
 */
const middleOf = (uuid: string) => uuid.slice(BLUETOOTH.UUID_PREFIX.length, -BLUETOOTH.UUID.length);
/** The slots are "0101" to "0120". */
const networkIn = (characteristic: string) => wifiNetworks[Number(middleOf(characteristic)) - 101];
/**
 * Takes bytes from 0 to 255; btoa throws on characters beyond that.
 */
const encode = (bytes: number[]) => btoa(String.fromCharCode(...bytes));
/**
 * atob yields one character per byte, so the bytes are decoded as UTF-8 afterwards; otherwise
 * letters such as "ü" would fall apart.
 */
const decode = (value: string) =>
  new TextDecoder().decode(Uint8Array.from(atob(value), (character) => character.charCodeAt(0)));

/** Units at home and next door, and things that only look like one. */
async function findAround(): Promise<{ address: string; name: string }[]> {
  // If the server refuses, the two fixed devices are still found.
  const answer = await fetch('/local/hotspots');
  const units: string[] = answer.ok ? await answer.json() : [];
  return [
    { address: '5C:11:0A:00:00:01', name: 'Headphones' },
    { address: '5C:11:0A:00:00:02', name: `${BLUETOOTH.SH_HOTSPOT_NAME} 1234567890123456789` },
    ...units.map((number) => ({ address: number, name: `${BLUETOOTH.SH_HOTSPOT_NAME} ${number}` })),
  ];
}

const tellStatus = (connection: Connection, status: number) =>
  connection.statusListener?.({ value: encode([0, status]) });

/**
 * Takes the network's data before it waits, so later writes don't change the request. The outcome
 * is told 1.5 seconds after the server's answer, to whoever is subscribed by then, or to nobody.
 */
async function joinWifi(address: string, connection: Connection): Promise<void> {
  const { SSID, PASSWORD, SUBSCRIBE_STATUS } = BLUETOOTH;
  const { [SSID]: ssid, [PASSWORD]: password } = connection.written;
  const answer = await fetch(`/local/hotspots/${address}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ssid, password }),
  });
  const { isJoined } = await answer.json();
  setTimeout(
    () => tellStatus(connection, isJoined ? SUBSCRIBE_STATUS.SUCCESS : SUBSCRIBE_STATUS.FAILED),
    1500,
  );
}

/** What a slot tells about its network, by kind. */
const factsOf = ({ name, security, signal }: (typeof wifiNetworks)[number]): Record<string, number[]> => ({
  2: name,
  4: [signal],
  5: Array.from(security, (character) => character.charCodeAt(0)),
});

/** Bluetooth as a phone has it, with the set-up hotspots of the demo's units around. */
export const bluetooth = (platform: string): BluetoothLowEnergy => ({
  isInitialized: async () => adapterListener !== undefined,
  async initialize(changed) {
    // The listener hears the present state at once, and later just changes of it.
    adapterListener = changed;
    changed({ isEnabled: phoneState.isEnabled });
  },
  isEnabled: async () => phoneState.isEnabled,
  hasPermission: async () => phoneState.hasPermission,
  requestPermission: async () => (phoneState.hasPermission = true),
  isLocationEnabled: async () => phoneState.isLocationEnabled,

  async startScan(found) {
    checkAdapter();
    // A scan has to be stopped before the next one starts. The first results come after a second,
    // and the same devices are reported again every second.
    if (scan) fail('startScan', 'A scan is running');
    const look = async () => {
      for (const { address, name } of await findAround()) {
        // One kind of phone parses what it hears, the other one does not.
        const result: ScanResult =
          platform === 'iOS'
            ? { address, name: null, advertisement: { localName: name } }
            : { address, name, advertisement: btoa(name) };
        // The scan may have ended while the server was asked, or by the callback itself; after
        // that no result may come.
        if (scan) found(result);
      }
    };
    scan = setInterval(() => void look(), 1000);
  },
  async stopScan() {
    // Switching Bluetooth off has already ended the scan, so stopping it afterwards fails, too.
    if (!scan) fail('stopScan', 'No scan is running');
    clearInterval(scan);
    scan = undefined;
  },
  isScanning: async () => scan !== undefined,

  async connect(address) {
    checkAdapter();
    // A lost or disconnected address counts as well: it needs reconnect, or close before a new
    // connect.
    if (connections.has(address)) fail('connect', 'There was a connection already');
    connections.set(address, { isConnected: true, isDiscovered: false, written: {} });
    return { address };
  },
  async reconnect(address) {
    checkAdapter();
    const connection = connections.get(address) ?? fail('neverConnected', 'There was no connection');
    if (connection.isConnected) fail('isNotDisconnected', 'The connection stands');
    // What was written stays, but services have to be discovered and the status subscribed again.
    // Without the reset a listener left by disconnect would make the next subscribe fail.
    Object.assign(connection, { isConnected: true, isDiscovered: false, statusListener: undefined });
    return { address };
  },
  async isConnected(address) {
    // Doesn't use connectionTo, which throws for a lost connection where this has to answer false.
    return (connections.get(address) ?? fail('neverConnected', 'There was no connection')).isConnected;
  },
  isDiscovered: async (address) => connectionTo(address).isDiscovered,
  async discover(address) {
    connectionTo(address).isDiscovered = true;
  },

  async read({ address, characteristic }) {
    connectionTo(address);
    // Tells whether the slot holds a network; its facts come from readDescriptor.
    if (!networkIn(characteristic)) fail('read', 'Nothing there');
    return { characteristic, value: '' };
  },
  async readDescriptor({ address, characteristic, descriptor }) {
    connectionTo(address);
    // The second character of the descriptor's middle picks the fact: 4 gives the signal. Other
    // kinds give no bytes. The slot must hold a network, which read checks.
    return { value: encode(factsOf(networkIn(characteristic)!)[middleOf(descriptor)[1]!] ?? []) };
  },
  async write({ address, characteristic, value }) {
    const connection = connectionTo(address);
    const middle = middleOf(characteristic);
    notes.bluetooth.push({ address, characteristic: middle, value: decode(value) });
    // Values for other characteristics are kept under their middle. On CONNECT a single byte 1
    // starts joining, which is not awaited since its outcome goes to the status listener; another
    // value forgets what was written.
    if (middle !== BLUETOOTH.CONNECT) connection.written[middle] = decode(value);
    else if (atob(value) === '\u0001') void joinWifi(address, connection);
    else connection.written = {};
  },
  async subscribe({ address }, changed) {
    const connection = connectionTo(address);
    if (connection.statusListener) fail('subscribe', 'There is a subscription already');
    connection.statusListener = changed;
    // The first call carries no value: it confirms the subscription, and statuses follow later.
    changed({});
  },
  async unsubscribe({ address }) {
    const connection = connectionTo(address);
    if (!connection.statusListener) fail('unsubscribe', 'There is no subscription');
    delete connection.statusListener;
  },
  async disconnect(address) {
    // The entry stays for reconnect until close removes it.
    connectionTo(address).isConnected = false;
  },
  async close(address) {
    if (!connections.delete(address)) fail('neverConnected', 'There was no connection');
  },
});

export function loseConnections(): void {
  for (const connection of connections.values()) {
    // Entries stay, so isConnected answers false instead of failing, and reconnect works.
    connection.isConnected = false;
    delete connection.statusListener;
  }
}

export function setBluetooth(change: Partial<typeof phoneState>): void {
  const { isEnabled } = phoneState;
  Object.assign(phoneState, change);
  // A change of permission or location alone tells the listener nothing.
  if (phoneState.isEnabled === isEnabled) return;
  // Connections and scan end before the listener hears of it, so whatever it asks then gets the
  // final state.
  if (!phoneState.isEnabled) {
    loseConnections();
    clearInterval(scan);
    scan = undefined;
  }
  adapterListener?.({ isEnabled: phoneState.isEnabled });
}

/**
 * The native services of the phone, as the wrapper around the web view offers them. Its script "/phone.js" sets
 * `nativePhone`. Any service may be missing.
 *
 * Once `device` is filled, the wrapper raises "deviceready" on the document, also each time the page has begun anew. That
 * script may do so at once, but no earlier one: the page would miss it. Later come "pause" and "resume".
 *
 * The wrapper hands a link to the app, such as "brivola://holiday", to the page's function `handleOpenURL`. If the link
 * starts the app, it first waits for "DOMContentLoaded".
 *
 * On iPhones the wrapper leaves the web view's swipe back from the edge off: where the Navigation API is missing, the
 * app cannot hold a step back.
 */
export interface Phone {
  /** Filled when "deviceready" comes. */
  readonly device: DeviceInformation;
  readonly splashScreen?: { hide(): void };
  readonly screenOrientation?: { unlock(): void };
  readonly accessibility?: { usePreferredTextZoom(apply: boolean): void };
  readonly inAppBrowser?: InAppBrowser;
  readonly secureStore?: SecureKeyValueStore;
  readonly push?: { init(options: PushOptions, handlers: PushHandlers): PushService };
  readonly storagePermission?: { check(): Promise<PermissionAnswer>; request(): Promise<PermissionAnswer> };
  readonly files?: FileSystem;
  readonly gallery?: { save(path: string): Promise<void> };
  readonly nativeSettings?: { open(page: PhoneSettingsPage): Promise<void> };
  readonly geolocationPlugin?: { getLocation(): Promise<NativeLocation> };
  /**
   * The app then calls `fetch` for addresses of those that were found, such as "http://192.168.1.20/status". A web view
   * refuses plain HTTP: so the wrapper replaces `window.fetch` by one that lets the phone itself ask all addresses with
   * "http:".
   */
  readonly serviceDiscovery?: { search(serviceType: string): Promise<DiscoveryAnswer[]> };
  readonly bluetooth?: BluetoothLowEnergy;
  readonly espTouch?: EspTouch;
}

export interface DeviceInformation {
  uuid: string;
  model: string;
  serial: string;
  version: string;
  /** "Android" or "iOS". An iPad says "iOS", too: any other text counts as "Android". */
  platform: string;
  manufacturer: string;
  /** Name and version of the wrapper itself. */
  bridgeName: string;
  bridgeVersion: string;
  /** What the owner calls the phone. */
  name: string;
}

export interface InAppBrowser {
  /**
   * "_blank" opens inside the app, "_system" in the phone's own browser.
   *
   * A window in the app keeps no cookies once it is closed. By them the sign-in server would know who was there last, and
   * let the next user into that home without a password.
   *
   * The app keeps running behind this window, which it hides when there is an alarm. "pause" comes only when both leave the
   * screen: a paused app hears of no alarm.
   */
  open(address: string, target: '_blank' | '_system', options?: string): InAppBrowserWindow;
}

export type InAppBrowserEventType = 'loadstart' | 'loadstop' | 'loaderror' | 'exit';

export interface InAppBrowserEvent {
  type: InAppBrowserEventType;
  url?: string;
  code?: number;
  message?: string;
}

export interface InAppBrowserWindow {
  addEventListener(type: InAppBrowserEventType, listener: (event: InAppBrowserEvent) => void): void;
  show(): void;
  hide(): void;
  close(): void;
}

export interface SecureKeyValueStore {
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface PushOptions {
  /** For iPhones, too. */
  android: { senderID: string };
}

export interface PushNotification {
  message: string;
  [key: string]: unknown;
}

export interface PushHandlers {
  /**
   * May come late, and again whenever the id changes. The id is a token of the service "GCM" for the given `senderID`. An
   * iPhone needs one, too: with its own token it gets no notifications.
   */
  registration(data: { registrationId: string }): void;
  /** The one that was tapped to start the app may come before `init` has returned. */
  notification(data: PushNotification): void;
}

export interface PushService {
  /** Tells the phone that a notification has been dealt with. */
  finish(): void;
}

export interface PermissionAnswer {
  hasPermission: boolean;
}

export interface FileSystem {
  /** Ends with "/": the app appends the name of a file. */
  readonly cacheDirectory: string;
  /** Rejects when there is no such folder. */
  resolveFolder(address: string): Promise<Folder>;
}

export interface Folder {
  /** Opens the file, made when missing. */
  getFile(name: string): Promise<NativeFile>;
  /** Opens the folder, made when missing. */
  getFolder(name: string): Promise<Folder>;
}

export interface NativeFile {
  createWriter(): Promise<FileWriter>;
}

/** Writes from the start of the file; what lies behind the written part stays. */
export interface FileWriter {
  truncate(length: number): Promise<void>;
  write(data: Blob): Promise<void>;
}

export type PhoneSettingsPage = 'settings' | 'location' | 'wifi' | 'bluetooth';

export interface NativeLocation {
  latitude: number;
  longitude: number;
  altitude: number | null;
  accuracy: number;
  heading: number | null;
  velocity: number | null;
  altitudeAccuracy: number | null;
  timestamp: number;
}

/** What `getLocation` rejects with: 1 denied, 2 unavailable, 3 time-out. */
export interface NativeLocationError {
  code: number;
  message: string;
}

export interface DiscoveryAnswer {
  LOCATION: string;
  [header: string]: unknown;
}

/** Nine texts, in the order in which the native service takes them. */
export type EspTouchNetwork = [
  networkName: string,
  isNetworkNameBase64: string,
  accessPoint: string,
  isAccessPointBase64: string,
  phoneAddress: string,
  password: string,
  isPasswordBase64: string,
  isHidden: string,
  deviceCount: string,
];

export interface EspTouch {
  /** Calls back once for each device that joined. */
  start(
    network: EspTouchNetwork,
    found: (device: { bssid: string; ip: string }) => void,
    failed?: (error: unknown) => void,
  ): void;
  stop(): Promise<void>;
}

/** What every operation of Bluetooth rejects with. "enable" means that Bluetooth is switched off. */
export interface BluetoothFailure {
  error: 'enable' | 'service' | 'connect' | 'neverConnected' | (string & {});
  message: string;
}

export interface ScanResult {
  address: string;
  name: string | null;
  /** Raw encoded data, or a record where the phone parses it. */
  advertisement: string | { localName?: string };
}

export interface CharacteristicPlace {
  address: string;
  service: string;
  characteristic: string;
}

/** Values travel as base64. */
export interface BluetoothLowEnergy {
  isInitialized(): Promise<boolean>;
  /** Tells at once whether Bluetooth is on, and after each switching. A new listener takes the place of the former. */
  initialize(changed: (state: { isEnabled: boolean }) => void): Promise<void>;
  isEnabled(): Promise<boolean>;
  hasPermission(): Promise<boolean>;
  requestPermission(): Promise<boolean>;
  isLocationEnabled(): Promise<boolean>;
  startScan(found: (result: ScanResult) => void): Promise<void>;
  stopScan(): Promise<void>;
  isScanning(): Promise<boolean>;
  connect(address: string): Promise<{ address: string }>;
  reconnect(address: string): Promise<{ address: string }>;
  isConnected(address: string): Promise<boolean>;
  isDiscovered(address: string): Promise<boolean>;
  /** Always asks anew, past the phone's cache. */
  discover(address: string): Promise<void>;
  read(place: CharacteristicPlace): Promise<{ characteristic: string; value: string }>;
  readDescriptor(place: CharacteristicPlace & { descriptor: string }): Promise<{ value: string }>;
  write(place: CharacteristicPlace & { value: string }): Promise<void>;
  /** Resolves when the subscription stands. The first answer confirms it, too, and has no value. */
  subscribe(place: CharacteristicPlace, changed: (answer: { value?: string }) => void): Promise<void>;
  unsubscribe(place: CharacteristicPlace): Promise<void>;
  disconnect(address: string): Promise<void>;
  close(address: string): Promise<void>;
}

declare global {
  // oxlint-disable-next-line no-var
  var nativePhone: Phone | undefined;
}

const unknownDevice: DeviceInformation = {
  uuid: '',
  model: '',
  serial: '',
  version: '',
  platform: '',
  manufacturer: '',
  bridgeName: '',
  bridgeVersion: '',
  name: '',
};

/** Read at every use: services and device information may arrive late. */
export const phone = (): Phone => globalThis.nativePhone ?? { device: unknownDevice };

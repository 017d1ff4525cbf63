// A phone for the desktop browser. The index page loads it as a classic script, before the app.
import type { DeviceInformation, NativeLocation, Phone } from '../../src/phone/phone.ts';
import { bluetooth, loseConnections, setBluetooth } from './bluetooth.ts';
import { espTouch } from './espTouch.ts';
import { files, gallery } from './fileSystem.ts';
import { currentWindow, inAppBrowser } from './inAppBrowser.ts';
import { joinLocalNetwork, pressUnitButton, serviceDiscovery } from './localNetwork.ts';
import { notes } from './notes.ts';
import { createPush, notify, reportRegistration } from './push.ts';
import { type ServiceName, type Troubles, troubledPhone, troubles, wait } from './troubles.ts';

interface PhoneStart extends Partial<Troubles> {
  platform?: 'Android' | 'iOS';
}

/** What survives a restart of the phone's app. */
const stored = (name: string) => `demoPhone.${name}`;

function getUuid(): string {
  const known = localStorage.getItem(stored('uuid'));
  if (known) return known;
  const uuid = Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  );
  localStorage.setItem(stored('uuid'), uuid.join(''));
  return uuid.join('');
}

const secureStore = {
  get: async (key: string) => localStorage.getItem(stored(`secure.${key}`)) ?? undefined,
  set: async (key: string, value: string) => localStorage.setItem(stored(`secure.${key}`), value),
  remove: async (key: string) => localStorage.removeItem(stored(`secure.${key}`)),
};

let mayStore = false;
const storagePermission = {
  check: async () => ({ hasPermission: mayStore }),
  request: async () => ({ hasPermission: (mayStore = true) }),
};

const getLocation = async (): Promise<NativeLocation> => ({
  latitude: 52.5163,
  longitude: 13.3777,
  altitude: 34,
  accuracy: 12,
  heading: null,
  velocity: null,
  altitudeAccuracy: null,
  timestamp: Date.now(),
});

/** A page under test sets this before all scripts; people add "?platform=iOS&bluetooth=off" to the address. */
const start: PhoneStart = (window as { demoPhoneStart?: PhoneStart }).demoPhoneStart ?? {};
const asked = new URLSearchParams(location.search);
const platform = start.platform ?? (asked.get('platform') === 'iOS' ? 'iOS' : 'Android');
if (asked.get('bluetooth') === 'off') setBluetooth({ isEnabled: false });
Object.assign(troubles.slow, start.slow);
Object.assign(troubles.fail, start.fail);
troubles.missing.push(...(start.missing ?? []));

const uuid = getUuid();
const device: DeviceInformation = {
  uuid: '',
  model: '',
  serial: '',
  version: '',
  platform,
  manufacturer: '',
  bridgeName: '',
  bridgeVersion: '',
  name: '',
};

window.nativePhone = troubledPhone({
  device,
  splashScreen: { hide: () => void (notes.splashHidden = true) },
  screenOrientation: { unlock: () => {} },
  accessibility: { usePreferredTextZoom: () => {} },
  inAppBrowser,
  secureStore,
  push: createPush(uuid),
  storagePermission,
  files,
  gallery,
  nativeSettings: { open: async (page) => void notes.settings.push(page) },
  geolocationPlugin: { getLocation },
  serviceDiscovery,
  bluetooth: bluetooth(platform),
  espTouch,
} satisfies Phone);

joinLocalNetwork();

const raise = (event: 'deviceready' | 'pause' | 'resume') => document.dispatchEvent(new Event(event));

async function becomeReady(): Promise<void> {
  await wait(troubles.slow.device);
  Object.assign(device, {
    uuid,
    model: 'Demo phone',
    serial: uuid.slice(0, 8),
    version: '16',
    manufacturer: 'Brivola',
    bridgeName: 'demo-phone',
    bridgeVersion: '1.0.0',
    name: 'My demo phone',
  } satisfies Partial<DeviceInformation>);
  raise('deviceready');
}
// By then the app's own script, which the page loads after this one, has run.
if (document.readyState === 'loading')
  document.addEventListener('DOMContentLoaded', () => void becomeReady());
else setTimeout(() => void becomeReady());

const demoPhone = {
  notes,
  pause: () => void raise('pause'),
  resume: () => void raise('resume'),
  /** As when a link to the app's own scheme is tapped somewhere on the phone. */
  openUrl: (address: string) => (window as any).handleOpenURL(address),
  backButton: () => (currentWindow() ? currentWindow()!.close() : history.back()),
  pressUnitButton,
  /** Switches Bluetooth, location services and the permission to scan. */
  bluetooth: setBluetooth,
  /** As when the phone is carried out of the house. */
  loseBluetooth: loseConnections,
  push: notify,
  registration: reportRegistration,
  /** The in-app browser meets a network error, or the user closes it. */
  browser: ({ error, exit }: { error?: number; exit?: boolean }) => {
    if (error !== undefined) currentWindow()?.fail(error);
    if (exit) currentWindow()?.close();
  },
  /** `Infinity` never answers; 0 ends it. */
  slow: (service: ServiceName, milliseconds: number) => void (troubles.slow[service] = milliseconds),
  /** Without an error the service works again. */
  fail: (service: ServiceName, error?: unknown) => {
    if (error === undefined) delete troubles.fail[service];
    else troubles.fail[service] = error;
  },
  missing: (...services: ServiceName[]) => void (troubles.missing = services),
};

export type DemoPhone = typeof demoPhone;

declare global {
  interface Window {
    demoPhone: DemoPhone;
  }
}
window.demoPhone = demoPhone;

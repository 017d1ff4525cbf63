import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions, usageMetricsActions } from '../data/stores/actionSets.ts';
import { log } from '../log/log.ts';
import { appReady } from '../phone/appReadyEvent.ts';
// Counts from the first moment on: the store is made with the bridge.
import '../data/usage/usageMetricsStore.ts';
import { type PhoneIdentity, setCurrentPhone } from '../phone/currentPhone.ts';
import { servePositions } from '../phone/geolocation.ts';
import { openSettings } from '../phone/nativeSettings.ts';
import { phone } from '../phone/phone.ts';
import { platformSetup } from '../phone/platformSetupHook.ts';
import { languageService } from '../text/languageService.ts';
import { openInApp } from './inAppBrowserFlows.ts';

declare global {
  /** Set by "index.html" when "deviceready" comes. */
  // oxlint-disable-next-line no-var
  var isPhoneReady: boolean | undefined;
}

/** This phone. One record for the whole run, empty until "deviceready". */
export const device: PhoneIdentity = setCurrentPhone({ id: '', model: '', serial: '', version: '' });

/** Opens outside the app, or in the in-app browser. */
export function open(url: string | undefined, inApp = false): void {
  const address = url?.trim();
  if (!address) return;
  if (inApp) openInApp(address, 'location=no');
  else phone().inAppBrowser?.open(address, '_system', 'location=no');
}

const system = {
  login: () => Promise.resolve(),
  logout: () => Promise.resolve(),
  openSettings: () => openSettings('settings'),
  openLocation: () => openSettings('location'),
  openWifi: () => openSettings('wifi'),
  openBluetooth: () => openSettings('bluetooth'),
};

export function withMobileCapabilities<C extends object>(capabilities: C): C & { system: typeof system } {
  return Object.assign(capabilities, { system });
}

type Transform = (phone: PhoneIdentity) => PhoneIdentity;

function identifyPhone(transform?: Transform): void {
  const { uuid: id, model, serial, version } = phone().device;
  Object.assign(device, { id, model, serial, version });
  if (transform) Object.assign(device, transform(device));
}

function followLifeCycle(): void {
  document.addEventListener('pause', () => {
    log.info('App paused');
    systemActions.pause(true);
  });
  document.addEventListener('resume', () => {
    log.info('App resumed');
    systemActions.resume(false);
  });
}

function openWindowsInApp(): void {
  const { inAppBrowser } = phone();
  if (!inAppBrowser) return;
  window.open = (address, target, options) => {
    if (target === '_system') inAppBrowser.open(String(address ?? ''), target, options);
    else openInApp(String(address ?? ''), options);
    return null;
  };
}

/** `callback` is the platform's own step. */
export function setup(callback: () => void, transform?: Transform): void {
  const steps: (() => void)[] = [
    () => identifyPhone(transform),
    () => phone().splashScreen?.hide(),
    () => usageMetricsActions.enable(),
    () => window.addEventListener('error', () => usageMetricsActions.recordException()),
    followLifeCycle,
    openWindowsInApp,
    servePositions,
    // Also tells the page: the landing screen comes before the store that does so.
    () => languageService.setLanguage(languageService.getCurrentLanguage()),
    callback,
  ];

  const onDeviceReady = async () => {
    for (const step of steps) {
      try {
        step();
      } catch (error) {
        // A phone without one of its services still starts the app.
        log.error('A step of the phone set-up failed', error);
      }
    }
    try {
      await entityCache.unlock();
    } catch (error) {
      log.error('The secure values cannot be read', error);
    }
    platformSetup();
    appReady();
  };
  // Later, as an event would: the modules after this one have yet to run.
  if (globalThis.isPhoneReady) setTimeout(() => void onDeviceReady());
  else document.addEventListener('deviceready', () => void onDeviceReady(), { once: true });
}

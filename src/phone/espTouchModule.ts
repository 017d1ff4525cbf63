import { type EspTouchNetwork, phone } from './phone.ts';

type Callback = (answer?: unknown) => void;
const nobody: Callback = () => {};

const missing = new Error('The phone cannot hand Wi-Fi credentials to devices');

/** Hands on to the phone and logs nothing: one of the values is the Wi-Fi password. */
export const espTouchModule = {
  start(
    apSsid: string,
    isApSsidBase64: unknown,
    apBssid: string,
    isApBssidBase64: unknown,
    apLocalIP: string,
    apPassword: string,
    isApPasswordBase64: unknown,
    isSsidHiddenStr: unknown,
    taskResultCountStr: unknown,
    success = nobody,
    failure = nobody,
  ): void {
    const { espTouch } = phone();
    if (!espTouch) return failure(missing);
    const network = [
      apSsid,
      isApSsidBase64,
      apBssid,
      isApBssidBase64,
      apLocalIP,
      apPassword,
      isApPasswordBase64,
      isSsidHiddenStr,
      taskResultCountStr,
    ].map(String) as EspTouchNetwork;
    espTouch.start(network, (device) => success(device), failure);
  },

  stop(success = nobody, failure = nobody): void {
    const { espTouch } = phone();
    if (espTouch) espTouch.stop().then(success, failure);
    else failure(missing);
  },
};

declare global {
  // oxlint-disable-next-line no-var
  var bridgeModules: Record<string, unknown> | undefined;
}

/** Plug-ins find it by its id in the global record of the phone's modules. */
export function provideEspTouch(): void {
  globalThis.bridgeModules = {
    ...globalThis.bridgeModules,
    'zelvio-plugin-esptouchx.esptouch': espTouchModule,
  };
}

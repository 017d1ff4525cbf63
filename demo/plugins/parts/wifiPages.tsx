/*
 * Brings a Wi-Fi device into the user's network in two steps. NetworkPage puts the name and the
 * password into the custom content store; WifiPinPage then takes the PIN, and sendNetwork fetches
 * the device's key with it, enciphers the password and starts the native module. The pages share
 * nothing but that store, so NetworkPage has to come first.
 */
import { useEffect, useState } from 'react';
import type { InclusionPageProps } from '../../../src/records/componentProps.ts';
import { aesLibrary, components, core, shared } from './host.ts';
import { PinField, Step } from './inclusionPages.tsx';
import type { Words } from './wording.ts';

const { InputField, PendingOverlay } = components;
/**
 * The text comes back in the user's language, which is why the overlay and the network field are
 * told not to localise it again.
 */
const say = (tag: string): string => core.localize(tag);
const entries = () => shared.getCustomContentStore();

/** A Wi-Fi device has to learn first which network it belongs to. */
export function NetworkPage({ navigateToNextPage }: InclusionPageProps) {
  const [network, setNetwork] = useState('');
  const [password, setPassword] = useState('');
  const goOn = () => {
    // Stored before the page changes, because the next one reads it from there.
    entries().setCustomContentData({ network, password });
    navigateToNextPage();
  };
  return (
    <Step text="NetworkText" isReady={Boolean(network && password)} onContinue={goOn}>
      <InputField
        labelHtml={say('Network')}
        inputValue={network}
        maximumLength={32}
        ignoreLocalization
        isExact
        onChange={({ value }) => setNetwork(value)}
      />
      <InputField
        labelHtml={say('Password')}
        inputValue={password}
        maximumLength={63}
        isPasswordInput
        onChange={({ value }) => setPassword(value)}
      />
    </Step>
  );
}

/**
 * btoa takes characters up to code 255, so one character for each byte fits.
 */
const toBase64 = (bytes: Iterable<number>): string => btoa(String.fromCharCode(...bytes));

/** Only the device with this key can read it. */
function encipher(text: string, key: string): string {
  // GCM needs a new nonce for each message under the same key: a repeated one would reveal how two
  // texts differ.
  const nonce = crypto.getRandomValues(new Uint8Array(12));
  // atob gives a string with one character per byte, while the cipher wants the bytes themselves.
  const keyBytes = Uint8Array.from(atob(key), (character) => character.charCodeAt(0));
  const sealed = aesLibrary.gcm(keyBytes, nonce).encrypt(new TextEncoder().encode(text));
  // The nonce is not secret and goes in front: the receiver needs those first 12 bytes to decipher
  // the rest.
  return toBase64([...nonce, ...sealed]);
}

/** Nothing hears the phone but devices that wait for a network. */
const espTouch = () => (globalThis.bridgeModules as any)['zelvio-plugin-esptouchx.esptouch'];

/**
 * Rejects when the PIN is refused as well as when the native module reports a failure, so the
 * caller has one place for both.
 */
async function sendNetwork(pin: string): Promise<void> {
  const { network, password } = entries().getCustomContentData();
  const { key } = await shared.sharedDeviceOperations().validateESPTouchPin(pin);
  const accessPoint = ['00:00:00:00:00:00', false, '192.168.1.9'];
  const secret = [encipher(password, key), true];
  // The native module answers through two callbacks, which are the promise's own resolve and
  // reject.
  await new Promise((found, failed) =>
    espTouch().start(network, false, ...accessPoint, ...secret, false, 1, found, failed),
  );
  // Reached only after success. A failed try leaves the entries in place, so the user can correct
  // the PIN without typing the network again.
  entries().setCustomContentData({});
}

export function WifiPinPage({ navigateToNextPage }: InclusionPageProps) {
  const [pin, setPin] = useState('');
  // Goes from 'open' to 'sending' and, on an error, to 'failed', where Continue sends again.
  const [state, setState] = useState<'open' | 'sending' | 'failed'>('open');
  // A phone that is put away stops it; back in the app it begins again.
  useEffect(() => {
    // The effect does the sending, not the button, so that React can stop it through the cleanup.
    if (state !== 'sending') return undefined;
    sendNetwork(pin).then(
      () => navigateToNextPage(),
      () => setState('failed'),
    );
    // Runs when the page goes away and whenever a dependency changes, after a failure too. A new
    // navigateToNextPage function during sending would therefore stop the run and start another.
    return () => espTouch().stop();
  }, [state, pin, navigateToNextPage]);
  return (
    <Step text="WifiPinText" isReady={pin.length === 8} onContinue={() => setState('sending')}>
      <PinField length={8} pin={pin} onChange={setPin} />
      {state === 'failed' && <p role="alert">{say('WifiFailed')}</p>}
      <PendingOverlay
        showOverlay={state === 'sending'}
        pendingText={say('WifiSending')}
        dontUseLocalisation
      />
    </Step>
  );
}

/**
 * Step gets NetworkText and WifiPinText as tags, so they are looked up by these keys; renaming one
 * here means renaming it in the pages.
 */
export const wifiWords: Words = {
  Pin: ['PIN', 'PIN'],
  Continue: ['Continue', 'Weiter'],
  Network: ['Name of your Wi-Fi', 'Name Ihres WLANs'],
  Password: ['Its password', 'Das Passwort dazu'],
  NetworkText: [
    'The plug joins your Wi-Fi. It understands networks with 2.4 GHz.',
    'Der Stecker kommt in Ihr WLAN. Er versteht Netze mit 2,4 GHz.',
  ],
  WifiPinText: [
    'There are eight digits on the back of the plug. In the demo home any will do.',
    'Auf der Rückseite des Steckers stehen acht Ziffern. Im Demo-Zuhause gehen alle.',
  ],
  WifiSending: ['The plug joins your Wi-Fi …', 'Der Stecker kommt in Ihr WLAN …'],
  WifiFailed: [
    'The plug could not join. Is the PIN right, and is the plug in its socket?',
    'Der Stecker ist nicht ins WLAN gekommen. Stimmt die PIN, und steckt er in der Steckdose?',
  ],
};

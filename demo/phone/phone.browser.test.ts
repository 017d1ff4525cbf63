/*
 * Tests the demo phone through the app's own modules, so both sides of the bridge are checked
 * together. The phone is loaded once, and its notes and troubles are shared by the tests. So some
 * of them look at the last entry or empty a list first, while others compare a whole list and rely
 * on no earlier test having added to it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listenTo } from '../../src/data/stores/actionSet.ts';
import { systemActions } from '../../src/data/stores/actionSets.ts';
import { Credentials } from '../../src/data/transport/credentials.ts';
import { log } from '../../src/log/log.ts';
import { downloadToDevice } from '../../src/phone/fileDownloads.ts';
import { getCurrentPosition, PositionError } from '../../src/phone/geolocation.ts';
import { openSettings } from '../../src/phone/nativeSettings.ts';
import type { InAppBrowserEvent } from '../../src/phone/phone.ts';
import { autoPostingPage } from '../../src/signIn/autoPostingPage.ts';
import { device, open } from '../../src/signIn/mobileBridge.ts';
import { platformAdapter } from '../../src/signIn/platformAdapter.ts';

const order: string[] = [];
// Set up before the phone loads: the two callbacks have to be waiting when it reports ready.
platformAdapter.setup();
Credentials.ready(() => order.push('first'));
Credentials.ready(() => order.push('second'));
// A static import would be hoisted above the lines before it and start the phone too early.
await import('./phone.ts');
const { notes } = window.demoPhone;

beforeEach(() => {
  // Keeps the output quiet, and lets a test ask what was logged.
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
});
afterEach(() => {
  // Without arguments no service is missing any more. Failures are not reset here: they last until
  // a test takes them back.
  window.demoPhone.missing();
  window.demoPhone.browser({ exit: true });
});

test('the phone gets ready: identity, services, and then all that waited', async () => {
  // The phone becomes ready on a later task, hence the polling.
  await expect.poll(() => order).toEqual(['first', 'second']);
  // Eight random bytes, two hexadecimal digits each, make the 16 characters.
  expect(device).toMatchObject({ id: expect.stringMatching(/^[0-9a-f]{16}$/), model: 'Demo phone' });
  expect(platformAdapter.device).toBe(device);
  expect(notes.splashHidden).toBe(true);
  expect(document.documentElement.className).toContain('android mobile');
  // Once all is ready a callback runs within the call, so the next line needs no waiting.
  Credentials.ready(() => order.push('at once'));
  expect(order.at(-1)).toBe('at once');
});

test('pauses and resumes of the phone reach the app', () => {
  const heard: unknown[] = [];
  listenTo(
    { onPause: (flag: boolean) => heard.push(flag), onResume: (flag: boolean) => heard.push(flag) },
    systemActions,
  );
  window.demoPhone.pause();
  window.demoPhone.resume();
  // Both handlers push their flag into one list, which shows the order as well: true from the
  // pause, false from the resume.
  expect(heard).toEqual([true, false]);
});

test('links open outside, or inside on demand; blank ones nowhere', () => {
  // Emptied in place, because the phone goes on writing to this same array.
  notes.opened.length = 0;
  open('  ');
  open(undefined);
  open(' https://a.example/ ');
  open('/images/logo.svg', true);
  // The app sends plain window.open calls to the in-app browser, too.
  window.open('/images/logo.svg');
  expect(notes.opened).toEqual([
    { address: 'https://a.example/', target: '_system' },
    { address: '/images/logo.svg', target: '_blank' },
    { address: '/images/logo.svg', target: '_blank' },
  ]);
});

/**
 * A blob address has the origin of the test page, so the tests and the in-app browser may look
 * into the frame.
 */
const pageWith = (content: string) => URL.createObjectURL(new Blob([content], { type: 'text/html' }));

function browse(address: string) {
  const events: InAppBrowserEvent[] = [];
  // The window reports its first event from a timer, so listeners added right after opening miss
  // nothing.
  const browser = window.nativePhone!.inAppBrowser!.open(address, '_blank', 'location=no');
  for (const type of ['loadstart', 'loadstop', 'loaderror', 'exit'] as const) {
    browser.addEventListener(type, (event) => events.push(event));
  }
  const reached = (url: string) => expect.poll(() => events.at(-1)).toEqual({ type: 'loadstop', url });
  return { browser, events, reached };
}

/**
 * While one page leads to the next, the dialog holds two frames; the class marks the one in use.
 */
const currentPage = () =>
  document.querySelector<HTMLIFrameElement>('.demo_browser iframe.current')!.contentDocument!;

test('the in-app browser reports each page and leaves no trace in the history of the app', async () => {
  const entries = history.length;
  const last = `${location.origin}/images/logo.svg?answer=1`;
  // A form sent by GET replaces the query of its action with its fields. The action therefore goes
  // without one, and the button supplies "answer=1".
  const second = pageWith(
    `<form action="${last.split('?')[0]}"><button name="answer" value="1">Go</button></form>`,
  );
  const first = pageWith(`<a href="${second}"><b>Next</b></a>`);
  const { browser, events, reached } = browse(first);
  await reached(first);
  // The click lands on the element inside the link, so the browser has to search upwards for the
  // address.
  currentPage().querySelector('b')!.click();
  await reached(second);
  currentPage().querySelector('button')!.click();
  await reached(last);
  expect(events.map(({ type }) => type)).toEqual([
    'loadstart',
    'loadstop',
    'loadstart',
    'loadstop',
    'loadstart',
    'loadstop',
  ]);
  // Each page was the first one of a new frame, which adds no entry. Three pages in one frame
  // would have made the history longer.
  expect(history.length).toBe(entries);
  browser.close();
  // The dialog goes at once, but the exit is told from a timer.
  await expect.poll(() => events.at(-1)?.type).toBe('exit');
  expect(document.querySelector('.demo_browser')).toBeNull();
});

test('a page from a data address posts its form', async () => {
  const entries = history.length;
  const target = `${location.origin}/images/logo.svg`;
  const page = autoPostingPage(target, { token: 't' });
  const { events, reached } = browse(page);
  await reached(target);
  // The window itself reports both events for the data page; those for the target come from the
  // frame's load after the form was posted.
  expect(events).toEqual(
    [page, target].flatMap((url) => [
      { type: 'loadstart', url },
      { type: 'loadstop', url },
    ]),
  );
  expect(history.length).toBe(entries);
});

test('a picture goes through the cache into the gallery', async () => {
  const { path } = await platformAdapter.downloadBlob(new Blob(['a long picture']), 'a.png');
  await platformAdapter.downloadBlob(new Blob(['short']), 'a.png');
  expect(notes.pictures).toEqual([path, path]);
  // The second picture is shorter on purpose. Had the app not truncated the file first, 9 of the
  // 14 old bytes would remain and the size would be 14.
  expect(notes.files.at(-1)).toMatchObject({ path, size: 5 });
});

test('a download makes its folder, and answers before the file is there', async () => {
  const folder = 'file:///storage/emulated/0/Brivola/';
  // The answer comes before the file is written, so the file has to be polled for.
  expect(await downloadToDevice('/images/logo.svg', folder, 'logo.svg')).toEqual({ path: '' });
  await expect.poll(() => notes.files.at(-1)?.path).toBe(`${folder}logo.svg`);
  // Nobody is expected to listen at that port. The caller gets the same answer as before, and the
  // failure shows up in the log alone.
  expect(await downloadToDevice('http://localhost:1/none', folder, 'x')).toEqual({ path: '' });
  await expect.poll(() => log.warn).toHaveBeenCalledWith('The download failed', expect.any(TypeError));
});

test('a refused permission or a full storage fails the download', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  window.demoPhone.fail('files', 'full');
  // The reason arrives unchanged, not wrapped in an error; with the refusal below it is even the
  // same object.
  await expect(platformAdapter.downloadBlob(new Blob(['x']), 'a.png')).rejects.toBe('full');
  window.demoPhone.fail('files');
  const refusal = { hasPermission: false };
  window.demoPhone.fail('storagePermission', refusal);
  await expect(platformAdapter.download('/images/logo.svg', 'a.svg')).rejects.toBe(refusal);
  window.demoPhone.fail('storagePermission');
});

test('the settings pages of the phone open, fail, or are not there', async () => {
  await openSettings('wifi');
  expect(notes.settings).toEqual(['wifi']);
  window.demoPhone.fail('nativeSettings', 'broken');
  await expect(openSettings('wifi')).rejects.toThrow('Failed to open settings');
  // The failure from above is still set, yet the message is now that of a missing service: being
  // missing counts first.
  window.demoPhone.missing('nativeSettings');
  await expect(openSettings('wifi')).rejects.toThrow('Open native settings is not active');
});

test('the phone tells its position in the place of the web view', async () => {
  const place = new Promise<GeolocationPosition>((resolve) =>
    navigator.geolocation.getCurrentPosition(resolve),
  );
  // One decimal allows a difference below 0.05; the phone's 52.5163 is 0.0163 away.
  expect((await place).coords.latitude).toBeCloseTo(52.5, 1);
  window.demoPhone.fail('geolocationPlugin', { code: 3, message: 'too late' });
  // The error callback resolves the promise, so the error can be examined as a plain value.
  const error = await new Promise<PositionError>((resolve) => getCurrentPosition(() => {}, resolve));
  expect(error).toMatchObject({ code: error.TIMEOUT, message: 'too late' });
  expect(new PositionError()).toMatchObject({ code: null, message: '' });
});

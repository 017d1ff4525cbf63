/*
 * Checks what the app asks the server for at a start and after a pause, and how it recovers when a
 * file is missing or belongs to another release. A test notes the length of the demo's request log
 * and later compares what has been added. Holding an answer back stops the loading at a chosen
 * point, so that a change or a pause falls right into it. The recovery tests put their own answers
 * between page and server and count how often the page was loaded.
 */
import { readFileSync } from 'node:fs';
import type { BrowserContext, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import type { Device } from '../src/records/records.ts';
import {
  demo,
  lookAround,
  newPhone,
  openHome,
  openLights,
  pause,
  pluginsStored,
  startApp,
  tile,
} from './phone.ts';

/** What the app has asked for since the log was so long, without the files that a real phone holds itself. */
const askedSince = (start: number) =>
  demo
    .requests()
    .slice(start)
    .filter(({ path }) => !path.endsWith('.js'))
    .map(({ method, path }) => `${method} ${path}`);

/**
 * A place in the request log rather than a time; askedSince counts from there.
 */
const now = () => demo.requests().length;

/**
 * Has to be complete, since the first test compares it as a whole: one more request before the
 * home screen makes that test fail.
 */
const atEveryStart = [
  'GET /api/v1/status',
  'GET /api/v1/userstorage',
  'GET /api/v1/product/hash',
  'GET /resources/hash',
  'GET /api/v1/device',
  'GET /api/v1/capability',
  'GET /api/v1/location',
  'GET /api/v1/interaction',
  'GET /api/v1/homesetup',
  'GET /account/1.1/relationship',
];
/** What the home consists of. */
const entities = ['device', 'capability', 'location', 'interaction'].map((kind) => `GET /api/v1/${kind}`);
const bundles = 'GET /resources/@bundle/custom/';
const onlyOnce = ['GET /api/v1/product', 'GET /resources/', bundles];

test('before the home screen only the home itself is fetched; products and plug-ins stay on the phone', async () => {
  const phone = await newPhone('anna.berg');
  // The first round is a new phone, the second the same one with its storage kept. What is asked
  // for only once must be missing from the second.
  for (const wanted of [[...atEveryStart, ...onlyOnce], atEveryStart]) {
    let start = now();
    // On a busy machine something may be asked for twice.
    const asked = () => [...new Set(askedSince(start))].toSorted();
    // Nothing that can wait is asked for while the rules are missing.
    demo.hold('GET', '/api/v1/interaction');
    const page = await startApp(phone);
    await expect.poll(asked).toEqual(wanted.toSorted());
    // From here on, asked() tells only what comes after the release, because it reads start anew
    // at each call.
    start = now();
    demo.release();
    await lookAround(page);
    expect(asked()).toEqual(expect.arrayContaining(['GET /api/v1/device/states', 'GET /api/v1/message']));
    // The last question is whether anything has changed meanwhile.
    const last = ['GET /api/v1/status', 'GET /api/v1/home', 'GET /api/v1/member'];
    await expect.poll(asked).toEqual(expect.arrayContaining(last));
    // The held request for the rules was logged before the new start, so it doesn't count here.
    // Nothing of the home may be loaded a second time.
    expect(asked().filter((request) => entities.includes(request))).toEqual([]);
    // The second round expects the plug-ins on the phone, so the page stays open until they are
    // stored.
    await pluginsStored(page);
    await page.close();
  }
});

test('after a short pause only what events tell is loaded again, after a long one the whole home', async () => {
  const page = await openHome();
  const lampShows = (checked: boolean) =>
    tile(page, 'Floor lamp').and(page.getByRole('switch', { checked })).waitFor();
  demo.operate('Floor lamp', { onState: true });
  await lampShows(true);
  let start = now();
  // 9 still counts as a short pause and 11 further down as a long one, so the limit lies between
  // them.
  await pause(page, 9);
  const missed = [
    'device/states',
    'capability/states',
    'status',
    'message',
    'product/hash',
    'userstorage/Version/UserData',
    'homestate',
  ].map((path) => `GET /api/v1/${path}`);
  // On a busy machine they arrive in any order.
  const asked = () =>
    askedSince(start)
      .filter((request) => !/member/.test(request))
      .toSorted();
  await expect.poll(asked).toEqual(['OPEN /api/v1/events', ...missed].toSorted());
  demo.operate('Floor lamp', { onState: false });
  await lampShows(false);
  // Still the opened event connection and the seven requests above: the lamp's change came as an
  // event and cost no request.
  expect(asked()).toHaveLength(8);

  start = now();
  demo.product('DemoWeather.ORX');
  await pause(page, 11);
  await lookAround(page);
  // The product list isn't among the requests of every start; it is expected here because of the
  // product changed before the pause.
  const wanted = ['GET /api/v1/product', 'GET /api/v1/capability/states', 'OPEN /api/v1/events'];
  expect(askedSince(start)).toEqual(expect.arrayContaining([...atEveryStart, ...wanted]));
});

/** By another phone. */
async function rename(device: string, name: string): Promise<void> {
  const neighbour = await new TestClient(demo.origin).signIn('anna.berg');
  const devices: Device[] = await neighbour.get('device');
  // A device of this name has to exist, otherwise the next line throws.
  const record = devices.find(({ config }) => config.name === device)!;
  await neighbour.send('PUT', `device/${record.id}`, { ...record, config: { ...record.config, name } });
}

test('what changed in a quiet home during a short pause shows right after it', async () => {
  const page = await openHome();
  // Pause and resume are called one by one here, so that both changes fall between them and the
  // page misses their events.
  await page.evaluate(() => window.demoPhone.pause());
  await rename('Hall light', 'Old lamp');
  demo.operate('Mirror light', { onState: true });
  await page.evaluate(() => window.demoPhone.resume());
  await page.getByRole('switch', { name: 'Mirror light', checked: true }).waitFor();
  await tile(page, 'Old lamp').waitFor();
});

test('a lamp that is renamed while the home loads shows its new name', async () => {
  demo.hold('GET', '/api/v1/interaction');
  const start = now();
  const page = await startApp(await newPhone('anna.berg'));
  // Goes on only once the loading is under way. The device list may then hold the old name
  // already, and the new one has to win all the same.
  await expect.poll(() => askedSince(start)).toContain('GET /api/v1/capability');
  await rename('Hall light', 'Old lamp');
  demo.release();
  await openLights(page);
  await tile(page, 'Old lamp').waitFor();
});

test('a pause right after the start costs neither states nor messages', async () => {
  // The star covers the states of the devices and those of the capabilities. The home screen opens
  // without them, and the pause comes while they are still on their way.
  demo.hold('GET', '/api/v1/*/states');
  const page = await startApp(await newPhone('anna.berg'));
  await page.waitForURL('**/#/home');
  await pause(page, 1);
  demo.release();
  await lookAround(page);
  await tile(page, 'Floor lamp').tap();
  await page.getByRole('switch', { name: 'Floor lamp', checked: true }).waitFor();
});

/** Answers what the first page asks for, or not, or all up to the last one named. Tells how often it was loaded. */
async function onFirstPage(
  phone: BrowserContext,
  answer: (route: Route, address: string) => unknown,
  lastPage = 1,
) {
  let pages = 0;
  await phone.route('**/*', async (route) => {
    const request = route.request();
    // Counts only documents of the page itself; those in frames inside it have a parent frame and
    // are left out.
    if (request.resourceType() === 'document' && !request.frame().parentFrame()) pages++;
    // An answer of undefined means the route is untouched and goes on to the next handler or the
    // server. Anything else means it has been dealt with, and a second answer would be an error.
    // After the last page named, answer isn't even called.
    if (pages > lastPage || (await answer(route, request.url())) === undefined) await route.fallback();
  });
  return () => pages;
}

const isFetched = (route: Route) => route.request().resourceType() === 'fetch';
const missing = { status: 404, body: '' };

/** The page as another release names its start file. */
async function otherRelease(route: Route) {
  // Fetched by the test and not by the page, so no route gets in its way.
  const page = await (await fetch(demo.origin)).text();
  await route.fulfill({ contentType: 'text/html', body: page.replace('/assets/app-', '/assets/app-other-') });
  return true;
}

test.each([
  [/\/settings\.js$/, missing],
  [/\/settings\.js$/, { contentType: 'text/html', body: '<!doctype html>' }],
  [/\/assets\/start-.*\.js$/, missing],
  [/\/assets\/start-.*\.css$/, missing],
  // Many web views remember a failed import() until the page is loaded anew. So does this route.
  [/\/assets\/inside-.*\.js$/, missing],
  [/\/assets\/pluginEnvironment-.*\.js$/, missing],
  [/\/assets\/homeScreen-.*\.js$/, missing],
  // Without either of them no plug-in can be checked.
  [/\/assets\/cipher.*\.js$/, missing],
])('a start with %s answered by %j begins anew by itself', async (file, answer) => {
  const phone = await newPhone('anna.berg');
  // Only the browser's own loading of the file is disturbed, while a fetch of the same address
  // gets through. As fulfill resolves to undefined, true is returned by hand to mark the route as
  // answered.
  const pages = await onFirstPage(phone, (route, address) =>
    file.test(address) && !isFetched(route) ? route.fulfill(answer).then(() => true) : undefined,
  );
  await lookAround(await startApp(phone));
  // One load that fails and one that works; a third would mean that the app reloads without need.
  expect(pages()).toBe(2);
});

test('so does one with the page of an old release', async () => {
  const phone = await newPhone('anna.berg');
  const pages = await onFirstPage(phone, (route) =>
    route.request().isNavigationRequest() ? otherRelease(route) : undefined,
  );
  await lookAround(await startApp(phone));
  expect(pages()).toBe(2);
});

// The added lines run before the file's own. In the second case the listener sits on the window
// and catches the event on its way down, so that a later one never reaches the document.
test.each([
  [
    'adds a script that is missing',
    "document.head.append(Object.assign(document.createElement('script'), { src: '/more.js' }));",
  ],
  [
    'tells only once that the phone is ready, before the app listens',
    `document.dispatchEvent(new Event('deviceready'));
    addEventListener('deviceready', (event) => event.stopPropagation(), true);`,
  ],
])('the app starts also if "/phone.js" %s', async (_what, script) => {
  const phone = await newPhone('anna.berg');
  const own = await (await fetch(`${demo.origin}/phone.js`)).text();
  await phone.route('**/phone.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: `${script}${own}` }),
  );
  await lookAround(await startApp(phone));
});

// The number is the last page load that still gets the altered answers. With 1, the first reload
// finds everything in order. With Infinity, no reload helps, and the app has to stop after 4 loads
// and show a message.
test.each([
  ['the next page comes from the new one', 1, 'Reports', 2],
  [
    'no endless reloads while the server still gives the old one',
    Infinity,
    'This page could not be shown',
    4,
  ],
])('a release while the app is open: %s', async (_what, lastOldPage, heading, loaded) => {
  const phone = await newPhone('anna.berg');
  // The file of the reports is missing, and a fetch of the start page shows another release.
  // Navigation to that same address isn't a fetch and gets the true page, so the app itself still
  // starts.
  const answer = (route: Route, address: string) => {
    if (/reportsPage-.*\.js$/.test(address)) return route.fulfill(missing).then(() => true);
    return address === `${demo.origin}/` && isFetched(route) ? otherRelease(route) : undefined;
  };
  const pages = await onFirstPage(phone, answer, lastOldPage);
  const page = await startApp(phone);
  await lookAround(page);
  await page.evaluate(() => void (location.hash = '/reports'));
  await page.getByRole('heading', { name: heading }).waitFor();
  expect(pages()).toBe(loaded);
});

// Both files break off on the first page only. The reports are loaded anew, which makes 2 loads,
// while a new scenario stays at 1 and shows the message, since a reload could lose what the user
// has begun.
test.each([
  ['/reports', /reportsPage-.*\.js$/, 'Reports', 2],
  ['/newScenario', /newScenario.*\.js$/, 'This page could not be shown', 1],
])(
  'where the file of %s breaks off once, the page is loaded anew only if nothing half made is lost',
  async (path, file, heading, loaded) => {
    const phone = await newPhone('anna.berg');
    const pages = await onFirstPage(phone, (route, address) =>
      file.test(address) && !isFetched(route) ? route.abort().then(() => true) : undefined,
    );
    const page = await startApp(phone);
    await lookAround(page);
    await page.evaluate((to) => void (location.hash = to), path);
    await page.getByRole('heading', { name: heading }).waitFor();
    expect(pages()).toBe(loaded);
  },
);

test('the license of each library comes with the app, and that of the font', async () => {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const licenses = await (await fetch(`${demo.origin}/licenses.txt`)).text();
  // Takes the first word after each "## " at the start of a line, so a heading "## some-library
  // 1.2" gives "some-library". The text may name more than the dependencies, but none of them may
  // be absent.
  const named = licenses.match(/(?<=^## )\S+/gm);
  expect(named).toEqual(expect.arrayContaining(Object.keys(dependencies)));
});

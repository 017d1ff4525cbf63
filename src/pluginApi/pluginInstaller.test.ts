/*
 * Follows plug-in bundles from the server's answer through signature check and script to the lists
 * of the entity cache. The bundles are signed here with a key pair made for this run, and its
 * public half is put into the configuration, so the real check decides. A bundle has to pass
 * through `checkSignatures` before it is evaluated, because `evaluate` itself answers without
 * waiting; `run` and `install` both keep that order. The cache is shared by all tests, and each
 * `install` replaces the whole list of stored bundles.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { setCurrentShc } from '../data/domain/currentShc.ts';
import { processMessage } from '../data/events/eventSequencer.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getPlugins } from '../data/transport/dataOperations.ts';
import { textOf } from '../data/transport/timedFetch.ts';
import { log } from '../log/log.ts';
import { getRoute } from '../plugins/pluginLookup.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { RawPlugin } from '../records/records.ts';
import { languageService } from '../text/languageService.ts';
import { checkSignatures, evaluate, loadPluginEnvironment } from './pluginEvaluator.ts';
import { fetchBundles, installPlugins, loadOutdatedPlugins } from './pluginInstaller.ts';

vi.mock('../data/storage/localDatabase.ts');
// `getPlugins` plays the server here; the tests that fetch give it their own answers.
vi.mock('../data/transport/dataOperations.ts', () => ({ getPlugins: vi.fn() }));
// Loading the plug-in environment calls this at once; the stub keeps the app's components out of
// the test.
vi.mock('./providePluginComponents.ts', () => ({ providePluginComponents: () => {} }));

const { secretKey, publicKey } = ed25519.keygen();
/**
 * Spreading the bytes into arguments is fine for a key of 32 bytes or a signature of 64, but not
 * for data of any length.
 */
const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes));

/**
 * The signature covers these four values as a JSON array, in this order. Change one of them
 * afterwards, or the order, and the check fails.
 */
function plugin(id: string, version: string, content: string, type = 'device'): RawPlugin {
  const text = JSON.stringify([id, version, type, content]);
  const signature = base64(ed25519.sign(new TextEncoder().encode(text), secretKey));
  return { id, version, type, content, signature };
}
/**
 * The member is pasted in as source text. With an empty one the script still exports an object,
 * which is enough to be installed.
 */
const exporting = (member: string) => `module.exports = { default: { ${member} } };`;

async function run(raw: RawPlugin): Promise<PluginRecord | undefined> {
  await checkSignatures([raw]);
  return evaluate(raw);
}

async function install(...stored: RawPlugin[]): Promise<void> {
  void entityCache.rawPlugins.set(stored);
  await checkSignatures(stored);
  installPlugins();
}

// `evaluate` uses the environment without waiting for it, and until it is loaded every bundle
// counts as untrusted.
beforeAll(loadPluginEnvironment);

// Set before each test, since one row below replaces the key. The silenced log also lets tests
// count the refusals.
beforeEach(() => {
  staticConfig.constants.pluginPublicKey = base64(publicKey);
  vi.spyOn(log, 'error').mockImplementation(() => {});
});

test('a signed script runs with the app in its hands; its exports overlay the bundle, but not its identity', async () => {
  // Extending something undefined would throw and install nothing, so a record at all proves that
  // the script got the store framework.
  const Store = 'Store: class extends __sys__.storeFramework.Store {}';
  // The script claims version 9, but id, version and type of the bundle are written over its
  // exports: the record keeps version 1 and the lower-case type.
  const installed = await run(plugin('Lamp', '1', exporting(`Type: "Device", version: "9", ${Store}`)));
  expect(installed).toMatchObject({ id: 'Lamp', version: '1', type: 'device', Type: 'Device' });
});

test('a plug-in finds the texts that its own script exports', async () => {
  const texts = 'localization: { en: { OkTag: "Fine" }, de: { OkTag: "Fein" } }';
  const script = exporting(`${texts}, say: __api__.core.localize`);
  const { say } = (await run(plugin('Lamp', '1', script))) as unknown as {
    say: (...values: unknown[]) => string;
  };
  languageService.setLanguage('de');
  // The texts are looked up at the call, when the exports exist and the language is already
  // German. "Ok" with the flag becomes "OkTag"; "CancelTag" comes from the app's own texts; an
  // unknown key shows itself with the language, or gives undefined when silent.
  expect([say('Ok', true), say('CancelTag'), say('None'), say('None', false, true)]).toEqual([
    'Fein',
    'Abbrechen',
    'None___de',
    undefined,
  ]);
});

test('what the signature does not cover stays out of the installed record', async () => {
  // The routes are added after signing and don't disturb the signature, so the bundle does run;
  // `evaluate` copies only the signed values and the signature.
  const raw = { ...plugin('Lamp', '1', exporting('Type: "Device"')), Routes: [{ url: '/forged' }] };
  expect(await run(raw)).not.toHaveProperty('Routes');
});

const good = plugin('Lamp', '1', exporting('Type: "Device"'));
// Rows without a third value use the matching key. The last script is signed correctly and fails
// only while it runs, but ends in the same log entry.
test.each<[string, RawPlugin, string?]>([
  ['a changed script', { ...good, content: `${good.content}//` }],
  ['a signature of another version', { ...good, version: '2' }],
  ['no signature', { ...good, signature: undefined }],
  ['no trusted key', good, ''],
  ['a failing script', plugin('Lamp', '1', 'throw new Error("broken")')],
])('%s installs nothing', async (_, raw, key = base64(publicKey)) => {
  staticConfig.constants.pluginPublicKey = key;
  expect(await run(raw)).toBeUndefined();
  expect(log.error).toHaveBeenCalledWith('Error loading plugin Lamp: ', expect.any(Error));
});

test('only outdated bundles are fetched, 11 at a time; a forged one is not kept', async () => {
  // Of these 24, P0 is already stored in the newest version, and Odd has no version to ask for.
  // That leaves 23 requests, as 11, 11 and 1; without the forged P5, 22 bundles come back.
  const ids = Array.from({ length: 24 }, (_, number) => `P${number}`);
  void entityCache.rawPlugins.set([plugin('P0', '1.10', '')]);
  const forged = { ...plugin('P5', '1.10', ''), content: 'bad()' };
  vi.mocked(getPlugins).mockImplementation(async (asked) =>
    asked.map((id) => (id === 'P5@1.10' ? forged : plugin(id.split('@')[0]!, '1.10', ''))),
  );
  const index = Object.fromEntries(ids.map((id) => [id, { type: 'device', versions: { '1.10': {} } }]));
  const fetched = await loadOutdatedPlugins({ ...index, Odd: { type: 'device', versions: {} } });
  expect(vi.mocked(getPlugins).mock.calls.map(([asked]) => asked.length)).toEqual([11, 11, 1]);
  expect(fetched.map(({ id }) => id)).toEqual(ids.filter((id) => id !== 'P0' && id !== 'P5'));
  expect(log.error).toHaveBeenCalledOnce();
});

test('a plug-in that the server refuses is left out, and no other; where it refuses all, the call fails', async () => {
  const refusal = { errorcode: staticConfig.errorCodes.entityNotFound };
  const answerTo = (refused: RegExp, error: object = refusal) =>
    vi.mocked(getPlugins).mockImplementation(async (asked) => {
      // One refused id fails the whole request, so A and C can only arrive by being asked for
      // again without B.
      if (asked.some((id) => refused.test(id))) throw error;
      return asked.map((id) => plugin(id.split('@')[0]!, '1', ''));
    });
  const fetched = async () => (await fetchBundles(['A@1', 'B@1', 'C@1'])).map(({ id }) => id);
  for (const error of [refusal, { errorcode: staticConfig.errorCodes.brokenPipe, status: 404 }]) {
    answerTo(/B/, error);
    expect(await fetched()).toEqual(['A', 'C']);
  }
  answerTo(/./);
  await expect(fetched()).rejects.toBe(refusal);
  // These errors don't count as the refusal of a single plug-in: the call fails with the very same
  // error, although A and C could be had.
  for (const error of [{ code: 101 }, { errorcode: staticConfig.errorCodes.serviceUnavailable }]) {
    answerTo(/B/, error);
    await expect(fetched()).rejects.toBe(error);
  }
});

test('bundles whose answer got lost are asked for again', async () => {
  vi.useFakeTimers();
  vi.mocked(getPlugins)
    .mockReturnValueOnce(new Promise(() => {}))
    .mockResolvedValueOnce([good]);
  const fetched = fetchBundles(['Lamp@1']);
  // The first request never settles; within these 30 seconds the second one must have gone out and
  // been answered.
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  expect(await fetched).toEqual([good]);
});

test('on a slow line they are asked for again only when no other answer comes in any more', async () => {
  vi.useFakeTimers();
  // The reset drops the calls of earlier tests, which the counts below would otherwise include.
  vi.mocked(getPlugins)
    .mockReset()
    .mockReturnValue(new Promise(() => {}));
  void fetchBundles(['Lamp@1']);
  for (const pause of [29_000, 4000]) {
    await vi.advanceTimersByTimeAsync(pause);
    // Any answer that is read shows that the line is alive, even one that has nothing to do with
    // bundles.
    await textOf(new Response('A piece'));
  }
  // The last piece came at 33,000 ms. At 37,999 there is still one request, at 38,000 the second:
  // five seconds of silence, well past the 30 that are enough when nothing comes in.
  await vi.advanceTimersByTimeAsync(4999);
  expect(getPlugins).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(1);
  expect(getPlugins).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test('bundles are filed by kind, a new version takes the old place, a broken one leaves it in use', async () => {
  await install(
    plugin('Lamp', '1', exporting('')),
    plugin('Climate', '1', exporting('CategoryId: "ClimateId", Routes: [{ url: "/climate" }]'), 'category'),
    plugin('Odd', '1', exporting(''), 'unknown'),
  );
  expect(entityCache.categories.all()).toMatchObject([{ CategoryId: 'ClimateId' }]);
  expect(getRoute('/climate')).toBeDefined();
  expect(getRoute('/climate/')).toBeUndefined();

  // Version 2 of the lamp throws, so version 1 stays in its place, and the plug is added behind
  // it.
  await install(plugin('Lamp', '2', 'throw 0'), plugin('Plug', '1', exporting('')));
  const versions = () => entityCache.plugins.all().map(({ id, version }: PluginRecord) => `${id} ${version}`);
  expect(versions()).toEqual(['Lamp 1', 'Plug 1']);

  // The plug is no longer among the stored bundles, yet its record stays, and the lamp keeps the
  // first place.
  await install(plugin('Lamp', '3', exporting('')));
  expect(versions()).toEqual(['Lamp 3', 'Plug 1']);
});

test('a script runs anew for another kind of unit, by which it may name its devices, and then only once', async () => {
  const { CLASSIC, QUOREL } = staticConfig.generalStatic.SHC_TYPE;
  // Evaluated while the script runs, so the name is fixed in the record and only another run can
  // change it.
  const product = '__api__.sharedDependencies.sharedDeviceOperations().getProductType("Lamps.ORX")';
  const named = (id: string, type?: string) => plugin(id, '1', exporting(`ProductType: ${product}`), type);
  const installFor = async (type: string, version: string) => {
    setCurrentShc(version, type);
    await install(named('Lamp'), named('Dusk', 'scenario'));
    return [entityCache.plugins.at(0), entityCache.predefinedScenarios.at(0)];
  };
  const former = await installFor(CLASSIC, '3.0');
  expect(former).toMatchObject([{ ProductType: 'core.ORX' }, { ProductType: 'core.ORX' }]);
  const plugins = await installFor(QUOREL, '1.1');
  expect(plugins).toMatchObject([{ ProductType: 'Lamps.ORX' }, { ProductType: 'Lamps.ORX' }]);
  // Only the unit's version differs now, not its kind, so the records must be the same objects as
  // before.
  const updated = await installFor(QUOREL, '1.2');
  expect(updated.map((each, index) => each === plugins[index])).toEqual([true, true]);
});

test('what a plug-in started works on until its next version does, once', async () => {
  vi.useFakeTimers();
  const told: string[] = [];
  // A script made by `new Function` sees its parameters and globals but nothing of this module, so
  // it can only report through a global.
  vi.stubGlobal('tell', (news: string) => told.push(news));
  const working = (version: string, rest = exporting('')) => {
    const script = `const { core, sharedDependencies: { pluginEventHandler } } = __api__;
      core.timer.period(() => tell("poll ${version}"), 10);
      pluginEventHandler().registerEventNotification("lamp", "StateChanged", "", () => tell("event ${version}"));`;
    return plugin('Watch', version, `${script} ${rest}`);
  };
  const letWork = () => {
    vi.advanceTimersByTime(10);
    processMessage({ type: 'StateChanged', source: '/capability/lamp' });
  };
  await install(working('1'));
  // This one starts its timer and its watch and throws afterwards. Both have to end with it, while
  // those of version 1 go on.
  await install(working('2', 'throw 0'));
  letWork();
  await install(working('3'));
  letWork();
  vi.useRealTimers();
  expect(told).toEqual(['poll 1', 'event 1', 'poll 3', 'event 3']);
});

test('a stored bundle that was changed never runs, and makes room for the real one', async () => {
  const forged = { ...good, content: `throw 0; ${good.content}` };
  await install(forged, plugin('Plug', '1', exporting('')));
  expect(entityCache.rawPlugins.map(({ id }) => id)).toEqual(['Plug']);
  // The script would throw 0, which is no Error; what was logged therefore comes from the
  // signature check, before any of it ran.
  expect(log.error).toHaveBeenCalledExactlyOnceWith('Error loading plugin Lamp: ', expect.any(Error));
});

test('templates run for their first reader, once and in their newest version', async () => {
  const templates = () => entityCache.predefinedScenarios.all();
  const dusk = (version: string) => plugin('Dusk', version, exporting('Rules: []'), 'scenario');
  await install(dusk('1'), plugin('Broken', '1', 'throw 0', 'scenario'));
  await install(dusk('2'), plugin('Broken', '1', 'throw 0', 'scenario'));
  // The broken template has been installed twice without a complaint, so no template has run yet.
  expect(log.error).not.toHaveBeenCalled();
  // The next load reads them from the phone anew, and nobody has checked those yet.
  void entityCache.rawPlugins.set(structuredClone(entityCache.rawPlugins.all()));
  // This read runs the scripts for the first time, from the bundles that were checked at the
  // installation and not from the copies just stored.
  expect(templates()).toMatchObject([{ id: 'Dusk', version: '2', Rules: [] }]);
  expect(log.error).toHaveBeenCalledOnce();
  const [first] = templates();
  await install(dusk('2'));
  // The version is the same, so the record is kept as the same object instead of being made again.
  expect(templates()[0]).toBe(first);
});

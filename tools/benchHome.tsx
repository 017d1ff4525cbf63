// Runs in the browser of the benchmark: the home screen, with its first category open.
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { processMessage } from '../src/data/events/eventSequencer.ts';
import { getCapabilityStates } from '../src/data/homeStores/capabilityState.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { memoryKeyStore } from '../src/data/storage/memoryKeyStore.ts';
import { actions, systemActions } from '../src/data/stores/actionSets.ts';
import { getStore } from '../src/data/stores/storeRegistry.ts';
import { HomeScreen } from '../src/home/homeScreen.tsx';
import { createDevicePluginDictionary } from '../src/plugins/devicePluginDictionary.ts';
import type { CategoryRecord } from '../src/records/categoryRecord.ts';

/**
 * Each id serves as category id, device type, plug-in type id and text key at once. LightingId has
 * to stay in the list: openHomeScreen opens it and switchLamps picks its devices by it.
 */
const categoryIds = ['LightingId', 'ClimateId', 'DoorsId', 'SecurityId', 'HouseholdId'];

/** Shares the devices that `fillHome` has put there among the categories; a fifth of them are lamps. */
export async function fillCategories(): Promise<void> {
  const texts = Object.fromEntries(categoryIds.map((id) => [id, id]));
  const localization = { en: texts, de: texts };
  const plugin = { id: 'Kinds', version: '1', type: 'device', content: '', localization };
  // The DeviceUid joins product, type and version with dots. It has to fit the product P and
  // version 1.0 that fillHome gives its devices.
  const SupportedDevices = categoryIds.map((Id) => ({
    DeviceUid: `P.${Id}.1.0`,
    TypeCategories: [{ Id, Types: [{ Id, Categories: [Id] }] }],
  }));
  entityCache.plugins.set([{ ...plugin, SupportedDevices }]);
  // Devices go round the five categories: numbers 0, 5 and 10 become lamps, 1 and 6 belong to
  // ClimateId. The records are copied, not changed where they stand.
  const devices = entityCache.devices.getAll().map((device, index) => {
    const type = categoryIds[index % categoryIds.length]!;
    return { ...device, type, config: { name: `Device ${index}` }, tags: { typeCategory: type, type } };
  });
  memoryKeyStore.set(entityCache.devices.key, Object.fromEntries(devices.map((each) => [each.id, each])));
  createDevicePluginDictionary();
  // Replaces the temperature states of fillHome: every capability now starts switched off, so the
  // first event of switchLamps is a real change.
  const listed = entityCache.capabilityConfigs.all().map(({ capabilityId: id }) => ({
    id: id!,
    state: { onState: { value: false } },
  }));
  entityCache.deviceStates.set(getCapabilityStates(listed));
  const StatusOptions: CategoryRecord['StatusOptions'] = {
    Default: 'On',
    Options: { On: { type: 'ActiveDevices' } },
  };
  // The spread comes first, so that id and type of the category win over those of the plug-in.
  entityCache.categories.set(
    categoryIds.map((CategoryId) => ({
      ...plugin,
      id: CategoryId,
      type: 'category',
      CategoryId,
      StatusOptions,
    })),
  );
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  void entityCache.homeSetup.set({ id: 'setup', config: { name: 'Home' } } as never);
  systemActions.initialized();
  actions.statesLoaded();
  // The store fills some time after the actions above. Each round gives the browser a timer turn,
  // until as many devices are listed as were written.
  while (getStore('homepage').state.devices.length !== devices.length) {
    await new Promise((resolve) => setTimeout(resolve));
  }
}

let root: Root | undefined;
/**
 * Filled by the replaced requestAnimationFrame and emptied by drawNow.
 */
const pictures: FrameRequestCallback[] = [];

/** What waits for the next picture counts, but not the waiting. */
export function drawNow(change: () => void): void {
  flushSync(change);
  // splice empties the queue before the first callback runs. What a callback requests in turn
  // waits for the next drawNow, so this loop ends.
  for (const draw of pictures.splice(0)) flushSync(() => draw(performance.now()));
}

function holdPictures(): void {
  // push returns the new length, which serves as the number that requestAnimationFrame must
  // return.
  window.requestAnimationFrame = (draw) => pictures.push(draw);
}

/** Takes the last screen's place. */
export function emptyPage(): { root: Root; holder: HTMLElement } {
  holdPictures();
  // React has to unmount while its element is still there; only then is the element removed.
  root?.unmount();
  document.querySelector('main')?.remove();
  const holder = document.body.appendChild(document.createElement('main'));
  holder.className = 'main_page_wrapper';
  root = createRoot(holder);
  return { root, holder };
}

/** Until the finger finds the first devices. */
export function openHomeScreen(): void {
  const { root, holder } = emptyPage();
  const location = { pathname: '/home', search: '', action: 'PUSH' as const };
  drawNow(() => root.render(<HomeScreen params={{ activeCategory: 'LightingId' }} location={location} />));
  // flushSync has drawn by now, so the list can be counted at once. Without this check an empty
  // screen would pass for a fast one.
  if (holder.querySelectorAll('.category_devices li').length < 5) throw new Error('The devices are missing');
}

/** Switches lamps one by one, each with a picture of its own. */
export function switchLamps(): void {
  // The loop below needs 20 lamps. As every fifth device is one, fillHome must have made at least
  // 96 devices, which takes 286 capabilities.
  const lamps = entityCache.devices.getAll().filter(({ type }) => type === 'LightingId');
  for (let index = 0; index < 200; index++) {
    const source = lamps[index % 20]!.capabilities![0]!;
    // Events 0 to 19 switch 20 lamps on, 20 to 39 switch the same ones off, and so on. Each event
    // thus changes something, and each lamp changes ten times.
    const properties = { onState: index % 40 < 20 };
    const timestamp = new Date().toISOString();
    drawNow(() => processMessage({ type: 'StateChanged', source, timestamp, properties } as never));
  }
}

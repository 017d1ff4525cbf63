/*
 * Draws the inclusion stage page in a browser and checks which path it leads to, what it shows and
 * when it starts or ends the search for devices. The history's goTo and goInto are replaced by
 * spies, so the drawn page stays put and a test has to redraw it with the next parameters itself.
 * Before each test the stores are reset and a lamp is selected; the test then installs a plug-in
 * and draws, in this order, because the page reads its content when it is constructed. The
 * plug-in's page leaves its properties in a shared variable, through which tests call back as a
 * plug-in would.
 */
import { useEffect } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { activateDeviceDiscovery, deactivateDeviceDiscovery } from '../data/domain/deviceOperations.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import {
  deviceDetectionActions as detection,
  pluginActions,
  systemActions,
} from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { inside } from '../shell/routes/screens.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { getChoicePagePath } from '../ui/choices/choicePage.ts';
import { RestingPage } from '../ui/pages/restingPage.tsx';
import type { InclusionStagePage } from './inclusionStagePage.tsx';

// The module's functions stay real but can be watched. The setup before each test gives the two
// discovery calls a resolved answer, so no order goes out to a unit.
vi.mock('../data/domain/deviceOperations.ts', { spy: true });
// A plain text takes the place of the posting, which therefore does not end by itself: a test ends
// it by reporting a request error.
vi.mock('./devicePostInclusion.tsx', () => ({ DevicePostInclusion: () => <p>posting</p> }));

storeRegistration();
const Screen = await inside.InclusionStagePage!();

/**
 * The lamp's product, type and version below, joined by dots. The plug-in is filed under this uid,
 * so the two have to agree.
 */
const uid = 'Demo.ORX.Lamp.1.0';
/** What the plug-in's page was given last. */
let given: any;
const pages = {
  Step: (properties: object) => {
    given = properties;
    return <p>step</p>;
  },
};

function install({ device = {}, plugin: own = {} }: { device?: object; plugin?: object }): void {
  const supportedDevice = { DeviceUid: uid, ...device };
  // The test's own fields come last and replace whole fields: a test that passes JsPages loses
  // Step.
  const plugin = {
    id: 'Lamps',
    type: 'device',
    version: '1',
    localization: { en: { Hold: '<b>Hold</b> the button', Nothing: 'Nothing there', Mine: 'My title' } },
    JsPages: pages,
    SupportedDevices: [supportedDevice],
    ...own,
  };
  entityCache.plugins.set([plugin as never]);
  entityCache.devicePluginByUid.set({ [uid]: { plugin, supportedDevice } as never });
}

type Params = InclusionStagePage['props']['params'];
/**
 * This pathname is shorter than the app's real one. The page compares its location with the
 * history, so a test that fills the history must use the same form, such as /PreInclude/0.
 */
const at = (stage: string, pageNr: string, more: Params = {}) => (
  <Screen
    location={{ pathname: `/${stage}/${pageNr}`, search: '' }}
    params={{ pluginId: 'Lamps', stage, page: pageNr, ...more }}
  />
);
const lamp = {
  data: { id: '1', serialNumber: '1', product: 'Demo.ORX', type: 'Lamp', version: '1.0', config: {} },
};
/**
 * The -1 means that the page is found by its number, not by a name.
 */
const ofDevice = { jsPageName: '-1', deviceUid: uid };

let goTo: any;
let goInto: any;
const text = (words: string) => page.getByText(words);

beforeEach(() => {
  // The reset comes first, or it would wipe out the lamp that is detected and selected next.
  resetStores();
  getStore('application').setState({ statesLoaded: true });
  detection.deviceDetected(lamp);
  detection.deviceSelected(lamp);
  vi.mocked(activateDeviceDiscovery).mockResolvedValue('');
  vi.mocked(deactivateDeviceDiscovery).mockResolvedValue('');
  goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  given = undefined;
});
afterEach(clearDrawing);

test('each page starts afresh, and the last one leads to the search', async () => {
  install({ plugin: { PreDetection: { Content: [{ JsPageName: 'Step' }, { HtmlTag: 'Hold' }] } } });
  const redraw = draw(at('PreDetect', '0'));
  given.updateTitleTag('Mine');
  await expect.element(page.getByRole('heading', { name: 'My title' })).toBeVisible();
  // With true the page is replaced through goInto; without it the same call uses goTo.
  given.navigateToNextPage(true);
  await expect.poll(() => goInto).toHaveBeenCalledWith('/customPages/Lamps/PreDetect/1');
  redraw(at('PreDetect', '1'));
  await expect.element(text('Hold')).toBeVisible();
  await expect.element(page.getByRole('heading', { name: 'Set up the device' })).toBeVisible();
  await page.getByRole('button', { name: 'Continue' }).click();
  // Page 1 is the last of two, so the way leads out of the stage and on to the search.
  await expect.poll(() => goTo).toHaveBeenCalledWith('/addDevice/Lamps');
});

test('a plug-in’s page that is still at work leads on while it rests, and nobody who has left it', async () => {
  install({ plugin: { PreDetection: { Content: [{ JsPageName: 'Step' }, { HtmlTag: 'Hold' }] } } });
  const show = (pageNr: string, isResting = false) => (
    <RestingPage path="/" instead={isResting && <p>paused</p>}>
      {at('PreDetect', pageNr)}
    </RestingPage>
  );
  const redraw = draw(show('0'));
  redraw(show('0', true));
  await expect.element(text('paused')).toBeVisible();
  given.navigateToNextPage();
  await expect.poll(() => goTo).toHaveBeenCalledExactlyOnceWith('/customPages/Lamps/PreDetect/1');

  redraw(show('1'));
  await expect.element(text('Hold')).toBeVisible();
  // The second page is only a text and gives no new properties, so this is still the callback of
  // the first page, which has been left by now.
  given.navigateToNextPage();
  // A late call needs time to show itself; without the wait the next check could pass too early.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(goTo).toHaveBeenCalledOnce();
});

test.each([
  ['leads to the next page', 0],
  ['leads to where the device is posted', 2],
])('a choice on a page of its own %s, and nobody who has left', async (_, pageNr) => {
  const Content = [{ JsPageName: 'Step' }, { FrameworkPage: 'NameDevice' }, { JsPageName: 'Step' }];
  install({ device: { PreInclude: { Content } } });
  // Counts as the user's tap. Without one the last page would lead to /deviceInclusionLocation
  // instead.
  document.body.click();
  draw(at('PreInclude', `${pageNr}`, ofDevice));
  await expect.element(text('step')).toBeVisible();
  // Takes the page off the screen, so that the callbacks below run as those of a page no longer
  // mounted.
  clearDrawing();
  const opener = `/PreInclude/${pageNr}`;
  const choice = getChoicePagePath('1', 'a', 'Country');
  const next = `/customPages/Lamps/PreInclude/${pageNr + 1}/-1/${uid}`;
  const goOnAt = (currentIndex: number, items: string[]) => {
    Object.assign(NavigationHistoryCache, { items, currentIndex });
    given.navigateToNextPage();
  };
  // This choice was opened from /home and not from the page, so the callback must do nothing.
  goOnAt(1, ['/home', choice]);
  expect(goInto).not.toHaveBeenCalled();
  goOnAt(1, [opener, choice]);
  expect(goInto).toHaveBeenCalledExactlyOnceWith(next);

  // It has led back already, and the plug-in is still at work. Whoever has left and come again is there anew.
  goOnAt(0, [opener]);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(goTo).not.toHaveBeenCalled();
  // Back on the opener with the choice still ahead of it in the history, the user counts as
  // present, and goTo is used.
  goOnAt(0, [opener, choice]);
  await expect.poll(() => goTo).toHaveBeenCalledExactlyOnceWith(next);
});

test('nobody is asked about a device that the app has forgotten, thrown out of memory by the phone', async () => {
  install({ device: { PreInclude: { Content: [{ JsPageName: 'Step' }] } } });
  detection.deviceInclusionFinished();
  draw(at('PreInclude', '0', ofDevice));
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/addDevice');
  // The plug-in's page was not drawn even once on the way out.
  expect(given).toBeUndefined();
});

test('a page about the new device is passed over once the app has forgotten it, and a text still shows', async () => {
  install({ device: { PostInclude: { Content: [{ JsPageName: 'Step' }, { HtmlTag: 'Hold' }] } } });
  detection.deviceInclusionFinished();
  const redraw = draw(at('PostInclude', '0', ofDevice));
  // Only a component is dropped for want of the device. Page 0 of two is then empty and leads to
  // page 1, whose text needs no device.
  await expect.poll(() => goInto).toHaveBeenCalledWith(`/customPages/Lamps/PostInclude/1/-1/${uid}`);
  expect(given).toBeUndefined();
  redraw(at('PostInclude', '1', ofDevice));
  await expect.element(text('Hold')).toBeVisible();
});

test('a plug-in may set title, button and description whenever it is drawn', async () => {
  const drawn = vi.fn();
  const Restless = (properties: any) => {
    drawn();
    const { updateTitleTag, showPluginDescription, updateNextButtonText } = properties;
    // Without a list of dependencies this effect runs after every drawing. The page must ignore
    // values that it already has, or each drawing would cause the next.
    useEffect(() => {
      updateTitleTag('Mine');
      showPluginDescription(false);
      updateNextButtonText('Next');
    });
    return null;
  };
  install({ plugin: { JsPages: { Restless }, PreDetection: { Content: [{ JsPageName: 'Restless' }] } } });
  draw(at('PreDetect', '0'));
  await expect.element(page.getByRole('heading', { name: 'My title' })).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 50));
  // Leaves room for the few drawings until the values settle, while an endless round would soon
  // exceed it in the 50 milliseconds.
  expect(drawn.mock.calls.length).toBeLessThan(5);
});

test.each<[string, string, Params, string]>([
  ['an empty stage before the search', 'PreDetect', {}, '/addDevice/Lamps'],
  ['an empty stage before the device is added', 'PreInclude', ofDevice, '/deviceInclusionLocation'],
  ['an empty stage after it', 'PostInclude', ofDevice, '/deviceInclusionFinish'],
])('%s is skipped', async (_, stage, params, next) => {
  // With no pages, number 0 is not below the count of 0, so the page goes straight to the path
  // after the stage.
  install({ device: { PreInclude: { Content: [] }, PostInclude: { Content: [] } } });
  draw(at(stage, '0', params));
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith(next);
});

test('a page that the plug-in lacks is skipped', async () => {
  install({ plugin: { PreDetection: { Content: [{ JsPageName: 'Gone' }, { JsPageName: 'Step' }] } } });
  draw(at('PreDetect', '0'));
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/customPages/Lamps/PreDetect/1');
});

// The advice is sought with the device, then the plug-in, then the app. The first row stops at the
// plug-in's text, the second falls through to the app's own.
test.each<[string, object, RegExp]>([
  ['the chosen device', { TimeOutPredetectHtmlTag: 'Nothing' }, /Nothing there/],
  ['the plug-in', {}, /There is no new device nearby/],
])('a search without result has advice, also when %s has none', async (_, PreDetection, advice) => {
  install({ device: { PreDetection: {} }, plugin: { PreDetection } });
  draw(at('PreDetect', 'TimedOut', ofDevice));
  await expect.element(page.getByText(advice)).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Search again' })).toBeVisible();
});

test('among the app’s own pages the device is posted after the last one', async () => {
  const Content = [{ FrameworkPage: 'NameDevice' }, { JsPageName: 'Step' }];
  install({ device: { PreInclude: { Content } } });
  const redraw = draw(at('PreInclude', '0', ofDevice));
  await expect.poll(() => goInto).toHaveBeenCalledWith('/addDeviceName/Lamps/PreInclude/0');

  redraw(at('PreInclude', '1', ofDevice));
  // The tap has to come before the callback, because posting after the last page depends on it.
  document.body.click();
  given.navigateToNextPage();
  await expect.element(text('posting')).toBeVisible();
  expect(given).toMatchObject({ isPostingDevice: true, hasError: false });
  pluginActions.requestErrorHandled({});
  await expect.element(text('posting')).not.toBeInTheDocument();
  expect(given).toMatchObject({ isPostingDevice: false, hasError: true });

  // Come to by the app's own page.
  vi.spyOn(NavigationHistoryCache, 'isAskedFor').mockReturnValue(true);
  // Number 2 equals the count of pages, which is the address behind the last one: the page posts
  // as soon as it is loaded.
  redraw(at('PreInclude', '2', ofDevice));
  await expect.element(text('posting')).toBeVisible();
  pluginActions.requestErrorHandled({});
  // There is no plug-in's page at this address to show the error, so the app's own notice does,
  // and its button leads back to page 0.
  await page.getByRole('button', { name: 'Check the entries' }).click();
  await expect.poll(() => goTo).toHaveBeenLastCalledWith(`/customPages/Lamps/PreInclude/0/-1/${uid}`, false);
});

test('a search without result goes on only for those who search again', async () => {
  install({ plugin: { PreDetection: { TimeOutPredetectHtmlTag: 'Nothing' } } });
  // Forgets earlier calls but keeps the resolved answer.
  const end = vi.mocked(deactivateDeviceDiscovery).mockClear();
  // A search must be on, since leaving the page ends only a running one.
  detection.startDeviceDiscovery();
  draw(at('PreDetect', 'TimedOut'));
  await expect.element(text('Nothing there')).toBeVisible();
  await page.getByRole('button', { name: 'Search again' }).click();
  clearDrawing();
  await expect.poll(() => goTo).toHaveBeenCalledWith('/addDevice/Lamps');
  expect(end).not.toHaveBeenCalled();

  // This time the page is left without the button, so the search has to end with it.
  draw(at('PreDetect', 'TimedOut'));
  clearDrawing();
  expect(end).toHaveBeenCalledOnce();
});

test.each([true, false])(
  'where a plug-in’s own page takes the finds, the search ends with a pause and goes on after it, at rest meanwhile: %s',
  async (isResting) => {
    install({ plugin: { PreDetection: { TimeOutJsPageName: 'Step' } } });
    const orders: string[] = [];
    // Notes the order of the calls; the new length of the list, as a text, serves as the answer.
    vi.mocked(activateDeviceDiscovery).mockImplementation(async () => `${orders.push('begin')}`);
    vi.mocked(deactivateDeviceDiscovery).mockImplementation(async () => `${orders.push('end')}`);
    detection.startDeviceDiscovery();
    const rest = drawPage(at('PreDetect', 'TimedOut'));
    await expect.element(text('step')).toBeVisible();
    systemActions.pause(true);
    rest(isResting);
    await new Promise((resolve) => setTimeout(resolve, 20));
    // Only one begin although the page was mounted during the search: it gives no second order
    // while one is on.
    expect(orders).toEqual(['begin', 'end']);
    systemActions.resume(true);
    rest(false);
    // The search begins again exactly once, whether the page hears the resume itself or starts
    // anew after its rest.
    expect(orders).toEqual(['begin', 'end', 'begin']);
  },
);

/*
 * Runs the service and driver pages in a browser, with the real stores and product logic but with
 * server calls, event waiters and navigation replaced. Most tests follow one path: provide puts a
 * product and its plug-in in place, draw shows a page, and clicks or store updates lead to what
 * the user should see. Setup before each test resets the stores and lets the server calls succeed,
 * so a test only states what differs.
 */
import { Component } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { waitForProvisioning, waitForRemoval } from '../../data/domain/eventWaiters.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { resetStores } from '../../data/stores/storeRegistry.ts';
import * as server from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { Product } from '../../records/records.ts';
import { inside } from '../../shell/routes/screens.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { hasUnsavedForm, UnsavedForm } from '../../ui/dialogs/unsavedForm.ts';
import { DriverDetailsPage } from './driverDetailsPage.tsx';
import { ServiceCatalogDetailsPage } from './serviceCatalogDetailsPage.tsx';
import { ServiceCatalogPage } from './serviceCatalogPage.tsx';
import { ServiceDetailsPage } from './serviceDetailsPage.tsx';
import { ServiceSettingsPage } from './serviceSettingsPage.tsx';
import { ServicesOverviewPage } from './servicesOverviewPage.tsx';

// With spy: true the modules keep their real code, but each export can be given another result by
// a test. Vitest moves these calls ahead of the imports, so the pages already get the wrapped
// functions.
vi.mock('../../data/transport/homeOperations.ts', { spy: true });
vi.mock('../../data/domain/eventWaiters.ts', { spy: true });

storeRegistration();

/**
 * The plug-in below names these keys, not the words: AppName 'Name' is shown as Tariffs,
 * Description 'Text' as Knows them.
 */
const wording = { en: { Name: 'Tariffs', Text: 'Knows them' } };
/**
 * A locator is looked up at the moment it is used, so it may be made before its button exists.
 */
const button = (name: string) => page.getByRole('button', { name });
let goTo: any;
let goBack: any;

/**
 * Provides a free, installed service unless told otherwise. Overrides are shallow: a test that
 * passes config replaces the whole of it and must name productKind again. The refresh comes last,
 * when product and plug-in are both in place.
 */
function provide(product: Partial<Product>, plugin: object = {}): void {
  systemActions.addProduct({
    type: 'T.ORX',
    version: '1',
    provisioned: true,
    config: { productKind: 'Free' },
    state: {},
    ...product,
  });
  // ProductType ties the plug-in to the product, whereas the id 'T' is what appears in the path of
  // a plug-in page.
  const named = { id: 'T', type: 'service', version: '1', ProductType: 'T.ORX', localization: wording };
  entityCache.plugins.set([{ ...named, AppName: 'Name', Description: 'Text', ...plugin } as never]);
  systemActions.refreshProducts();
}

beforeEach(() => {
  resetStores();
  // The reset drops calls and rejections left by the test before; the new value then keeps the
  // real request from being sent.
  vi.mocked(server.provisionProduct).mockReset().mockResolvedValue('');
  vi.mocked(server.removeProduct).mockReset().mockResolvedValue('');
  vi.mocked(server.fetchProduct).mockReset().mockResolvedValue([]);
  vi.mocked(server.updateSHCWithNewVersionOfProduct).mockReset().mockResolvedValue('');
  vi.mocked(waitForProvisioning).mockResolvedValue({} as never);
  vi.mocked(waitForRemoval).mockResolvedValue({} as never);
  // Navigation is only recorded. The page therefore stays drawn after it has asked to leave, and
  // tests can go on looking at it.
  goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
});
afterEach(clearDrawing);

const details = <ServiceDetailsPage params={{ type: 'T.ORX', version: '1' }} />;

// The third case is provisioned like the first, but its plug-in's own function reports a problem,
// and that word must win.
test.each<[string, boolean, object?]>([
  ['Active', true],
  ['Not active', false],
  ['Has a problem', true, { Info: { JsIsActiveFunction: () => 'Error' } }],
])('a list tells in words how a service is: %s', async (word, provisioned, plugin) => {
  provide({ provisioned }, plugin);
  draw([<ServiceCatalogPage key="modern" />, <ServicesOverviewPage key="classic" />]);
  // The exact name covers status word, name and description together. Two matches are expected,
  // one from each of the two lists drawn.
  const rows = page.getByRole('link', { name: `${word} Tariffs Knows them`, exact: true });
  await expect.poll(() => rows.elements().length).toBe(2);
});

test('an installed service opens its first page', async () => {
  provide({ provisioned: false }, { PostInclude: { Content: [{ JsPageName: 'Welcome' }] } });
  draw(details);
  await button('Install now').click();
  await expect.poll(() => goTo).toHaveBeenCalledExactlyOnceWith('/customContent/T/Welcome');
  // Still visible because goTo does nothing here. In the running app the plug-in's page would have
  // opened.
  await expect.element(page.getByText('Active', { exact: true })).toBeVisible();
  await expect.element(button('Install now')).not.toBeInTheDocument();
  // Another phone has removed it.
  systemActions.updateProductState('T.ORX', { activeOnShc: false });
  await expect.element(button('Install now')).toBeVisible();
});

test('a plug-in’s page is shown also for a service that has reported nothing yet', async () => {
  const Page = ({ state }: { state: object }) => <p>{Object.keys(state).length} reports</p>;
  // An explicit undefined overrides the empty state that provide fills in, since spreading copies
  // undefined values too. The page then gets the fallback object, which has 0 keys.
  provide({ state: undefined }, { Info: { CustomUiJsPage: Page } });
  draw(details);
  await expect.element(page.getByText('0 reports')).toBeVisible();
});

test('a page opened again finds the installation that is under way', async () => {
  provide({ provisioned: false });
  // The waiter hangs on this promise, so the installation stays under way until the test resolves
  // it.
  const { promise, resolve } = Promise.withResolvers<never>();
  vi.mocked(waitForProvisioning).mockReturnValue(promise);
  draw(details);
  await button('Install now').click();
  // Taking the drawing away discards the first page with its state. The second one can know of the
  // installation only from outside itself.
  clearDrawing();
  draw(details);
  await expect.element(page.getByRole('dialog', { name: /is being installed/ })).toBeVisible();
  resolve({} as never);
  await expect.element(page.getByText('Active', { exact: true })).toBeVisible();
  // The second page joined the running installation; a second order would make this count 2.
  expect(server.provisionProduct).toHaveBeenCalledOnce();
});

// The last column is how many steps back the answer causes: Cancel after a refusal leaves the page
// (1), OK after a passing trouble stays (0).
test.each([
  [staticConfig.errorCodes.shcInvalidOperation, /Remove a service/, 'Cancel', 1],
  [staticConfig.errorCodes.serviceUnavailable, 'That did not work. Please try again.', 'OK', 0],
])('a service that could not be installed says so: %i', async (errorcode, advice, answer, steps) => {
  provide({ provisioned: false });
  vi.mocked(server.provisionProduct).mockRejectedValue({ errorcode });
  draw(details);
  await button('Install now').click();
  const dialog = page.getByRole('dialog', { name: 'The service was not installed' });
  await expect.element(dialog.getByText(advice)).toBeVisible();
  await dialog.getByRole('button', { name: answer }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(goBack).toHaveBeenCalledTimes(steps);
  await expect.element(page.getByText('Not active')).toBeVisible();
});

test('the notice goes when the unit has the service all the same', async () => {
  provide({ provisioned: false });
  vi.mocked(server.provisionProduct).mockRejectedValue({
    errorcode: staticConfig.errorCodes.serviceUnavailable,
  });
  draw(details);
  await button('Install now').click();
  const dialog = page.getByRole('dialog', { name: 'The service was not installed' });
  await expect.element(dialog).toBeVisible();
  // Nobody presses OK here. The report that the service is active has to close the dialog by
  // itself.
  systemActions.updateProductState('T.ORX', { activeOnShc: true });
  await expect.element(dialog).not.toBeInTheDocument();
});

test('a service that takes its time may still come, and nobody is told to remove another one', async () => {
  provide({ provisioned: false });
  // The order itself succeeds and only the wait for the unit runs out, so the outcome is open and
  // must not be told as a refusal.
  vi.mocked(waitForProvisioning).mockRejectedValue({ errorcode: staticConfig.errorCodes.serviceTimeout });
  draw([details, <ServiceCatalogDetailsPage key="offer" params={{ serviceType: 'T.ORX' }} />]);
  // Both pages are drawn, so there are two such buttons: the first belongs to the details page,
  // the last to the catalogue's. The dialog of the first is closed before the second is pressed.
  await button('Install now').first().click();
  const dialog = page.getByRole('dialog', { name: 'This takes longer than usual' });
  await dialog.getByRole('button', { name: 'OK' }).click();
  await button('Install now').last().click();
  const news = page.getByText(/It may still come/);
  await expect.element(news).toBeVisible();
  systemActions.updateProductState('T.ORX', { activeOnShc: true });
  await expect.element(news).not.toBeInTheDocument();
  expect(goBack).not.toHaveBeenCalled();
});

// The flags say whether settings and installing are offered. A free extension is the one case with
// both: its service is active already, yet the extension can still be installed.
test.each<[string, Partial<Product>, settings: boolean, install: boolean]>([
  ['free and new', { provisioned: false }, false, true],
  ['free and active', {}, true, false],
  ['a free extension', { config: { productKind: 'Free', isExtension: 'True' } }, true, true],
  ['paid', { provisioned: false, config: { productKind: 'Paid' } }, false, false],
])('what the catalogue offers with a service that is %s', async (_, product, hasSettings, canInstall) => {
  provide(product, { PresentationAsset: 'tariffs.html' });
  draw(<ServiceCatalogDetailsPage params={{ serviceType: 'T.ORX' }} />);
  await expect.element(page.getByRole('heading', { name: 'Tariffs', level: 1 })).toBeVisible();
  // Counting elements does not wait, unlike expect.element, so the heading is awaited first to be
  // sure that the page is drawn.
  expect(button('Settings').elements().length).toBe(hasSettings ? 1 : 0);
  expect(button('Install now').elements().length).toBe(canInstall ? 1 : 0);
  // Scripts may run in the presentation, but without allow-same-origin the browser gives it an
  // origin of its own, apart from the app's.
  expect(document.querySelector('iframe')!.getAttribute('sandbox')).toBe('allow-scripts');
});

test('an extension that could not be installed says so, though its service is active', async () => {
  // provisioned stays true by default, so the failure has to show up even though the status says
  // active.
  provide({ config: { productKind: 'Free', isExtension: 'True' } });
  vi.mocked(server.provisionProduct).mockRejectedValue({ errorcode: staticConfig.errorCodes.serviceBusy });
  draw(<ServiceCatalogDetailsPage params={{ serviceType: 'T.ORX' }} />);
  await button('Install now').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That did not work. Please try again.');
});

test('an update that cannot be started can be tried again', async () => {
  provide({ state: { updateAvailable: 'True' } });
  // Only the first call fails. The second falls back to the success set before each test, after
  // which the button must go.
  vi.mocked(server.updateSHCWithNewVersionOfProduct).mockRejectedValueOnce({ errorcode: 1 });
  // The link is older than the last update.
  draw(<ServiceSettingsPage params={{ type: 'T.ORX', version: '0.9' }} />);
  await button('Update the service').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That did not work. Please try again.');
  await button('Update the service').click();
  await expect.element(button('Update the service')).not.toBeInTheDocument();
  expect(server.updateSHCWithNewVersionOfProduct).toHaveBeenLastCalledWith('T.ORX');
});

/**
 * A settings page as a plug-in may bring it: the entry lives in a field of the component instance,
 * and the save function is handed that instance to read it from.
 */
class DriverSettings extends Component<{ onChangeCallback: (change?: object) => void }> {
  entered = '';

  override render() {
    const { onChangeCallback } = this.props;
    return (
      <input
        aria-label="Speed"
        onChange={({ target }) => {
          // The field is written before the callback, so whatever the callback sets off already
          // finds the new value. The text itself serves as the flag that enables saving.
          this.entered = target.value;
          onChangeCallback({ enableButton: target.value });
        }}
      />
    );
  }
}

test('a driver’s settings are saved by its plug-in, from what the user has entered', async () => {
  // Fails for 'fast' alone, so one test can go through both a failed and a successful save.
  const save = vi.fn(async (settings: DriverSettings) => {
    if (settings.entered === 'fast') throw new Error('too fast');
  });
  provide(
    {},
    { type: 'device', Type: 'AddIn', Info: { CustomUiJsPage: DriverSettings, JsSaveFunction: save } },
  );
  draw(<DriverDetailsPage params={{ type: 'T.ORX' }} />);
  await expect.element(button('Save')).toBeDisabled();
  await page.getByRole('textbox', { name: 'Speed' }).fill('fast');
  // A report of the unit must not cost what was entered.
  systemActions.updateProductState('T.ORX', { fullVersion: '1.2' });
  await expect.element(page.getByText('1.2')).toBeVisible();
  await button('Save').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That did not work. Please try again.');
  // What was entered can be sent again, and is not dropped without a question.
  await expect.element(button('Save')).toBeEnabled();
  await button('Back').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  // The first call came from the Save button, the second from the dialog. Both failed, so the page
  // must not have been left.
  await expect.poll(() => save).toHaveBeenCalledTimes(2);
  expect(goBack).not.toHaveBeenCalled();

  await page.getByRole('textbox', { name: 'Speed' }).fill('slow');
  await button('Back').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => goBack).toHaveBeenCalledOnce();
  // All three calls got the same instance, and its field is read only now. That is why the first
  // two also give 'slow', though they ran while it held 'fast'.
  expect(save.mock.calls.map(([{ entered }]) => entered)).toEqual(['slow', 'slow', 'slow']);
});

test('a look at a choice page leaves the changed settings of a driver to be saved', async () => {
  // This settings page draws nothing, so no entry can enable Save; that can only come from the
  // unsaved form drawn next.
  provide({}, { type: 'device', Type: 'AddIn', Info: { CustomUiJsPage: () => null } });
  draw(<UnsavedForm />);
  await expect.poll(hasUnsavedForm).toBe(true);
  draw(<DriverDetailsPage params={{ type: 'T.ORX' }} />);
  await expect.element(button('Save')).toBeEnabled();
});

test('a link from one driver to another shows the other', async () => {
  // Takes the screen from the route table and not the imported page, so whatever the routes wrap
  // around the page is tested along.
  const Screen = await inside.DriverDetailsPage!();
  provide({}, { type: 'device', Type: 'AddIn' });
  systemActions.addProduct({ type: 'U.ORX', version: '1', state: { fullVersion: '7.7' } });
  // Added after provide, which sets the whole plug-in list and would drop an earlier entry.
  entityCache.plugins.push({ id: 'U', type: 'device', ProductType: 'U.ORX' } as never);
  const redraw = draw(<Screen params={{ type: 'T.ORX' }} />);
  // The same component is drawn in the same place with another type. React would keep the old
  // page's state here unless the screen sees to a fresh start.
  redraw(<Screen params={{ type: 'U.ORX' }} />);
  await expect.element(page.getByText('7.7')).toBeVisible();
});

test.each([
  [
    'Remove the driver',
    { type: 'device', Type: 'AddIn' },
    () => <DriverDetailsPage params={{ type: 'T.ORX' }} />,
  ],
  ['Remove the service', {}, () => <ServiceSettingsPage params={{ type: 'T.ORX', version: '1' }} />],
])('%s: a failure is told, and nothing changes', async (name, plugin, drawScreen) => {
  // Calls recorded by earlier tests are cleared, because the end of this test expects none at all.
  vi.spyOn(NavigationHistoryCache, 'goBackTo').mockClear().mockReturnValue();
  vi.mocked(server.removeProduct).mockRejectedValue({
    errorcode: staticConfig.errorCodes.controllerOffline,
  });
  provide({}, plugin);
  draw(drawScreen());
  await button(name).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('That did not work. Please try again.');
  // The product must still count as installed, so a failed removal may not change the cache ahead
  // of the unit's answer.
  expect(entityCache.products.first(() => true)?.provisioned).toBe(true);
  expect(NavigationHistoryCache.goBackTo).not.toHaveBeenCalled();
});

test('a removed driver leaves the app’s products', async () => {
  vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  provide({}, { type: 'device', Type: 'AddIn' });
  draw(<DriverDetailsPage params={{ type: 'T.ORX' }} />);
  await button('Remove the driver').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  await expect.poll(() => NavigationHistoryCache.goBackTo).toHaveBeenCalledOnce();
  // The driver is gone from the cache altogether, not merely marked as no longer provisioned.
  expect(entityCache.products.all()).toEqual([]);
});

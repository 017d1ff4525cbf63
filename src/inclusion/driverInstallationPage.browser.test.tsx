import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { setCurrentShc } from '../data/domain/currentShc.ts';
import { waitForProvisioning } from '../data/domain/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import * as server from '../data/transport/homeOperations.ts';
import { clearDrawing, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { ProductsStore } from '../plugins/productsStore.ts';
import { rebootShc } from '../settings/unit/shcMaintenance.ts';
import { ShcStore } from '../settings/unit/shcStore.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { DeviceIntroPage } from './deviceIntroPage.tsx';
import { DriverInstallationPage } from './driverInstallationPage.tsx';
import { DriverInstallationResetShcPage } from './driverInstallationResetShcPage.tsx';

vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../data/domain/eventWaiters.ts', { spy: true });
vi.mock('../settings/unit/shcMaintenance.ts', { spy: true });
vi.mock('../signIn/accountRedirects.ts', { spy: true });

const { errorCodes, generalStatic } = staticConfig;
registerStore('products', new ProductsStore());
registerStore('shc', new ShcStore());
const uid = 'Demo.ORX.Plug.1.0';
let goInto: any;
let goBack: any;

function install({ provisioned = false, PreDetection = {}, Info = {} }): void {
  const supportedDevice = { DeviceUid: uid, PreDetection };
  const plugin = {
    id: 'Plugs',
    type: 'device',
    Type: 'AddIn',
    ProductType: 'Demo.ORX',
    Info,
    SupportedDevices: [supportedDevice],
  } as never;
  entityCache.plugins.set([plugin]);
  entityCache.devicePluginByUid.set({ [uid]: { plugin, supportedDevice } });
  void entityCache.products.set([
    { type: 'Demo.ORX', version: '1', provisioned, state: { enabledByUser: true } },
  ]);
}
const open = (pluginId = 'Plugs') =>
  drawPage(<DriverInstallationPage params={{ pluginId, deviceUid: uid }} />);
const button = (name: string) => page.getByRole('button', { name });

beforeEach(() => {
  setCurrentShc('1.2', generalStatic.SHC_TYPE.QUOREL);
  entityCache.slots.set({ '': {} as never });
  vi.mocked(server.provisionProduct).mockReset().mockResolvedValue('');
  vi.mocked(server.fetchProduct).mockReset().mockResolvedValue([]);
  vi.mocked(waitForProvisioning)
    .mockReset()
    .mockResolvedValue({} as never);
  goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
});
afterEach(clearDrawing);

test('who has a virtual unit is led to the one that a device needs, who has another one is not', async () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  const texts = { Intro: { HtmlTag: 'Intro' }, localization: { en: { Intro: 'A plug' } } };
  entityCache.plugins.set([{ id: 'Plugs', SHCSupported: [], ...texts } as never]);
  const intro = <DeviceIntroPage params={{ pluginId: 'Plugs' }} />;
  drawPage(intro);
  await expect.element(button('Find out more')).toBeDisabled();
  clearDrawing();
  setCurrentShc('1.2', generalStatic.SHC_TYPE.VIRTUAL);
  drawPage(intro);
  await button('Find out more').click();
  expect(goTo).toHaveBeenCalledExactlyOnceWith('/deviceIntro/upgradeNeeded');
});

test.each<[string, Parameters<typeof install>[0], string | undefined, string]>([
  ['an unknown plug-in', {}, 'Unheard', `/addDevice/Unheard/${uid}`],
  ['a driver that is there', { provisioned: true }, undefined, `/addDevice/Plugs/${uid}`],
  [
    'a driver that is there, and pages of the chosen kind',
    { provisioned: true, PreDetection: { Content: [{}] }, Info: { ShcRebootAfterDriverInstall: true } },
    undefined,
    `/customPages/Plugs/PreDetect/0/-1/${uid}`,
  ],
])('%s: the page gives way', async (_, plugin, pluginId, next) => {
  install(plugin);
  open(pluginId);
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith(next);
});

test('the restart that a driver needs is offered until the unit has taken the order', async () => {
  install({ provisioned: true, Info: { ShcRebootAfterDriverInstall: true } });
  entityCache.slots.set({ '': { isRestartDue: true } as never });
  open();
  const params = { pluginId: 'Plugs', deviceUid: uid };
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith(`/driverInstallationResetSHC/Plugs/${uid}`);
  clearDrawing();

  vi.mocked(rebootShc).mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  drawPage(<DriverInstallationResetShcPage params={params} />);
  await button('Restart').click();
  await button('Restart').click();
  await expect.poll(() => goInto).toHaveBeenCalledTimes(2);
  expect(goInto).toHaveBeenLastCalledWith(`/driverInstallation/Plugs/${uid}`);
  expect(rebootShc).toHaveBeenCalledTimes(2);
});

test('an installation outlives a pause; then the unit restarts if the driver asks for it', async () => {
  install({ Info: { ShcRebootAfterDriverInstall: true } });
  const { promise, resolve } = Promise.withResolvers<never>();
  vi.mocked(waitForProvisioning).mockReturnValue(promise);
  const rest = open();
  await button('Install now').click();
  rest(true);
  rest(false);
  await expect.element(page.getByText(/The driver is being installed/)).toBeVisible();
  resolve({} as never);
  await expect.element(button('Continue')).toBeVisible();
  rest(true);
  install({ provisioned: true, Info: { ShcRebootAfterDriverInstall: true } });
  rest(false);
  await button('Continue').click();
  await expect.poll(() => goInto).toHaveBeenCalledWith(`/driverInstallationResetSHC/Plugs/${uid}`);
  expect(server.provisionProduct).toHaveBeenCalledOnce();
});

test('whoever leaves an installation finds it under way when he comes back', async () => {
  install({});
  const { promise, resolve } = Promise.withResolvers<never>();
  vi.mocked(waitForProvisioning).mockReturnValue(promise);
  open();
  await button('Install now').click();
  clearDrawing();
  open();
  await expect.element(page.getByText(/The driver is being installed/)).toBeVisible();
  resolve({} as never);
  await expect.element(button('Continue')).toBeVisible();
  expect(server.provisionProduct).toHaveBeenCalledOnce();
});

test('a driver that does not exist or was refused leads back, a late one may still come', async () => {
  install({});
  open();
  for (const [errorcode, name] of [
    [errorCodes.entityNotFound, 'The driver was not found'],
    [errorCodes.shcInvalidOperation, 'The driver was not installed'],
  ] as const) {
    vi.mocked(server.provisionProduct).mockRejectedValueOnce({ errorcode });
    await button('Install now').click();
    await page.getByRole('dialog', { name }).getByRole('button', { name: 'Go back' }).click();
  }
  await expect.poll(() => goBack).toHaveBeenCalledTimes(2);
  // Nobody has asked the unit: it can be tried again at once.
  vi.mocked(server.provisionProduct).mockRejectedValueOnce({ errorcode: errorCodes.serviceUnavailable });
  await button('Install now').click();
  await page.getByRole('dialog', { name: 'The driver was not installed' }).getByRole('button').click();
  vi.mocked(waitForProvisioning).mockRejectedValue({ errorcode: errorCodes.serviceTimeout });
  for (const choice of ['Close', 'Continue']) {
    await button('Install now').click();
    const dialog = page.getByRole('dialog', { name: 'This takes longer than usual' });
    await dialog.getByRole('button', { name: choice }).click();
  }
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/addDevice');
});

test('an order that seemed to be lost: once the unit has the driver, the page goes on to the restart', async () => {
  install({ Info: { ShcRebootAfterDriverInstall: true } });
  vi.mocked(server.provisionProduct).mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe });
  open();
  await button('Install now').click();
  await expect.element(page.getByRole('dialog', { name: 'This takes longer than usual' })).toBeVisible();
  systemActions.updateProductState('Demo.ORX', { activeOnShc: true });
  await button('Continue').click();
  await expect.poll(() => goInto).toHaveBeenCalledWith(`/driverInstallationResetSHC/Plugs/${uid}`);
});

test.each([
  ['cannot be switched on', true],
  ['was opened by a link from outside, which switches nothing on,', false],
])('a driver that is there but %s is not called installed before it is', async (_what, isAskedFor) => {
  install({ provisioned: true });
  const [driver] = entityCache.products.all();
  void entityCache.products.set([{ ...driver!, state: { enabledByUser: false } }]);
  vi.spyOn(NavigationHistoryCache, 'isAskedFor').mockReturnValue(isAskedFor);
  vi.mocked(server.activateProduct).mockReset().mockRejectedValue({ errorcode: 1 });
  vi.mocked(server.provisionProduct).mockRejectedValueOnce({ errorcode: errorCodes.entityNotFound });
  open();
  await button('Install now').click();
  await expect.element(button('Go back')).toBeVisible();
  expect(server.activateProduct).toHaveBeenCalledTimes(isAskedFor ? 1 : 0);
});

test('who closes the terms is asked again, also when this one has rested meanwhile', async () => {
  install({});
  vi.mocked(server.provisionProduct).mockRejectedValue({ errorcode: errorCodes.termsAndConditions });
  vi.mocked(redirectToTermsAndCondition).mockRejectedValueOnce(new Error('closed'));
  const rest = open();
  await button('Install now').click();
  await button('Read and accept').click();
  rest(true);
  rest(false);
  await expect.element(button('Read and accept')).toBeVisible();
  vi.mocked(redirectToTermsAndCondition).mockResolvedValueOnce();
  await button('Read and accept').click();
  await expect.element(button('Install now')).toBeVisible();
});

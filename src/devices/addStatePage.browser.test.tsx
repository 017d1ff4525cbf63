/*
 * Draws the page in a browser and follows a new state from its name to the leave for the overview,
 * for classic units and for others. The domain modules are spied on: each test says through
 * `isShcClassic` which unit it has, and `addDevice` and `waitForDeviceState` play the unit's two
 * answers. `saved` tells what was sent, and `leave` whether the page was given up. For classic
 * units `detect` stands in for the discovery, whose start is only counted.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { isShcClassic } from '../data/domain/currentShc.ts';
import { addDevice } from '../data/domain/deviceOperations.ts';
import { waitForDeviceState } from '../data/domain/eventWaiters.ts';
import { createVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions, systemActions } from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { AddStatePage } from './addStatePage.tsx';

vi.mock('../data/domain/currentShc.ts', { spy: true });
vi.mock('../data/domain/deviceOperations.ts', { spy: true });
vi.mock('../data/domain/eventWaiters.ts', { spy: true });

storeRegistration();

const name = page.getByRole('textbox', { name: 'Name of the state' });
const save = page.getByRole('button', { name: 'Save' });
let leave: any;
let discover: any;

beforeEach(() => {
  clearDrawing();
  resetStores();
  languageService.setLanguage('en');
  leave = vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockReturnValue();
  discover = vi.spyOn(getStore('detectedDevices'), 'onStartDeviceDiscovery').mockReturnValue();
  vi.mocked(waitForDeviceState).mockResolvedValue({});
  // The reset also drops the calls of the test before, which `saved` would otherwise list again.
  vi.mocked(addDevice).mockReset().mockResolvedValue();
  const plugin = { id: 'States' } as never;
  entityCache.devicePluginByUid.define('VariableActuator.ORX.VariableActuator.2.0', { plugin });
});

/** As the central unit proposes it. */
const detect = (id: string) =>
  deviceDetectionActions.deviceDetected({ data: createVariableActuator(id, '') } as never);
/**
 * Reduces each call to id and name, the two values that must stay the same between tries.
 */
const saved = () => vi.mocked(addDevice).mock.calls.map(([{ id, config }]) => [id, config.name]);

test('a new state gets an id of its own, and is listed once it is there', async () => {
  vi.mocked(isShcClassic).mockReturnValue(false);
  draw(<AddStatePage />);
  // A blank does not count as a name, as the check trims it.
  await name.fill(' ');
  await expect.element(save).toBeDisabled();
  await name.fill('Party');
  await save.click();
  expect(saved()).toEqual([[expect.stringMatching(/^[0-9a-f]{32}$/), 'Party']]);
  await expect.poll(() => leave.mock.calls).toEqual([['/statesOverview']]);
});

test('a classic unit proposes the state; one that was taken meanwhile is not taken again', async () => {
  vi.mocked(isShcClassic).mockReturnValue(true);
  draw(<AddStatePage />);
  await expect.element(page.getByText(/preparing a new state/)).toBeVisible();
  detect('first');
  await name.fill('Party');
  // The proposed id now belongs to a known device, so the save finds no free proposal and starts
  // another discovery.
  systemActions.addOrUpdateDevice(createVariableActuator('first', 'Somebody else was faster'));
  await save.click();
  await expect.element(page.getByText(/preparing a new state/)).toBeVisible();
  // Nothing was sent; the two discoveries are the one at mounting and the one from the save.
  expect([saved(), discover.mock.calls.length]).toEqual([[], 2]);

  detect('second');
  // The name has outlived the waiting row that stood in place of the form.
  await expect.element(name).toHaveValue('Party');
  await save.click();
  expect(saved()).toEqual([['second', 'Party']]);
});

test.each([
  [
    'the unit cannot use',
    () => {
      // This wait never settles, so the failure can come only from `addDevice`, and must not be
      // held up by the wait. In the other case the record is taken and the event brings the
      // refusal. Both answers hold for one call; the second try meets the good ones from
      // `beforeEach`.
      vi.mocked(waitForDeviceState).mockReturnValueOnce(new Promise(() => {}));
      vi.mocked(addDevice).mockRejectedValueOnce({ errorcode: 1 });
    },
  ],
  [
    'the unit did not include',
    () =>
      vi
        .mocked(waitForDeviceState)
        .mockResolvedValueOnce({ properties: { deviceInclusionState: 'InclusionFailed' } }),
  ],
])('a state that %s keeps its name for the next try', async (_reason, refuse) => {
  vi.mocked(isShcClassic).mockReturnValue(false);
  refuse();
  draw(<AddStatePage />);
  await name.fill('Party');
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(name).toHaveValue('Party');
  await save.click();
  await expect.poll(() => leave.mock.calls).toEqual([['/statesOverview']]);
  // The first try may have made it all the same.
  expect(saved()[1]).toEqual(saved()[0]);
});

test('a state counts as made when only the word that it is ready was lost', async () => {
  vi.mocked(isShcClassic).mockReturnValue(false);
  // Rejects at each call, unlike a refusal, which comes as an event with `InclusionFailed`. As
  // `addDevice` succeeds, the page must leave without a second try.
  vi.mocked(waitForDeviceState).mockRejectedValue({ errorcode: 1 });
  draw(<AddStatePage />);
  await name.fill('Party');
  await save.click();
  await expect.poll(() => leave.mock.calls).toEqual([['/statesOverview']]);
});

test('a pause while a state is saved does not save it twice', async () => {
  vi.mocked(isShcClassic).mockReturnValue(false);
  let finish = () => {};
  vi.mocked(waitForDeviceState).mockReturnValue(new Promise<any>((resolve) => (finish = () => resolve({}))));
  const rest = drawPage(<AddStatePage />);
  await name.fill('Party');
  await save.click();
  rest(true);
  // The unit's answer falls into the rest. Nothing is awaited before `rest(false)`, so the code
  // that waits for the answer goes on only after the page was called back.
  finish();
  rest(false);
  await expect.poll(() => leave.mock.calls).toEqual([['/statesOverview']]);
  expect(saved()).toHaveLength(1);
});

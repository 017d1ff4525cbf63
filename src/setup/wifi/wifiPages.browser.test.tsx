/*
 * Draws the Wi-Fi set-up pages in a real browser and plays the unit and the phone. Spies stand in
 * for the Bluetooth calls, or a stub takes the place of nativePhone, while the unit's reports are
 * sent as actions, so that they take the way through the stores to the page. Moves to other pages
 * are recorded and not carried out, which leaves the page under test drawn and lets a test go on
 * after a move. Where a time limit matters, the clock is a fake one that the test moves by hand.
 */
import type { ComponentType } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { phone } from '../../phone/phone.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { BluetoothWifiScanner } from './bluetoothWifiScanner.ts';
import { BluetoothWifiWriter } from './bluetoothWifiWriter.ts';
import { ConnectToNetwork } from './connectToNetworkPage.tsx';
import { SetupWlan } from './setupWlanPage.tsx';
import { ShcHotspots } from './shcHotspotsPage.tsx';
import { connectToWifiActions } from './wifiActions.ts';
import { ShcScanTimeout, WlanSetupInstructions } from './wifiInstructionPages.tsx';
import { WlanConnectionPage } from './wlanConnectionPage.tsx';

const { BLUETOOTH, LONG_TIMEOUT, MEDIUM_TIMEOUT } = staticConfig.generalStatic;
const { FAILED, SUCCESS } = BLUETOOTH.SUBSCRIBE_STATUS;

// Pages look their stores up by name, so these have to be registered before the first page is
// drawn.
storeRegistration();

/**
 * Spying on a method that is spied on already gives the same spy, so mockReset takes away the
 * calls of earlier tests. The move itself does nothing.
 */
const spyOn = (move: 'goTo' | 'goInto') =>
  vi.spyOn(NavigationHistoryCache, move).mockReset().mockReturnValue();

afterEach(() => {
  clearDrawing();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['never answers', new Promise<boolean>(() => {}), [['/firstTimeUse/shcScanTimeout']]],
  ['answers', Promise.resolve(true), []],
])('a chosen unit that %s', async (_case, answer, expected) => {
  vi.useFakeTimers();
  // Without an address the page would leave at once, before it asks whether the unit is connected.
  vi.spyOn(BluetoothHotspotClient, 'getConnectionAddress').mockReturnValue('a');
  vi.spyOn(BluetoothHotspotClient, 'isConnected').mockReturnValue(answer);
  vi.spyOn(BluetoothWifiScanner, 'getWifiNetworks').mockResolvedValue();
  const left = spyOn('goInto');
  draw(<WlanConnectionPage />);
  // One millisecond past the limit. The promise that stays open lets the page's timer fire; the
  // answer true has cancelled it, and no move is recorded.
  await vi.advanceTimersByTimeAsync(MEDIUM_TIMEOUT + 1);
  expect(left.mock.calls).toEqual(expected);
});

/**
 * A form that sends credentials, and the ways in which it hears how a try has ended: refused by
 * the unit, lost on the way, or successful. The two pages listen to different actions, and the
 * test below treats them alike through this type.
 */
interface Way {
  Page: ComponentType;
  label: string;
  button: string;
  refuse: () => void;
  lose: () => void;
  succeed: () => void;
}
/** A network that the unit sees, and one that was typed in. */
const ways: Way[] = [
  {
    Page: ConnectToNetwork,
    label: 'Wi-Fi password',
    button: 'Continue',
    // The status has to come first. A pending state that ends without a status is what "lose"
    // plays.
    refuse: () => {
      btActions.connectedStatus(FAILED);
      btActions.changeBtPendingState(false);
    },
    lose: () => btActions.changeBtPendingState(false),
    succeed: () => btActions.connectedStatus(SUCCESS),
  },
  {
    Page: SetupWlan,
    label: 'Name of the network',
    button: 'Continue',
    refuse: () => connectToWifiActions.updateSubscribeStatus(FAILED),
    lose: connectToWifiActions.btHasWriteError,
    succeed: () => connectToWifiActions.updateSubscribeStatus(SUCCESS),
  },
];

test.each(ways)(
  'each end of a try is told, and ends its time; a success clears the form: $label',
  async (way) => {
    vi.useFakeTimers();
    const opened = spyOn('goTo');
    // Marks the try as under way, so that a later false tells the page of its end.
    vi.spyOn(BluetoothHotspotClient, 'connectToWifiNetwork').mockImplementation(async () =>
      btActions.changeBtPendingState(true),
    );
    vi.spyOn(BluetoothWifiWriter, 'connectToWifiNetwork').mockResolvedValue();
    // Done before drawing, as the list of networks does it before it opens the password page.
    btActions.selectWifiBtNetwork({ ssid: 'Lind' });
    draw(<way.Page />);
    await page.getByLabelText(way.label).fill('secret');
    const connect = () => page.getByRole('button', { name: way.button }).click();
    const isPasswordWrong = page.getByText(/Is the password right/);
    const isLost = page.getByText(/did not reach the central unit/);

    await connect();
    way.refuse();
    await expect.element(isPasswordWrong).toBeVisible();
    await connect();
    // A new try takes the message of the former one away.
    await expect.element(isPasswordWrong).not.toBeInTheDocument();
    way.lose();
    await expect.element(isLost).toBeVisible();
    // Two tries have ended by now, one refused and one lost. Had either left its timer running, it
    // would fire within this time and open the time-out page.
    await vi.advanceTimersByTimeAsync(LONG_TIMEOUT + 1);
    expect(opened).not.toHaveBeenCalled();

    await connect();
    // The third try gets no answer, so its time runs out and leads to one move.
    await vi.advanceTimersByTimeAsync(LONG_TIMEOUT + 1);
    expect(opened.mock.calls).toEqual([['/firstTimeUse/shcScanTimeout']]);

    // It gets there late.
    const disconnect = vi.spyOn(BluetoothHotspotClient, 'disconnect').mockReset().mockResolvedValue();
    way.succeed();
    // The recorded move did not take the page away, so it still hears the success and must go on
    // from there.
    await expect.poll(() => opened.mock.lastCall).toEqual(['/firstTimeUse/powerAndConnected']);
    expect(disconnect).toHaveBeenCalledOnce();
    clearDrawing();
    // The same network is chosen again, so an empty field shows that the success has cleared the
    // form, and not that another network was picked.
    btActions.selectWifiBtNetwork({ ssid: 'Lind' });
    draw(<way.Page />);
    await expect.element(page.getByLabelText(way.label)).toHaveValue('');
  },
);

test('who has no cable is not sent for one while the phone still looks for its Bluetooth', async () => {
  const opened = spyOn('goTo');
  // Kept open by the test, so that the button can be seen disabled before the phone has answered.
  const isEnabled = Promise.withResolvers<boolean>();
  const device = { ...phone().device, platform: 'iOS' };
  const bluetooth = {
    initialize: async (changed: (state: object) => void) => changed({}),
    hasPermission: async () => true,
    isLocationEnabled: async () => true,
    isEnabled: () => isEnabled.promise,
  };
  vi.stubGlobal('nativePhone', { device, bluetooth });
  draw(<WlanSetupInstructions />);
  const goOn = page.getByRole('button', { name: 'Continue' });
  await expect.element(goOn).toBeDisabled();
  isEnabled.resolve(true);
  await goOn.click();
  expect(opened.mock.calls).toEqual([['/firstTimeUse/connectingToCentralUnit']]);
});

test('a search for units that cannot begin does not turn for good', async () => {
  const opened = spyOn('goInto');
  // Rejects at once, so no scan runs whose end could take the page further. The page has to turn
  // the refusal itself into the move.
  const startScan = () => Promise.reject({ error: 'enable' });
  vi.stubGlobal('nativePhone', {
    device: phone().device,
    bluetooth: { startScan, stopScan: async () => {} },
  });
  draw(<ShcHotspots />);
  await expect.poll(() => opened.mock.calls).toEqual([['/firstTimeUse/shcScanTimeout']]);
});

test('a step back from "Not found" lets go of the unit, so that another phone can find it', async () => {
  vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  const disconnect = vi.spyOn(BluetoothHotspotClient, 'disconnect').mockReset().mockResolvedValue();
  draw(<ShcScanTimeout />);
  await page.getByRole('button', { name: 'Back' }).click();
  expect(disconnect).toHaveBeenCalledOnce();
});

import { afterEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { BluetoothHotspotClient } from './bluetoothHotspotClient.ts';
import { BluetoothWifiScanner } from './bluetoothWifiScanner.ts';
import { WlanConnectionPage } from './wlanConnectionPage.tsx';

storeRegistration();

afterEach(() => {
  clearDrawing();
  vi.useRealTimers();
});

test.each([
  ['never answers', new Promise<boolean>(() => {}), [['/firstTimeUse/shcScanTimeout']]],
  ['answers', Promise.resolve(true), []],
])('a chosen unit that %s', async (_case, answer, expected) => {
  vi.useFakeTimers();
  vi.spyOn(BluetoothHotspotClient, 'getConnectionAddress').mockReturnValue('a');
  vi.spyOn(BluetoothHotspotClient, 'isConnected').mockReturnValue(answer);
  vi.spyOn(BluetoothWifiScanner, 'getWifiNetworks').mockResolvedValue();
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReset().mockReturnValue();
  draw(<WlanConnectionPage />);
  await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.MEDIUM_TIMEOUT + 1);
  expect(goTo.mock.calls).toEqual(expected);
});

/*
 * Draws the finish page for a device that is detected and selected but not yet in the devices
 * store, then adds it and expects its category to appear in the list.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import * as categories from '../categories/categoryDeviceHelpers.ts';
import { deviceDetectionActions, systemActions } from '../data/stores/actionSets.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { DeviceInclusionFinishPage } from './deviceInclusionFinishPage.tsx';

vi.mock('../categories/categoryDeviceHelpers.ts', { spy: true });

storeRegistration();
afterEach(clearDrawing);

test('a device that comes later than the page is found in its category all the same', async () => {
  const device = { id: 'd1', serialNumber: '1', type: 'L', product: 'P', version: '1', config: {} } as never;
  // The fixed answer makes the result depend on the arrival of the device alone, not on how the
  // helper sorts this sparse record.
  vi.mocked(categories.getCategoryIconsAndCategoryNames).mockReturnValue([{ name: 'Light', icon: 'lamp' }]);
  deviceDetectionActions.deviceDetected({ data: device });
  deviceDetectionActions.deviceSelected({ data: device });
  draw(<DeviceInclusionFinishPage />);
  // This wait has to come before the device is stored, or the late arrival would not be tested.
  await expect.element(page.getByText('You can find it under “Devices”.')).toBeVisible();
  systemActions.addOrUpdateDevice(device);
  await expect.element(page.getByRole('listitem')).toHaveTextContent('Light');
});

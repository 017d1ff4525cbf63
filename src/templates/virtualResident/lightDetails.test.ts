/*
 * Checks that a white lamp is switched by brightness if it has that capability, and by colour
 * temperature only if it hasn't.
 */
import { expect, test } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getLightDetails } from './lightDetails.ts';

test.each([
  [['ColorTemperature', 'Brightness'], { action: 'brightness', onActionValue: 100, offActionValue: 0 }],
  [['ColorTemperature'], { action: 'colorTemperature' }],
])('a white lamp with %s is switched by what can put it out', (types, expected) => {
  const capabilities = types.map((type) => ({ id: 'lamp', capabilityId: type, type }));
  void entityCache.capabilityConfigs.set(capabilities as never);
  // The trailing 2.0 is cut off before the product is compared.
  const lamp = { id: 'lamp', label: 'Lamp', deviceUid: 'Glow.Lumora.ColorTemperatureLight.2.0' };
  expect(getLightDetails(lamp)).toMatchObject(expected);
});

/*
 * Sends capability actions to a real store and checks that configurations and states are removed
 * together.
 */
import { expect, test, vi } from 'vitest';
import { systemActions } from '../stores/actionSets.ts';
import { CapabilitiesStore } from './capabilitiesStore.ts';

vi.mock('../storage/localDatabase.ts');

const capabilities = new CapabilitiesStore();

test('removed capabilities take their states along; removing the unknown changes nothing', () => {
  const capability = { id: 'lamp', capabilityId: 'dim', device: '/device/lamp', type: 'Dimmer', config: {} };
  systemActions.addCapability(capability);
  // No entry has the id `power` yet, so the change adds one beside `dim`, although both share the
  // same `id`.
  systemActions.changeCapability({ ...capability, capabilityId: 'power' });
  for (const capabilityId of ['dim', 'power']) {
    systemActions.updateCapabilityState(capabilityId, { id: 'lamp', capabilityId, state: [] });
  }
  // `unknown` matches nothing and must not disturb the removal of `dim`.
  systemActions.removeCapabilities(['dim', 'unknown']);
  expect(capabilities.state.capabilities.map(({ capabilityId }) => capabilityId)).toEqual(['power']);
  expect(capabilities.state.states.map(({ capabilityId }) => capabilityId)).toEqual(['power']);
});

import { getCapabilityStates, replaceCapabilityStates } from '../stores/capabilityState.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { getAllCapabilityStates, getAllDeviceStates } from '../transport/homeOperations.ts';
import { applyAnswer } from './signedInAnswers.ts';

/** Loads the states of all devices and capabilities again, after events were missed. */
export function updateDevicesStatesAndConfigFromBE(): Promise<void> {
  return applyAnswer(
    Promise.all([getAllDeviceStates(), getAllCapabilityStates()]),
    ([deviceStates, capabilityStates]) => {
      systemActions.setDeviceStates(deviceStates);
      replaceCapabilityStates(getCapabilityStates(capabilityStates));
      actions.refreshCapabilityStates();
    },
    'Failed updating states and config: ',
  );
}

import { getCapabilityStates, replaceCapabilityStates } from '../stores/capabilityState.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import {
  getAllCapabilityStates,
  getAllDeviceStates,
  getControllerStatus,
} from '../transport/homeOperations.ts';
import { applyAnswer } from './signedInAnswers.ts';

/**
 * Loads the states of all devices and capabilities again, after events were missed; and the whole home when its
 * configuration is not the one known before.
 */
export async function updateDevicesStatesAndConfigFromBE(knownConfig: number | undefined): Promise<void> {
  const failure = 'Failed updating states and config: ';
  const states = Promise.all([getAllDeviceStates(), getAllCapabilityStates()]);
  await applyAnswer(
    states,
    ([deviceStates, capabilityStates]) => {
      systemActions.setDeviceStates(deviceStates);
      replaceCapabilityStates(getCapabilityStates(capabilityStates));
      actions.refreshCapabilityStates();
    },
    failure,
  );
  await applyAnswer(
    getControllerStatus(),
    ({ gateway }) => {
      if (Number(gateway.configVersion) !== knownConfig) actions.checkShc();
    },
    failure,
  );
}

import { configVersionOf } from '../domain/accountSlot.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { getCapabilityStates, replaceCapabilityStates } from '../stores/capabilityState.ts';
import {
  getAllCapabilityStates,
  getAllDeviceStates,
  getControllerStatus,
} from '../transport/homeOperations.ts';
import { applyAnswer } from './signedInAnswers.ts';

const failure = 'Failed updating states and config: ';

/** Loads the whole home again when its configuration is not the one known before. */
export const reloadChangedHome = (knownConfig: number | undefined): Promise<void> =>
  applyAnswer(
    getControllerStatus(),
    (status) => {
      if (configVersionOf(status) !== knownConfig) actions.checkShc();
    },
    failure,
  );

/** After events were missed: loads the states of all devices and capabilities again, and a changed home. */
export async function updateDevicesStatesAndConfigFromBE(knownConfig: number | undefined): Promise<void> {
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
  await reloadChangedHome(knownConfig);
}

import { platformAdapter } from '../signIn/platformAdapter.ts';

/** The phone. All but the platform are empty until the bridge has told. */
export const pluginSystemInfo = {
  get deviceId() {
    return platformAdapter.device.id;
  },
  get platform() {
    return platformAdapter.name;
  },
  get version() {
    return platformAdapter.device.version;
  },
  get model() {
    return platformAdapter.device.model;
  },
};

import { onDeInitialize } from '../data/deInitialisation.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { onClearStorage } from '../data/storage/storageReset.ts';
import type { SupportedDevice } from '../records/pluginRecord.ts';

let supportedDevices: SupportedDevice[] | undefined;

/** What the plug-ins' devices offer to rules, collected once. */
export const ScenarioCapabilityList = {
  get plugins(): SupportedDevice[] {
    supportedDevices ??= entityCache.plugins.all().flatMap(({ SupportedDevices }) => SupportedDevices ?? []);
    return supportedDevices;
  },
  /** The next read collects them anew. */
  clearPlugins(): void {
    supportedDevices = undefined;
  },
};

onClearStorage(() => ScenarioCapabilityList.clearPlugins());
onDeInitialize(() => ScenarioCapabilityList.clearPlugins());

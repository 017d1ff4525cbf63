import { staticConfig } from '../src/config/staticConfig.ts';
import { transformCapability } from '../src/data/domain/capabilityHelpers.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { createMessageDictionaries } from '../src/messages/messageProcessing.ts';
import { checkSignatures } from '../src/pluginApi/pluginEvaluator.ts';
import { installPlugins } from '../src/pluginApi/pluginInstaller.ts';
import { createDevicePluginDictionary } from '../src/plugins/devicePluginDictionary.ts';
import { tellPluginsInstalled } from '../src/plugins/installedPlugins.ts';
import { currentScenarioActions } from '../src/rules/model/currentScenarioActions.ts';
import { CurrentScenarioStore } from '../src/rules/model/currentScenarioStore.ts';
import { Scenario } from '../src/rules/model/scenario.ts';
// Fills in what the store needs.
import '../src/rules/scenarioService.ts';
import { PluginShelf, publicKey } from './plugins/bundles.ts';
import type { TestClient } from './testClient.ts';

/** For tests: what the app knows of the home once it is loaded, with the plug-ins running as they do there. */
export async function loadHome(client: TestClient): Promise<void> {
  staticConfig.constants.pluginPublicKey = publicKey;
  const bundles = await new PluginShelf().all();
  void entityCache.rawPlugins.set(bundles);
  await checkSignatures(bundles);
  installPlugins();

  const paths = ['device', 'capability', 'location', 'interaction'];
  const [devices, capabilities, locations, scenarios] = await Promise.all(
    paths.map((path) => client.get(path)),
  );
  const idOf = ({ id }: { id: string }) => id;
  entityCache.devices.setWith(devices, idOf);
  entityCache.locations.setWith(locations, idOf);
  entityCache.scenarios.setWith(scenarios, idOf);
  void entityCache.capabilityConfigs.set(capabilities.map(transformCapability).filter(Boolean));
  createDevicePluginDictionary();
  createMessageDictionaries();
}

/** For tests: reads a rule while this plug-in is missing. */
export function readWithout<V>(pluginId: string, read: () => V): V {
  const { plugins } = entityCache;
  const all = plugins.all();
  plugins.set(all.filter(({ id }) => id !== pluginId));
  tellPluginsInstalled();
  const view = read();
  plugins.set(all);
  tellPluginsInstalled();
  return view;
}

const editor = new CurrentScenarioStore();

/** For tests: a scenario as its page opens it. */
export function openScenario(scenario: Scenario): Scenario {
  currentScenarioActions.updateScenarioInStorage(scenario);
  currentScenarioActions.setScenario(scenario.id);
  return editor.state.scenario!;
}

/** The same of a ready-made one, before the user has chosen anything. */
export function openTemplate(templateId: string): Scenario {
  const scenario = new Scenario();
  Object.assign(scenario, { name: templateId, isPredefinedScenario: true, isActive: true });
  scenario.addTag({ [staticConfig.generalStatic.TEMPLATE_ID]: templateId });
  return openScenario(scenario);
}

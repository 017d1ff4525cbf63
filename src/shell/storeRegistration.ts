/*
 * Ties the app's stores to the names under which the registry hands them out, and creates them at
 * the start. One table of names and classes serves twice: at run time the function walks it to
 * build and register the instances, and at compile time the types derived from it tell which
 * instance belongs to which name. The registry has to be filled first, because the offers to
 * plug-ins read finished stores back from it. A further store therefore needs an import and one
 * entry in the table, placed where it should hear the actions.
 */
import { CapturedImagesStore } from '../cameras/capturedImagesStore.ts';
import { DeviceControlImagesStore } from '../cameras/deviceControlImagesStore.ts';
import { HomeScreenImagesStore } from '../cameras/homeScreenImagesStore.ts';
import { ImageViewerStore } from '../cameras/imageViewerStore.ts';
import { CategoryPluginStore } from '../categories/categoryPluginStore.ts';
import { ScrollStateStore } from '../categories/scrollStateStore.ts';
import { HeartbeatStore } from '../data/events/heartbeatStore.ts';
import { CapabilitiesStore } from '../data/homeStores/capabilitiesStore.ts';
import { CapabilityStateStore } from '../data/homeStores/capabilityStateStore.ts';
import { DevicePluginStore } from '../data/homeStores/devicesStore.ts';
import { ErrorStore } from '../data/homeStores/errorStore.ts';
import { HomeStore } from '../data/homeStores/homeStore.ts';
import { LocationsStore } from '../data/homeStores/locationsStore.ts';
import { MembersStore } from '../data/homeStores/membersStore.ts';
import { ScenarioPluginStore } from '../data/homeStores/scenariosStore.ts';
import { UserStorageSyncStore } from '../data/homeStores/userStorageSync.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { type StoreName, getStore, hasStore, registerStore } from '../data/stores/storeRegistry.ts';
import { LogEntryStore } from '../data/usage/logEntryStore.ts';
import { VariableActuatorStore } from '../devices/variableActuatorStore.ts';
import { HomepageStore } from '../home/homepageStore.ts';
import { UpdateCategoryStore } from '../home/updateCategoryStore.ts';
import { GeoLocationStore } from '../household/map/geoLocationStore.ts';
import { WelcomeScreenStore } from '../household/welcomeScreenStore.ts';
import { DeviceDetectionStore } from '../inclusion/deviceDetectionStore.ts';
import { AppInitializationStore } from '../load/appInitializationStore.ts';
import { IndicatorStore } from '../messages/indicatorStore.ts';
import { MessageStore } from '../messages/messageStore.ts';
import { NotificationStore } from '../messages/notificationStore.ts';
import { provideStore } from '../pluginApi/pluginRegistry.ts';
import { PluginsStore } from '../pluginApi/pluginsStore.ts';
import { pluginStore } from '../pluginApi/sharedObjects.ts';
import { InsightsStore } from '../plugins/insightsStore.ts';
import { ProductsStore } from '../plugins/productsStore.ts';
import { TipsStore } from '../plugins/tipsStore.ts';
import { CurrentScenarioStore } from '../rules/model/currentScenarioStore.ts';
import { UserStore } from '../settings/people/userStore.ts';
import { RestartStore } from '../settings/unit/restartStore.ts';
import { ShcStore } from '../settings/unit/shcStore.ts';
import { DetectedShcDevicesStore } from '../setup/detectedShcDevicesStore.ts';
import { FtuStore } from '../setup/ftuStore.ts';
import { ConnectToWifiStore } from '../setup/wifi/connectToWifiStore.ts';
import { WifiBtSetupStore } from '../setup/wifi/wifiBtSetupStore.ts';
import { WifiListStore } from '../setup/wifi/wifiListStore.ts';
import { MouldProtectionStore } from '../templates/mouldProtection/mouldProtectionStore.ts';
import { ApplicationStore } from './applicationStore.ts';
import { ToolTipStore } from './frame/toolTipStore.ts';
import { TakeOverStore } from './takeOverStore.ts';

/** In this order the stores hear every action, so the order is behaviour. */
const stores = {
  application: ApplicationStore,
  heartbeat: HeartbeatStore,
  categories: CategoryPluginStore,
  tips: TipsStore,
  plugins: PluginsStore,
  devices: DevicePluginStore,
  products: ProductsStore,
  shc: ShcStore,
  restart: RestartStore,
  user: UserStore,
  locations: LocationsStore,
  cloudStorage: UserStorageSyncStore,
  scenarios: ScenarioPluginStore,
  insights: InsightsStore,
  homepage: HomepageStore,
  home: HomeStore,
  members: MembersStore,
  capabilities: CapabilitiesStore,
  detectedDevices: DeviceDetectionStore,
  detectedShcDevices: DetectedShcDevicesStore,
  deviceControlImages: DeviceControlImagesStore,
  homeScreenImages: HomeScreenImagesStore,
  imageViewer: ImageViewerStore,
  logEntry: LogEntryStore,
  scrollState: ScrollStateStore,
  updateCategory: UpdateCategoryStore,
  toolTip: ToolTipStore,
  welcomeScreen: WelcomeScreenStore,
  geoLocation: GeoLocationStore,
  capturedImages: CapturedImagesStore,
  indicator: IndicatorStore,
  notification: NotificationStore,
  takeOver: TakeOverStore,
  message: MessageStore,
  appInitialization: AppInitializationStore,
  mouldProtection: MouldProtectionStore,
  error: ErrorStore,
  capabilityState: CapabilityStateStore,
  currentScenario: CurrentScenarioStore,
  ftu: FtuStore,
  variableActuator: VariableActuatorStore,
  wifiBtSetup: WifiBtSetupStore,
  wifiList: WifiListStore,
  connectToWifi: ConnectToWifiStore,
};

/**
 * Turns the table of classes into one of instances. For the key `error`, `(typeof
 * stores)['error']` is the type of the class itself, and `InstanceType` takes from it what `new
 * ErrorStore()` yields. An added or renamed entry changes this type by itself, so no second list
 * has to be kept in step.
 */
type Stores = { [N in keyof typeof stores]: InstanceType<(typeof stores)[N]> };

/**
 * Adds the names to the registry's own types, without the registry having to import the store
 * classes. This exists for the compiler alone; at run time a store is there once the function
 * below has registered it.
 */
declare module '../data/stores/storeRegistry.ts' {
  // The empty body is enough, since the members are inherited from `Stores`. It has to be an
  // interface: declarations of an interface merge across modules, those of a type alias do not.
  interface NamedStores extends Stores {}
}

/** Makes every store that isn't there yet, then offers some to plug-ins. Called once, before the first render. */
export function storeRegistration(): void {
  // `Object.entries` keeps the order in which the keys are written, here from `application` to
  // `connectToWifi`. That holds for names like these; a key that looks like a whole number would
  // jump to the front.
  for (const [name, StoreClass] of Object.entries(stores)) {
    // A name that is taken is skipped before its class is constructed, so the instance already
    // there keeps its state. The casts are needed because `Object.entries` loses the link between
    // a name and its class. They also silence the compiler, so the right pairing rests on the
    // table.
    if (!hasStore(name)) registerStore(name as StoreName, new StoreClass() as never);
  }

  // Plug-ins have names of their own: `capabilityState` is offered as `capabilityStateStore`,
  // `members` as `memberStore`. When a key of the table is renamed, the first argument here has to
  // stay.
  provideStore('capabilityStateStore', getStore('capabilityState'));
  provideStore('errorStore', getStore('error'));
  // Not a store of the table: the scenario data of the entity cache is offered under this name.
  provideStore('genericStore', entityCache.scenarioData);
  // This is the object shared with the plug-in API, not the `plugins` entry of the table.
  provideStore('pluginStore', pluginStore);
  provideStore('homeStore', getStore('home'));
  provideStore('memberStore', getStore('members'));
  provideStore('deviceStore', getStore('devices'));
}

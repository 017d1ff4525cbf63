import { HeartbeatStore } from '../data/events/heartbeatStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { UserStorageSyncStore } from '../data/storage/userStorageSync.ts';
import { AppInitializationStore } from '../data/stores/appInitializationStore.ts';
import { CapabilitiesStore } from '../data/stores/capabilitiesStore.ts';
import { CapabilityStateStore } from '../data/stores/capabilityStateStore.ts';
import { CategoryPluginStore } from '../data/stores/categoryPluginStore.ts';
import { CurrentScenarioStore } from '../data/stores/currentScenarioStore.ts';
import { DevicePluginStore } from '../data/stores/devicePluginStore.ts';
import { ErrorStore } from '../data/stores/errorStore.ts';
import { HomepageStore } from '../data/stores/homepageStore.ts';
import { HomeStore } from '../data/stores/homeStore.ts';
import { InsightsStore } from '../data/stores/insightsStore.ts';
import { LocationsStore } from '../data/stores/locationsStore.ts';
import { MembersStore } from '../data/stores/membersStore.ts';
import { NotificationStore } from '../data/stores/notificationStore.ts';
import { PluginsStore } from '../data/stores/pluginsStore.ts';
import { pluginStore } from '../data/stores/pluginStore.ts';
import { ProductsStore } from '../data/stores/productsStore.ts';
import { RestartStore } from '../data/stores/restartStore.ts';
import { ScenarioPluginStore } from '../data/stores/scenarioPluginStore.ts';
import { ShcStore } from '../data/stores/shcStore.ts';
import { type NamedStores, type StoreName, getStore, registerStore } from '../data/stores/storeRegistry.ts';
import { TakeOverStore } from '../data/stores/takeOverStore.ts';
import { TipsStore } from '../data/stores/tipsStore.ts';
import { UserStore } from '../data/stores/userStore.ts';
import { VariableActuatorStore } from '../data/stores/variableActuatorStore.ts';
import { CapturedImagesStore } from '../home/capturedImagesStore.ts';
import { DeviceControlImagesStore } from '../home/deviceControlImagesStore.ts';
import { HomeScreenImagesStore } from '../home/homeScreenImagesStore.ts';
import { ImageViewerStore } from '../home/imageViewerStore.ts';
import { ScrollStateStore } from '../home/scrollStateStore.ts';
import { UpdateCategoryStore } from '../home/updateCategoryStore.ts';
import { DetectedDevicesStore } from '../plugins/detectedDevicesStore.ts';
import { provideStore } from '../plugins/pluginCoreApi.ts';
import { GeoLocationStore } from '../settings/geoLocationStore.ts';
import { IndicatorStore } from '../settings/messages/indicatorStore.ts';
import { MessageStore } from '../settings/messages/messageStore.ts';
import { ConnectToWifiStore } from '../setup/connectToWifiStore.ts';
import { DetectedShcDevicesStore } from '../setup/detectedShcDevicesStore.ts';
import { FtuStore } from '../setup/ftuStore.ts';
import { WelcomeScreenStore } from '../setup/welcomeScreenStore.ts';
import { WifiBtSetupStore } from '../setup/wifiBtSetupStore.ts';
import { WifiListStore } from '../setup/wifiListStore.ts';
import { MouldProtectionStore } from '../templates/mouldProtectionStore.ts';
import { ApplicationStore } from './applicationStore.ts';
import { ToolTipStore } from './frame/toolTipStore.ts';
import { LogEntryStore } from './log/logEntryStore.ts';

/** In this order the stores hear every action, so the order is behaviour. */
const stores: { [N in StoreName]: new () => NamedStores[N] } = {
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
  detectedDevices: DetectedDevicesStore,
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

/** Makes every store, then offers some to plug-ins. Called once, before the first render. */
export function storeRegistration(): void {
  for (const [name, StoreClass] of Object.entries(stores))
    registerStore(name as StoreName, new StoreClass() as never);

  provideStore('capabilityStateStore', getStore('capabilityState'));
  provideStore('errorStore', getStore('error'));
  provideStore('genericStore', entityCache.scenarioData);
  provideStore('pluginStore', pluginStore);
  provideStore('homeStore', getStore('home'));
  provideStore('memberStore', getStore('members'));
  provideStore('deviceStore', getStore('devices'));
}

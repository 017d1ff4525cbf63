import { CapturedImagesStore } from '../../home/capturedImagesStore.ts';
import { DeviceControlImagesStore } from '../../home/deviceControlImagesStore.ts';
import { HomeScreenImagesStore } from '../../home/homeScreenImagesStore.ts';
import { ImageViewerStore } from '../../home/imageViewerStore.ts';
import { ScrollStateStore } from '../../home/scrollStateStore.ts';
import { UpdateCategoryStore } from '../../home/updateCategoryStore.ts';
import { DetectedDevicesStore } from '../../plugins/detectedDevicesStore.ts';
import { provideStore } from '../../plugins/pluginCoreApi.ts';
import { GeoLocationStore } from '../../settings/geoLocationStore.ts';
import { IndicatorStore } from '../../settings/messages/indicatorStore.ts';
import { MessageStore } from '../../settings/messages/messageStore.ts';
import { ConnectToWifiStore } from '../../setup/connectToWifiStore.ts';
import { DetectedShcDevicesStore } from '../../setup/detectedShcDevicesStore.ts';
import { FtuStore } from '../../setup/ftuStore.ts';
import { WelcomeScreenStore } from '../../setup/welcomeScreenStore.ts';
import { WifiBtSetupStore } from '../../setup/wifiBtSetupStore.ts';
import { WifiListStore } from '../../setup/wifiListStore.ts';
import { ApplicationStore } from '../../shell/applicationStore.ts';
import { ToolTipStore } from '../../shell/frame/toolTipStore.ts';
import { LogEntryStore } from '../../shell/log/logEntryStore.ts';
import { MouldProtectionStore } from '../../templates/mouldProtectionStore.ts';
import { HeartbeatStore } from '../events/heartbeatStore.ts';
import { entityCache } from '../storage/entityCache.ts';
import { UserStorageSyncStore } from '../storage/userStorageSync.ts';
import { AppInitializationStore } from './appInitializationStore.ts';
import { CapabilitiesStore } from './capabilitiesStore.ts';
import { CapabilityStateStore } from './capabilityStateStore.ts';
import { CategoryPluginStore } from './categoryPluginStore.ts';
import { CurrentScenarioStore } from './currentScenarioStore.ts';
import { DevicePluginStore } from './devicePluginStore.ts';
import { ErrorStore } from './errorStore.ts';
import { HomepageStore } from './homepageStore.ts';
import { HomeStore } from './homeStore.ts';
import { InsightsStore } from './insightsStore.ts';
import { LocationsStore } from './locationsStore.ts';
import { MembersStore } from './membersStore.ts';
import { NotificationStore } from './notificationStore.ts';
import { pluginStore } from './pluginStore.ts';
import { PluginsStore } from './pluginsStore.ts';
import { ProductsStore } from './productsStore.ts';
import { RestartStore } from './restartStore.ts';
import { ScenarioPluginStore } from './scenarioPluginStore.ts';
import { ShcStore } from './shcStore.ts';
import { type NamedStores, type StoreName, getStore, registerStore } from './storeRegistry.ts';
import { TakeOverStore } from './takeOverStore.ts';
import { TipsStore } from './tipsStore.ts';
import { UserStore } from './userStore.ts';
import { VariableActuatorStore } from './variableActuatorStore.ts';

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

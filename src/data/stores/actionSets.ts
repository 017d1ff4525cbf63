import type { LogEntry } from '../../log/logUpload.ts';
import type { CategoryRecord, SortedCategory } from '../../records/categoryRecord.ts';
import type { InsightRecord } from '../../records/insightRecord.ts';
import type { MessageRecord } from '../../records/messageRecord.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type {
  Address,
  CapabilityConfig,
  CapabilityState,
  CapabilityStateEntry,
  Coordinates,
  Device,
  Friend,
  Home,
  HomeSetup,
  HomeSetupAnswers,
  Location,
  Member,
  Message,
  Product,
  RawPlugin,
  Relationship,
  StateMap,
  User,
} from '../../records/records.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import type { TakeOver, TakeOverName } from '../../records/takeOver.ts';
import type { TipRecord } from '../../records/tipRecord.ts';
import { action, createActionSet } from './actionSet.ts';

/** Device discovery and inclusion. */
export const deviceDetectionActions = createActionSet({
  /** false: the kind of device is unknown. */
  startDeviceDiscovery: action<[productFilter?: string | false]>(),
  endDeviceDiscovery: action(),
  deviceDiscoveryStarted: action(),
  deviceDiscoveryEnded: action(),
  deviceDetected: action<[found: any]>(),
  deviceSelected: action<[found: any]>(),
  deviceReady: action<[deviceId: string]>(),
  halvexDeviceReady: action<[deviceId: string]>(),
  deviceInclusionFailed: action(),
  devicePinInclusionFailed: action(),
  deviceAndCapabilitiesReady: action(),
  deviceCapabilityReady: action<[capabilityId: string]>(),
  deviceConfigSaveMessageReceived: action<[deviceId: string, capabilityIds: string[]]>(),
  removeDetectedDevice: action<[deviceId: string]>(),
  resetInclusion: action<[forgetDetected?: boolean]>(),
  clearDeviceDiscoveryFailureList: action(),
  deviceInclusionFinished: action<[deviceId?: string]>(),
  manualInclusionStarted: action(),
  manualInclusionAborted: action(),
  locationSelected: action<[locationId: string]>(),
  typeAndTypeCategorySelected: action<[type: string, typeCategory: string]>(),
  deviceNameAdded: action<[name: string]>(),
  deviceTagAdded: action<[tags: Record<string, any>]>(),
  discardDetectedDevices: action<[product: string]>(),
});

export const errorActions = createActionSet({
  deviceDiscoveryFailure: action<[failureCode: any, deviceType?: string, manufacturer?: string]>(),
});

/** Steps of the data-load flow. */
export const loadActions = createActionSet({
  devices: action(),
  products: action(),
  relationship: action(),
  locations: action(),
  scenarios: action(),
  home: action(),
  plugins: action(),
  capabilityConfigs: action(),
  resetCompletedTasks: action(),
  setProgressValue: action<[value: number, offset?: number]>(),
  error: action<[error: any]>(),
});

/** Events from plug-in code and device tiles. */
export const pluginActions = createActionSet({
  deviceConfigChangedByPlugin: action<[changes: any]>(),
  showDeviceTooltip: action<[tooltip: any]>(),
  clearDeviceTooltip: action(),
  requestErrorHandled: action<[error: any]>(),
});

/** The event stream. */
export const socketActions = createActionSet({
  connected: action(),
  disconnected: action(),
  /** It doesn't open, and nothing tells why. */
  overdue: action(),
  ping: action(),
  heartbeat: action(),
  resetHeartbeat: action(),
  /** Nobody knows which: all that events tell has to be read again. */
  eventsMissed: action(),
});

/** Usage counting for the app-rating rule. */
export const usageMetricsActions = createActionSet({
  enable: action(),
  disable: action(),
  later: action(),
  recordException: action(),
  recordError: action(),
  recordWarning: action(),
});

/** The Wi-Fi set-up of the central unit over Bluetooth. */
export const btActions = createActionSet({
  selectWifiBtNetwork: action<[network: any]>(),
  changeBtPendingState: action<[pending: boolean]>(),
  addDetectedShcDevice: action<[device: { address: string; name: string; serialNumber: string }]>(),
  addNetworkCharacteristic: action<[value: any]>(),
  shcScanningTimeout: action<[timedOut: boolean]>(),
  reset: action(),
  connectedStatus: action<[status: number]>(),
  setLocationServicesPermission: action<[granted: boolean]>(),
  setScanningPermission: action<[granted: boolean]>(),
  resetWifiNetworks: action(),
  requestError: action(),
  connectToShcSucceed: action(),
  initializeBt: action(),
  stopBtScanning: action(),
  setPasswordStatus: action<any[]>(),
});

/** Entity changes and the life cycle of the app. */
export const systemActions = createActionSet({
  addOrUpdateDevice: action<[device: Device]>(),
  removeDevice: action<[deviceId: string]>(),
  updateDeviceState: action<[deviceId: string, states: StateMap]>(),
  setDeviceStates: action<[states: { id: string; state: StateMap }[]]>(),
  addCapability: action<[capability: CapabilityConfig]>(),
  changeCapability: action<[capability: CapabilityConfig]>(),
  removeCapabilities: action<[capabilityIds: string[]]>(),
  updateCapabilityState: action<[capabilityId: string, entry: CapabilityStateEntry]>(),
  /** The home has not carried out what it was told last, and is not told again. An action has no property. */
  orderMissed: action<[capabilityId: string, property?: string]>(),
  addLocation: action<[location: Location]>(),
  changeLocation: action<[location: Location]>(),
  removeLocation: action<[locationId: string]>(),
  addInteraction: action<[interaction: InteractionDto]>(),
  changeInteraction: action<[interaction: InteractionDto]>(),
  removeInteraction: action<[interactionId: string]>(),
  addMember: action<[member: Member]>(),
  changeMember: action<[member: Member]>(),
  removeMembers: action<[memberIds: string[]]>(),
  updateMemberState: action<[memberId: string, state: StateMap]>(),
  setHome: action<[home: Home]>(),
  /** None: this home has told nothing of itself. */
  setSetup: action<[homeSetup?: HomeSetup]>(),
  updateHomeState: action<[state: StateMap]>(),
  setUser: action<[user: User]>(),
  addFriend: action<[friend: Friend]>(),
  changeFriend: action<[friend: Friend]>(),
  refreshFriends: action<[friends: Friend[]]>(),
  setOwnerStatus: action<[owner: boolean]>(),
  setRelationship: action<[relationships: Relationship[]]>(),
  updateUserInfos: action(),
  removeFriends: action<any[]>(),
  addProduct: action<[product: Product]>(),
  changeProduct: action<[product: Product]>(),
  removeProducts: action<[productTypes: string[]]>(),
  updateProductState: action<[productType: string, properties: Record<string, any>]>(),
  refreshProducts: action(),
  addPlugin: action<[plugin: RawPlugin]>(),
  /** Further plug-ins have come after the start. */
  pluginsInstalled: action(),
  addCategoryPlugin: action<[plugin: CategoryRecord]>(),
  addDevicePlugin: action<[plugin: PluginRecord]>(),
  addInsightPlugin: action<[plugin: InsightRecord]>(),
  addScenarioPlugin: action<[plugin: ScenarioTemplate]>(),
  addServicePlugin: action<[plugin: PluginRecord]>(),
  addShcPlugin: action<[plugin: PluginRecord]>(),
  addTipsPlugin: action<[plugin: TipRecord]>(),
  updateInsightSubscriptions: action(),
  refreshUserStorage: action(),
  updateUserStorage: action(),
  shcConnected: action(),
  shcDisconnected: action<[error?: any]>(),
  setConfig: action<[configVersion: number]>(),
  initialize: action<[force?: boolean]>(),
  initialized: action(),
  reinitialize: action(),
  login: action<[credentials: { access: string; expires: number; refresh: string }]>(),
  pause: action<[inBackground?: boolean]>(),
  resume: action<[inBackground?: boolean]>(),
  appConnected: action(),
  appDisconnected: action(),
  setLanguage: action<[language: string]>(),
  setUtcOffset: action<[minutes: number]>(),
  updateShcData: action<[onSuccess?: () => void, onFailure?: (error?: any) => void]>(),
});

/** Everything else. */
export const actions = createActionSet({
  capabilityStateChanged: action<[capabilityId: string, states: StateMap]>(),
  capabilityStateChangeRequested:
    action<[state: CapabilityState | undefined, target: unknown, postedByPlugin?: boolean]>(),
  refreshCapabilityStates: action<[capabilityId?: string]>(),
  statesLoaded: action<[loaded?: boolean]>(),
  logout: action(),
  changePageTransitionState: action<[transition?: any]>(),
  changePendingState: action<[pending: boolean, text?: string, isForPlugin?: boolean]>(),
  orientationChanged: action(),
  sizeChanged: action(),
  deinitialize: action(),
  showMenu: action(),
  hideMenu: action(),
  newTakeOver: action<[takeOver: TakeOverName | TakeOver]>(),
  deleteTakeOver: action<[takeOverId: string]>(),
  /** All but notices, alarms and other messages, unless these are meant, too. */
  clearTakeOvers: action<[messagesToo?: 'messages too']>(),
  newNotification: action<[message?: MessageRecord | MessageRecord[]]>(),
  deleteNotification: action<[messageId: string]>(),
  clearNotifications: action(),
  routeChanged: action<[location: { pathname: string; search?: string; action?: string }]>(),
  loadMessages: action<[messages: MessageRecord[]]>(),
  newMessage: action<[message: MessageRecord]>(),
  deleteMessage: action<[messageId: string]>(),
  deleteAllMessages: action(),
  markAllMessagesAsRead: action(),
  markMessageAsRead: action<[messageId: string]>(),
  markMessageAsUnread: action<[messageId: string]>(),
  newIndicator: action<[message: MessageRecord]>(),
  deleteIndicator: action<[message: MessageRecord]>(),
  updateShc: action(),
  migrateShc: action(),
  startMigration: action(),
  finishMigration: action(),
  resetShc: action(),
  checkShc: action(),
  sortCategories: action<[categories: SortedCategory[]]>(),
  markTipRead: action(),
  checkDefaultVariableActuators: action(),
  logFlush: action<[entry: LogEntry]>(),
  newImageCaptured: action<[report: { capabilityId: string; data: any }]>(),
  addCapturedImagesToQueue: action<[capabilityId: string, callback: (image: any) => void]>(),
  removeCapturedImagesFromQueue: action<[callback: (image: any) => void]>(),
  captureDeviceControlImage: action<[capabilityId: string]>(),
  captureHomescreenImage: action<[capabilityId: string]>(),
  captureViewerImage: action<[capabilityId: string]>(),
  redirectImageToFullScreenMode:
    action<
      [
        selectedId: string | number,
        ids: (string | number)[],
        hideDelete: boolean,
        hideRefresh: boolean,
        showModal?: boolean,
      ]
    >(),
  deleteImage: action<[index: number, imageId: string | number]>(),
  deleteImageViewStoreData: action(),
  resetImageDeletedStatus: action(),
  updateDevicesOfCategory: action<[devices: Device[]]>(),
  updateScenariosOfCategory: action<[scenarios: InteractionDto[]]>(),
  updateDefaultCameraOfCategory: action<[deviceId?: string]>(),
  updateReportOfCategory: action<[deviceId?: string]>(),
  setStatusSelection: action<[status: { StatusOption: string; DeviceId?: string }]>(),
  editCategory: action<[categoryId: string]>(),
  saveEditedCategory: action(),
  resetEditedCategory: action(),
  scrollStateChanged: action<[collapsed: boolean, categoryId: string]>(),
  resetScrollState: action(),
  saveScrollPosition: action<[tab?: string]>(),
  addMouldProtectionState: action(),
  loadUserLocation: action(),
  getLocationDetailsFromCoordinates: action<[position: Coordinates]>(),
  setLocationDetails: action<[center: Coordinates, address: Address]>(),
  updateWelcomeScreenData: action<[answers: HomeSetupAnswers]>(),
  saveWelcomeScreenData: action(),
  finishInstallation: action(),
  detectShcDevices: action(),
  endShcPolling: action(),
  selectShc: action<[kind: string]>(),
  startWifiNetworksPolling: action(),
  selectWifiNetwork: action<any[]>(),
  setRegistrationData: action<[pin: string | undefined, serialNumber: string | undefined]>(),
  resetRegistrationData: action(),
  setInvalidRegistrationData: action<[invalidPin: boolean, invalidSerialNumber: boolean, message?: string]>(),
  shcUpdateTriggered: action(),
  /** When its unit has given it up. */
  shcUpdateCanceled: action<[at: string]>(),
  newError: action<[message: Message]>(),
  handleClick: action<any[]>(),
  updateDeviceStatus: action<any[]>(),
  updateDeviceState: action<any[]>(),
  synchronizeDeviceNameWithServer: action<any[]>(),
  clearAdditionalSettings: action<any[]>(),
  itemLoaded: action<any[]>(),
  logActivityStatus: action<any[]>(),
  deleteLogActivity: action<any[]>(),
  updateMapFromCoordinates: action<any[]>(),
  resetDefaultStates: action<any[]>(),
  setFirstLoginFlag: action<any[]>(),
  changeSubscription: action<any[]>(),
  endWifiNetworksPolling: action(),
});

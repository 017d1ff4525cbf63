import { MenuPageShell } from '../frame/menuPageShell.tsx';
import type { Right } from './guardDecisions.ts';
import { rightExclusive, shcExclusive, shcOnline, userExclusive } from './routeGuards.tsx';
import type { Route, RouteTable } from './routeTable.ts';

/**
 * Also for a guest who may only switch things. Pages that a plug-in opens for itself stand here, as it asks for the
 * rights itself, and what messages link to.
 */
const forEverybody: Route[] = [
  // Home, devices and cameras
  { path: '/home(/:activeCategory)', screen: 'HomeScreen', guard: shcOnline },
  { path: '/device/:deviceID', screen: 'DevicePage', guard: shcOnline },
  { path: '/deviceInfo/:deviceID', screen: 'DeviceInfoPage', guard: shcOnline },
  { path: '/pluginPage(/:deviceId)(/:step)', screen: 'PluginPage', guard: shcOnline },
  { path: '/devices', screen: 'DevicesScreen', guard: shcOnline },
  { path: '/imageArchive', screen: 'ImageArchivePage', guard: shcOnline },
  { path: '/imageViewer', screen: 'ImageViewerPage', guard: shcOnline },

  // Home categories
  { path: '/selectDevice/:categoryId', screen: 'SelectCategoryDevicesPage', guard: shcOnline },
  { path: '/selectReport/:categoryId', screen: 'SelectCategoryReportPage', guard: shcOnline },
  { path: '/selectScenario/:categoryId', screen: 'SelectCategoryScenariosPage', guard: shcOnline },
  { path: '/selectStatus/:categoryId', screen: 'SelectCategoryStatusPage', guard: shcOnline },
  { path: '/selectCamera/:categoryId', screen: 'SelectCategoryCameraPage', guard: shcOnline },
  { path: '/editCategoryDevices/:categoryId', screen: 'EditCategoryPage', guard: shcOnline },

  // Reports and insights
  { path: '/deviceReport/:deviceID', screen: 'DeviceReportPage', guard: shcOnline },
  { path: '/reports', screen: 'ReportsPage', guard: shcOnline },
  { path: '/insightDetail/:insightType/:resultIndex', screen: 'InsightDetailPage', guard: shcOnline },

  // Rules and states
  { path: '/scenarios', screen: 'ScenariosPage', guard: shcOnline },
  {
    path: '/scenarioSummaryView/:scenarioId(/:categoryId)(/:position)',
    screen: 'ScenarioSummaryPage',
    guard: shcOnline,
  },
  { path: '/statesOverview', screen: 'StatesOverviewPage', guard: shcOnline },

  // Template scenarios
  {
    path: '/summaryViewAbstractScenario/:templateId/:scenarioId',
    screen: 'AbstractScenarioSummaryPage',
    guard: shcOnline,
  },

  // Settings, users, home set-up and account
  { path: '/imprint', screen: 'ImprintPage' },
  { path: '/settings', screen: 'SettingsPage', guard: userExclusive },
  { path: '/legal', screen: 'LegalPage' },
  { path: '/generalSettings', screen: 'GeneralSettingsPage', guard: userExclusive },
  { path: '/languageSelection', screen: 'LanguageSelectionPage' },
  { path: '/pushNotifications', screen: 'PushNotificationsPage', guard: userExclusive },
  { path: '/registerShc', screen: 'RegisterShcSettingsPage', guard: userExclusive },
  { path: '/support', screen: 'SupportPage', guard: userExclusive },
  { path: '/users', screen: 'UsersPage', guard: userExclusive },

  // Messages
  { path: '/messages', screen: 'MessageListPage', guard: shcOnline },
  { path: '/messages/:messageId', screen: 'MessageDetailPage', guard: shcOnline },

  // Selection pages
  {
    path: '/childSelectionPanelPage/:parentId/:childId/:componentName',
    screen: 'ChildSelectionPanelPage',
    guard: rightExclusive,
  },
];

/** For the owner, and for guests who may configure. */
const toConfigure: Route[] = [
  // Home, devices and cameras
  { path: '/deviceSettings/:devSettingsId(/:locationId)', screen: 'DeviceSettings', guard: shcOnline },
  { path: '/additionalSettings/:deviceId/:pageId', screen: 'AdditionalSettingsPage', guard: shcOnline },
  {
    path: '/addUserLocation/:locationTypeId/:componentName(/:backPageTitle)',
    screen: 'AddUserLocationPage',
    guard: shcOnline,
  },

  // Device inclusion
  { path: '/addDevice(/:pluginId)(/:deviceUid)', screen: 'AddDevicePage', guard: shcOnline },
  { path: '/addDeviceName', screen: 'DeviceNamingPage', guard: shcOnline },
  { path: '/addDeviceName/:pluginId/:stage/:page', screen: 'DeviceNamingPage', guard: shcOnline },
  { path: '/deviceInclusionLocation', screen: 'DeviceInclusionLocationPage', guard: shcOnline },
  {
    path: '/deviceInclusionLocation/:pluginId/:stage/:page',
    screen: 'DeviceInclusionLocationPage',
    guard: shcOnline,
  },
  { path: '/deviceInclusionFinish', screen: 'DeviceInclusionFinishPage', guard: shcOnline },
  {
    path: '/customPages/:pluginId/:stage/:page(/:jsPageName)(/:deviceUid)',
    screen: 'InclusionStagePage',
    guard: shcOnline,
  },
  { path: '/deviceIntro/:pluginId(/:deviceUid)(/:fromHome)', screen: 'DeviceIntroPage', guard: shcOnline },
  {
    path: '/driverInstallation/:pluginId(/:deviceUid)',
    screen: 'DriverInstallationPage',
    guard: shcOnline,
  },
  {
    path: '/driverInstallationResetSHC/:pluginId(/:deviceUid)',
    screen: 'DriverInstallationResetShcPage',
    guard: shcOnline,
  },
  { path: '/deviceAssignUse', screen: 'DeviceAssignUsePage', guard: shcOnline },
  { path: '/deviceAssignUse/:pluginId/:stage/:page', screen: 'DeviceAssignUsePage', guard: shcOnline },
  { path: '/selectDeviceCategory', screen: 'SelectDeviceCategoryPage', guard: shcOnline },

  // Rules and states
  { path: '/addScenario', screen: 'AddScenarioPage', guard: shcOnline },
  { path: '/newScenario', screen: 'NewScenarioPage', guard: shcOnline },
  { path: '/editScenario', screen: 'EditScenarioPage', guard: shcOnline },
  { path: '/editScenarioMetadata', screen: 'EditScenarioMetadataPage', guard: shcOnline },
  { path: '/specifyCapability/:ruleId/:interactionId', screen: 'SpecifyCapabilityPage', guard: shcOnline },
  { path: '/specifyDevices/:ruleId/:interactionId', screen: 'SpecifyDevicesPage', guard: shcOnline },
  { path: '/specifyAction/:ruleId/:interactionId', screen: 'SpecifyActionPage', guard: shcOnline },
  { path: '/specifyBehaviour/:ruleId/:interactionId', screen: 'SpecifyBehaviourPage', guard: shcOnline },
  {
    path: '/specifyBehaviourValue/:ruleId/:interactionId(/:fromJsPage)',
    screen: 'SpecifyBehaviourValuePage',
    guard: shcOnline,
  },
  { path: '/addDelay/:ruleId', screen: 'AddDelayPage', guard: shcOnline },
  { path: '/addFreezeTime', screen: 'AddFreezeTimePage', guard: shcOnline },
  {
    path: '/positiveFeedback/:status/:scenarioId(/:errorCode)',
    screen: 'PositiveFeedbackPage',
    guard: shcOnline,
  },
  {
    path: '/jsScenarioPluginPage/:pluginId/:jsPageName',
    screen: 'JsScenarioPluginPage',
    guard: shcExclusive,
  },
  {
    path: '/browsingByCategory/:categoryId(/:position)',
    screen: 'BrowsingByCategoryPage',
    guard: shcOnline,
  },
  { path: '/addState', screen: 'AddStatePage', guard: shcOnline },

  // Template scenarios
  {
    path: '/updateAbstractScenario/:templateId/:operation(/:requiresDiscoveredDevice)',
    screen: 'UpdateAbstractScenarioPage',
    guard: shcOnline,
  },
  { path: '/editAbstractScenario/:templateId', screen: 'EditAbstractScenarioPage', guard: shcOnline },
  {
    path: '/abstractScenarioMetadata/:templateId/:step',
    screen: 'AbstractScenarioMetadataPage',
    guard: shcOnline,
  },
  {
    path: '/abstractScenarioEditLocation/:templateId',
    screen: 'AbstractScenarioEditLocationPage',
    guard: shcOnline,
  },
  {
    path: '/abstractMissingDevices/:scenarioType/:categoryId/:position',
    screen: 'AbstractMissingDevicesPage',
    guard: shcOnline,
  },
  {
    path: '/heatingRoomSelectLocationPage(/:categoryId)(/:position)',
    screen: 'HeatingRoomLocationPage',
    guard: shcOnline,
  },
  { path: '/heatingRoomSelectTimeControlPage', screen: 'HeatingRoomTimeControlPage', guard: shcOnline },
  { path: '/heatingRoomSelectTimeSpanPage', screen: 'HeatingRoomTimespanPage', guard: shcOnline },
  {
    path: '/windowReductionLocationType(/:categoryId)(/:position)',
    screen: 'WindowReductionLocationPage',
    guard: shcOnline,
  },
  { path: '/windowReductionSensors', screen: 'WindowReductionSensorsPage', guard: shcOnline },
  { path: '/windowReductionBehaviour', screen: 'WindowReductionBehaviourPage', guard: shcOnline },
  {
    path: '/windowReductionEditLocation/:templateId',
    screen: 'WindowReductionEditLocationPage',
    guard: shcOnline,
  },
  {
    path: '/mouldProtectionSelectFan(/:categoryId)(/:position)',
    screen: 'MouldProtectionFanPage',
    guard: shcOnline,
  },
  { path: '/mouldProtectionSelectDeviceForInside', screen: 'MouldProtectionInsidePage', guard: shcOnline },
  {
    path: '/mouldProtectionSelectDeviceForOutside',
    screen: 'MouldProtectionOutsidePage',
    guard: shcOnline,
  },
  {
    path: '/mouldProtectionSetUpNotification',
    screen: 'MouldProtectionNotificationPage',
    guard: shcOnline,
  },
  {
    path: '/virtualResidentIntroductionPage(/:categoryId)(/:position)',
    screen: 'VirtualResidentIntroductionPage',
    guard: shcOnline,
  },
  {
    path: '/virtualResidentTimespanPage(/:categoryId)(/:position)',
    screen: 'VirtualResidentTimespanStepPage',
    guard: shcOnline,
  },
  { path: '/virtualResidentLightsPage', screen: 'VirtualResidentLightsPage', guard: shcOnline },
  { path: '/virtualResidentLightsSettings', screen: 'VirtualResidentLightsSettingsPage', guard: shcOnline },
  {
    path: '/ecoOverwriteOverview(/:categoryId)(/:position)',
    screen: 'EcoOverwriteOverviewPage',
    guard: shcOnline,
  },
  { path: '/ecoOverwriteSetup/:deviceId', screen: 'EcoOverwriteSetupPage', guard: shcOnline },
  { path: '/ecoOverwriteInfo', screen: 'EcoOverwriteInfoPage', guard: shcOnline },

  // Services and drivers
  { path: '/servicesOverview', screen: 'ServicesOverviewPage', guard: shcOnline },
  { path: '/serviceDetails/:type/:version', screen: 'ServiceDetailsPage', guard: shcOnline },
  { path: '/serviceSettings/:type/:version', screen: 'ServiceSettingsPage', guard: shcOnline },
  { path: '/appServiceDetails/:pluginId', screen: 'AppServiceDetailsPage', guard: shcOnline },
  { path: '/appServiceSettings/:pluginId', screen: 'AppServiceSettingsPage', guard: shcOnline },
  { path: '/driversOverview', screen: 'DriversOverviewPage', guard: shcOnline },
  { path: '/driverDetails/:type', screen: 'DriverDetailsPage', guard: shcOnline },
  { path: '/smartCodeServices', screen: 'ServiceCatalogPage', guard: userExclusive },
  {
    path: '/smartCodeServiceDetails/:serviceType',
    screen: 'ServiceCatalogDetailsPage',
    guard: userExclusive,
  },

  // Settings, users, home set-up and account
  { path: '/shcDetails', screen: 'ShcDetailsPage', guard: shcOnline },
  { path: '/myLocationsSettings', screen: 'MyLocationsSettingsPage', guard: shcOnline },
  { path: '/editLocation(/:locationId)(/:numberOfDevices)', screen: 'EditLocationPage', guard: shcOnline },
  { path: '/editLocationType/:locationType', screen: 'EditLocationTypePage', guard: shcOnline },
  { path: '/activityLogSettings', screen: 'ActivityLogSettingsPage', guard: userExclusive },
  { path: '/advanceTroubleShooting', screen: 'AdvanceTroubleShootingPage', guard: shcOnline },
];

const forTheOwner: Route[] = [
  // Reports and insights
  {
    path: '/compareReports/:capabilityId/:reportType/:filter(/:stateName)',
    screen: 'CompareReportsPage',
    guard: shcOnline,
  },

  // Settings, users, home set-up and account
  { path: '/addedUsers/:accountname', screen: 'AddedUserPage', guard: userExclusive },
  { path: '/addUser', screen: 'AddUserPage', guard: userExclusive },
  { path: '/factoryReset', screen: 'FactoryResetPage', guard: shcExclusive },
  { path: '/softwareUpdate', screen: 'SoftwareUpdatePage', guard: userExclusive },
  { path: '/updateFlow(/:fromMigration)', screen: 'ShcUpdateFlow', guard: shcExclusive },
  { path: '/migrate', screen: 'MigrationStartPage', guard: shcExclusive },
  {
    path: '/homeSetup',
    screen: 'Wrapper',
    guard: shcOnline,
    index: 'Menu',
    children: [
      { path: 'map', screen: 'LocationMapSettings' },
      { path: 'house', screen: 'HomeSetupHouseSettings' },
      { path: 'people', screen: 'HomeSetupPeopleSettings' },
      { path: 'floors', screen: 'HomeSetupFloorsSettings' },
      { path: 'size', screen: 'HomeSetupSizeSettings' },
    ],
  },
  { path: '/advanceLogging', screen: 'AdvanceLoggingPage', guard: shcOnline },

  // Network settings
  { path: '/deleteWlanSettings', screen: 'DeleteWlanSettingsPage', guard: userExclusive },
  { path: '/configureWifi', screen: 'ConfigureWifiPage', guard: userExclusive },
  { path: '/connectedToTheInternet', screen: 'ConnectedToTheInternetPage', guard: userExclusive },
  { path: '/reconnected', screen: 'ReconnectedPage', guard: userExclusive },
  { path: '/switchToLan', screen: 'SwitchToLanPage', guard: userExclusive },
  { path: '/switchedToLan', screen: 'SwitchedToLanPage', guard: userExclusive },
  { path: '/preparation', screen: 'PreparationPage', guard: userExclusive },
  { path: '/connectToTheInternet', screen: 'ConnectToTheInternetPage', guard: userExclusive },
  { path: '/wlanConnectedDetails', screen: 'WlanConnectedDetailsPage', guard: userExclusive },
  { path: '/manageNetworkSettings', screen: 'ManageNetworkSettingsPage', guard: userExclusive },
];

const needing = (needs: Right, routes: Route[]): Route[] => routes.map((route) => ({ ...route, needs }));

/**
 * Everything inside the home, by who may open it: menus and buttons hide a page, an address and the back key do not.
 * No two patterns match the same path, so the order decides nothing.
 */
export const mainRouteTable: RouteTable = {
  shell: MenuPageShell,
  routes: [...forEverybody, ...needing('configure', toConfigure), ...needing('owner', forTheOwner)],
};

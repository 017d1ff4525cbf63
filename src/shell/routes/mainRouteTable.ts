/*
 * Builds the table of addresses inside the home as plain data, in four lists split by who may open
 * them. `inHome` finishes three of these lists: it puts `shcOnline` first, so that a guard named
 * by the route replaces it, and writes `needs` last, so that the right of the list wins over one
 * that a single route might carry. The `unguarded` list skips that step and gets neither guard nor
 * right. Moving a route between the other three lists therefore changes the right it needs and
 * leaves its guard as it was. The route matcher asks the joined list from first to last.
 */
import { MenuPageShell } from '../frame/menuPageShell.tsx';
import type { Right } from './guardDecisions.ts';
import { rightExclusive, shcExclusive, shcOnline, userExclusive } from './routeGuards.tsx';
import type { Route, RouteTable } from './routeTable.ts';

/** Also for those who are not signed in. */
const unguarded: Route[] = [
  { path: '/imprint', screen: 'ImprintPage' },
  { path: '/legal', screen: 'LegalPage' },
  { path: '/languageSelection', screen: 'LanguageSelectionPage' },
];

/**
 * Also for a guest who may only switch things. Pages that a plug-in opens for itself stand here, as it asks for the
 * rights itself, and what messages link to.
 */
const forEverybody: Route[] = [
  // Home, devices and cameras
  { path: '/home(/:activeCategory)', screen: 'HomeScreen' },
  { path: '/device/:deviceID', screen: 'DevicePage' },
  { path: '/deviceInfo/:deviceID', screen: 'DeviceInfoPage' },
  { path: '/pluginPage(/:deviceId)(/:step)', screen: 'PluginPage' },
  { path: '/devices', screen: 'DevicesScreen' },
  { path: '/imageArchive', screen: 'ImageArchivePage' },
  { path: '/imageViewer', screen: 'ImageViewerPage' },

  // Home categories
  { path: '/selectDevice/:categoryId', screen: 'SelectCategoryDevicesPage' },
  { path: '/selectReport/:categoryId', screen: 'SelectCategoryReportPage' },
  { path: '/selectScenario/:categoryId', screen: 'SelectCategoryScenariosPage' },
  { path: '/selectStatus/:categoryId', screen: 'SelectCategoryStatusPage' },
  { path: '/selectCamera/:categoryId', screen: 'SelectCategoryCameraPage' },
  { path: '/editCategoryDevices/:categoryId', screen: 'EditCategoryPage' },

  // Reports and insights
  { path: '/deviceReport/:deviceID', screen: 'DeviceReportPage' },
  { path: '/reports', screen: 'ReportsPage' },
  { path: '/insightDetail/:insightType/:resultIndex', screen: 'InsightDetailPage' },

  // Rules and states
  { path: '/scenarios', screen: 'ScenariosPage' },
  { path: '/scenarioSummaryView/:scenarioId(/:categoryId)(/:position)', screen: 'ScenarioSummaryPage' },
  { path: '/statesOverview', screen: 'StatesOverviewPage' },

  // Template scenarios
  { path: '/summaryViewAbstractScenario/:templateId/:scenarioId', screen: 'AbstractScenarioSummaryPage' },

  // Settings, users, home set-up and account
  { path: '/settings', screen: 'SettingsPage', guard: userExclusive },
  { path: '/generalSettings', screen: 'GeneralSettingsPage', guard: userExclusive },
  { path: '/pushNotifications', screen: 'PushNotificationsPage', guard: userExclusive },
  { path: '/registerShc', screen: 'RegisterShcSettingsPage', guard: userExclusive },
  { path: '/support', screen: 'SupportPage', guard: userExclusive },
  { path: '/users', screen: 'UsersPage', guard: userExclusive },

  // Messages
  { path: '/messages', screen: 'MessageListPage' },
  { path: '/messages/:messageId', screen: 'MessageDetailPage' },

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
  { path: '/deviceSettings/:devSettingsId(/:locationId)', screen: 'DeviceSettings' },
  { path: '/additionalSettings/:deviceId/:pageId', screen: 'AdditionalSettingsPage' },
  { path: '/addUserLocation/:locationTypeId/:componentName(/:backPageTitle)', screen: 'AddUserLocationPage' },

  // Device inclusion
  { path: '/addDevice(/:pluginId)(/:deviceUid)', screen: 'AddDevicePage' },
  { path: '/addDeviceName', screen: 'DeviceNamingPage' },
  { path: '/addDeviceName/:pluginId/:stage/:page', screen: 'DeviceNamingPage' },
  { path: '/deviceInclusionLocation', screen: 'DeviceInclusionLocationPage' },
  { path: '/deviceInclusionLocation/:pluginId/:stage/:page', screen: 'DeviceInclusionLocationPage' },
  { path: '/deviceInclusionFinish', screen: 'DeviceInclusionFinishPage' },
  { path: '/customPages/:pluginId/:stage/:page(/:jsPageName)(/:deviceUid)', screen: 'InclusionStagePage' },
  { path: '/deviceIntro/:pluginId(/:deviceUid)(/:fromHome)', screen: 'DeviceIntroPage' },
  { path: '/driverInstallation/:pluginId(/:deviceUid)', screen: 'DriverInstallationPage' },
  { path: '/driverInstallationResetSHC/:pluginId(/:deviceUid)', screen: 'DriverInstallationResetShcPage' },
  { path: '/deviceAssignUse', screen: 'DeviceAssignUsePage' },
  { path: '/deviceAssignUse/:pluginId/:stage/:page', screen: 'DeviceAssignUsePage' },
  { path: '/selectDeviceCategory', screen: 'SelectDeviceCategoryPage' },

  // Rules and states
  { path: '/addScenario', screen: 'AddScenarioPage' },
  { path: '/newScenario', screen: 'NewScenarioPage' },
  { path: '/editScenario', screen: 'EditScenarioPage' },
  { path: '/editScenarioMetadata', screen: 'EditScenarioMetadataPage' },
  { path: '/specifyCapability/:ruleId/:interactionId', screen: 'SpecifyCapabilityPage' },
  { path: '/specifyDevices/:ruleId/:interactionId', screen: 'SpecifyDevicesPage' },
  { path: '/specifyAction/:ruleId/:interactionId', screen: 'SpecifyActionPage' },
  { path: '/specifyBehaviour/:ruleId/:interactionId', screen: 'SpecifyBehaviourPage' },
  {
    path: '/specifyBehaviourValue/:ruleId/:interactionId(/:fromJsPage)',
    screen: 'SpecifyBehaviourValuePage',
  },
  { path: '/addDelay/:ruleId', screen: 'AddDelayPage' },
  { path: '/addFreezeTime', screen: 'AddFreezeTimePage' },
  { path: '/positiveFeedback/:status/:scenarioId(/:errorCode)', screen: 'PositiveFeedbackPage' },
  {
    path: '/jsScenarioPluginPage/:pluginId/:jsPageName',
    screen: 'JsScenarioPluginPage',
    guard: shcExclusive,
  },
  { path: '/browsingByCategory/:categoryId(/:position)', screen: 'BrowsingByCategoryPage' },
  { path: '/addState', screen: 'AddStatePage' },

  // Template scenarios
  {
    path: '/updateAbstractScenario/:templateId/:operation(/:requiresDiscoveredDevice)',
    screen: 'UpdateAbstractScenarioPage',
  },
  { path: '/editAbstractScenario/:templateId', screen: 'EditAbstractScenarioPage' },
  { path: '/abstractScenarioMetadata/:templateId/:step', screen: 'AbstractScenarioMetadataPage' },
  { path: '/abstractScenarioEditLocation/:templateId', screen: 'AbstractScenarioEditLocationPage' },
  {
    path: '/abstractMissingDevices/:scenarioType/:categoryId/:position',
    screen: 'AbstractMissingDevicesPage',
  },
  { path: '/heatingRoomSelectLocationPage(/:categoryId)(/:position)', screen: 'HeatingRoomLocationPage' },
  { path: '/heatingRoomSelectTimeControlPage', screen: 'HeatingRoomTimeControlPage' },
  { path: '/heatingRoomSelectTimeSpanPage', screen: 'HeatingRoomTimespanPage' },
  { path: '/windowReductionLocationType(/:categoryId)(/:position)', screen: 'WindowReductionLocationPage' },
  { path: '/windowReductionSensors', screen: 'WindowReductionSensorsPage' },
  { path: '/windowReductionBehaviour', screen: 'WindowReductionBehaviourPage' },
  { path: '/windowReductionEditLocation/:templateId', screen: 'WindowReductionEditLocationPage' },
  { path: '/mouldProtectionSelectFan(/:categoryId)(/:position)', screen: 'MouldProtectionFanPage' },
  { path: '/mouldProtectionSelectDeviceForInside', screen: 'MouldProtectionInsidePage' },
  { path: '/mouldProtectionSelectDeviceForOutside', screen: 'MouldProtectionOutsidePage' },
  { path: '/mouldProtectionSetUpNotification', screen: 'MouldProtectionNotificationPage' },
  {
    path: '/virtualResidentIntroductionPage(/:categoryId)(/:position)',
    screen: 'VirtualResidentIntroductionPage',
  },
  {
    path: '/virtualResidentTimespanPage(/:categoryId)(/:position)',
    screen: 'VirtualResidentTimespanStepPage',
  },
  { path: '/virtualResidentLightsPage', screen: 'VirtualResidentLightsPage' },
  { path: '/virtualResidentLightsSettings', screen: 'VirtualResidentLightsSettingsPage' },
  { path: '/ecoOverwriteOverview(/:categoryId)(/:position)', screen: 'EcoOverwriteOverviewPage' },
  { path: '/ecoOverwriteSetup/:deviceId', screen: 'EcoOverwriteSetupPage' },
  { path: '/ecoOverwriteInfo', screen: 'EcoOverwriteInfoPage' },

  // Services and drivers
  { path: '/servicesOverview', screen: 'ServicesOverviewPage' },
  { path: '/serviceDetails/:type/:version', screen: 'ServiceDetailsPage' },
  { path: '/serviceSettings/:type/:version', screen: 'ServiceSettingsPage' },
  { path: '/appServiceDetails/:pluginId', screen: 'AppServiceDetailsPage' },
  { path: '/appServiceSettings/:pluginId', screen: 'AppServiceSettingsPage' },
  { path: '/driversOverview', screen: 'DriversOverviewPage' },
  { path: '/driverDetails/:type', screen: 'DriverDetailsPage' },
  { path: '/smartCodeServices', screen: 'ServiceCatalogPage', guard: userExclusive },
  {
    path: '/smartCodeServiceDetails/:serviceType',
    screen: 'ServiceCatalogDetailsPage',
    guard: userExclusive,
  },

  // Settings, users, home set-up and account
  { path: '/shcDetails', screen: 'ShcDetailsPage' },
  { path: '/myLocationsSettings', screen: 'MyLocationsSettingsPage' },
  { path: '/editLocation(/:locationId)(/:numberOfDevices)', screen: 'EditLocationPage' },
  { path: '/editLocationType/:locationType', screen: 'EditLocationTypePage' },
  { path: '/activityLogSettings', screen: 'ActivityLogSettingsPage', guard: userExclusive },
  { path: '/advanceTroubleShooting', screen: 'AdvanceTroubleShootingPage' },
];

/**
 * `inHome` adds the right "owner" to each of these, whatever guard it names: `/factoryReset` keeps
 * `shcExclusive`, while `/advanceLogging` names none and gets `shcOnline`. It touches outer routes
 * only, so the children of `/homeSetup` carry neither guard nor right themselves. They are covered
 * because the matcher puts the outer route first in their chain: `/homeSetup/map` gives `Wrapper`,
 * with guard and right, and then `LocationMapSettings`. Child paths have no "/" in front, as the
 * matcher puts one between the two parts. At `/homeSetup` itself the `index` screen `Menu` is
 * drawn inside `Wrapper`.
 */
const forTheOwner: Route[] = [
  // Reports and insights
  { path: '/compareReports/:capabilityId/:reportType/:filter(/:stateName)', screen: 'CompareReportsPage' },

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
    index: 'Menu',
    children: [
      { path: 'map', screen: 'LocationMapSettings' },
      { path: 'house', screen: 'HomeSetupHouseSettings' },
      { path: 'people', screen: 'HomeSetupPeopleSettings' },
      { path: 'floors', screen: 'HomeSetupFloorsSettings' },
      { path: 'size', screen: 'HomeSetupSizeSettings' },
    ],
  },
  { path: '/advanceLogging', screen: 'AdvanceLoggingPage' },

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

/** A route that names no guard shows its screen only while the central unit is online. */
const inHome = (routes: Route[], needs?: Right): Route[] =>
  routes.map((route) => ({ guard: shcOnline, ...route, needs }));

/**
 * Everything inside the home, by who may open it: menus and buttons hide a page, an address and the back key do not.
 * No two patterns match the same path, so the order decides nothing.
 */
export const mainRouteTable: RouteTable = {
  shell: MenuPageShell,
  routes: [
    ...unguarded,
    ...inHome(forEverybody),
    ...inHome(toConfigure, 'configure'),
    ...inHome(forTheOwner, 'owner'),
  ],
};

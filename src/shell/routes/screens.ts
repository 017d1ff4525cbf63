import { type ComponentType, createElement } from 'react';
import { getCategoryById } from '../../categories/categoryDeviceHelpers.ts';
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getProduct } from '../../plugins/productHelpers.ts';
import { getDriverPlugin, getServicePluginById } from '../../plugins/servicePluginHelpers.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { onlyKnown } from './lateFind.tsx';
import type { RouteParams } from './routePattern.ts';
import type { ScreenProps } from './routeTable.ts';

export type Loader = () => Promise<ComponentType<any>>;

/**
 * Where the screens behind the sign-in live: one line joins a screen to its route. The table is long: it comes after
 * the first screen.
 */
export const inside: Record<string, Loader> = {
  InsightDetailPage: async () =>
    (await import('../../reports/insights/insightDetailPage.tsx')).InsightDetailPage,
  ReportsPage: async () => (await import('../../reports/reportsPage.tsx')).ReportsPage,
  CompareReportsPage: async () =>
    (await import('../../reports/compare/compareReportsPage.tsx')).CompareReportsPage,
  DeviceReportPage: async () => (await import('../../reports/deviceReportPage.tsx')).DeviceReportPage,
  ActivityLogSettingsPage: async () =>
    (await import('../../settings/privacy/activityLogSettingsPage.tsx')).ActivityLogSettingsPage,
  AddedUserPage: async () => (await import('../../settings/people/addedUserPage.tsx')).AddedUserPage,
  AdditionalSettingsPage: async () =>
    (await import('../../devices/pluginPageHosts.tsx')).AdditionalSettingsPage,
  AddUserLocationPage: async () =>
    (await import('../../devices/addUserLocationPage.tsx')).AddUserLocationPage,
  AddUserPage: async () => (await import('../../settings/people/addUserPage.tsx')).AddUserPage,
  AdvanceLoggingPage: async () =>
    (await import('../../settings/unit/advanceLoggingPage.tsx')).AdvanceLoggingPage,
  AdvanceTroubleShootingPage: async () =>
    (await import('../../settings/unit/advanceTroubleShootingPage.tsx')).AdvanceTroubleShootingPage,
  ChildSelectionPanelPage: async () =>
    (await import('../../ui/choices/childSelectionPanelPage.tsx')).ChildSelectionPanelPage,
  CustomContentPage: async () => (await import('../../devices/pluginPageHosts.tsx')).CustomContentPage,
  DeviceInfoPage: async () => (await import('../../devices/deviceInfoPage.tsx')).DeviceInfoRoute,
  DevicePage: async () => (await import('../../devices/devicePage.tsx')).DevicePage,
  DeviceSettings: async () => (await import('../../devices/deviceSettings.tsx')).DeviceSettingsRoute,
  DevicesScreen: async () => (await import('../../devices/devicesScreen.tsx')).DevicesScreen,
  EditOwnerUser: async () => (await import('../../settings/account/editOwnerUser.tsx')).EditOwnerUser,
  FactoryResetPage: async () => (await import('../../settings/unit/factoryResetPage.tsx')).FactoryResetPage,
  GeneralSettingsPage: async () =>
    (await import('../../settings/generalSettingsPage.tsx')).GeneralSettingsPage,
  CategoriesEditPage: async () => (await import('../../home/categoriesEditPage.tsx')).CategoriesEditPage,
  EditCategoryPage: async () => (await import('../../home/editCategoryPage.tsx')).EditCategoryPage,
  SelectCategoryCameraPage: async () =>
    (await import('../../home/selectCategoryItemPages.tsx')).SelectCategoryCameraPage,
  SelectCategoryDevicesPage: async () =>
    (await import('../../home/selectCategoryItemPages.tsx')).SelectCategoryDevicesPage,
  SelectCategoryReportPage: async () =>
    (await import('../../home/selectCategoryItemPages.tsx')).SelectCategoryReportPage,
  SelectCategoryScenariosPage: async () =>
    (await import('../../home/selectCategoryItemPages.tsx')).SelectCategoryScenariosPage,
  SelectCategoryStatusPage: async () =>
    (await import('../../home/selectCategoryStatusPage.tsx')).SelectCategoryStatusPage,
  HomeScreen: async () => (await import('../../home/homeScreen.tsx')).HomeScreen,
  ImageArchivePage: async () => (await import('../../cameras/imageArchivePage.tsx')).ImageArchivePage,
  ImageViewerPage: async () => (await import('../../cameras/imageViewerPage.tsx')).ImageViewerPage,
  ImprintPage: async () => (await import('../../settings/imprintPage.tsx')).ImprintPage,
  JsScenarioPluginPage: async () => (await import('../../devices/pluginPageHosts.tsx')).JsScenarioPluginPage,
  LanguageSelectionPage: async () =>
    (await import('../../settings/languageSelectionPage.tsx')).LanguageSelectionPage,
  LegalPage: async () => (await import('../../settings/legalPage.tsx')).LegalPage,
  PluginPage: async () => (await import('../../devices/pluginPageHosts.tsx')).PluginPage,
  SettingsPage: async () => (await import('../../settings/settingsPage.tsx')).SettingsPage,
  ShcDetailsPage: async () => (await import('../../settings/unit/shcDetailsPage.tsx')).ShcDetailsPage,
  ShcUpdateFlow: async () => (await import('../../settings/unit/shcUpdateFlow.tsx')).ShcUpdateFlow,
  SoftwareUpdatePage: async () =>
    (await import('../../settings/unit/softwareUpdatePage.tsx')).SoftwareUpdatePage,
  SupportPage: async () => (await import('../../settings/supportPage.tsx')).SupportPage,
  UsersPage: async () => (await import('../../settings/people/usersPage.tsx')).UsersPage,
};

/** Several screens of one module. */
function together<M extends object>(load: () => Promise<M>, ...names: (keyof M & string)[]): void {
  for (const name of names) inside[name] = async () => (await load())[name] as ComponentType<any>;
}

/** For a screen that reads its path only once: an address may lead from one driver, or rule, straight to another. */
function anewForEachPath<M extends object>(load: () => Promise<M>, name: keyof M & string): void {
  inside[name] = async () => {
    const Screen = (await load())[name] as ComponentType<any>;
    return (props: ScreenProps) =>
      createElement(Screen, { ...props, key: Object.values(props.params).join('/') });
  };
}

together(
  () => import('../../household/setup/welcomeScreens.tsx'),
  'Index',
  'AboutFTU',
  'LocationMapFTU',
  'HomeSetupHouseFTU',
  'HomeSetupPeopleFTU',
  'HomeSetupFloorsFTU',
  'HomeSetupSizeFTU',
  'FinishFTU',
);
together(() => import('../../household/setup/homeSetupMenu.tsx'), 'Wrapper', 'Menu');
together(
  () => import('../../household/setup/homeSetupSettings.tsx'),
  'LocationMapSettings',
  'HomeSetupHouseSettings',
  'HomeSetupPeopleSettings',
  'HomeSetupFloorsSettings',
  'HomeSetupSizeSettings',
);
together(() => import('../../messages/messageListPage.tsx'), 'MessageListPage');
together(() => import('../../messages/messageDetailPage.tsx'), 'MessageDetailPage');
together(() => import('../../settings/pushNotificationsPage.tsx'), 'PushNotificationsPage');
together(() => import('../../settings/rooms/myLocationsSettingsPage.tsx'), 'MyLocationsSettingsPage');
together(
  () => import('../../settings/rooms/editLocationPage.tsx'),
  'EditLocationPage',
  'EditLocationTypePage',
);
together(() => import('../../setup/pageShells.tsx'), 'Main');
together(() => import('../../setup/getStartPage.tsx'), 'GetStartPage');
together(
  () => import('../../setup/openingPages.tsx'),
  'GettingStarted',
  'GettingStartedMigration',
  'PreHomeSetup',
  'VSHCSetup',
);
together(
  () => import('../../setup/instructionPages.tsx'),
  'SelectShc',
  'StackingModules',
  'PowerAndInternet',
  'NetworkConnection',
  'LocalNetwork',
  'ConnectPowerCable',
  'SettingUpNetwork',
  'ConnectLanCable',
);
together(() => import('../../setup/powerAndConnectedPage.tsx'), 'PowerAndConnected');
together(() => import('../../setup/updatingPage.tsx'), 'Updating');
together(() => import('../../setup/pressButtonPages.tsx'), 'CentralUnitFound', 'RegisterShcInfo');
together(() => import('../../setup/registerShcPage.tsx'), 'RegisterShc');
together(
  () => import('../../setup/wifi/wifiInstructionPages.tsx'),
  'WlanSetupInstructions',
  'BluetoothInstructions',
  'GeolocationServicesPermission',
  'ShcScanTimeout',
);
together(() => import('../../setup/wifi/connectToCentralUnitPage.tsx'), 'ConnectToCentralUnit');
together(() => import('../../setup/wifi/connectingToCentralUnitPage.tsx'), 'ConnectingToCentralUnitPage');
together(() => import('../../setup/wifi/shcHotspotsPage.tsx'), 'ShcHotspots');
together(() => import('../../setup/wifi/wlanConnectionPage.tsx'), 'WlanConnectionPage');
together(() => import('../../setup/wifi/connectToNetworkPage.tsx'), 'ConnectToNetwork');
together(() => import('../../setup/wifi/setupWlanPage.tsx'), 'SetupWlan');
together(() => import('../../setup/validateConfigurationPage.tsx'), 'ValidateConfiguration');
together(() => import('../../setup/classicInstallationWizard.tsx'), 'ClassicInstallationWizard');
together(() => import('../../setup/registerShcSettingsPage.tsx'), 'RegisterShcSettingsPage');
together(() => import('../../setup/pendingRegistrationPage.tsx'), 'PendingRegistrationPage');
together(() => import('../../setup/registerVshcPage.tsx'), 'RegisterVShc');

together(() => import('../../ruleEditor/lists/scenariosPage.tsx'), 'ScenariosPage');
together(() => import('../../ruleEditor/lists/addScenarioPage.tsx'), 'AddScenarioPage');
together(() => import('../../ruleEditor/rule/newScenarioPage.tsx'), 'NewScenarioPage');
together(() => import('../../ruleEditor/rule/editScenarioPage.tsx'), 'EditScenarioPage');
together(() => import('../../ruleEditor/lists/browsingByCategoryPage.tsx'), 'BrowsingByCategoryPage');
together(() => import('../../templates/heatingRoom/heatingRoomLocationPage.tsx'), 'HeatingRoomLocationPage');
together(
  () => import('../../templates/heatingRoom/heatingRoomTimeControlPage.tsx'),
  'HeatingRoomTimeControlPage',
);
together(() => import('../../templates/heatingRoom/heatingRoomTimespanPage.tsx'), 'HeatingRoomTimespanPage');
together(
  () => import('../../templates/windowReduction/windowReductionLocationPage.tsx'),
  'WindowReductionLocationPage',
);
together(
  () => import('../../templates/windowReduction/windowReductionSensorsPage.tsx'),
  'WindowReductionSensorsPage',
);
together(
  () => import('../../templates/windowReduction/windowReductionBehaviourPage.tsx'),
  'WindowReductionBehaviourPage',
);
together(
  () => import('../../templates/windowReduction/windowReductionEditLocationPage.tsx'),
  'WindowReductionEditLocationPage',
);
together(
  () => import('../../templates/mouldProtection/mouldProtectionFanPage.tsx'),
  'MouldProtectionFanPage',
);
together(
  () => import('../../templates/mouldProtection/mouldProtectionSensorPages.tsx'),
  'MouldProtectionInsidePage',
  'MouldProtectionOutsidePage',
);
together(
  () => import('../../templates/mouldProtection/mouldProtectionNotificationPage.tsx'),
  'MouldProtectionNotificationPage',
);
together(
  () => import('../../templates/virtualResident/virtualResidentIntroductionPage.tsx'),
  'VirtualResidentIntroductionPage',
);
together(
  () => import('../../templates/virtualResident/virtualResidentTimespanStepPage.tsx'),
  'VirtualResidentTimespanStepPage',
);
together(
  () => import('../../templates/virtualResident/virtualResidentLightsPage.tsx'),
  'VirtualResidentLightsPage',
);
together(
  () => import('../../templates/virtualResident/virtualResidentLightsSettingsPage.tsx'),
  'VirtualResidentLightsSettingsPage',
);
together(
  () => import('../../templates/ecoOverwrite/ecoOverwriteOverviewPage.tsx'),
  'EcoOverwriteOverviewPage',
);
together(() => import('../../templates/ecoOverwrite/ecoOverwriteSetupPage.tsx'), 'EcoOverwriteSetupPage');
together(() => import('../../templates/ecoOverwrite/ecoOverwriteInfoPage.tsx'), 'EcoOverwriteInfoPage');
together(() => import('../../templates/pages/updateAbstractScenarioPage.tsx'), 'UpdateAbstractScenarioPage');
together(() => import('../../templates/pages/editAbstractScenarioPage.tsx'), 'EditAbstractScenarioPage');
anewForEachPath(
  () => import('../../templates/pages/abstractScenarioSummaryPage.tsx'),
  'AbstractScenarioSummaryPage',
);
together(
  () => import('../../templates/pages/abstractScenarioMetadataPage.tsx'),
  'AbstractScenarioMetadataPage',
);
together(
  () => import('../../templates/pages/abstractScenarioEditLocationPage.tsx'),
  'AbstractScenarioEditLocationPage',
);
together(() => import('../../templates/pages/abstractMissingDevicesPage.tsx'), 'AbstractMissingDevicesPage');
together(() => import('../../setup/network/manageNetworkSettingsPage.tsx'), 'ManageNetworkSettingsPage');
together(
  () => import('../../setup/network/connectionDetailsPages.tsx'),
  'CurrentConnectionDetailsPage',
  'WlanConnectedDetailsPage',
);
together(
  () => import('../../setup/network/networkChangePages.tsx'),
  'PreparationPage',
  'ConfigureWifiPage',
  'ConnectToTheInternetPage',
  'SwitchToLanPage',
  'WlanConfiguredPage',
  'ReconnectedPage',
  'ConnectedToTheInternetPage',
  'SwitchedToLanPage',
  'WlanSettingsDeletedPage',
);
together(() => import('../../setup/network/deleteWlanSettingsPage.tsx'), 'DeleteWlanSettingsPage');
together(() => import('../../ruleEditor/rule/scenarioSummaryPage.tsx'), 'ScenarioSummaryPage');
together(() => import('../../ruleEditor/rule/editScenarioMetadataPage.tsx'), 'EditScenarioMetadataPage');
together(() => import('../../ruleEditor/rule/positiveFeedbackPage.tsx'), 'PositiveFeedbackPage');
together(() => import('../../ruleEditor/steps/specifyCapabilityPage.tsx'), 'SpecifyCapabilityPage');
together(() => import('../../ruleEditor/steps/specifyDevicesPage.tsx'), 'SpecifyDevicesPage');
together(() => import('../../ruleEditor/steps/specifyBehaviourPage.tsx'), 'SpecifyBehaviourPage');
together(() => import('../../ruleEditor/steps/specifyActionPage.tsx'), 'SpecifyActionPage');
together(() => import('../../ruleEditor/steps/specifyBehaviourValuePage.tsx'), 'SpecifyBehaviourValuePage');
together(() => import('../../ruleEditor/steps/timerPages.tsx'), 'AddDelayPage', 'AddFreezeTimePage');
together(() => import('../../devices/statesOverviewPage.tsx'), 'StatesOverviewPage');
together(() => import('../../devices/addStatePage.tsx'), 'AddStatePage');
together(() => import('../../setup/migration/migrationStartPage.tsx'), 'MigrationStartPage');
together(() => import('../../setup/migration/upgradeNeededPage.tsx'), 'UpgradeNeededPage');
together(
  () => import('../../setup/migration/migrationUpdatePages.tsx'),
  'MigrationHomePage',
  'MigrationUpdateShcPage',
);
together(() => import('../../setup/migration/accountInformationPage.tsx'), 'AccountInformationPage');
together(
  () => import('../../setup/migration/migrationLocationPages.tsx'),
  'MigrationLocationsPage',
  'SetupLocationTypePage',
);
together(
  () => import('../../setup/migration/migrationDevicePages.tsx'),
  'MigrationDevicesPage',
  'SetupDeviceTypePage',
);
together(() => import('../../setup/migration/finishMigrationPage.tsx'), 'FinishMigrationPage');

anewForEachPath(() => import('../../inclusion/addDevicePage.tsx'), 'AddDevicePage');
together(() => import('../../inclusion/selectDeviceCategoryPage.tsx'), 'SelectDeviceCategoryPage');
anewForEachPath(() => import('../../inclusion/deviceIntroPage.tsx'), 'DeviceIntroPage');
anewForEachPath(() => import('../../inclusion/driverInstallationPage.tsx'), 'DriverInstallationPage');
together(
  () => import('../../inclusion/driverInstallationResetShcPage.tsx'),
  'DriverInstallationResetShcPage',
);
together(() => import('../../inclusion/inclusionStagePage.tsx'), 'InclusionStagePage');
together(() => import('../../inclusion/deviceInclusionLocationPage.tsx'), 'DeviceInclusionLocationPage');
together(() => import('../../inclusion/deviceAssignUsePage.tsx'), 'DeviceAssignUsePage');
together(() => import('../../inclusion/deviceNamingPage.tsx'), 'DeviceNamingPage');
together(() => import('../../inclusion/deviceInclusionFinishPage.tsx'), 'DeviceInclusionFinishPage');

together(() => import('../../inclusion/services/servicesOverviewPage.tsx'), 'ServicesOverviewPage');
anewForEachPath(() => import('../../inclusion/services/serviceDetailsPage.tsx'), 'ServiceDetailsPage');
anewForEachPath(() => import('../../inclusion/services/serviceSettingsPage.tsx'), 'ServiceSettingsPage');
together(
  () => import('../../inclusion/services/appServicePages.tsx'),
  'AppServiceDetailsPage',
  'AppServiceSettingsPage',
);
together(() => import('../../inclusion/services/serviceCatalogPage.tsx'), 'ServiceCatalogPage');
anewForEachPath(
  () => import('../../inclusion/services/serviceCatalogDetailsPage.tsx'),
  'ServiceCatalogDetailsPage',
);
together(() => import('../../inclusion/services/driversOverviewPage.tsx'), 'DriversOverviewPage');
anewForEachPath(() => import('../../inclusion/services/driverDetailsPage.tsx'), 'DriverDetailsPage');

/** For screens that would stand empty when what their address names is gone. */
function elseTo(otherwise: string, isKnown: (params: RouteParams) => unknown, ...names: string[]): void {
  for (const name of names) {
    const load = inside[name]!;
    inside[name] = async () => onlyKnown(await load(), isKnown, otherwise);
  }
}

const isCategory = ({ categoryId = '' }: RouteParams) => getCategoryById(categoryId);
elseTo('/addScenario', isCategory, 'BrowsingByCategoryPage');
elseTo(
  '/home',
  isCategory,
  'EditCategoryPage',
  'SelectCategoryCameraPage',
  'SelectCategoryDevicesPage',
  'SelectCategoryReportPage',
  'SelectCategoryScenariosPage',
  'SelectCategoryStatusPage',
);
elseTo(
  '/scenarios',
  ({ templateId = '', scenarioId = '' }) => findTemplate(templateId) && findScenarioRecord(scenarioId),
  'AbstractScenarioSummaryPage',
);
elseTo('/reports', ({ deviceID = '' }) => entityCache.devices.get(deviceID), 'DeviceReportPage');
elseTo('/reports', ({ capabilityId = '' }) => getDeviceByCapabilityId(capabilityId), 'CompareReportsPage');
elseTo('/driversOverview', ({ type = '' }) => getDriverPlugin(type), 'DriverDetailsPage');
elseTo('/servicesOverview', ({ type }) => getProduct(type), 'ServiceDetailsPage', 'ServiceSettingsPage');
elseTo(
  '/servicesOverview',
  ({ pluginId = '' }) => getServicePluginById(pluginId),
  'AppServiceDetailsPage',
  'AppServiceSettingsPage',
);
elseTo('/smartCodeServices', ({ serviceType }) => getProduct(serviceType), 'ServiceCatalogDetailsPage');

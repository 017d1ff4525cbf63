/*
 * Maps the names of the screens behind the sign-in to functions that import their modules on
 * demand, and puts guards around some of them. The table is built first. Then, while this module
 * is evaluated, three passes replace entries in it: for screens that must start afresh when their
 * address changes, for screens that act as soon as they show, and for screens whose record may be
 * gone. A pass keeps the loader it finds and calls it from the new one, so a later wrapper lies
 * around an earlier one. screenNamed.ts imports this module late and takes its loaders from the
 * finished table.
 */
import { mapValues } from 'es-toolkit';
import { type ComponentType, createElement } from 'react';
import { getCategoryById } from '../../categories/categoryDeviceHelpers.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getSelectedDevice } from '../../inclusion/selectedDevice.ts';
import { getProduct } from '../../plugins/productHelpers.ts';
import { getDriverPlugin, getServicePluginById } from '../../plugins/servicePluginHelpers.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { onlyKnown } from './lateFind.tsx';
import { onlyAskedFor } from './onlyAskedFor.tsx';
import type { RouteParams } from './routePattern.ts';
import type { ScreenProps } from './routeTable.ts';

/**
 * The stage that a page of the device inclusion counts as when its address names none. The last
 * but one call of elseTo depends on it: without a stage the default makes the comparison false, so
 * getSelectedDevice() decides. With a different stage the comparison is already true and the
 * device isn't looked up.
 */
const { INCLUSION_STAGE_PREINCLUDE } = staticConfig.generalStatic;

/**
 * A function and not a promise, because a promise in the table would mean that the import has
 * already begun. This also lets the passes below wrap a screen without fetching it. The props are
 * any, since screens with different props share one table.
 */
export type Loader = () => Promise<ComponentType<any>>;

/** Each module has to export the screen under the name in front of it. */
const loadersOf = <M>(modules: {
  /**
   * Name ties a key to the exports of its own module, so a key without such an export fails in the
   * type check instead of giving undefined at run time. mapValues hands over the same key, which
   * picks the export once the module has arrived. The result is typed by plain strings, though, so
   * a wrong name in a later inside[name] goes unnoticed by the type check.
   */
  [Name in keyof M]: () => Promise<Record<Name, ComponentType<any>>>;
}): Record<string, Loader> => mapValues(modules, (load, name) => async () => (await load())[name]);

/** Where the screens behind the sign-in live. The table is long: it comes after the first screen. */
export const inside = loadersOf({
  // The paths are spelled out as literals, so that a bundler can see them and split the code. No
  // import starts before its function is called.
  CategoriesEditPage: () => import('../../home/categoriesEditPage.tsx'),
  EditCategoryPage: () => import('../../home/editCategoryPage.tsx'),
  // Four names lead to this one module. It is evaluated once and each name takes its own export
  // from it, so opening one of these screens also brings the code of the other three.
  SelectCategoryCameraPage: () => import('../../home/selectCategoryItemPages.tsx'),
  SelectCategoryDevicesPage: () => import('../../home/selectCategoryItemPages.tsx'),
  SelectCategoryReportPage: () => import('../../home/selectCategoryItemPages.tsx'),
  SelectCategoryScenariosPage: () => import('../../home/selectCategoryItemPages.tsx'),
  SelectCategoryStatusPage: () => import('../../home/selectCategoryStatusPage.tsx'),
  // screenNamed.ts asks for this entry by name ahead of time, when the loading page or the local
  // login page is requested. The name has to stay the same in both places.
  HomeScreen: () => import('../../home/homeScreen.tsx'),

  AdditionalSettingsPage: () => import('../../devices/pluginPageHosts.tsx'),
  AddUserLocationPage: () => import('../../devices/addUserLocationPage.tsx'),
  CustomContentPage: () => import('../../devices/pluginPageHosts.tsx'),
  DeviceInfoPage: () => import('../../devices/deviceInfoPage.tsx'),
  DevicePage: () => import('../../devices/devicePage.tsx'),
  DeviceSettings: () => import('../../devices/deviceSettings.tsx'),
  DevicesScreen: () => import('../../devices/devicesScreen.tsx'),
  JsScenarioPluginPage: () => import('../../devices/pluginPageHosts.tsx'),
  PluginPage: () => import('../../devices/pluginPageHosts.tsx'),
  StatesOverviewPage: () => import('../../devices/statesOverviewPage.tsx'),
  AddStatePage: () => import('../../devices/addStatePage.tsx'),

  ImageArchivePage: () => import('../../cameras/imageArchivePage.tsx'),
  ImageViewerPage: () => import('../../cameras/imageViewerPage.tsx'),

  InsightDetailPage: () => import('../../reports/insights/insightDetailPage.tsx'),
  ReportsPage: () => import('../../reports/reportsPage.tsx'),
  CompareReportsPage: () => import('../../reports/compare/compareReportsPage.tsx'),
  DeviceReportPage: () => import('../../reports/deviceReportPage.tsx'),

  AddDevicePage: () => import('../../inclusion/addDevicePage.tsx'),
  SelectDeviceCategoryPage: () => import('../../inclusion/selectDeviceCategoryPage.tsx'),
  DeviceIntroPage: () => import('../../inclusion/deviceIntroPage.tsx'),
  DriverInstallationPage: () => import('../../inclusion/driverInstallationPage.tsx'),
  DriverInstallationResetShcPage: () => import('../../inclusion/driverInstallationResetShcPage.tsx'),
  InclusionStagePage: () => import('../../inclusion/inclusionStagePage.tsx'),
  DeviceInclusionLocationPage: () => import('../../inclusion/deviceInclusionLocationPage.tsx'),
  DeviceAssignUsePage: () => import('../../inclusion/deviceAssignUsePage.tsx'),
  DeviceNamingPage: () => import('../../inclusion/deviceNamingPage.tsx'),
  DeviceInclusionFinishPage: () => import('../../inclusion/deviceInclusionFinishPage.tsx'),
  ServicesOverviewPage: () => import('../../inclusion/services/servicesOverviewPage.tsx'),
  ServiceDetailsPage: () => import('../../inclusion/services/serviceDetailsPage.tsx'),
  ServiceSettingsPage: () => import('../../inclusion/services/serviceSettingsPage.tsx'),
  AppServiceDetailsPage: () => import('../../inclusion/services/appServicePages.tsx'),
  AppServiceSettingsPage: () => import('../../inclusion/services/appServicePages.tsx'),
  ServiceCatalogPage: () => import('../../inclusion/services/serviceCatalogPage.tsx'),
  ServiceCatalogDetailsPage: () => import('../../inclusion/services/serviceCatalogDetailsPage.tsx'),
  DriversOverviewPage: () => import('../../inclusion/services/driversOverviewPage.tsx'),
  DriverDetailsPage: () => import('../../inclusion/services/driverDetailsPage.tsx'),

  ScenariosPage: () => import('../../ruleEditor/lists/scenariosPage.tsx'),
  AddScenarioPage: () => import('../../ruleEditor/lists/addScenarioPage.tsx'),
  NewScenarioPage: () => import('../../ruleEditor/rule/newScenarioPage.tsx'),
  EditScenarioPage: () => import('../../ruleEditor/rule/editScenarioPage.tsx'),
  BrowsingByCategoryPage: () => import('../../ruleEditor/lists/browsingByCategoryPage.tsx'),
  ScenarioSummaryPage: () => import('../../ruleEditor/rule/scenarioSummaryPage.tsx'),
  EditScenarioMetadataPage: () => import('../../ruleEditor/rule/editScenarioMetadataPage.tsx'),
  PositiveFeedbackPage: () => import('../../ruleEditor/rule/positiveFeedbackPage.tsx'),
  SpecifyCapabilityPage: () => import('../../ruleEditor/steps/specifyCapabilityPage.tsx'),
  SpecifyDevicesPage: () => import('../../ruleEditor/steps/specifyDevicesPage.tsx'),
  SpecifyBehaviourPage: () => import('../../ruleEditor/steps/specifyBehaviourPage.tsx'),
  SpecifyActionPage: () => import('../../ruleEditor/steps/specifyActionPage.tsx'),
  SpecifyBehaviourValuePage: () => import('../../ruleEditor/steps/specifyBehaviourValuePage.tsx'),
  AddDelayPage: () => import('../../ruleEditor/steps/timerPages.tsx'),
  AddFreezeTimePage: () => import('../../ruleEditor/steps/timerPages.tsx'),

  HeatingRoomLocationPage: () => import('../../templates/heatingRoom/heatingRoomLocationPage.tsx'),
  HeatingRoomTimeControlPage: () => import('../../templates/heatingRoom/heatingRoomTimeControlPage.tsx'),
  HeatingRoomTimespanPage: () => import('../../templates/heatingRoom/heatingRoomTimespanPage.tsx'),
  WindowReductionLocationPage: () =>
    import('../../templates/windowReduction/windowReductionLocationPage.tsx'),
  WindowReductionSensorsPage: () => import('../../templates/windowReduction/windowReductionSensorsPage.tsx'),
  WindowReductionBehaviourPage: () =>
    import('../../templates/windowReduction/windowReductionBehaviourPage.tsx'),
  WindowReductionEditLocationPage: () =>
    import('../../templates/windowReduction/windowReductionEditLocationPage.tsx'),
  MouldProtectionFanPage: () => import('../../templates/mouldProtection/mouldProtectionFanPage.tsx'),
  MouldProtectionInsidePage: () => import('../../templates/mouldProtection/mouldProtectionSensorPages.tsx'),
  MouldProtectionOutsidePage: () => import('../../templates/mouldProtection/mouldProtectionSensorPages.tsx'),
  MouldProtectionNotificationPage: () =>
    import('../../templates/mouldProtection/mouldProtectionNotificationPage.tsx'),
  VirtualResidentIntroductionPage: () =>
    import('../../templates/virtualResident/virtualResidentIntroductionPage.tsx'),
  VirtualResidentTimespanStepPage: () =>
    import('../../templates/virtualResident/virtualResidentTimespanStepPage.tsx'),
  VirtualResidentLightsPage: () => import('../../templates/virtualResident/virtualResidentLightsPage.tsx'),
  VirtualResidentLightsSettingsPage: () =>
    import('../../templates/virtualResident/virtualResidentLightsSettingsPage.tsx'),
  EcoOverwriteOverviewPage: () => import('../../templates/ecoOverwrite/ecoOverwriteOverviewPage.tsx'),
  EcoOverwriteSetupPage: () => import('../../templates/ecoOverwrite/ecoOverwriteSetupPage.tsx'),
  EcoOverwriteInfoPage: () => import('../../templates/ecoOverwrite/ecoOverwriteInfoPage.tsx'),
  // Listed in acting below, where its loader is replaced. A new screen that acts on being shown
  // needs an entry in both tables.
  UpdateAbstractScenarioPage: () => import('../../templates/pages/updateAbstractScenarioPage.tsx'),
  EditAbstractScenarioPage: () => import('../../templates/pages/editAbstractScenarioPage.tsx'),
  AbstractScenarioSummaryPage: () => import('../../templates/pages/abstractScenarioSummaryPage.tsx'),
  AbstractScenarioMetadataPage: () => import('../../templates/pages/abstractScenarioMetadataPage.tsx'),
  AbstractScenarioEditLocationPage: () =>
    import('../../templates/pages/abstractScenarioEditLocationPage.tsx'),
  AbstractMissingDevicesPage: () => import('../../templates/pages/abstractMissingDevicesPage.tsx'),

  MessageListPage: () => import('../../messages/messageListPage.tsx'),
  MessageDetailPage: () => import('../../messages/messageDetailPage.tsx'),

  ActivityLogSettingsPage: () => import('../../settings/privacy/activityLogSettingsPage.tsx'),
  AddedUserPage: () => import('../../settings/people/addedUserPage.tsx'),
  AddUserPage: () => import('../../settings/people/addUserPage.tsx'),
  AdvanceLoggingPage: () => import('../../settings/unit/advanceLoggingPage.tsx'),
  AdvanceTroubleShootingPage: () => import('../../settings/unit/advanceTroubleShootingPage.tsx'),
  EditOwnerUser: () => import('../../settings/account/editOwnerUser.tsx'),
  FactoryResetPage: () => import('../../settings/unit/factoryResetPage.tsx'),
  GeneralSettingsPage: () => import('../../settings/generalSettingsPage.tsx'),
  ImprintPage: () => import('../../settings/imprintPage.tsx'),
  LanguageSelectionPage: () => import('../../settings/languageSelectionPage.tsx'),
  LegalPage: () => import('../../settings/legalPage.tsx'),
  SettingsPage: () => import('../../settings/settingsPage.tsx'),
  ShcDetailsPage: () => import('../../settings/unit/shcDetailsPage.tsx'),
  ShcUpdateFlow: () => import('../../settings/unit/shcUpdateFlow.tsx'),
  SoftwareUpdatePage: () => import('../../settings/unit/softwareUpdatePage.tsx'),
  SupportPage: () => import('../../settings/supportPage.tsx'),
  UsersPage: () => import('../../settings/people/usersPage.tsx'),
  PushNotificationsPage: () => import('../../settings/pushNotificationsPage.tsx'),
  MyLocationsSettingsPage: () => import('../../settings/rooms/myLocationsSettingsPage.tsx'),
  // Both names come from one module, but wrapping goes by name: EditLocationPage is built anew for
  // another address, while EditLocationTypePage gets no wrapper here.
  EditLocationPage: () => import('../../settings/rooms/editLocationPage.tsx'),
  EditLocationTypePage: () => import('../../settings/rooms/editLocationPage.tsx'),

  // All areas share one flat table, so a general name such as Index, Menu or Main can be used just
  // once. TypeScript rejects a second entry with the same key.
  Index: () => import('../../household/setup/welcomeScreens.tsx'),
  AboutFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  LocationMapFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  HomeSetupHouseFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  HomeSetupPeopleFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  HomeSetupFloorsFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  HomeSetupSizeFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  // The only one of these welcome screens that acting guards. The guard goes around the name, not
  // around the module.
  FinishFTU: () => import('../../household/setup/welcomeScreens.tsx'),
  Wrapper: () => import('../../household/setup/homeSetupMenu.tsx'),
  Menu: () => import('../../household/setup/homeSetupMenu.tsx'),
  LocationMapSettings: () => import('../../household/setup/homeSetupSettings.tsx'),
  HomeSetupHouseSettings: () => import('../../household/setup/homeSetupSettings.tsx'),
  HomeSetupPeopleSettings: () => import('../../household/setup/homeSetupSettings.tsx'),
  HomeSetupFloorsSettings: () => import('../../household/setup/homeSetupSettings.tsx'),
  HomeSetupSizeSettings: () => import('../../household/setup/homeSetupSettings.tsx'),

  Main: () => import('../../setup/pageShells.tsx'),
  // screenNamed.ts knows this name: a step of the setup counts as lost with the page, but this one
  // doesn't count as lost merely for being a step. Under another name it would be treated like the
  // rest.
  GetStartPage: () => import('../../setup/getStartPage.tsx'),
  GettingStarted: () => import('../../setup/openingPages.tsx'),
  GettingStartedMigration: () => import('../../setup/openingPages.tsx'),
  PreHomeSetup: () => import('../../setup/openingPages.tsx'),
  VSHCSetup: () => import('../../setup/openingPages.tsx'),
  SelectShc: () => import('../../setup/instructionPages.tsx'),
  StackingModules: () => import('../../setup/instructionPages.tsx'),
  PowerAndInternet: () => import('../../setup/instructionPages.tsx'),
  NetworkConnection: () => import('../../setup/instructionPages.tsx'),
  LocalNetwork: () => import('../../setup/instructionPages.tsx'),
  ConnectPowerCable: () => import('../../setup/instructionPages.tsx'),
  SettingUpNetwork: () => import('../../setup/instructionPages.tsx'),
  ConnectLanCable: () => import('../../setup/instructionPages.tsx'),
  PowerAndConnected: () => import('../../setup/powerAndConnectedPage.tsx'),
  Updating: () => import('../../setup/updatingPage.tsx'),
  CentralUnitFound: () => import('../../setup/pressButtonPages.tsx'),
  RegisterShcInfo: () => import('../../setup/pressButtonPages.tsx'),
  RegisterShc: () => import('../../setup/registerShcPage.tsx'),
  WlanSetupInstructions: () => import('../../setup/wifi/wifiInstructionPages.tsx'),
  BluetoothInstructions: () => import('../../setup/wifi/wifiInstructionPages.tsx'),
  GeolocationServicesPermission: () => import('../../setup/wifi/wifiInstructionPages.tsx'),
  ShcScanTimeout: () => import('../../setup/wifi/wifiInstructionPages.tsx'),
  ConnectToCentralUnit: () => import('../../setup/wifi/connectToCentralUnitPage.tsx'),
  ConnectingToCentralUnitPage: () => import('../../setup/wifi/connectingToCentralUnitPage.tsx'),
  ShcHotspots: () => import('../../setup/wifi/shcHotspotsPage.tsx'),
  WlanConnectionPage: () => import('../../setup/wifi/wlanConnectionPage.tsx'),
  ConnectToNetwork: () => import('../../setup/wifi/connectToNetworkPage.tsx'),
  SetupWlan: () => import('../../setup/wifi/setupWlanPage.tsx'),
  ValidateConfiguration: () => import('../../setup/validateConfigurationPage.tsx'),
  ClassicInstallationWizard: () => import('../../setup/classicInstallationWizard.tsx'),
  RegisterShcSettingsPage: () => import('../../setup/registerShcSettingsPage.tsx'),
  PendingRegistrationPage: () => import('../../setup/pendingRegistrationPage.tsx'),
  RegisterVShc: () => import('../../setup/registerVshcPage.tsx'),
  ManageNetworkSettingsPage: () => import('../../setup/network/manageNetworkSettingsPage.tsx'),
  CurrentConnectionDetailsPage: () => import('../../setup/network/connectionDetailsPages.tsx'),
  WlanConnectedDetailsPage: () => import('../../setup/network/connectionDetailsPages.tsx'),
  PreparationPage: () => import('../../setup/network/networkChangePages.tsx'),
  ConfigureWifiPage: () => import('../../setup/network/networkChangePages.tsx'),
  ConnectToTheInternetPage: () => import('../../setup/network/networkChangePages.tsx'),
  SwitchToLanPage: () => import('../../setup/network/networkChangePages.tsx'),
  WlanConfiguredPage: () => import('../../setup/network/networkChangePages.tsx'),
  ReconnectedPage: () => import('../../setup/network/networkChangePages.tsx'),
  ConnectedToTheInternetPage: () => import('../../setup/network/networkChangePages.tsx'),
  SwitchedToLanPage: () => import('../../setup/network/networkChangePages.tsx'),
  WlanSettingsDeletedPage: () => import('../../setup/network/networkChangePages.tsx'),
  DeleteWlanSettingsPage: () => import('../../setup/network/deleteWlanSettingsPage.tsx'),
  MigrationStartPage: () => import('../../setup/migration/migrationStartPage.tsx'),
  UpgradeNeededPage: () => import('../../setup/migration/upgradeNeededPage.tsx'),
  MigrationHomePage: () => import('../../setup/migration/migrationUpdatePages.tsx'),
  MigrationUpdateShcPage: () => import('../../setup/migration/migrationUpdatePages.tsx'),
  AccountInformationPage: () => import('../../setup/migration/accountInformationPage.tsx'),
  MigrationLocationsPage: () => import('../../setup/migration/migrationLocationPages.tsx'),
  SetupLocationTypePage: () => import('../../setup/migration/migrationLocationPages.tsx'),
  MigrationDevicesPage: () => import('../../setup/migration/migrationDevicePages.tsx'),
  SetupDeviceTypePage: () => import('../../setup/migration/migrationDevicePages.tsx'),
  FinishMigrationPage: () => import('../../setup/migration/finishMigrationPage.tsx'),

  ChildSelectionPanelPage: () => import('../../ui/choices/childSelectionPanelPage.tsx'),
});

/** These read their address only once, and a link or a step may lead straight to another driver, device or page. */
const anewForEachAddress = [
  'DeviceInfoPage',
  'DeviceSettings',
  'AddDevicePage',
  'DeviceIntroPage',
  'DriverInstallationPage',
  'InclusionStagePage',
  'ServiceDetailsPage',
  'ServiceSettingsPage',
  'ServiceCatalogDetailsPage',
  'DriverDetailsPage',
  'AbstractScenarioSummaryPage',
  'AddedUserPage',
  'EditLocationPage',
  'MessageDetailPage',
  'DeviceReportPage',
];
// Runs before the other two passes, so the keyed component lies innermost. Seven of these names,
// InclusionStagePage among them, are wrapped again by elseTo, and there the check stays outside
// the part that the key rebuilds.
for (const name of anewForEachAddress) {
  // Taken out before the entry is replaced. If the new loader read inside[name] when called, it
  // would find itself and call itself without end. A misspelt name gives undefined here, and that
  // only shows as a rejected promise once the screen is loaded.
  const load = inside[name]!;
  inside[name] = async () => {
    // Each call of the loader returns a new component function. To React that is a different
    // component, which starts without the state of the old one, so the result has to be kept and
    // not loaded again for every render.
    const Screen = await load();
    // React mounts a component anew when its key changes, with fresh state and effects. The params
    // { type: 'a', stage: 'b' } give the key a/b, and a step to stage c makes it a/c. Only params
    // count: a change in other props keeps the screen and its state.
    return (props: ScreenProps) =>
      createElement(Screen, { ...props, key: Object.values(props.params).join('/') });
  };
}

/**
 * These save, delete or register as soon as they show, and any web page can hold a link to them. Without a tap they lead one
 * step back, or to the page that has the button.
 */
const acting: Record<string, string | undefined> = {
  UpdateAbstractScenarioPage: undefined,
  FinishFTU: undefined,
  FinishMigrationPage: undefined,
  ValidateConfiguration: '/firstTimeUse/registerShc',
  RegisterVShc: '/firstTimeUse/vSHCSetup',
};
// Object.entries also yields keys whose value is undefined, so those screens are guarded too:
// being listed is what counts. ValidateConfiguration passes on a path, FinishFTU passes on
// undefined. Without its entry a screen would act on being opened, however the user got there.
for (const [name, otherwise] of Object.entries(acting)) {
  const load = inside[name]!;
  inside[name] = async () => onlyAskedFor(await load(), otherwise);
}

/** For screens that would stand empty when what their address names is gone. */
function elseTo(otherwise: string, isKnown: (params: RouteParams) => unknown, ...names: string[]): void {
  // One check and one fallback can serve a whole group of names. A further call for the same name
  // would not replace the first check but lie around it.
  for (const name of names) {
    const load = inside[name]!;
    // isKnown is handed on and not called, because while this module is evaluated there is no
    // address whose parameters could be looked up. Its result is typed unknown since a check may
    // end in a found record as well as in a boolean.
    inside[name] = async () => onlyKnown(await load(), isKnown, otherwise);
  }
}

/**
 * An address without categoryId is looked up as an empty string, so getCategoryById isn't handed
 * undefined. Seven screens share this check, with two different fallbacks.
 */
const isCategory = ({ categoryId = '' }: RouteParams) => getCategoryById(categoryId);
// The same check as for the category pages of the home, but this page belongs to the rule editor,
// so its way out stays there.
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
// Both have to be found. If the template is missing, && stops there and the scenario isn't looked
// up. Otherwise the answer is whatever findScenarioRecord gives.
elseTo(
  '/scenarios',
  ({ templateId = '', scenarioId = '' }) => findTemplate(templateId) && findScenarioRecord(scenarioId),
  'AbstractScenarioSummaryPage',
);
// The parameter is written deviceID here, with a capital D. It has to match the spelling in the
// route: under another one the default would be used and no device asked for by its real id.
elseTo('/reports', ({ deviceID = '' }) => entityCache.devices.get(deviceID), 'DeviceReportPage');
// This address holds a capability and no device id, so the check can't ask the cache directly as
// the line above does.
elseTo('/reports', ({ capabilityId = '' }) => getDeviceByCapabilityId(capabilityId), 'CompareReportsPage');
elseTo('/driversOverview', ({ type = '' }) => getDriverPlugin(type), 'DriverDetailsPage');
// Here type has no default: when it is absent, getProduct receives undefined, whereas the driver
// check above passes an empty string.
elseTo('/servicesOverview', ({ type }) => getProduct(type), 'ServiceDetailsPage', 'ServiceSettingsPage');
// The fallback is the same as above, but these two are found by plug-in id and not by product
// type, so they need a call of their own.
elseTo(
  '/servicesOverview',
  ({ pluginId = '' }) => getServicePluginById(pluginId),
  'AppServiceDetailsPage',
  'AppServiceSettingsPage',
);
// The phone may have thrown the app out of memory, and with it the device that was being added. Other stages need none.
elseTo(
  '/addDevice',
  ({ stage = INCLUSION_STAGE_PREINCLUDE }) => stage !== INCLUSION_STAGE_PREINCLUDE || getSelectedDevice(),
  'InclusionStagePage',
  'DeviceInclusionLocationPage',
  'DeviceAssignUsePage',
  'DeviceNamingPage',
);
// The same lookup as for ServiceDetailsPage, only that the parameter is called serviceType and the
// way out differs. A wrapper added after this line would lie around the ones set before it.
elseTo('/smartCodeServices', ({ serviceType }) => getProduct(serviceType), 'ServiceCatalogDetailsPage');

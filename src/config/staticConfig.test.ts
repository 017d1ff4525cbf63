import { existsSync, readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { staticConfig } from './staticConfig.ts';

const { generalStatic, endpoints, errorCodes, paths, coreLocalisation, timeZones } = staticConfig;

/** Names that plug-ins, pages and the back end's records rely on at run time. Braces hold the entries of a table. */
const names: Record<string, string> = {
  generalStatic: `
    SHORT_TIMEOUT MEDIUM_TIMEOUT LONG_TIMEOUT EXTRA_LONG_TIMEOUT APP_MAX_IDLE_TIME deviceUIds{DKN KLN
    KLN2 BT_KLN VRCC} SHC_VERSIONS{CLASSIC21 CLASSIC30 QUOREL VIRTUAL} internalStateId
    internalStates{homeAway vacation} System Header languageFormat languageFormatForMessages maxAccounts
    SHC_CONFIG{MIGRATED NEW} certificateError internetConnectionError nameNotResolvedError
    passwordChangeAborted bannerOverlayImage landingScreenContent inclusionUrls scenarioUrls
    EnableInAppNotification messageClasses{ALERT MESSAGE} fullOwner authenticationErrorMessage
    versionMismatchErrorMessage setupModalContents{TCDPModalTitle TCDPModalBody FailedRegistrationTitle
    FailedRegistrationBody InvalidTenantTitle InvalidTenantBody RegistrationErrorTitle
    RegistrationErrorBody SetupCompleteTitle SetupCompleteBody ShcAlreadyRegistered TaCErrorTitle
    TaCErrorBody} duplicateSensorCombinationError SHC_CLASSIC SHC_QUOREL SHC_VIRTUAL SHC_TYPE{CLASSIC
    QUOREL VIRTUAL} EVENT_TYPE_STATE_TYPE languageCultureName utilityDeviceType{ENERGY POWER STORAGE
    WATER} PRODUCT_TYPE{CORE DATA_STORAGE_EXTENSION HALVEX_BLE VARIABLE_ACTUATOR WENRA_DEVICES}
    allCategories ADD_VARIABLE_ACTUATOR_DEVICE_UID clasicDeviceUIds deviceType{DKN KLN KLN2 VRCC DZL
    BT_DZL HMIP_DZL SMA} ECO_OVERWRITE{HeatingSystemDeviceId} TEMPLATE_ID vrccSliderOptions{min max step
    offTemp hiTemp} timeFormat SERVICE_STATUS{ACTIVE INACTIVE ERROR} unknownValueSign OPERATOR_UNKNOWN
    LAYER_TYPE{ZELVIO} supportedManualInclusionPluginTypes OPERATOR_EQUAL TRIGGER_TYPE{CUSTOM EVENT}
    DEVICE_BY_DEVICE_TAG DEVICE_CHILDREN_ONE_BY_ONE GROUP_ID_TAG PLUGIN_BEHAVIOUR_ID PLUGIN_STATE_NAME
    SPECIAL_DEVICES_IDS{CALENDAR_ID EMAIL_ID PUSH_NOTIFICATION_ID SMS_ID SUNRISE_SUNSET_ID ViaUiId}
    html{ANIMATED_DOTS} SHC_HARDWARE_TYPE PinValidationStatus max6CharacterLimitation
    maxValueForCompensation maxValueForPrepayment maxValueForStandingChange maxValueForUnitPrice
    INCLUSION_STAGE_PREDETECT INCLUSION_STAGE_PREINCLUDE INCLUSION_STAGE_POSTINCLUDE
    INCLUSION_STAGE_TIMED_OUT PLUGIN_FWPAGE_ADD_LOCATION PLUGIN_FWPAGE_ASSIGN_USE
    PLUGIN_FWPAGE_NAME_DEVICE DeviceKeyServiceUnreachable NoDeviceKeyAvailable max64CharacterLimitation
    maximumDeviceCountReachedErrorMessage maximumRouterCountReachedErrorMessage weatherType
    AddToHomeScreenTag CapabilityReadyStates{BatteryStatus} DeviceReadyStates{BatteryStatus
    ConfigurationState InclusionState Reachability} CameraIPAlreadyInUse AllCamerasId thumbnail{size
    title} RunFromUiTag CategoryTag DescriptionTag OPERATOR_BETWEEN TEMPLATE_RULE_ID
    TEMPLATE_BEHAVIOUR_ID TEMPLATE_GROUP_ID NO_VISIBLE_DEVICES max32CharacterLimitation
    max160CharacterLimitation NoCategoryFlag TEMPLATE_STEP_ID WHEN_STATE_CHANGES_ID
    POSITIVE_FEEDBACK_ERROR_PARAMETER POSITIVE_FEEDBACK_TIMEOUT_PARAMETER
    ADD_VARIABLE_ACTUATOR_PRODUCT_ID mouldConverterDeviceKeys{VRCCIndoor_ID VRCCOutdoor_ID
    SwitchActuator_ID VariableActuator_ID Notification_ID} VIEW_TYPE{EditView SummaryView}
    windowReductionKeys{locationId} HEATINGDEVICEUID WINDOW_REDUCTION_LOCATION_TYPE{Heating
    WindowsAndDoors} heatingRoomInterval{START_HOUR END_HOUR} heatingRoomOptions{AllDays}
    TEMPLATE_BASE_TEMPERATURE_ID heatingRoomTime{min max step} MOULD_PROTECTION_LOCATION_TYPE{Fan Inside
    Outside Notification} clock lamp SystemReports tariffTypeTitle MAX_PAGE_SIZE
    MAX_PAGE_SIZE_FOR_UTILITY reportTypes MAX_REPORT_INTERVAL gatheringDataImage gettingStarted lanCable
    localNetwork network noLanCable powerAnimation productImageShcC productImageShcQ registering
    stackingModules buttonGreenOrange buttonPressGreen buttonPressOrange SHC_URL SHCQ_STATUS{REGISTERING
    UPDATING} updating CONFIG_TYPE{CURRENT_VERSION OLD_VERSION} register shcqCompatible shcqIncompatible
    bodyTextContents max8CharacterLimitation BLUETOOTH{UUID_PREFIX UUID SERVICE CLIENT_NAME
    BLUETOOTH_DISCONNECT CONNECT SSID PASSWORD SECURITY CONNECTION_STATUS RESCAN SH_HOTSPOT_NAME
    SUBSCRIBE_STATUS SIGNAL_STRENGTH} bluetooth couldNotConnect geolocation migrationImage
    vshcIncompatibleAnimation settingsMenu{friends full restricted restrictedFriends user}
    connectedWired connectedWireless noInternetConnection prepareWifi WifiSignalStrength{Poor Good Low
    Excellent} timeList accessRights configureRights controlAndExecuteRights MAX_USER_COUNT
    defaultMapCenter
  `,
  constants: `version debugModeEnabled local encodedClient homeIcon senderId appInsightsEnabled appInsightsKey azure
    clientId tenant country home icons mapKey`,
  paths: `apiServerIp authServerIp dataServerIp resourcesServerIp redirectURL appStores{Android iOS Other} servicesLink
    tacUrl imprintUrl onlineHelp shopLink videoPathForLandingPage videoPathForMigrationPage dataPolicyUrl
    releaseNotesPath tacDetailsUrl communityUrl mapServerIp`,
  icons: `add back cancel cancelSmall delete edit locationPin menu refresh search settings share textHide textShow`,
};

test.each(Object.entries(names))('%s has every name that its readers use', (member, list) => {
  const record = staticConfig[member as keyof typeof staticConfig] as Record<string, any>;
  const paths = [...list.matchAll(/(\w+)(?:\{([^}]*)\})?/g)].flatMap(([, name, entries = '']) => [
    [name!],
    ...entries
      .split(/\s+/)
      .filter(Boolean)
      .map((entry) => [name!, entry]),
  ]);
  const missing = paths.filter((path) => path.reduce((value, key) => value?.[key], record) === undefined);
  expect(missing.map((path) => path.join('.'))).toEqual([]);
});

test('each error has a number of its own', () => {
  const numbers = Object.values(errorCodes);
  expect(numbers.filter((number, index) => numbers.indexOf(number) !== index)).toEqual([]);
});

test('server roots, base paths and paths join to addresses with single slashes', () => {
  const { apiServerIp, authServerIp, dataServerIp, resourcesServerIp, tacUrl, onlineHelp } = paths;
  for (const root of [apiServerIp, authServerIp, dataServerIp, resourcesServerIp]) {
    expect(root).toMatch(/^https?:\/\/.*[^/]$/);
  }
  for (const [name, path] of Object.values(endpoints).flatMap((group) => Object.entries(group))) {
    const isBase = ['API_URL', 'DATA_API_URL', 'ACCOUNT_URL'].includes(name);
    expect(path, name).toMatch(isBase ? /^\/.+\/$/ : /^[^/].*[^/]$/);
  }
  expect(endpoints.serviceDataEndPoint.DEVICE_PATH).toBe(endpoints.serviceApiEndPoint.DEVICE_PATH);
  expect(tacUrl).toMatch(/^\//);
  expect(onlineHelp).toMatch(/\/$/);
  expect(generalStatic.SHC_URL).toMatch(/^[^/]+\/$/);
});

describe.each(Object.keys(coreLocalisation))('the language "%s"', (language) => {
  const texts = coreLocalisation[language]!;

  test('has every format, and writes a time in one way', () => {
    const format = generalStatic.languageFormat[language]!;
    const messages = generalStatic.languageFormatForMessages[language]!;
    const names = 'hour time timeWithoutAMPM date day day_hour month dateWithoutYear'.split(' ');
    expect(Object.keys(format).filter((name) => format[name as keyof typeof format])).toEqual(names);
    expect(Object.keys(messages)).toEqual(['date', 'hour', 'dateHour']);
    expect(generalStatic.languageCultureName[language]).toMatch(new RegExp(`^${language}-`));
    const { hour, date } = format;
    expect([texts.DisplayTimeFormat, messages.hour, messages.date]).toEqual([hour, hour, date]);
    expect([format.time, format.timeWithoutAMPM, messages.dateHour]).toEqual(
      Array(3).fill(`${date} ${hour}`),
    );
  });

  test('has a text for every tag that the configuration holds', () => {
    const { settingsMenu, accessRights, setupModalContents, CONFIG_TYPE, heatingRoomOptions } = generalStatic;
    const tags = [
      ...['NumberSeparator', 'DateFormat', generalStatic.OPERATOR_UNKNOWN, generalStatic.AllCamerasId],
      ...staticConfig.locationTypes,
      ...staticConfig.countryCodes.map(({ Name }) => Name),
      ...Object.keys(timeZones),
      ...Object.values(settingsMenu).flatMap((menu) => menu.map(({ title }) => title)),
      ...accessRights.flatMap(({ name, description }) => [name, description]),
      ...[...generalStatic.timeList, ...generalStatic.tariffTypeTitle, ...generalStatic.bodyTextContents],
      ...Object.values(setupModalContents),
      ...Object.values(CONFIG_TYPE).map((type) => `FTU.ConfigAvailable.${type}.Line1`),
      ...heatingRoomOptions.AllDays.map((day) => `Calendar${day}Tag`),
    ];
    expect(tags.filter((tag) => !texts[tag])).toEqual([]);
  });

  test('tells the time zones apart', () => {
    const zones = Object.keys(timeZones).map((zone) => texts[zone]);
    expect(new Set(zones).size).toBe(zones.length);
  });
});

test('the places of a time zone have the same time in winter and summer', () => {
  const days = [Date.UTC(2025, 0, 15), Date.UTC(2025, 6, 15)];
  const clock = (timeZone: string) => {
    const { format } = new Intl.DateTimeFormat('en', { timeZone, dateStyle: 'short', timeStyle: 'short' });
    return days.map(format);
  };
  for (const [zone, places] of Object.entries(timeZones)) {
    for (const place of places) expect(clock(place), `${place} in ${zone}`).toEqual(clock(places[0]!));
  }
});

test('each kind of central unit has its illustrations and its hardware', () => {
  const missing = Object.values(generalStatic.SHC_TYPE)
    .flatMap((type) => [
      `installationStarted${type}`,
      `installationCompleted${type}`,
      `SHC_${type.toUpperCase()}_HARDWARE_SPECS`,
    ])
    .filter((name) => !(name in generalStatic));
  expect(missing).toEqual([]);
});

test('icons and pictures that the configuration names exist', () => {
  const sprite = readFileSync('public/images/sprite.symbol.svg', 'utf8');
  const values = JSON.stringify({ ...generalStatic, ...staticConfig.constants });
  const icons = values.match(/GR_Icons_\w+/g)!.filter((icon) => !sprite.includes(`id="${icon}"`));
  const pictures = values
    .match(/images\/[\w/-]+\.svg/g)!
    .filter((picture) => !existsSync(`public/${picture}`));
  expect([...icons, ...pictures]).toEqual([]);
});

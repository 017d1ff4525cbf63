/** Values of tokens, errors, states, rules and pictures that the app, its plug-ins and the back end share. */
export const homeVocabulary = {
  /** The owner's permission bits in the access token. */
  fullOwner: 'FFFFFFFF',
  /** Texts in the `data` of a refused unit operation. */
  authenticationErrorMessage: 'AuthenticationError',
  versionMismatchErrorMessage: 'VersionMismatch',
  duplicateSensorCombinationError: 'DuplicateSensorCombination',
  maximumDeviceCountReachedErrorMessage: 'MaximumDeviceCountReached',
  maximumRouterCountReachedErrorMessage: 'MaximumRouterCountReached',
  addinValidationErrorMessage: 'AddinValidationFailed',
  CameraIPAlreadyInUse: 'CameraIPAlreadyInUse',
  passwordChangeAborted: 'aborted',
  messageClasses: { ALERT: 'Alert', MESSAGE: 'Message' },
  EVENT_TYPE_STATE_TYPE: 'StateChanged',
  EVENT_TYPE_BUTTON: 'ButtonPressed',

  /** Where a map begins when nobody knows the home's place. */
  defaultMapCenter: { lat: 51.16, lng: 10.45 },

  HEATINGDEVICEUID: 'HeatingSystem.ORX.HeatingSystem.1.0',
  ADD_VARIABLE_ACTUATOR_DEVICE_UID: 'VariableActuator.ORX.VariableActuator.2.0',
  utilityDeviceType: { ENERGY: 'energy', POWER: 'power', STORAGE: 'storage', WATER: 'water' },

  /** States that a device shows and their value when all is well; a number is the highest bad one. */
  DeviceReadyStates: {
    InclusionState: { name: 'deviceInclusionState', value: 'Included' },
    ConfigurationState: { name: 'deviceConfigurationState', value: 'Complete' },
    Reachability: { name: 'isReachable', value: true },
    BatteryStatus: { name: 'batteryLevel', value: 15 },
  },
  CapabilityReadyStates: { BatteryStatus: { name: 'isBatteryLow', value: false } },

  /** The name of the rule that a heating system's controller keeps for its circuits. */
  JLX_INTERACTION: 'JLX 8 Interaction',
  TRIGGER_TYPE: { CUSTOM: 'CustomTrigger', EVENT: 'Event' },
  RunFromUiTag: 'RunFromUi',
  DescriptionTag: 'description',
  CategoryTag: 'category',
  /** Marks a rule that its home category shows. */
  AddToHomeScreenTag: 'AddToHomeScreen',
  /** Parts of a rule that the editor shows as one block carry the same group. */
  GROUP_ID_TAG: 'GroupId',
  DEVICE_BY_DEVICE_TAG: 'DeviceByDevice',
  SPECIAL_DEVICES_IDS: {
    CALENDAR_ID: 'Calendar',
    EMAIL_ID: 'Email',
    PUSH_NOTIFICATION_ID: 'NotificationMessage',
    SMS_ID: 'Sms',
    SUNRISE_SUNSET_ID: 'SunriseSunset',
    ViaUiId: 'ViaUi',
  },

  AllCamerasId: 'AllCameras' as const,
  /** The size of the pictures that lists ask for, and the field that holds them. */
  thumbnail: { size: 'medium', title: 'mediumThumbnail' },

  SHCQ_STATUS: { UPDATING: 'updating', REGISTERING: 'registering' },
  /** The unit's own hotspot. */
  SHC_URL: '192.168.4.1/',
};

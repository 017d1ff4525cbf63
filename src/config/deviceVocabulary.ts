/** How the back end names the kinds of central units, devices and products. */
export const deviceVocabulary = {
  /** Device types of the central unit itself. */
  SHC_CLASSIC: 'SHC',
  SHC_QUOREL: 'SHCQuorel',
  SHC_VIRTUAL: 'VirtualSHC',
  /** Controller types of the controller status. */
  SHC_TYPE: { CLASSIC: 'Classic', QUOREL: 'Quorel', VIRTUAL: 'Virtual' } as const,
  /** Compared as text and read as decimal numbers: a minor version has one digit. */
  SHC_VERSIONS: { CLASSIC21: '2.1', CLASSIC30: '3.0', QUOREL: '1.2', VIRTUAL: '1.2' },

  PRODUCT_TYPE: {
    CORE: 'core.ORX',
    DATA_STORAGE_EXTENSION: 'DataStorageExtension.ORX',
    HALVEX_BLE: 'BLEDevices.Halvex',
    SMART_MULTLOCK: 'SmartMultLock.ORX',
    VARIABLE_ACTUATOR: 'VariableActuator.ORX',
    WENRA_DEVICES: 'WenraDevices.ORX',
  },

  /** Device UIDs without version. */
  deviceUIds: {
    DKN: 'WenraDevices.ORX.DKN',
    KLN: 'WenraDevices.ORX.KLN',
    KLN2: 'WenraDevices.ORX.KLN2',
    BT_KLN: 'BLEDevices.Halvex.BT-KLN',
    VRCC: 'WenraDevices.ORX.VRCC',
  },
  /** The same kinds where a classic unit names them otherwise. */
  clasicDeviceUIds: {
    DKN: 'core.ORX.DKN',
    KLN: 'core.ORX.KLN',
    KLN2: 'core.ORX.KLN2',
    VRCC: 'core.ORX.VRCC',
  } as Record<string, string>,

  deviceType: {
    DKN: 'DKN',
    KLN: 'KLN',
    KLN2: 'KLN2',
    VRCC: 'VRCC',
    DZL: 'DZL',
    BT_DZL: 'BT-DZL',
    RF_DZL: 'RF-DZL',
    Merivane: 'Merivane',
    Tessaril: 'Tessaril',
    TessarilSolarTwoWayMeter: 'TessarilSolarTwoWayMeter',
    TessarilSolarGenerationMeter: 'TessarilSolarGenerationMeter',
    Orbelix: 'Orbelix',
    StorageBasic: 'StorageBasic',
    StorageClassic: 'StorageClassic',
    StorageExtended: 'StorageExtended',
    Kestravo: 'Kestravo',
    LeakageDetector: 'LeakageDetector',
    INVERTERS: ['SolarInverter', 'OutsideInverter'],
  },

  /** The tag that marks a variable actuator as one of the app's own states, and its values. */
  internalStateId: 'internalStateId',
  internalStates: { homeAway: 'HomeAway', vacation: 'Vacation' },

  /** `offTemp` lies below `min` and `hiTemp` above `max`, or the slider runs backwards. */
  vrccSliderOptions: { min: 6, max: 30, step: 0.5, offTemp: 5, hiTemp: 31 },

  /** Times of day in rules. */
  timeFormat: 'HH:mm:ss',
};

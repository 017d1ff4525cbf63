/** What the screens that add a device, the unit and the plug-ins call the steps and their outcomes. */
export const inclusionVocabulary = {
  /** Stages of a plug-in's own pages. They are segments of the pages' paths. */
  INCLUSION_STAGE_PREDETECT: 'PreDetect',
  INCLUSION_STAGE_PREINCLUDE: 'PreInclude',
  INCLUSION_STAGE_POSTINCLUDE: 'PostInclude',
  /** Stands where a page number stands otherwise. */
  INCLUSION_STAGE_TIMED_OUT: 'TimedOut',

  /** Pages of the app that a plug-in may place among its own. */
  PLUGIN_FWPAGE_ADD_LOCATION: 'AddLocation' as const,
  PLUGIN_FWPAGE_ASSIGN_USE: 'AssignUse' as const,
  PLUGIN_FWPAGE_NAME_DEVICE: 'NameDevice' as const,

  /** Kinds of device plug-in in the catalogue. The first is of devices that have no facts of their own to show. */
  supportedManualInclusionPluginTypes: ['Virtual', 'Device', 'AddIn', 'VirtualAddIn'],

  LAYER_TYPE: { ZELVIO: 'Zelvio' } as const,
  SHC_HARDWARE_TYPE: { PHYSICAL: 'Physical', VIRTUAL: 'Virtual' },

  /** Failures of a discovery that say nothing by themselves. */
  NoDeviceKeyAvailable: 'NoDeviceKeyAvailable',
  DeviceKeyServiceUnreachable: 'DeviceKeyServiceUnreachable',

  PinValidationStatus: { PENDING: 'Pending', VALID: 'Valid', INVALID: 'Invalid' },
};

/*
 * Builds the constants object that plug-ins receive, mostly by handing on values of the static
 * configuration under agreed names. Two of its members, `requiredPlugins` and
 * `pluginGroupFilters`, are maps of functions made from the same table of device kinds. Such a
 * function builds its list of kinds anew, drops those that the current unit does not know, and
 * turns the rest into required plug-ins or into UIDs with versions. The configuration is read
 * once, as the module loads.
 */
import { mapValues } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { isShcClassic, isShcQuorelOrVirtual } from '../data/domain/currentShc.ts';
import { createRequiredPlugins } from './requiredPlugins.ts';

const { generalStatic, paths } = staticConfig;
const { PRODUCT_TYPE, SERVICE_STATUS } = generalStatic;
const { HALVEX_BLE } = PRODUCT_TYPE;

interface DeviceKind {
  /** Device UID without version. */
  type: string;
  /**
   * Joined to `type` for the group filters, as in "Glow.Lumora.OnOffLight.2.0"; the required
   * plug-ins go by `type` alone.
   */
  versions: string[];
  /** Only the newer units know it. */
  isNew?: boolean;
}

const kind = (type: string, ...versions: string[]): DeviceKind => ({ type, versions });
/**
 * The mark makes `knownTo` drop the kind unless `isShcQuorelOrVirtual` holds.
 */
const newKind = (type: string, ...versions: string[]): DeviceKind => ({ type, versions, isNew: true });

/** The maker's own radio devices, as the current unit names their product. */
const own = (model: string, ...versions: string[]): DeviceKind =>
  kind(`${isShcClassic() ? PRODUCT_TYPE.CORE : PRODUCT_TYPE.WENRA_DEVICES}.${model}`, ...versions);
/**
 * Takes the model alone, so that `map` can call it directly: the index that `map` passes along is
 * ignored, where `own` would take it for a version.
 */
const glow = (model: string): DeviceKind => kind(`Glow.Lumora.${model}`, '2.0');

/** What templates can use for one purpose. Asked at each call: a plug-in's script runs before the unit may change. */
const deviceKinds = {
  // A kind with two versions is one required type but two filters: `ULL2` is passed once to
  // `createRequiredPlugins`, and ends as "….ULL2.1.0" and "….ULL2.1.1" among the filters.
  onOffLights: () => [
    own('HLL', '1.0'),
    own('HLLE', '1.0'),
    own('ULL2', '1.0', '1.1'),
    glow('OnOffLight'),
    newKind(`${HALVEX_BLE}.BT-HLL`, '1.0', '1.1'),
    newKind('SmartPlug.Vesko.SmartPlug', '1.0'),
  ],
  // Two own models and five of `Glow.Lumora` make seven filters on every unit; where the newer
  // kinds are known, the last two bring them to nine.
  dimmableLights: () => [
    own('HLZ', '1.0'),
    own('ULZ2', '1.0'),
    ...['DimmableLight', 'ColorLight', 'ColorTemperatureLight', 'ExtendedColorLight', 'Luminaire'].map(glow),
    newKind(`${HALVEX_BLE}.BT-QQA`, '1.0'),
    newKind(`${HALVEX_BLE}.BT-KWA`, '1.0'),
  ],
  // Neither kind is marked as new, so both pass `knownTo` on every unit.
  motionDetectors: () => [own('DYZ', '1.0'), own('DYZE', '1.0')],
};

/**
 * Works on the list of a single call, so a later call can give another answer once the unit has
 * changed.
 */
const knownTo = (kinds: DeviceKind[]): DeviceKind[] =>
  kinds.filter(({ isNew }) => !isNew || isShcQuorelOrVirtual());

/** The app's constants that plug-ins may count on. The names are part of the contract with them. */
export const statics = {
  onlineHelp: paths.onlineHelp,
  deviceUIds: generalStatic.deviceUIds,
  deviceType: generalStatic.deviceType,
  JLX_INTERACTION: generalStatic.JLX_INTERACTION,
  timePeriod: {
    Short: generalStatic.SHORT_TIMEOUT,
    Medium: generalStatic.MEDIUM_TIMEOUT,
    Long: generalStatic.LONG_TIMEOUT,
  },
  interactionTags: {
    GROUP_ID_TAG: generalStatic.GROUP_ID_TAG,
    DEVICE_BY_DEVICE_TAG: generalStatic.DEVICE_BY_DEVICE_TAG,
  },
  icons: generalStatic.System,
  System: generalStatic.System,
  languageFormat: generalStatic.languageFormat,
  SPECIAL_DEVICES_IDS: generalStatic.SPECIAL_DEVICES_IDS,
  maxValueForPrepayment: generalStatic.maxValueForPrepayment,
  maxValueForStandingChange: generalStatic.maxValueForStandingChange,
  maxValueForUnitPrice: generalStatic.maxValueForUnitPrice,
  maxValueForCompensation: generalStatic.maxValueForCompensation,
  max6CharacterLimitation: generalStatic.max6CharacterLimitation,
  PinValidationStatus: generalStatic.PinValidationStatus,
  PLUGIN_STATE_NAME: generalStatic.PLUGIN_STATE_NAME,
  DEVICE_CHILDREN_ONE_BY_ONE: generalStatic.DEVICE_CHILDREN_ONE_BY_ONE,
  PLUGIN_BEHAVIOUR_ID: generalStatic.PLUGIN_BEHAVIOUR_ID,
  TRIGGER_TYPE: generalStatic.TRIGGER_TYPE,
  SHC_VERSIONS: generalStatic.SHC_VERSIONS,
  SHC_TYPE: generalStatic.SHC_TYPE,
  SHC_HARDWARE_TYPE: generalStatic.SHC_HARDWARE_TYPE,
  LAYER_TYPE: generalStatic.LAYER_TYPE,
  PRODUCT_TYPE,
  vrccSliderOptions: generalStatic.vrccSliderOptions,
  wenraDevicesInfo: {
    SpecificationOfServicesUrl: '{helpUrl}devices/zelvio/specification-of-services',
    ReleaseNotesUrl: '{helpUrl}devices/release-notes-central-units',
  },
  SERVICE_STATUS: {
    INACTIVE: SERVICE_STATUS.INACTIVE,
    ACTIVE: SERVICE_STATUS.ACTIVE,
    ERROR: SERVICE_STATUS.ERROR,
  },
  requiredPlugins: mapValues(
    deviceKinds,
    (kinds) => () => createRequiredPlugins(knownTo(kinds()).map(({ type }) => type)),
  ),
  pluginGroupFilters: mapValues(
    deviceKinds,
    (kinds) => () =>
      knownTo(kinds()).flatMap(({ type, versions }) => versions.map((version) => `${type}.${version}`)),
  ),
  html: generalStatic.html,
  unknownValueSign: generalStatic.unknownValueSign,
};

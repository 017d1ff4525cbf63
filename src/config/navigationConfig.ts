import { shellVocabulary } from './shellVocabulary.ts';

type PathPrefixes = Record<string, string[]>;

/** Steps of adding a device, and the pages of the first set-up that lead into it. */
const inclusionSteps = [
  ...shellVocabulary.inclusionUrls,
  'selectDeviceCategory',
  'deviceInclusionFinish',
  'addUserLocation',
  'welcomeScreen',
  'firstTimeUse',
];
/** Pages that write one rule or tell how its saving went. */
const ruleEditing = [
  ...shellVocabulary.scenarioUrls.filter((url) => url !== 'scenarioSummaryView'),
  'positiveFeedback',
];
/** Those and the pages that show the one rule. */
const ruleSteps = [
  ...ruleEditing,
  'scenarioSummaryView',
  'summaryViewAbstractScenario',
  'abstractMissingDevices',
  'ecoOverwrite',
];

/** Keys are first path segments in lower case; some stand for a step that has no page of its own. */
const backOnlyAllowedUrls: PathPrefixes = {
  adddevicename: ['deviceAssignUse', 'deviceInclusionLocation', 'customPages'],
  migrationdevices: ['migrationLocations'],
};

/**
 * "Back" leads to the latest page that is no step of what is being left. Prefixes stand without their leading "/" and
 * match the beginning of a path, whole segment or not.
 */
const backBlackListedUrls: PathPrefixes = {
  adddevice: inclusionSteps,
  deviceinclusionfinish: inclusionSteps,
  /** The catalogue is where the introduction of a device was opened. */
  deviceintro: inclusionSteps.filter((url) => url !== 'selectDeviceCategory'),
  addscenario: [...ruleSteps, 'addScenario', 'browsingByCategory'],
  browsingbycategory: [...ruleSteps, 'browsingByCategory'],
  cancelscenarioedit: ruleEditing,
  deletescenario: [...ruleSteps, 'addScenario', 'browsingByCategory'],
  migrationdevices: ['setupLocationType', 'setupDeviceType', 'migrationDevices'],
};

export const navigationConfig = { backOnlyAllowedUrls, backBlackListedUrls };

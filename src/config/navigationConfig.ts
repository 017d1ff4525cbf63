type PathPrefixes = Record<string, string[]>;

/**
 * Where "back" leads from a page: to the latest visit of one of the pages named. Keys are first path segments in lower
 * case; some stand for a step that has no page of its own. Prefixes stand without their leading "/".
 */
const backOnlyAllowedUrls: PathPrefixes = {
  adddevice: ['devices', 'statesOverview', 'driversOverview', 'home'],
  deviceintro: ['addDevice', 'devices', 'statesOverview', 'home'],
  deviceinclusionfinish: ['devices', 'statesOverview', 'home'],
  addscenario: ['scenarios', 'home'],
  browsingbycategory: ['addScenario', 'scenarios', 'home'],
  cancelscenarioedit: ['scenarioSummaryView', 'browsingByCategory', 'addScenario', 'scenarios', 'home'],
  deletescenario: ['scenarios', 'browsingByCategory', 'home'],
  migrationdevices: ['migrationLocations', 'accountInformation'],
};

/** Pages that "back" passes over when none of the allowed ones was visited. Matched by their beginning alone. */
const backBlackListedUrls: PathPrefixes = {
  deletescenario: [
    'scenarioSummaryView',
    'editScenario',
    'summaryViewAbstractScenario',
    'editAbstractScenario',
  ],
  cancelscenarioedit: ['editScenario', 'newScenario', 'specify', 'addDelay', 'addFreezeTime'],
};

export const navigationConfig = { backOnlyAllowedUrls, backBlackListedUrls };

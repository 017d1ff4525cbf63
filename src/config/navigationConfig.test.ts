/*
 * Checks where "back" leads from a page after a given walk through the app. Each row holds the
 * address being left, the visited addresses separated by blanks, and the expected page. The walk
 * is replayed in a new history per row, so rows don't influence one another.
 */
import { expect, test } from 'vitest';
import { HashHistory } from '../history/hashHistory.ts';
import { NavigationHistory } from '../history/navigationHistoryCache.ts';

const plugin = 'RadioLights/WenraDevices.ORX.HLL.1.0';

// In the third row both visited pages are steps of adding a device, so no page remains and '/home'
// is expected although it was never visited.
test.each<[leaving: string, visited: string, target: string]>([
  ['/addDevice', '/home /devices /addDevice', '/devices'],
  ['/addDevice', '/home/LightingId /addDevice /selectDeviceCategory /addDevice', '/home/LightingId'],
  ['/addDevice', '/welcomeScreen/finish /addDevice', '/home'],
  [
    `/deviceIntro/${plugin}`,
    `/home /addDevice /selectDeviceCategory /deviceIntro/${plugin}`,
    '/selectDeviceCategory',
  ],
  [
    '/addDeviceName',
    '/addDevice /deviceInclusionLocation /addUserLocation/Hall/x /addDeviceName',
    '/deviceInclusionLocation',
  ],
  [
    '/deviceInclusionFinish',
    '/devices /addDevice /deviceInclusionLocation /addDeviceName /deviceInclusionFinish',
    '/devices',
  ],
  ['/addScenario', '/scenarios /browsingByCategory/ClimateId/2 /addScenario', '/scenarios'],
  [
    '/browsingByCategory/ClimateId',
    '/scenarios /addScenario /scenarioSummaryView/1 /browsingByCategory/ClimateId',
    '/addScenario',
  ],
  [
    '/cancelScenarioEdit',
    '/scenarios /scenarioSummaryView/1 /editScenario /specifyDevices/1/2 /editScenario',
    '/scenarioSummaryView/1',
  ],
  [
    '/deleteScenario',
    '/home /scenarios /scenarioSummaryView/1 /editScenario /editScenarioMetadata',
    '/scenarios',
  ],
  ['/deleteScenario', '/home/ClimateId /summaryViewAbstractScenario/HeatingRoom/1', '/home/ClimateId'],
  ['/migrationDevices', '/accountInformation /migrationLocations /migrationDevices', '/migrationLocations'],
])('back from %s after %s leads to %s', (leaving, visited, target) => {
  const history = new NavigationHistory(new HashHistory());
  history.goThrough(visited.split(' '));
  // Among the rows only '/deviceInclusionFinish' contains 'Finish' and passes '/home' along. It
  // expects '/devices', so a suitable visited page must win over that argument.
  expect(history.getBackUrlFrom(leaving, leaving.includes('Finish') ? '/home' : undefined)).toBe(target);
});

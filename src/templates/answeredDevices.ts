import { isPlainObject } from 'es-toolkit';
import { entityCache } from '../data/storage/entityCache.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { createScenarioDeviceModel } from '../rules/model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../rules/model/scenarioModels.ts';

const isDevice = (value: unknown): value is ScenarioDeviceModel =>
  typeof value === 'object' && value !== null && 'id' in value && 'deviceUid' in value;

/** Gives it its present name and room. False when it is gone. */
function refresh(model: ScenarioDeviceModel): boolean {
  const device = entityCache.devices.get(model.id);
  if (device) Object.assign(model, createScenarioDeviceModel([device])[0]);
  return device !== undefined;
}

function follow(answers: Record<string, unknown>): boolean {
  let hasLost = false;
  for (const [name, value] of Object.entries(answers)) {
    if (isDevice(value)) {
      if (refresh(value)) continue;
      answers[name] = undefined;
      hasLost = true;
    } else if (Array.isArray(value)) {
      const left = value.filter((each) => !isDevice(each) || refresh(each));
      if (left.length === value.length) continue;
      answers[name] = left;
      hasLost = true;
    } else if (isPlainObject(value) && follow(value)) hasLost = true;
  }
  return hasLost;
}

/**
 * The devices in a wizard's answers get the names and rooms that they have now. Those that somebody has removed
 * meanwhile are taken out, and it tells whether there were any: a rule with them would be saved without its parts.
 */
export const followAnsweredDevices = (view: object): boolean =>
  // While the home is loaded anew, the caches fill one by one, and devices seem to be gone.
  !getStore('restart').state.checking && follow(view as Record<string, unknown>);

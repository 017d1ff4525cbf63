import { isPlainObject } from 'es-toolkit';
import { entityCache } from '../data/storage/entityCache.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import type { ScenarioDeviceModel } from '../rules/model/scenarioModels.ts';

const isGone = (value: unknown): boolean => {
  const { id, deviceUid } = (value ?? {}) as Partial<ScenarioDeviceModel>;
  return id !== undefined && deviceUid !== undefined && !entityCache.devices.has(id);
};

function drop(answers: Record<string, unknown>): boolean {
  let isChanged = false;
  for (const [name, value] of Object.entries(answers)) {
    if (isGone(value)) answers[name] = undefined;
    else if (Array.isArray(value) && value.some(isGone))
      answers[name] = value.filter((each) => !isGone(each));
    else if (!isPlainObject(value) || !drop(value)) continue;
    isChanged = true;
  }
  return isChanged;
}

/**
 * Takes devices that somebody has removed meanwhile out of a wizard's answers, and tells whether there were any: a rule
 * with them would be saved without its parts.
 */
export const dropGoneDevices = (view: object): boolean =>
  // While the home is loaded anew, the caches fill one by one.
  !getStore('restart').state.checking && drop(view as Record<string, unknown>);

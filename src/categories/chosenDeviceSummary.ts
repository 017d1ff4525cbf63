/*
 * Puts the state of one chosen device into words for its category's line. Household appliances
 * take a path of their own through getApplianceSummary; other devices are judged by getActivity,
 * and their category then decides the wording. Undefined means there is nothing to tell, and
 * getDeviceSummary answers it with the device count. A silent device is reported as unknown,
 * except where it was last open or unlocked.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { isSilent } from '../data/domain/silentDevices.ts';
import { getCapabilityStateWithIdByName } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { CapabilityState, Device } from '../records/records.ts';
import { coreLocalise, localise } from '../text/localisationHelpers.ts';
import { readingText, twoDigits } from '../text/localizedNumbers.ts';
import { isAboutOpenings } from './activityPredicates.ts';
import { getActivity, isLock } from './deviceActivity.ts';
import {
  fillIn,
  getCategoryStatusText,
  getDeviceStatusText,
  getLockText,
  isAppliance,
  nameAndRoom,
} from './statusTexts.ts';

const { internalStateId, internalStates } = staticConfig.generalStatic;

const stateOf = (device: Device, name: string, capabilityType: string): CapabilityState | undefined => {
  const state = getCapabilityStateWithIdByName(device.id, name, capabilityType);
  // A result without a capabilityId counts as no state, so callers need to test for undefined
  // only.
  return state?.capabilityId ? state : undefined;
};

/** 90 minutes are "01:30 h". */
const durationText = (minutes: unknown): string =>
  typeof minutes === 'number'
    ? `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)} h`
    : coreLocalise('UnknownTag');

/** An appliance tells how long it still runs, else what it does. */
function getApplianceSummary(device: Device): string | undefined {
  const state = stateOf(device, 'state', 'StateSensor')?.stateEntity.state?.value;
  // Checked before silence: an appliance that never gave a state gets the default line, not
  // "unknown".
  if (state === undefined) return undefined;
  if (isSilent(device)) return coreLocalise('UnknownState');
  if (state === 'Active') {
    // Without this state an active appliance yields undefined and so the default line. Its
    // targetValue is read as minutes: 125 becomes "02:05 h", and anything but a number becomes the
    // unknown text.
    const remaining = stateOf(device, 'remaining', 'TimeSensor');
    return (
      remaining &&
      fillIn('ApplianceRemainingTimeTag', {
        ...nameAndRoom(device),
        status: durationText(remaining.targetValue),
      })
    );
  }
  const wording = entityCache.devicePluginByDeviceId.get(device.id)?.plugin?.localization;
  // The state itself is the key into the plug-in's wording. An empty state would be no key, so
  // UnknownTag stands in.
  const status = localise(wording, state || 'UnknownTag');
  return fillIn('HouseholdIdDeviceText', { ...nameAndRoom(device), status });
}

/** The app's own states have words of their own. */
function getStateSummary(device: Device, isOn: boolean): string | undefined {
  const kind = device.tags?.[internalStateId];
  if (kind === internalStates.homeAway) return coreLocalise(isOn ? 'HomeStateTag' : 'AwayStateTag');
  if (kind === internalStates.vacation) return coreLocalise(isOn ? 'VacationTag' : 'NotOnVacationTag');
  return undefined;
}

/**
 * These ids are joined with "DeviceText" to form a text key, so a new entry needs a text of that
 * name.
 */
const withStatusText = ['LightingId', 'DoorsId', 'EntertainmentId', 'HouseholdId'];

/** The line of a category that shows one device; nothing when that device has nothing to tell. */
export function getChosenDeviceSummary(category: CategoryRecord, device: Device): string | undefined {
  const { CategoryId } = category;
  // Must come before getActivity: an appliance is told by its run state, not by being on or off.
  if (CategoryId === 'HouseholdId' && isAppliance(device.type)) return getApplianceSummary(device);

  const activity = getActivity(category, device);
  const { isUnknown, hasMatchingCapability, value } = activity;
  if (isUnknown || !hasMatchingCapability) return undefined;
  // What was open or unlocked may still be: it needs a look.
  const needsLook = isAboutOpenings(category) && activity.isOn;
  // A silent window last seen closed becomes "unknown", while one last seen open goes on and is
  // still told as open.
  if (isSilent(device) && !needsLook) return coreLocalise('UnknownState');
  // Stays undefined for anything but a lock, so the fallbacks below choose the category's wording.
  const ofLock = isLock(category, device) ? getLockText(activity.isOn) : undefined;
  if (withStatusText.includes(CategoryId)) {
    if (CategoryId === 'HouseholdId' && device.type === 'HLLE') return undefined;
    const status = ofLock ?? getDeviceStatusText(category, device, activity);
    return fillIn(`${CategoryId}DeviceText`, { ...nameAndRoom(device), status });
  }
  // A fan belongs to the climate, too, but is on or off.
  if (CategoryId === 'ClimateId' && typeof value !== 'boolean') {
    // Reached by measured values only; a boolean falls through to the on or off wording at the
    // end.
    return fillIn('ClimateIdDeviceText', { ...nameAndRoom(device), status: readingText(value) });
  }
  // Undefined for a state that is neither home nor vacation, which then gets the general text
  // below.
  const ofState = CategoryId === 'StatesId' && getStateSummary(device, Boolean(value));
  if (ofState) return ofState;
  const status = ofLock ?? getCategoryStatusText(category, activity.isOn);
  return fillIn('SingleStateTag', { ...nameAndRoom(device), status });
}

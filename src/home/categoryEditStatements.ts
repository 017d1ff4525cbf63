/*
 * Turns the choices made for a category into one line of text each, with a localised text where
 * nothing is chosen.
 */
import { noCamera } from '../categories/homepageUserOptions.ts';
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';

/**
 * An empty list joins to an empty string, which `||` replaces but `??` would keep.
 */
export const getDeviceStatement = (devices: readonly Device[]): string =>
  devices.map(getCustomNameOf).join(', ') || coreLocalise('NoDeviceSelectedTag');

export const getScenarioStatement = (scenarios: readonly InteractionDto[]): string =>
  scenarios.map(({ name }) => name).join(', ') || coreLocalise('NoScenarioSelectedTag');

/**
 * Also undefined when the cache doesn't hold the device, so a stale id reads like no choice.
 */
const nameOf = (deviceId: string | undefined): string | undefined =>
  deviceId ? entityCache.devices.get(deviceId)?.config.name : undefined;

export const getDefaultCameraStatement = (deviceId: string | undefined): string =>
  nameOf(deviceId === noCamera ? undefined : deviceId) ?? coreLocalise('NoDefaultCameraSelectedTag');

export const getReportStatement = (deviceId: string | undefined): string =>
  nameOf(deviceId) ?? coreLocalise('NoDefaultReportDeviceSelectedTag');

/*
 * Finds, names and sorts the locations of the home. Lookups read the shared entity cache at each
 * call, while the sorting functions work on the list they are given and leave it unchanged.
 */
import type { Device, Location } from '../../records/records.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { entityCache } from '../storage/entityCache.ts';

/** A location whose settings hold no name has none; without location or settings the text says so. */
export const getLocationName = (location: Location | undefined): string | undefined =>
  location?.config ? location.config.name : coreLocalise('NoLocationSet');

export const getSortedLocationList = (
  locations: readonly Location[],
): { location: Location; devices: Device[] }[] =>
  locations
    .toSorted(byName((location) => location.config?.name))
    .map((location) => ({ location, devices: [] }));

/**
 * Sorts by the displayed name, so a location without settings stands where the localised text for
 * "no location" belongs.
 */
export const sortLocations = (locations: readonly Location[]): Location[] =>
  locations.toSorted(byName(getLocationName));

/**
 * Goes from the device's link to an id, to the cached location, to its name. If any step finds
 * nothing, the result is the localised text.
 */
export const getLocationNameOf = (device: Device): string | undefined =>
  getLocationName(getLocationById(getFirstIdFromLocationPathArray(device.location)));

export const getFirstIdFromLocationPathArray = (link: string | undefined): string | undefined =>
  link ? getIdFromLinkPath(link) : undefined;

export const getLocationsWithoutType = (): Location[] =>
  entityCache.locations.filter(({ config }) => !config?.type);

export const getLocationById = (id: string | undefined): Location | undefined =>
  id === undefined ? undefined : entityCache.locations.get(id);

/**
 * Spaces around a name don't count, but case does: ' Hall ' clashes with 'Hall', 'hall' does not.
 * Passing `ownId` lets a location keep its own name.
 */
export const isLocationNameUnique = (name: string, ownId?: string): boolean =>
  !entityCache.locations.first(({ id, config }) => id !== ownId && config?.name?.trim() === name.trim());

/*
 * Builds tests for filtering device lists. Each factory takes the wanted values once and returns a
 * function that judges one device at a time.
 */
import type { Device } from '../../records/records.ts';

type DeviceTest = (device: Device) => boolean;

export const byCategories = (typeCategories: readonly string[]): DeviceTest => {
  // Admitting `undefined` to the element type lets a device without tags be looked up; it is
  // simply not found.
  const wanted = new Set<string | undefined>(typeCategories);
  return ({ tags }) => wanted.has(tags?.typeCategory);
};

export const byTypes = (types: readonly string[]): DeviceTest => {
  const wanted = new Set(types);
  return ({ type }) => wanted.has(type);
};

/** Stored devices hold their location as a link; plug-ins may hand in records with {`value`} entries. */
export const byLocations =
  (references: readonly string[]): DeviceTest =>
  ({ location }: { location?: unknown }) =>
    [location]
      .flat()
      .map((entry) => (typeof entry === 'string' ? entry : (entry as { value?: unknown } | null)?.value))
      .some((link) => typeof link === 'string' && references.some((reference) => link.includes(reference)));

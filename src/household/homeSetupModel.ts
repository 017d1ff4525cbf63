/*
 * Presents the cached home set-up as a typed view and saves changed views. An update turns the old
 * and the new view into record form, keeps the fields that differ, and applies just these to the
 * record being changed, so other fields stay untouched.
 */
import { isEmptyObject, isNil, omit, omitBy, pickBy } from 'es-toolkit';
import { changeRecord } from '../data/domain/changeRecord.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { Address, Coordinates, HomeSetup } from '../records/records.ts';

/** The household and its home, as the app's screens and plug-ins see them. */
export interface HomeSetupView {
  name?: string;
  location?: Partial<Coordinates>;
  address: Address;
  type?: string;
  persons?: number;
  floors?: number;
  area?: number;
}

/**
 * '0,13.4' becomes latitude 0 and longitude 13.4; an empty or missing text means no location.
 */
function readLocation(text: string | undefined): Coordinates | undefined {
  if (!text) return undefined;
  const [lat, lng] = text.split(',').map(Number);
  return { lat: lat!, lng: lng! };
}

function writeLocation({ lat, lng }: Partial<Coordinates> = {}): string {
  // Tests for null and undefined, since 0 is a valid coordinate. Half a location is written as an
  // empty text.
  return isNil(lat) || isNil(lng) ? '' : `${lat},${lng}`;
}

/** An empty value stays what it is. */
const readNumber = (value: any): any => (value ? Number(value) : value);

/** What the app knows of the record: it may hold more. */
const configOf = ({ name, location, address, type, persons, floors, area }: HomeSetupView) => ({
  name,
  geoLocation: writeLocation(location ?? undefined),
  postCode: address?.postCode,
  country: address?.country,
  householdType: type,
  numberOfPersons: persons,
  numberOfFloors: floors,
  livingArea: area,
});

/**
 * Removes the edited keys first, then adds those that have a value: an edit to undefined thus
 * deletes the field instead of storing nothing under its name.
 */
const withEdits = (config: HomeSetup['config'], edits: Partial<ReturnType<typeof configOf>>) => ({
  ...omit(config, Object.keys(edits)),
  ...omitBy(edits, isNil),
});

export const homeSetupModel = {
  /** Made anew at each reading. */
  get current(): HomeSetupView {
    const config = entityCache.homeSetup.get()?.config ?? {};
    return {
      name: config.name,
      location: readLocation(config.geoLocation),
      address: { text: '', postCode: config.postCode, country: config.country },
      type: config.householdType,
      persons: readNumber(config.numberOfPersons),
      floors: readNumber(config.numberOfFloors),
      area: readNumber(config.livingArea),
    };
  },

  /** Never fails, but tells whether the home has it. */
  async update(view: HomeSetupView): Promise<boolean> {
    const stored = entityCache.homeSetup.get();
    if (!stored) {
      log.warn('There is no home set-up yet that could be changed');
      return false;
    }
    // Taken through the same conversion as the new view, so a stored '3' and a viewed 3 are no
    // change.
    const before: Record<string, unknown> = configOf(homeSetupModel.current);
    // Null and undefined count as the same, but 0 and an empty text differ from both.
    const edits = pickBy(configOf(view), (value, key) => (value ?? undefined) !== (before[key] ?? undefined));
    if (isEmptyObject(edits)) return true;
    try {
      await changeRecord('homeSetup', stored.id, (setup) => {
        // Works on the record handed in, not on the cached one, which may be older.
        setup.config = withEdits(setup.config, edits);
      });
      return true;
    } catch (error) {
      log.error('The home set-up was not saved', error);
      return false;
    }
  },
};

/*
 * Translates between the stored home set-up and the flat answers about it, in both directions.
 * Both read the current view of the model; neither saves, so the merged view still has to go to
 * the model's update.
 */
import type { HomeSetupAnswers } from '../records/records.ts';
import { homeSetupModel, type HomeSetupView } from './homeSetupModel.ts';

/** The stored home set-up with what was answered since. */
export function createUpdateDto(answers: HomeSetupAnswers): HomeSetupView {
  const { location, address, type, persons, floors, area, ...others } = homeSetupModel.current;
  // The defaults stand in only for undefined: with 2 floors stored, an answer of 0 gives 0, and no
  // answer gives 2.
  const { geoLocation = location, postCode = address.postCode, country = address.country } = answers;
  const {
    householdType = type,
    numberOfPersons = persons,
    numberOfFloors = floors,
    livingArea = area,
  } = answers;
  return {
    ...others,
    location: geoLocation,
    address: { ...address, postCode, country },
    type: householdType,
    persons: numberOfPersons,
    floors: numberOfFloors,
    area: livingArea,
  };
}

/** The stored home set-up, as answers. */
export function createIntermediate(): HomeSetupAnswers {
  const { location, address, type, persons, floors, area } = homeSetupModel.current;
  return {
    geoLocation: location,
    postCode: address.postCode,
    country: address.country,
    householdType: type,
    numberOfPersons: persons,
    numberOfFloors: floors,
    livingArea: area,
  };
}

/** Five stand for all who are more. */
export const personsInWords = (count: number): string => (count === 5 ? '5 +' : String(count));

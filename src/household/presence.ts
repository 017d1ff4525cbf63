/*
 * Reads members, config and state from the entity cache anew at each access; config is undefined
 * while no home is cached.
 */
import { entityCache } from '../data/storage/entityCache.ts';

/** What plug-ins read of the household. */
export const homeCapability = {
  members: {
    get all() {
      return entityCache.homeMembers.all();
    },
    get: (id: string) => entityCache.homeMembers.first((member) => member.id === id),
  },
  get config() {
    return entityCache.home.get()?.config;
  },
  get state() {
    return entityCache.homeStates.value();
  },
};

import { entityCache } from '../data/storage/entityCache.ts';

export interface PhoneIdentity {
  id: string;
  model: string;
  serial: string;
  version: string;
}

let currentPhone: PhoneIdentity | undefined;

/** Keeps the very record: the bridge fills it in once the phone is ready. */
export function setCurrentPhone(phone: PhoneIdentity): PhoneIdentity {
  currentPhone = phone;
  return phone;
}

export const getCurrentPhone = (): PhoneIdentity | undefined => currentPhone;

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

import { entityCache } from '../data/storage/entityCache.ts';

/** Objects that plug-ins leave for each other. They outlive a sign-out. */
export const pluginStore = {
  getStoredObject: (name: string): unknown => entityCache.shared.get(name),
  setStoredObject(name: string | undefined, value: unknown): void {
    if (name) entityCache.shared.define(name, value);
  },
};

import { onDeInitialize } from '../data/stores/cleanUps.ts';

const cache = new Map<string, unknown>();

/** What the settings pages of plug-ins keep until the device settings are saved or left. */
export const getAdditionalSettingsCache = (key: string): unknown => cache.get(key);
export const updateAdditionalSettingsCache = (key: string, value: unknown): void =>
  void cache.set(key, value);
export const removeAdditionalSettingsCache = (key: string): void => void cache.delete(key);
export const clearAdditionalSettingsCache = (): void => cache.clear();

onDeInitialize(clearAdditionalSettingsCache);

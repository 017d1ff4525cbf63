import type { CapabilityStateEntry } from '../../records/records.ts';

type NamedValue = { name?: string; value?: unknown };

/** Reads what plug-ins hand over as one object or as a list of names and values. Plug-ins use it too. */
export const DataObjectHelper = {
  getProperty(source: object | undefined | null, name: string, fallback?: unknown): any {
    if (!source) return fallback;
    const named =
      Array.isArray(source) &&
      source.find((each: NamedValue | undefined) => each?.name === name && 'value' in each);
    return (named ? named.value : (source as Record<string, unknown>)[name]) ?? fallback;
  },

  hasProperty: (source: object | undefined | null, name: string): boolean =>
    DataObjectHelper.getProperty(source, name) !== undefined,

  /** Property name → target value, of all properties that have a value. */
  createDTOFromDeviceStates(entries: readonly CapabilityStateEntry[]): Record<string, unknown> {
    const target: Record<string, unknown> = {};
    for (const { stateEntity, targetValue } of entries.flatMap(({ state }) => state)) {
      for (const [name, property] of Object.entries(stateEntity)) {
        if (property?.value !== undefined) target[name] = targetValue;
      }
    }
    return target;
  },
};

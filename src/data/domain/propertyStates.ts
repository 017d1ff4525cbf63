/** A property as plug-ins and bound controls read it. */
export interface PropertyState {
  name: string;
  value?: any;
  capabilityId?: string;
  capabilityType?: string;
  targetValue?: any;
  pending?: boolean;
  timeout?: unknown;
}

/**
 * Comes in two shapes: with `state` or `config` that hold properties, or with neither, being a
 * property itself.
 */
interface CapabilityRecord {
  name?: string;
  capabilityId?: string;
  capabilityType?: string;
  state?: any;
  config?: any;
  [member: string]: any;
}

function findProperty(source: any, name: string, capabilityId?: string): PropertyState | undefined {
  if (Array.isArray(source)) {
    // The first entry that holds the name wins. Its value is wrapped in a record, while `pending`,
    // `targetValue` and `timeout` belong to the entry as a whole.
    const entry = source.find(({ stateEntity }) => stateEntity && name in stateEntity);
    if (!entry) return undefined;
    const { pending, targetValue, timeout, stateEntity } = entry;
    return { capabilityId, name, value: stateEntity[name].value, targetValue, pending, timeout };
  }
  // Asks for presence, not for a value: a property that is null or false is found too.
  return source && typeof source === 'object' && name in source ? { name, value: source[name] } : undefined;
}

/** The first property of that name among the capability records, narrowed by type and id when these are given. */
export function getPropertyStateByName(
  records: CapabilityRecord[] | undefined,
  name: string,
  capabilityType?: string,
  capabilityId?: string,
): PropertyState | undefined {
  if (!Array.isArray(records)) return undefined;
  for (const record of records) {
    if (capabilityType && record.capabilityType !== capabilityType) continue;
    if (capabilityId && record.capabilityId !== capabilityId) continue;
    if (!record.state && !record.config) {
      // Handed out as it is, not as a copy, so changes by the caller reach the record.
      if (record.name === name) return record as PropertyState;
      continue;
    }
    // State goes before config: a name present in both gives the state's value.
    const property =
      findProperty(record.state, name, record.capabilityId) ?? findProperty(record.config, name);
    if (!property) continue;
    // `findProperty` has made a new object, so these additions leave the capability record alone.
    if (capabilityType) property.capabilityType = capabilityType;
    if (capabilityId) property.capabilityId ??= capabilityId;
    return property;
  }
  return undefined;
}

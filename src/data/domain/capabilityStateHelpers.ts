import { isNil } from 'es-toolkit';
import type { CapabilityState } from '../../records/records.ts';

// Plug-ins are handed this module whole.

/** A map from a property's or parameter's name to its value; the first key is the entity's own property. */
export type PropertyEntity<V = any> = Record<string, V>;
export type ParameterList = readonly { parameterName: string; value?: unknown }[];

/** The flat form of one capability state. */
export interface TransportProperties {
  capabilityId: string | undefined;
  /** Filled in by those who searched by type. */
  capabilityType: string | undefined;
  name: string | undefined;
  value: any;
  targetValue: any;
  pending: boolean;
  timeout: CapabilityState['timeout'];
}

export function getPropertyStateName(entity: PropertyEntity | undefined | null): string | undefined {
  return entity ? Object.keys(entity)[0] : undefined;
}

/** For a state entity this is the record {`value`, `lastChanged`}. */
export function getPropertyStateValue<V>(entity: PropertyEntity<V> | undefined | null): V | undefined {
  const name = getPropertyStateName(entity);
  return name === undefined ? undefined : entity![name];
}

export function getCapabilityStateByName(
  states: readonly CapabilityState[] | undefined | null,
  name: string,
): CapabilityState | undefined {
  return states?.find(({ stateEntity }) => !isNil(stateEntity?.[name]));
}

/** Nothing when the value is empty, zero or false. */
export function getSpecificProperty(
  entity: PropertyEntity | undefined | null,
  name: string,
): PropertyEntity | undefined {
  return entity?.[name] ? { [name]: entity[name] } : undefined;
}

export function convertCapabilityStateToTransportProperties(state: CapabilityState): TransportProperties;
export function convertCapabilityStateToTransportProperties(
  state: CapabilityState | undefined | null,
): TransportProperties | undefined;
export function convertCapabilityStateToTransportProperties(
  state: CapabilityState | undefined | null,
): TransportProperties | undefined {
  if (!state) return undefined;
  return {
    capabilityId: state.capabilityId,
    capabilityType: undefined,
    name: getPropertyStateName(state.stateEntity),
    value: getPropertyStateValue(state.stateEntity)?.value,
    targetValue: state.targetValue,
    pending: state.pending,
    timeout: state.timeout,
  };
}

export function convertTFPToPropertyEntity(
  parameters: ParameterList | undefined | null,
): PropertyEntity | undefined {
  return parameters
    ? Object.fromEntries(parameters.map(({ parameterName, value }) => [parameterName, value]))
    : undefined;
}

export function convertPropertyEntityToArrayOfNameValue<V>(
  entity: PropertyEntity<V> | undefined | null,
): { name: string; value: V }[] | undefined {
  return entity ? Object.entries(entity).map(([name, value]) => ({ name, value })) : undefined;
}

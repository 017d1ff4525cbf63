import type { BehaviourModel } from './behaviourItem.ts';
import { DataObjectHelper } from './dataObjectHelper.ts';
import type { CapabilityModel } from './scenarioModels.ts';

/** A value for each child of a device, and for no other device. */
export const isPerChild = (value: unknown): boolean =>
  Array.isArray(value) && value.some((child) => child?.capabilityId);

export interface ChosenValues {
  value: any;
  min: any;
  max: any;
  /** The value for one of several capabilities that a suffix tells apart. */
  suffixed: any;
  /** There is a value for each child of the device: plug-in code makes those records itself. */
  perChild: boolean;
}

/** What the user chose for one device. False and 0 are values; what is missing stays undefined. */
export function chosenValues(
  { dataValue }: BehaviourModel,
  deviceId: string,
  stateName = 'value',
  suffix = '',
): ChosenValues {
  const values = dataValue?.[deviceId];
  const read = (name: string) => DataObjectHelper.getProperty(values, name);
  return {
    value: read(stateName) ?? read('value'),
    min: read(`min${suffix}`) ?? read('min'),
    max: read(`max${suffix}`) ?? read('max'),
    suffixed: suffix ? read(stateName + suffix) : undefined,
    perChild: Object.values(values ?? {}).some(isPerChild),
  };
}

/** Of several like capabilities the user may have given some a value of their own: the others then have none. */
export function isLeftOut(
  { dataValue }: BehaviourModel,
  deviceId: string,
  { stateName = 'value', stateSuffix = [] }: CapabilityModel,
  suffix: string | undefined,
): boolean {
  const hasOwn = (each: string) =>
    [stateName, 'min'].some((name) => DataObjectHelper.hasProperty(dataValue?.[deviceId], name + each));
  return suffix !== undefined && !hasOwn(suffix) && stateSuffix.some(hasOwn);
}

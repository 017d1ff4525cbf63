/*
 * Reads stored triggers, conditions and actions back into the values that the editor shows for a
 * device. Each reader takes a part and a ValueReading, and writes into the item's dataValue under
 * the device id, so several parts of one interaction add up in the same item. Parts marked as
 * belonging to children become lists with one entry for each child. For devices with several like
 * capabilities, readSuffixedValues runs after a reader and moves the general value to a name with
 * a suffix.
 */
import { lowerFirst } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { ActionDto, ConstraintDto, TriggerDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import type { BehaviourModel, DeviceValues } from '../model/behaviourItem.ts';
import { hasButtons } from '../offer/whenCapabilityHelpers.ts';

const {
  DEVICE_CHILDREN_ONE_BY_ONE,
  EVENT_TYPE_BUTTON,
  EVENT_TYPE_STATE_TYPE,
  OPERATOR_BETWEEN,
  PLUGIN_STATE_NAME,
} = staticConfig.generalStatic;

/** What the values of a stored part are read into. */
export interface ValueReading {
  /** A copy of the behaviour's own, with what earlier parts of the same interaction said. */
  item: BehaviourModel;
  /**
   * The key under which the values stand in dataValue.
   */
  deviceId: string;
  deviceUid: string;
  /**
   * Names the child in a list of values; it is not used for a value of the whole device.
   */
  capabilityId: string;
  capabilityType: string;
  suffixes: readonly string[];
  /** Of an action: the parameter that carries its value, where the item has that of another kind of device. */
  ownStateName?: string;
}

/**
 * Creates missing entries and returns the live object, so writing to it changes the item. Readers
 * return before this call when a part says nothing, and the device then gets no entry.
 */
function valuesOf({ item, deviceId }: ValueReading): DeviceValues {
  item.dataValue ??= {};
  return (item.dataValue[deviceId] ??= {});
}

const childrenMark = ({ tags }: { tags?: Record<string, any> }): unknown =>
  tags?.[DEVICE_CHILDREN_ONE_BY_ONE];

/** The first child is followed by the mark; a value for the whole device gives way to the list. */
function addChildValue(
  values: DeviceValues,
  name: string,
  capabilityId: string,
  value: unknown,
  mark: unknown,
) {
  const child = { capabilityId, value };
  // The mark is added once, with the first child. Two children therefore give child, mark, child.
  if (Array.isArray(values[name])) values[name].push(child);
  else values[name] = [child, { name: DEVICE_CHILDREN_ONE_BY_ONE, value: mark }];
}

const namedBounds = (min: unknown, max: unknown) => [
  { name: 'min', value: min },
  { name: 'max', value: max },
];

export function readActionValues(action: ActionDto, reading: ValueReading): void {
  const { params = {}, tags } = action;
  const { item, capabilityId, capabilityType, suffixes } = reading;
  // The name given by the reading goes before the item's own, and 'value' is the last resort.
  const { ownStateName: stateName = item.stateName ?? 'value' } = reading;
  // Takes the state name if the action has such a parameter, otherwise the name that a plug-in
  // left in the tags.
  const name = [stateName, tags?.[PLUGIN_STATE_NAME]].find((each) => each && params[each]);
  if (!name) return log.debug(`The action has no parameter ${stateName}`);
  const values = valuesOf(reading);
  const { value } = params[name]!;
  const mark = childrenMark(action);

  let ending = '';
  // With suffixes the value stands under the capability type. For 'BrightnessTop' and the
  // parameter 'brightness' the ending is 'Top', so a further parameter 'speed' is kept as
  // 'speedTop' and does not collide with that of the other capability.
  if (suffixes.length && value !== undefined) {
    values[capabilityType] = value;
    ending = lowerFirst(capabilityType).replace(name, '');
  } else if (mark === undefined) values[name] = value;
  else addChildValue(values, name, capabilityId, value, mark);
  for (const [other, parameter] of Object.entries(params)) {
    if (other !== name) values[other + ending] = parameter.value;
  }
}

/**
 * Missing operands on the left become an empty object, so readers can look up names without
 * checking. The right one may be undefined.
 */
const operands = ({ params }: ConstraintDto) => ({
  left: params?.leftOp?.params ?? {},
  right: params?.rightOp,
});

/** Some values are marked as operands by the plug-in; others stand under the names of further states. */
function readGroupedValues(conditions: readonly ConstraintDto[], values: DeviceValues): void {
  for (const condition of conditions) {
    const { leftOp, rightOp } = condition.tags ?? {};
    if (leftOp && rightOp) Object.assign(values, { leftOp, rightOp });
    const { left, right } = operands(condition);
    // The bounds are found by their place: the first entry is skipped and the next two are kept
    // under their own names. The order of the parameters in the record therefore matters.
    const [, ...bounds] = Object.entries(left);
    // A further state only fills a gap, because an existing value, 0 included, is kept.
    const state = left.targetPropertyName?.value;
    if (condition.params?.leftOp?.type === 'InBetween') {
      for (const [name, bound] of bounds.slice(0, 2)) values[name] = bound.value;
    } else if (state && state !== 'value') values[state] ??= right?.value;
  }
}

/** Those that a plug-in has added to a trigger. */
export const readAddedConditions = (conditions: readonly ConstraintDto[], reading: ValueReading): void =>
  readGroupedValues(conditions, valuesOf(reading));

/** `group`: all conditions of the same interaction. */
export function readConditionValues(
  condition: ConstraintDto,
  reading: ValueReading,
  group: readonly ConstraintDto[] = [],
): void {
  const { left, right } = operands(condition);
  // Without a value on the right nothing is read, not even from the group. Zero and false are
  // values and pass.
  if (right?.value === undefined) return;
  const values = valuesOf(reading);
  const mark = childrenMark(condition);
  const parameters = Object.entries(left);

  // A range holds its bounds on the left, next to the operand; the right side is only what the
  // range is compared with.
  if (reading.item.operator === OPERATOR_BETWEEN && parameters.length > 2) {
    const [min, max] = [left.leftOp?.value, left.rightOp?.value];
    const { entityId, targetPropertyName } = left.operand?.params ?? {};
    const state = targetPropertyName?.value ?? 'value';
    // Bounds of 5 and 10 for temperature are stored as min 5, max 10 and as temperature with both,
    // for pages that look under either name.
    if (mark === undefined) Object.assign(values, { min, max, [state]: { min, max } });
    else {
      // The child is the entity named in the condition, which need not be the capability of the
      // reading.
      const child = getIdFromLinkPath(entityId?.value);
      addChildValue(values, state, child, namedBounds(min, max), mark);
    }
  } else {
    // Stored twice on purpose: 21 for temperature gives value 21 and temperature 21.
    const state = left.targetPropertyName?.value ?? 'value';
    if (mark === undefined) Object.assign(values, { value: right.value, [state]: right.value });
    else addChildValue(values, state, getIdFromLinkPath(left.entityId?.value), right.value, mark);
  }
  // Taken by place again: the second and third parameters are kept under their own names.
  if (left.memberId && parameters.length > 2) {
    for (const [name, parameter] of parameters.slice(1, 3)) values[name] = parameter.value;
  }
  // Comes last, so that the states of the other conditions cannot replace what this condition has
  // set.
  readGroupedValues(group, values);
}

const eventProperty = ({ params }: ConstraintDto): string | undefined =>
  params?.leftOp?.params?.eventPropertyName?.value;

/** A trigger between two bounds is stored as two comparisons of one property of the event. */
export function getBounds({
  conditions = [],
}: TriggerDto): { property: string; min: any; max: any } | undefined {
  // Greater than 5 and less than 10 on temperature gives min 5 and max 10, in whichever order they
  // are stored. Another number of conditions, or two different properties, is no range.
  const greater = conditions.find(({ type }) => type === 'Greater');
  const less = conditions.find(({ type }) => type === 'Less');
  const property = greater && eventProperty(greater);
  if (conditions.length !== 2 || !property || !less || eventProperty(less) !== property) return undefined;
  return { property, min: greater.params?.rightOp?.value, max: less.params?.rightOp?.value };
}

/**
 * False when the part says nothing that the editor could show.
 * `paired`: the condition that holds the value of a trigger without one of its own, among others of its group.
 */
export function readTriggerValues(
  trigger: TriggerDto,
  reading: ValueReading,
  paired?: ConstraintDto,
  group?: readonly ConstraintDto[],
): boolean {
  const { conditions = [], eventType } = trigger;
  const { item, deviceId, deviceUid, capabilityId, capabilityType } = reading;
  const mark = childrenMark(trigger);
  const addValue = (values: DeviceValues, name: string, value: unknown) => {
    if (mark === undefined) values[name] = value;
    else addChildValue(values, name, capabilityId, value, mark);
  };

  // Nothing is compared, yet a state trigger of a child still gets an entry, so that the child
  // appears in the list. Other events have nothing to show.
  if (!conditions.length && mark !== undefined) {
    if (eventType !== EVENT_TYPE_STATE_TYPE) return false;
    addValue(valuesOf(reading), 'value', { name: 'value', value: '' });
    return true;
  }
  const first = conditions[0]?.params?.rightOp;
  // The trigger has no value of its own, so the paired condition supplies it if there is one.
  if (!first?.type) {
    if (paired) readConditionValues(paired, reading, group);
    return true;
  }
  // A long press may be an event of its own. Other devices count fingers or codes.
  const isOfButton =
    eventType !== EVENT_TYPE_STATE_TYPE &&
    eventProperty(conditions[0]!) === 'index' &&
    hasButtons(deviceUid, capabilityType);
  if (eventType === EVENT_TYPE_BUTTON || isOfButton) {
    // Buttons stand beside the devices in dataValue, not under one. If button 1 was read before
    // and this trigger is for 3, the remote ends with 1 and 3 both set to 1. New objects are
    // built, so maps from earlier parts are not changed.
    const { buttonValues, ...dataValue } = item.dataValue ?? {};
    const pressed = { ...buttonValues?.[deviceId], [first.value]: 1 };
    item.dataValue = { ...dataValue, buttonValues: { ...buttonValues, [deviceId]: pressed } };
    return true;
  }
  // Only now, since a button trigger would otherwise leave an empty entry for its device.
  const values = valuesOf(reading);
  const bounds = getBounds(trigger);
  if (bounds) {
    const { property, min, max } = bounds;
    if (mark === undefined) Object.assign(values, { min, max });
    else addValue(values, property, namedBounds(min, max));
  } else {
    // The first comparison gives the general value, and each named property is added too: above 4
    // degrees gives value 4 and temperature 4.
    values.value = first.value;
    for (const condition of conditions) {
      const property = eventProperty(condition);
      if (property && property !== 'value') addValue(values, property, condition.params?.rightOp?.value);
    }
  }
  readGroupedValues(conditions, values);
  return true;
}

export function readCustomTriggerValues(
  { subtype, properties = {} }: TriggerDto,
  reading: ValueReading,
): void {
  // The first property in the record counts as the value, whatever its name. The empty default
  // lets a trigger without properties end at the next line.
  const [[, first] = []] = Object.entries(properties);
  if (first === undefined) return;
  const values = valuesOf(reading);
  values.value = first;
  // The state's name is itself a property here: 'temperature' with 21 and a delay of 60 gives
  // temperature 21 and time 60. A delay of 0 is kept.
  if (subtype?.includes('StateMonitoringTrigger')) {
    const { stateProperty, stateValue, delaySeconds } = properties;
    values[stateProperty] = stateValue;
    if (delaySeconds !== undefined) values.time = delaySeconds;
    return;
  }
  // The property called value is left out, so that it cannot replace the first one, which was
  // stored above.
  const { value: _read, ...others } = properties;
  Object.assign(values, others);
}

/** Of a device with several like capabilities each has its value under the state's name and its own suffix. */
export function readSuffixedValues(
  part: TriggerDto | ConstraintDto,
  { item, deviceId, capabilityType, suffixes }: ValueReading,
  stateName = 'value',
): void {
  // Needs the values of an earlier reader. Without an entry for the device there is nothing to
  // move.
  const values = item.dataValue?.[deviceId];
  if (!values) return;
  const comparison = 'conditions' in part ? part.conditions?.[0] : (part as ConstraintDto);
  const { leftOp, rightOp } = comparison?.params ?? {};
  const { operand, eventPropertyName, targetPropertyName, ...range } = leftOp?.params ?? {};
  // An operand on the left means a condition with a range. For anything else getBounds decides,
  // and it finds no range in a plain condition, which has no list of conditions.
  const bounds = operand
    ? { min: range.leftOp?.value, max: range.rightOp?.value }
    : getBounds(part as TriggerDto);
  const property = (eventPropertyName ?? targetPropertyName ?? operand?.params?.targetPropertyName)?.value;
  for (const suffix of suffixes) {
    // 'BrightnessTop' split at 'Top' gives 'Brightness', which matches the property 'brightness'
    // when case is ignored. A type without the suffix comes back whole and is skipped.
    const [base] = capabilityType.split(suffix);
    if (!property || base === capabilityType || base?.toLowerCase() !== property.toLowerCase()) continue;
    // With the suffix 'Top' a range becomes minTop and maxTop, and a single value becomes valueTop
    // unless another state name was given.
    if (bounds) {
      values[`min${suffix}`] = bounds.min;
      values[`max${suffix}`] = bounds.max;
    } else values[stateName + suffix] = rightOp?.value;
    // The general value would stand for all like capabilities of the device, so it goes once the
    // suffixed one is set.
    delete values.value;
  }
}

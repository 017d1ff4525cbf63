/*
 * Turns the finished view model into rules, two for each lamp: one switches it on, the other off.
 * Each part of a rule (trigger, date condition, action) goes through file, which adds a
 * placeholder interaction to the rule and saves the part under the ids of both. The triggers of a
 * pair are linked, as the off trigger carries the id of the on trigger. Timer, unit and calendar
 * are looked up once, and what they cannot support is left out of every pair.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import { getBackendTimeFromShcTime, startOfDayAtHome, whenAtHome } from '../../data/domain/shcTimeHelpers.ts';
import { type Dayjs, dayjs } from '../../data/domain/time.ts';
import { log } from '../../log/log.ts';
import type { ConstraintDto, TriggerDto } from '../../records/ruleRecords.ts';
import {
  saveActionData,
  saveConditionData,
  saveCustomTriggerData,
} from '../../rules/model/behaviourDataHelpers.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { getDevices, getWhenCapabilities } from '../../rules/offer/scenarioCapabilityQueries.ts';
import { createActionDTO } from '../../rules/stored/actionDtoBuilders.ts';
import { createConstantParameter } from '../../rules/stored/ruleParameterBuilders.ts';
import { getTimeAndHour } from '../hoursOfDay.ts';
import type { Timespan, VirtualResidentLight, VirtualResidentViewModel } from './virtualResidentViewModel.ts';

const { OPERATOR_EQUAL, PRODUCT_TYPE, TRIGGER_TYPE } = staticConfig.generalStatic;

/** Tells the two spans apart when the rules are read. */
export const morningTag = 'virtualResidentMorningTimespan';

/** The part of the unit that chooses the moments. */
interface Timer {
  deviceId: string;
  capabilityId: string;
}

/**
 * Takes the first matching capability model and its first device; others are ignored. The result
 * is undefined when the device or its capability is missing, and the rules then get neither
 * triggers nor actions.
 */
function findTimer(): Timer | undefined {
  const [model] = getWhenCapabilities(['VirtualResident'], true);
  const [device] = getDevices(model);
  const capability =
    device && getCapabilityByDeviceIdAndCapabilityType(device.id, model?.capabilityType ?? '');
  return capability && { deviceId: device.id, capabilityId: capability.capabilityId };
}

/** Files a finished part of the rule. The interaction only holds its place. */
function file(
  rule: ScenarioRule,
  save: typeof saveActionData,
  deviceId: string,
  createPart: (id: string) => object,
): string {
  // The interaction comes first because its id is needed twice: in the key that ties the saved
  // part to the rule, and by createPart, as the on trigger carries its own id. The id is also
  // returned, so that a later part can refer to this one.
  const interaction = new ScenarioInteraction(ScenarioCapabilityType.NONE, rule.id);
  rule.addInteraction(interaction);
  const key = { ruleId: rule.id, interactionId: interaction.id };
  save(deviceId, 'virtualresident', createPart(interaction.id), key);
  return interaction.id;
}

type Pair = readonly [on: ScenarioRule, off: ScenarioRule];

/** The lamp goes on at some moment of the span, and off again after a while. */
function addTriggers(
  [on, off]: Pair,
  { deviceId, capabilityId }: Timer,
  span: Timespan,
  view: VirtualResidentViewModel,
  tags: Record<string, string>,
): void {
  const trigger = (subtype: string, properties: Record<string, unknown>): TriggerDto => ({
    type: TRIGGER_TYPE.CUSTOM,
    subtype,
    source: `/capability/${capabilityId}`,
    namespace: PRODUCT_TYPE.CORE,
    properties,
  });
  // The bounds are hours as numbers, such as 22.5. They are turned into a time of day first and
  // then into the backend's time. The order matters: the first bound is the start.
  const [startTime, endTime] = span.map(({ value }) => getBackendTimeFromShcTime(getTimeAndHour(value)));
  const maxSwitchCount = Number(view.maxSwitchCount);
  // Has to be filed before the off trigger, which needs the returned id as its masterTriggerId.
  // The tags go on this trigger alone.
  const masterTriggerId = file(on, saveCustomTriggerData, deviceId, (id) => ({
    ...trigger('Initiator', { id, startTime, endTime, maxSwitchCount }),
    tags,
  }));
  // The bound's name becomes part of the property: min with 300.7 gives minDelayTime 300. A bound
  // that is missing or zero adds no property at all.
  const delays = view.switchOnTimeTimespan.flatMap(({ name, value }) =>
    value ? [[`${name}DelayTime`, Math.trunc(value)]] : [],
  );
  file(off, saveCustomTriggerData, deviceId, () =>
    trigger('Follower', { masterTriggerId, ...Object.fromEntries(delays) }),
  );
}

/**
 * Asks whether the current moment lies between the two, by comparing the result of InBetween with
 * true. Both moments are written as ISO strings in UTC.
 */
const createDateCondition = (start: Dayjs, end: Dayjs): ConstraintDto => ({
  type: OPERATOR_EQUAL,
  params: {
    leftOp: {
      type: 'InBetween',
      params: {
        operand: { type: 'GetCurrentDateTime', params: {} },
        leftOp: createConstantParameter(start.toISOString()),
        rightOp: createConstantParameter(end.toISOString()),
      },
    },
    rightOp: createConstantParameter(true),
  },
});

/** Whole days: a chosen date carries the time at which it was chosen. */
function addDates([on, off]: Pair, shcId: string, view: VirtualResidentViewModel): void {
  const start = startOfDayAtHome(view.startDate);
  // The day is added before the start of day is taken, so a last day of 23 or 25 hours also ends
  // correctly. For 5 March this is the last millisecond before 6 March begins.
  const end = startOfDayAtHome(view.endDate.add(1, 'day')).subtract(1, 'millisecond');
  // A lamp that goes on late on the last evening still has to go off.
  const lastHour = Math.max(
    0,
    ...[...view.morningTimespan, ...view.eveningTimespan].map(({ value }) => value),
  );
  // In seconds, while lastHour is in hours. A missing bound counts as 0, and the leading 0 keeps
  // Math.max from returning -Infinity for an empty span.
  const longest = Math.max(0, ...view.switchOnTimeTimespan.map(({ value = 0 }) => value));
  // Only the calendar date is kept and read as UTC, which has no clock changes, so adding 22.5
  // hours gives 22:30 on that date before whenAtHome is applied.
  const lastDay = dayjs.utc(view.endDate.format('YYYY-MM-DD'));
  const lastOff = whenAtHome(lastDay.add(lastHour, 'hour')).add(longest, 'second');
  file(on, saveConditionData, shcId, () => createDateCondition(start, end));
  // The off rule gets the later of the two ends. With a span up to 23 and a longest time of 7200
  // seconds, lastOff is 01:00 on the next day and is used. With 20 and 1800 it is 20:30, so the
  // end of the day stands.
  file(off, saveConditionData, shcId, () => createDateCondition(start, lastOff.isAfter(end) ? lastOff : end));
}

function addActions(
  [on, off]: Pair,
  { id: deviceId, capabilityType, action, onActionValue, offActionValue, suffixes }: VirtualResidentLight,
): void {
  // One lookup for each suffix, so a single lamp can need several capabilities. A failed lookup
  // leaves undefined in the list, which the check below looks for.
  const capabilityIds = (suffixes ?? ['']).map(
    (suffix) =>
      getCapabilityByDeviceIdAndCapabilityType(deviceId, `${capabilityType}${suffix}`)?.capabilityId,
  );
  // Both cases are logged, but only a missing action ends the method. If one of two capabilities
  // is missing, the other still gets its pair of actions.
  if (!action || capabilityIds.includes(undefined)) {
    log.warn(`Failed to create the actions for deviceId: ${deviceId}`);
  }
  if (!action) return;
  for (const capabilityId of capabilityIds) {
    if (!capabilityId) continue;
    // The same parameter is set in both rules and only the value differs, so whatever the on rule
    // switches, the off rule switches back.
    const set = (rule: ScenarioRule, value: unknown) =>
      file(rule, saveActionData, deviceId, () =>
        createActionDTO({ value: [{ parameterName: action, value }] }, capabilityId),
      );
    set(on, onActionValue);
    set(off, offActionValue);
  }
}

/** For each lamp a rule that switches it on, and one that switches it off again. */
export function createVirtualResidentRules(view: VirtualResidentViewModel): ScenarioRule[] {
  const timer = findTimer();
  const shc = getShc();
  const hasCalendar = shc && getCapabilityByDeviceIdAndCapabilityType(shc.id, 'Calendar');
  // The pairs are flattened into one list, on before off: three lamps give six rules. Each lamp
  // has rules of its own, and with both spans enabled each of them holds two triggers.
  return view.lights.flatMap((light) => {
    const rules = [new ScenarioRule(), new ScenarioRule()] as const;
    if (timer && view.morningTimespanEnabled)
      addTriggers(rules, timer, view.morningTimespan, view, { [morningTag]: 'true' });
    if (timer && view.eveningTimespanEnabled) addTriggers(rules, timer, view.eveningTimespan, view, {});
    if (hasCalendar && view.datesEnabled) addDates(rules, shc.id, view);
    // Nothing would ever start them: without actions the rules are refused.
    if (timer) addActions(rules, light);
    return rules;
  });
}

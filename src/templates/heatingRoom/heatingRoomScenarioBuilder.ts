/*
 * Turns the wizard's view model into a scenario with one rule for each switching point. getPoints
 * reduces the warm times of a timespan to the moments at which the temperature changes, and
 * createRule joins such a moment with the days and the room. The capabilities and devices are
 * looked up once and shared by the rules. The base temperature goes into a tag, because the
 * converter needs it to tell warm times from the time between them.
 */
import { maxBy, sortBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getBackendTimeFromShcTime, getShcTimeFromBackendTime } from '../../data/domain/shcTimeHelpers.ts';
import { getGenerateFunction } from '../../rules/model/advancedSettings.ts';
import { saveCustomTriggerData } from '../../rules/model/behaviourDataHelpers.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { getActions, getDevices, getTriggers } from '../../rules/offer/scenarioCapabilityQueries.ts';
import { handleAddToHomeScreenTag } from '../../rules/readyMade/scenarioMetadata.ts';
import { getTimeAndHour } from '../hoursOfDay.ts';
import { createTemplateInteraction } from '../templateInteraction.ts';
import { createTemplateScenario } from '../templateScenario.ts';
import { heatingRoomHelpers } from './heatingRoomHelpers.ts';
import { type HeatingRoomViewModel, type HeatingTimespan, valueOf } from './heatingRoomViewModel.ts';

const { heatingRoomInterval, SPECIAL_DEVICES_IDS } = staticConfig.generalStatic;
const { START_HOUR, END_HOUR } = heatingRoomInterval;
const { ACTION, CONDITION } = ScenarioCapabilityType;

/** From then on it is so warm. */
export interface HeatingSwitchingPoint {
  /** In the form that the back end keeps. */
  hour: string;
  temperature: number;
}

/** The same with decimal hours: the back end's text may begin the day elsewhere. */
function getPoints({ id, options }: HeatingTimespan, base: number): { at: number; temperature: number }[] {
  const times = options.map(({ timespan, temperature }) => ({
    from: valueOf(timespan, 'min'),
    to: valueOf(timespan, 'max'),
    temperature: valueOf(temperature),
  }));
  // One that lasts no time would begin and end by rules for the same moment, and nobody knows which acts last.
  const periods = sortBy(
    times.filter(({ from, to }) => from < to),
    ['from'],
  );
  // With a base of 16, times at 21 from 6 to 8 and from 18 to 22 give 6: 21, 8: 16, 18: 21 and 22:
  // 16. If the next time begins just as one ends, or the last one reaches END_HOUR, there is no
  // return to the base.
  const points = periods.flatMap(({ from, to, temperature }, index) => {
    const next = periods[index + 1]?.from ?? END_HOUR;
    const isFollowed = periods[index + 1] ? next === to : to >= END_HOUR;
    return [{ at: from, temperature }, ...(isFollowed ? [] : [{ at: to, temperature: base }])];
  });
  // The last temperature of a day lasts over midnight, and the next day may have another plan.
  const isCarriedOver = id === 'Everyday' && maxBy(points, ({ at }) => at)?.temperature === base;
  // An everyday plan that ends at the base needs no point at the start, as the evening before has
  // already set it. Without any times maxBy finds nothing, so even an empty plan gets one point,
  // and thereby a rule that the converter can read.
  if (!isCarriedOver && !points.some(({ at }) => at === START_HOUR)) {
    points.push({ at: START_HOUR, temperature: base });
  }
  // The point for the start of the day was added last, so the order has to be restored.
  return sortBy(points, ['at']);
}

/** Looked up once: a plan may have a rule for each day and time. */
function prepareParts({ selectedDevice }: HeatingRoomViewModel) {
  const { getCapabilityByNameId } = heatingRoomHelpers;
  const calendar = getCapabilityByNameId(CONDITION, SPECIAL_DEVICES_IDS.CALENDAR_ID);
  const timesOf = (devices: ScenarioDeviceModel[]) => getTriggers(calendar, devices, ['WhenPointInTime']);
  // Others offer the class, too, such as the calendar of a family.
  const unit = getDevices(calendar).find((device) => timesOf([device]).length);
  // If no device offers a point in time, the list is empty and the item undefined; createRule then
  // saves no time.
  const units = unit ? [unit] : [];
  const warmth = getCapabilityByNameId(ACTION, 'TargetTemperature');
  const rooms = selectedDevice ? [selectedDevice] : [];
  return {
    trigger: {
      scenarioCapabilityType: CONDITION,
      capability: calendar,
      devices: units,
      behaviourType: 'Triggers' as const,
      item: timesOf(units)[0],
    },
    action: {
      scenarioCapabilityType: ACTION,
      capability: warmth,
      devices: rooms,
      behaviourType: 'Actions' as const,
      item: getActions(warmth, rooms, ['TargetTemperature'])[0],
    },
  };
}

function createRule(
  { hour, temperature }: HeatingSwitchingPoint,
  dayOfWeek: number,
  { trigger, action }: ReturnType<typeof prepareParts>,
): ScenarioRule {
  // Made first, because its id is part of the key under which the time is saved.
  const rule = new ScenarioRule();
  const time = createTemplateInteraction(rule, trigger);
  rule.addInteraction(time);
  const [unit] = trigger.devices;
  const JsFunction = trigger.item?.advancedSettings?.[0]?.jsFunction;
  if (unit && JsFunction) {
    // All rules of the plan share one calendar device, so the device alone couldn't tell whose
    // time is meant.
    const key = { ruleId: rule.id, interactionId: time.id };
    // The generating function passes its result to the callback, which stores it under the key.
    // The time is converted back from the back end's form first, and dayOfWeek is the mask, so one
    // rule can cover several days.
    getGenerateFunction({ JsFunction })(
      { startTime: getShcTimeFromBackendTime(hour), recurrenceInterval: 1, dayOfWeek },
      unit.id,
      (deviceId, id, value) => saveCustomTriggerData(deviceId, id, value, key),
    );
  }
  if (action.devices.length) {
    // Spread into a new object, since the shared action must not keep the temperature of one rule.
    rule.addInteraction(createTemplateInteraction(rule, { ...action, value: temperature }));
  }
  return rule;
}

export const heatingRoomScenarioBuilder = {
  // Decimal hours become text here, 6.5 as half past six, and then take the back end's form. That
  // comes after sorting, because the converted texts may order differently.
  getHoursAndTemperatures: (timespan: HeatingTimespan, baseTemperature: number): HeatingSwitchingPoint[] =>
    getPoints(timespan, baseTemperature).map(({ at, temperature }) => ({
      hour: getBackendTimeFromShcTime(getTimeAndHour(at))!,
      temperature,
    })),

  /** One rule for each time at which the temperature changes. */
  toScenario(view: HeatingRoomViewModel): Scenario {
    const scenario = createTemplateScenario(view);
    scenario.addToHomeScreen = handleAddToHomeScreenTag(view.tags);
    const parts = prepareParts(view);
    for (const timespan of view.timespans) {
      const base = valueOf(timespan.baseTemperature);
      const dayOfWeek = heatingRoomHelpers.getDayOfWeekFromOption(timespan.id);
      // Written for each timespan, since working days and weekends may have different base
      // temperatures.
      scenario.addTag({ [heatingRoomHelpers.getTagNameForBaseTemperature(dayOfWeek)]: String(base) });
      for (const point of heatingRoomScenarioBuilder.getHoursAndTemperatures(timespan, base)) {
        scenario.addRule(createRule(point, dayOfWeek, parts));
      }
    }
    return scenario;
  },
};

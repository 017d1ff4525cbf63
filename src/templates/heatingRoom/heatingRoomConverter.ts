/*
 * Reads a stored heating plan back into the view model of the wizard, and proposes times for a new
 * one. The rules become points in time, the points are grouped by their days, and each known group
 * becomes a timespan whose warm times are worked out from neighbouring points. What can't be read
 * is left out, and the view is then marked as invalid. This is the counterpart of the scenario
 * builder, so the two must agree on day masks, base temperature tags and the meaning of a point.
 */
import { groupBy, sortBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getShcTimeFromBackendTime } from '../../data/domain/shcTimeHelpers.ts';
import type { InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { getScenarioMetadata } from '../../rules/readyMade/scenarioMetadata.ts';
import { getDeviceFromLinkDTO } from '../../rules/stored/ruleLinkHelpers.ts';
import { getPointInTime } from '../hoursOfDay.ts';
import { type Complexity, type DayOption, heatingRoomHelpers } from './heatingRoomHelpers.ts';
import {
  HeatingRoomViewModel,
  type HeatingTimespan,
  type HeatingTimespanOption,
  type NamedValue,
} from './heatingRoomViewModel.ts';

const { heatingRoomInterval, TRIGGER_TYPE } = staticConfig.generalStatic;
const { START_HOUR, END_HOUR } = heatingRoomInterval;
/**
 * Called detached from their class, so a static method among these that read `this` would fail.
 */
const { getBaseTemperature, getDefaultBaseTemperature, getTemperature, getTimespanOptionValue } =
  HeatingRoomViewModel;

/** A stored rule: from this hour on, on these days, it is so warm. */
interface StoredPoint {
  hour: number;
  dayOfWeek: number;
  temperature: unknown;
}

/**
 * Looks at the first custom trigger and the first action alone. A rule that lacks a time, days or
 * a numeric temperature gives undefined, which callers filter out.
 */
export function readPoint({ triggers = [], actions = [] }: RuleDto): StoredPoint | undefined {
  const { startTime, dayOfWeek } =
    triggers.find(({ type }) => type === TRIGGER_TYPE.CUSTOM)?.properties ?? {};
  const { pointTemperature, setpointTemperature } = actions[0]?.params ?? {};
  const temperature = (pointTemperature ?? setpointTemperature)?.value;
  const time = typeof startTime === 'string' ? getShcTimeFromBackendTime(startTime) : undefined;
  // A missing temperature becomes the text "undefined", which parses to NaN, so it counts as
  // incomplete too.
  const isComplete =
    time && dayOfWeek !== undefined && Number.isFinite(Number.parseFloat(String(temperature)));
  return isComplete ? { hour: getPointInTime(time), dayOfWeek: Number(dayOfWeek), temperature } : undefined;
}

/**
 * Each time lasts until the next rule of the same days, in whatever order they are stored. Rules for the temperature in
 * between only end one.
 */
function readOptions(
  stored: readonly StoredPoint[],
  base: number,
  complexity: Complexity,
): HeatingTimespanOption[] {
  const isBetween = ({ temperature }: StoredPoint) => Number(temperature) === base;
  // At the same hour false sorts before true, so a warm point precedes one with the base
  // temperature: both at 8 give a time from 8 to 8. There is at least one point, because groupBy
  // makes no empty groups.
  const points = sortBy(stored, ['hour', isBetween]);
  // Where all days are alike, each begins as the one before has ended.
  if (complexity === 'Simple' && points[0]!.hour > START_HOUR)
    points.unshift({ ...points.at(-1)!, hour: START_HOUR });
  // With a base of 16, the points 6: 21, 8: 16, 18: 21 and 22: 16 become two times at 21, from 6
  // to 8 and from 18 to 22. A warm point with no successor lasts until END_HOUR.
  return points.flatMap((point, index) => {
    const end = points[index + 1]?.hour ?? END_HOUR;
    return isBetween(point) ? [] : [getTimespanOptionValue(point.temperature, point.hour, end)];
  });
}

function readPlan({ rules, tags }: InteractionDto): { timespans: HeatingTimespan[]; isWhole: boolean } {
  const points = rules.map(readPoint);
  const byDays = groupBy(
    points.filter((point) => point !== undefined),
    ({ dayOfWeek }) => dayOfWeek,
  );
  // Objects list such keys in ascending order: that of the week.
  const timespans = Object.entries(byDays).map(([days, ofDays]) => {
    const dayOfWeek = Number(days);
    const found = heatingRoomHelpers.getComplexityAndOptionsFromDay(dayOfWeek);
    if (!found) return undefined;
    const stored = Number.parseFloat(tags?.[heatingRoomHelpers.getTagNameForBaseTemperature(dayOfWeek)]);
    // Plans without this tag get the general base temperature. The test for NaN, rather than for a
    // falsy value, lets a stored 0 stand.
    const base = Number.isNaN(stored) ? getTemperature().base : stored;
    const options = readOptions(ofDays, base, found.complexity);
    return heatingRoomConverter.getTimespan(
      found.complexity,
      getBaseTemperature(base),
      options,
      found.options[0]!,
    );
  });
  // One unreadable rule among five still leaves the times of the other four to show, but isWhole
  // is false. The same goes for days that match no part of the week.
  return {
    timespans: timespans.filter((timespan) => timespan !== undefined),
    isWhole: !points.includes(undefined) && !timespans.includes(undefined),
  };
}

export const heatingRoomConverter = {
  toView(stored?: InteractionDto): HeatingRoomViewModel {
    const target = stored?.rules[0]?.actions?.[0]?.target;
    const room = target ? getDeviceFromLinkDTO(target) : undefined;
    // Searched among the present devices, so a room that is no longer offered leaves the choice
    // empty.
    const view = new HeatingRoomViewModel(
      room && heatingRoomHelpers.getDevices().find(({ id }) => id === room.id),
      heatingRoomHelpers.getTimeControlOptions(),
    );
    if (!stored) return view;
    const { timespans, isWhole } = readPlan(stored);
    view.timespans = timespans;
    view.id = stored.id;
    // A copy, so that new tags in the view don't reach the stored rule.
    view.tags = { ...stored.tags };
    view.isInEditMode = true;
    view.setMetadata(getScenarioMetadata(stored));
    view.setIsInvalid(!isWhole);
    return view;
  },

  /** What the wizard proposes. */
  getTimespans(complexity: Complexity | undefined): HeatingTimespan[] {
    const warm = getTemperature().default;
    return heatingRoomHelpers
      .getOptionsForComplexity(complexity)
      .map((dayOption) =>
        heatingRoomConverter.getTimespan(
          complexity!,
          getDefaultBaseTemperature(),
          [getTimespanOptionValue(warm, 6, 8), getTimespanOptionValue(warm, 18, 22)],
          dayOption,
        ),
      );
  },

  getTimespan: (
    complexity: Complexity,
    baseTemperature: NamedValue,
    options: HeatingTimespanOption[],
    { id, description }: DayOption,
  ): HeatingTimespan => ({ id, description, complexity, baseTemperature: [baseTemperature], options }),
};

/*
 * Declares the calendar as a part of rules: a trigger at a time of day on chosen weekdays, and a
 * condition that holds within a span of dates, each with its editor. The declaration turns the
 * editors' values into the stored form, and `calendarText` turns that form back into words. The
 * objects built here and the paths read there must therefore change together.
 */
import { deviceVocabulary } from '../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../src/config/homeVocabulary.ts';
import type { InteractionCapabilityDeclaration } from '../../src/records/ruleDeclarations.ts';
import { core, shared } from './parts/host.ts';
import { selfMade, selfMadeTrigger, type Values } from './parts/ruleParts.ts';
import { dateAtHome, everyDay, TimeOfDayEditor, TimespanEditor, weekdays } from './parts/timeEditors.tsx';
import { editorWords } from './parts/valueEditors.tsx';
import type { ValueText } from './parts/valueTexts.ts';
import type { Words } from './parts/wording.ts';

const { CORE } = deviceVocabulary.PRODUCT_TYPE;
const { SPECIAL_DEVICES_IDS } = homeVocabulary;

/** The oldest units keep a time of day with its date. A stored time comes back as it is. */
const backendTime = (time: string) =>
  time.includes('T') ? time : shared.sharedScenarios().getBackendTimeFromShcTime(time);

const pointInTime = selfMadeTrigger('WhenPointInTime', 'Calendar', {
  type: 'PointInTimeTrigger',
  namespace: CORE,
  // What the editor leaves undefined gets a default: noon, an interval of 1 and every day.
  valuesOf: ({ startTime = '12:00', recurrenceInterval = 1, dayOfWeek = everyDay }) => ({
    startTime: backendTime(startTime),
    recurrenceInterval,
    dayOfWeek,
  }),
});

const constant = (value: unknown) => ({ type: 'Constant', value });

/** The editor hands a stored span back by its bounds. */
function duringTimespan({ min, max, startDate = min, endDate = max }: Values): object | undefined {
  // A newly chosen date wins over the stored bound, which is only its default. With either end
  // missing there is no condition.
  if (!startDate || !endDate) return undefined;
  const leftOp = {
    type: 'InBetween',
    params: {
      operand: { type: 'GetCurrentDateTime', params: {} },
      leftOp: constant(startDate),
      rightOp: constant(endDate),
    },
  };
  // The comparison with `true` adds a level, so the bounds lie under `params.leftOp.params`, where
  // `calendarText` looks for them.
  return { type: 'Equal', params: { leftOp, rightOp: constant(true) } };
}

export const calendar: InteractionCapabilityDeclaration = {
  CapabilityClass: SPECIAL_DEVICES_IDS.CALENDAR_ID,
  CapabilityType: 'Calendar',
  Description: 'CalendarDesc',
  Triggers: [{ ...pointInTime, Js: TimeOfDayEditor }],
  Conditions: [
    {
      ...selfMade('WhileDuringTimespan', 'Calendar', duringTimespan),
      Operator: 'Between',
      Js: TimespanEditor,
    },
  ],
};

export const calendarWords: Words = {
  ...editorWords,
  [SPECIAL_DEVICES_IDS.CALENDAR_ID]: ['Time', 'Zeit'],
  CalendarDesc: ['At a time of day, or in a time span', 'Zu einer Uhrzeit oder in einem Zeitraum'],
  EveryDay: ['every day', 'jeden Tag'],
  WhenPointInTime: ['reaches', 'erreicht'],
  WhileDuringTimespan: ['is between', 'im Zeitraum liegt'],
};

/** "Mon, Tue" */
function daysOf(mask: number): string {
  if (mask === everyDay) return core.localize('EveryDay');
  // Bit 0 belongs to the first name: mask 5, binary 101, keeps the first and the third.
  return weekdays('short')
    .filter((_name, day) => mask & (1 << day))
    .join(', ');
}

/** "06:00, every day", "Jun 1, 2026 and Jun 14, 2026" after "is between". */
export const calendarText: ValueText = (_values, behaviourId, [stored]) => {
  if (!stored) return '';
  if (behaviourId === pointInTime.Id) {
    const { startTime, dayOfWeek } = stored.value.properties;
    // A time that can't be converted is shown as stored. The cut below drops seconds: "06:00:00"
    // becomes "06:00".
    const time = shared.sharedScenarios().getShcTimeFromBackendTime(startTime) ?? startTime;
    return `${time.slice(0, 5)}, ${daysOf(dayOfWeek)}`;
  }
  const { leftOp, rightOp } = stored.value.params.leftOp.params;
  const { format } = new Intl.DateTimeFormat(core.language, { dateStyle: 'medium', timeZone: 'UTC' });
  const dayOf = ({ value }: { value: string }) => format(new Date(dateAtHome(value)));
  // Each `replace` fills the first `#` still left, so the start must come before the end.
  return core.localize('Bounds').replace('#', dayOf(leftOp)).replace('#', dayOf(rightOp));
};

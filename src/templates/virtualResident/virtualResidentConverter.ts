/*
 * Translates between the stored scenario of the virtual resident and the answers in its wizard.
 * Reading starts from a view with defaults and goes through the rules one by one, overwriting what
 * their triggers and conditions say. Writing builds a new scenario from the answers and creates
 * all its rules anew.
 */
import { getDayAtHome, getShcTimeFromBackendTime } from '../../data/domain/shcTimeHelpers.ts';
import type { ConstraintDto, TriggerDto } from '../../records/ruleRecords.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { getPointInTime } from '../hoursOfDay.ts';
import { createTemplateScenario, takeOverScenario } from '../templateScenario.ts';
import { virtualResidentHelpers } from './virtualResidentHelpers.ts';
import { createVirtualResidentRules, morningTag } from './virtualResidentRules.ts';
import { type Timespan, VirtualResidentViewModel } from './virtualResidentViewModel.ts';

/**
 * Gives undefined for a missing time. Midnight is 0 and a real answer, so callers must not test
 * the result for truth.
 */
function readHours(time: string | undefined): number | undefined {
  const atHome = time && getShcTimeFromBackendTime(time);
  return atHome ? getPointInTime(atHome) : undefined;
}

/** What the stored rule doesn't say stays as it is. */
const withBounds = (span: Timespan, bounds: { min?: number; max?: number }): Timespan =>
  span.map(({ name, value }) => ({ name, value: bounds[name] ?? value }));

/**
 * One trigger that starts the lamps fills either the morning or the evening. A missing or zero
 * switch count leaves the view's own.
 */
function readInitiator(view: VirtualResidentViewModel, { properties = {}, tags }: TriggerDto): void {
  const { startTime, endTime, maxSwitchCount } = properties;
  if (maxSwitchCount) view.maxSwitchCount = Number(maxSwitchCount);
  // Only the end is turned from 0 into 24: a span from 18 to 0 is read as 18 to 24, while a start
  // at 0 stays 0.
  const end = readHours(endTime);
  // Midnight ends the day.
  const bounds = { min: readHours(startTime), max: end === 0 ? 24 : end };
  // Without the morning tag a trigger counts as evening.
  if (tags?.[morningTag]) {
    view.morningTimespan = withBounds(view.chosenMorning, bounds);
    view.morningTimespanEnabled = true;
  } else {
    view.eveningTimespan = withBounds(view.chosenEvening, bounds);
    view.eveningTimespanEnabled = true;
  }
}

/**
 * The two dates sit one level down, as operands of the outer left operand. The dates are switched
 * on even if one is missing; that one then keeps the view's value.
 */
function readDates(view: VirtualResidentViewModel, { params }: ConstraintDto): void {
  const { leftOp, rightOp } = params?.leftOp?.params ?? {};
  view.datesEnabled = true;
  if (leftOp?.value) view.startDate = getDayAtHome(leftOp.value);
  if (rightOp?.value) view.endDate = getDayAtHome(rightOp.value);
}

/**
 * Adds the rule's lamp to the view. Spans, delays and dates are shared by all lamps, so where
 * rules differ, the one read last wins.
 */
function readRule(view: VirtualResidentViewModel, { id, actions }: ScenarioRule): void {
  // Skips actions without devices and takes the first device of the next one.
  const light = actions.find(({ devices }) => devices.length > 0)?.devices[0];
  view.addLight(light && virtualResidentHelpers.addDeviceDetails(light));
  const triggers = InteractionValueStore.getCustomTriggers(id).map(({ value }) => value);
  const isFollower = ({ subtype }: TriggerDto) => subtype === 'Follower';
  for (const trigger of triggers) {
    if (!isFollower(trigger)) readInitiator(view, trigger);
    else {
      // A missing delay becomes NaN and then undefined; a delay of 0 ends as undefined as well.
      const { minDelayTime, maxDelayTime } = trigger.properties ?? {};
      view.switchOnTimeTimespan = [
        { name: 'min', value: Number(minDelayTime) || undefined },
        { name: 'max', value: Number(maxDelayTime) || undefined },
      ];
    }
  }
  // The rule that switches off may run into the next day.
  if (triggers.some(isFollower)) return;
  for (const { id: behaviourId, value } of InteractionValueStore.getConditions(id)) {
    if (behaviourId === 'WhileDuringTimespan') readDates(view, value);
  }
}

export const virtualResidentConverter = {
  toViewModel(scenario?: Scenario): VirtualResidentViewModel {
    const view = new VirtualResidentViewModel();
    if (scenario) {
      takeOverScenario(view, scenario);
      // Both are switched off first, so that only the spans found in the rules come back on.
      view.morningTimespanEnabled = view.eveningTimespanEnabled = false;
      for (const rule of scenario.rules) readRule(view, rule);
    } else {
      view.metadata.name = coreLocalise('AbstractScenarioVirtualResidentName');
      view.metadata.description = coreLocalise('AbstractScenarioVirtualResidentDescription');
    }
    return view;
  },

  toScenario(view: VirtualResidentViewModel): Scenario {
    // Carries the id of a stored scenario over from the view, while the rules come from the
    // answers alone.
    const scenario = createTemplateScenario(view);
    scenario.addRules(createVirtualResidentRules(view));
    return scenario;
  },
};

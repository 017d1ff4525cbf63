/*
 * Puts a seeded home through its days under fake timers and checks what its rules, heating plans,
 * windows and shutters make of it. A test moves the home's clock with `drift`, or reports a state
 * or a button press, then advances the timers so that scheduled work gets its turn before anything
 * is read. `home` and `lamp` are shared and made anew before each test. Times are given in UTC,
 * while rules and plans go by the clock at home, two hours ahead in June and one in December.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { RuleDto, TriggerDto } from '../../src/records/ruleRecords.ts';
import { Schedule } from '../server/schedule.ts';
import { runAction } from './actions.ts';
import type { Home } from './home.ts';
import { removeDevice } from './inclusion.ts';
import { makeHome } from './seeds.ts';

const { TRIGGER_TYPE } = generalStatic;

let home: Home;
let lamp: string;

/**
 * Finds a device by its name and gives the link of its first capability. The third part of a link,
 * split at the slashes, is the id under which the capability's states are kept. An unknown name
 * throws here.
 */
const linkOf = (name: string) =>
  [...home.devices.values()].find(({ config }) => config.name === name)!.capabilities![0]!;
const isOn = () => home.capabilityStates.get(lamp.split('/')[2]!)!.onState!.value;
const constant = (value: unknown) => ({ type: 'Constant' as const, value });

/** A rule that switches the lamp on. */
function store(trigger: Partial<TriggerDto>, rule: Partial<RuleDto> = {}): void {
  // Clearing first leaves this rule as the only one that could switch the lamp. The rule id stays
  // `r`, and `followRules` lets a rule rest by its id for at least 100 ms, so a test has to let
  // time pass between two starts, even after a new `store`.
  const actions = [{ type: 'SetState', target: lamp, params: { onState: constant(true) } }];
  const triggers = [{ type: TRIGGER_TYPE.CUSTOM, ...trigger }];
  home.interactions.clear();
  home.interactions.set('set', { id: 'set', name: 'Set', rules: [{ id: 'r', triggers, actions, ...rule }] });
}

beforeEach(() => {
  // A Friday, five in the morning at home, an hour before the first times that the tests wait for.
  // The clock has to be faked before `makeHome`, which reads it while it furnishes the home.
  vi.useFakeTimers({ now: Date.parse('2026-06-05T03:00:00Z') });
  home = makeHome('lived', '1', new Schedule());
  lamp = linkOf('Floor lamp');
  home.report(lamp, { onState: false });
  // Vitest runs a function returned from here after the test, which gives the real clock back.
  return () => void vi.useRealTimers();
});

test('the app hears of a clock change at home', () => {
  const states = () => home.deviceStates.get(home.unitDevice.id)!;
  expect(states().currentUtcOffset!.value).toBe(120);
  // Ten seconds after summer time ends in central Europe: the offset goes from 120 minutes to 60.
  vi.setSystemTime('2026-10-25T01:00:10Z');
  home.drift();
  expect(states().currentUtcOffset!.value).toBe(60);
});

test('a time of day comes by on its days, as the clock at home shows it', async () => {
  // Friday is bit 4, which is 16, so 127 - 16 = 111 stands for the six other days.
  const friday = 1 << 4;
  const six = { startTime: '06:00:00', recurrenceInterval: 1 };
  store({ properties: { ...six, dayOfWeek: 127 - friday } });
  // 06:01 at home: six o'clock has just gone by, but on a Friday, which the mask leaves out.
  home.drift(Date.parse('2026-06-05T04:01:00Z'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(isOn()).toBe(false);

  store({ properties: { ...six, dayOfWeek: friday } });
  // The next Friday, up to one second before six at home. Ten seconds after six the rule has to
  // start.
  home.drift(Date.parse('2026-06-12T03:59:00Z'));
  home.drift(Date.parse('2026-06-12T03:59:59Z'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(isOn()).toBe(false);
  home.drift(Date.parse('2026-06-12T04:00:10Z'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(isOn()).toBe(true);
});

test('a state has to last, and to end before it counts again', async () => {
  const window = linkOf('Kitchen window');
  const properties = { stateProperty: 'isOpen', stateValue: true, delaySeconds: 60 };
  store({ source: window, subtype: 'StateMonitoringTrigger', properties });
  // Open for 50 of the 60 seconds, then closed. The next minute goes past the moment when the rule
  // would have started, so a wait that was not given up would show.
  home.report(window, { isOpen: true });
  await vi.advanceTimersByTimeAsync(50_000);
  home.report(window, { isOpen: false });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(isOn()).toBe(false);

  home.report(window, { isOpen: true });
  await vi.advanceTimersByTimeAsync(61_000);
  expect(isOn()).toBe(true);
  // The lamp goes off while the window stays open. Reporting `isOpen: true` again must not begin a
  // second wait, as the first stays noted until the state ends.
  home.report(lamp, { onState: false });
  home.report(window, { isOpen: true });
  await vi.advanceTimersByTimeAsync(61_000);
  expect(isOn()).toBe(false);
});

test('events are told apart by their type, and conditions by the date', async () => {
  const button = {
    type: TRIGGER_TYPE.EVENT,
    source: linkOf('Hall motion'),
    eventType: 'ButtonPressed',
    conditions: [
      {
        type: 'Equal',
        params: {
          leftOp: { type: 'GetEventProperty', params: { eventPropertyName: constant('index') } },
          rightOp: constant(2),
        },
      },
    ],
  };
  // Constraints are looked at when the rule is about to act, after its trigger has matched. It is
  // 5 June, so a range that ends on the 4th holds the rule back and one that ends on the 6th lets
  // it run.
  const until = (date: string) => ({
    constraints: [
      {
        type: 'Equal',
        params: {
          leftOp: {
            type: 'InBetween',
            params: {
              operand: { type: 'GetCurrentDateTime', params: {} },
              leftOp: constant('2026-06-01T00:00:00Z'),
              rightOp: constant(date),
            },
          },
          rightOp: constant(true),
        },
      },
    ],
  });
  const press = async (index: number) => {
    home.press('Hall motion', index);
    await vi.advanceTimersByTimeAsync(1000);
    return isOn();
  };
  store(button, until('2026-06-04T00:00:00.000Z'));
  expect(await press(2)).toBe(false);
  store(button, until('2026-06-06T00:00:00.000Z'));
  expect(await press(1)).toBe(false);
  // The same source and the same index, but as a change of state and not as `ButtonPressed`, so
  // the trigger has to ignore it.
  home.report(button.source, { index: 2 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(isOn()).toBe(false);
  expect(await press(2)).toBe(true);
});

test('a window is opened, and the radiator of its room removed before the heating goes down', async () => {
  // Work that was scheduled for the radiator comes due after it has gone. An error logged on the
  // way would be caught here.
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  home.report(linkOf('Kitchen window'), { isOpen: true });
  await vi.advanceTimersByTimeAsync(100);
  removeDevice(home, home.deviceNamed('Kitchen radiator').id);
  await vi.advanceTimersByTimeAsync(1000);
  expect(complaint).not.toHaveBeenCalled();
});

test('the heating plan changes the temperature at its times, on its days', async () => {
  const target = () =>
    home.capabilityStates.get(linkOf('Living room').split('/')[2]!)!.pointTemperature!.value;
  const at = async (time: string) => {
    home.drift(Date.parse(time));
    await vi.advanceTimersByTimeAsync(1000);
    return target();
  };
  // Friday at six, and when it gets cooler at ten; then Saturday, when it gets warm later.
  expect(await at('2026-06-05T04:01:00Z')).toBe(21);
  expect(await at('2026-06-05T20:01:00Z')).toBe(18);
  expect(await at('2026-06-06T04:01:00Z')).toBe(18);
  // 08:31 on Saturday. At 06:01 it was still 18, though Friday was warm by then, so the day of the
  // week counts as well as the time.
  expect(await at('2026-06-06T06:31:00Z')).toBe(21.5);
  // The computer slept until Monday, half past six.
  expect(await at('2026-06-08T04:30:00Z')).toBe(21);
});

test('a room that was set by hand goes by its plan again at the next time', async () => {
  // A set with a single mode proves that the room and its radiator agree. Only the radiator is set
  // by hand, and the room has to follow it.
  const modeAfter = async (change: () => unknown) => {
    change();
    await vi.advanceTimersByTimeAsync(1000);
    const modes = ['Living room', 'Radiator by the sofa'].map(
      (name) => home.capabilityStates.get(linkOf(name).split('/')[2]!)!.operationMode!.value,
    );
    return new Set(modes);
  };
  const params = { pointTemperature: constant(24) };
  const target = linkOf('Radiator by the sofa');
  expect(await modeAfter(() => runAction(home, { type: 'SetState', target, params }))).toEqual(
    new Set(['Manu']),
  );
  expect(await modeAfter(() => home.drift(Date.parse('2026-06-05T04:01:00Z')))).toEqual(new Set(['Auto']));
});

test('a heating system that was set by hand is still so the next morning', async () => {
  const target = linkOf('Heating system');
  const states = home.capabilityStates.get(target.split('/')[2]!)!;
  runAction(home, { type: 'SetState', target, params: { pointTemperature: constant(24) } });
  await vi.advanceTimersByTimeAsync(1000);
  // A whole day later, so Friday's times in the plans have come by without taking the system out
  // of `Manu`.
  home.drift(Date.parse('2026-06-06T03:00:00Z'));
  await vi.advanceTimersByTimeAsync(1000);
  expect([states.operationMode!.value, states.pointTemperature!.value]).toEqual(['Manu', 24]);
});

test('a room stays cool until its last window is closed, and is then as warm as its heating plan wants it', async () => {
  const targets: unknown[] = [];
  // Two windows of one room overlap. Closing the first at 06:40 leaves the target at 6, as the
  // other is still open; closing that one at 06:45 brings back the 20 degrees that the plan has
  // for this time.
  for (const [time, window, isOpen] of [
    ['2026-06-05T04:20:00Z', 'Bedroom window', true],
    ['2026-06-05T04:25:00Z', "Mia's window", true],
    ['2026-06-05T04:40:00Z', 'Bedroom window', false],
    ['2026-06-05T04:45:00Z', "Mia's window", false],
  ] as const) {
    home.drift(Date.parse(time));
    await vi.advanceTimersByTimeAsync(1000);
    home.report(linkOf(window), { isOpen });
    await vi.advanceTimersByTimeAsync(1000);
    targets.push(home.capabilityStates.get(linkOf('Bedroom').split('/')[2]!)!.pointTemperature!.value);
  }
  expect(targets).toEqual([6, 6, 6, 20]);
});

test('a home that begins with an open door does not heat the garden', async () => {
  vi.setSystemTime('2026-12-16T06:05:00Z');
  // Made anew, since the home from `beforeEach` began in June. Nobody reports the door afterwards:
  // `makeHome` itself has to let the heating know that it is open.
  home = makeHome('lived', '1', new Schedule());
  expect(home.capabilityStates.get(linkOf('Terrace door').split('/')[2]!)!.isOpen!.value).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(home.capabilityStates.get(linkOf('Living room').split('/')[2]!)!.pointTemperature!.value).toBe(6);
});

// Each row has the time, then the target of the living room and that of the bedroom. No timer is
// advanced, so a new home must have the right targets from the start.
test.each([
  ['2026-12-16T06:45:00Z', 21, 18],
  ['2026-06-05T04:45:00Z', 21, 20],
  ['2026-06-05T19:15:00Z', 21.5, 19.5],
  ['2026-06-06T05:45:00Z', 18, 18],
])('at %s the rooms are as warm as their heating plans want it', (time, living, bedroom) => {
  vi.setSystemTime(time);
  const fresh = makeHome('lived', '1', new Schedule());
  const targets = ['Living room', 'Radiator by the sofa', 'Bedroom'].map((name) => {
    const [link] = fresh.deviceNamed(name).capabilities!;
    return fresh.capabilityStates.get(link!.split('/')[2]!)!.pointTemperature!.value;
  });
  expect(targets).toEqual([living, living, bedroom]);
});

test('shutters and detectors follow the sun, in a home that begins and in one that goes on', async () => {
  const look = (at: Home) => {
    const valueOf = (name: string, index: number, state: string) => {
      const id = at.deviceNamed(name).capabilities![index]!.split('/')[2]!;
      return Number(at.capabilityStates.get(id)![state]!.value);
    };
    // The second capability of a motion detector holds its luminance. By day the garden is
    // brighter than the hall; in the dark neither is above 0.
    const [garden, hall] = ['Garden motion', 'Hall motion'].map((name) => valueOf(name, 1, 'luminance'));
    return [valueOf('Terrace shutter', 0, 'shutterLevel'), garden! > hall!, hall! > 0];
  };
  for (const [time, ...expected] of [
    ['2026-06-05T18:00:00Z', 100, true, true],
    ['2026-06-05T21:30:00Z', 0, false, false],
    ['2026-12-16T06:00:00Z', 0, false, false],
    ['2026-12-16T12:00:00Z', 100, true, true],
    ['2026-12-16T17:00:00Z', 0, false, false],
  ] as const) {
    vi.setSystemTime(time);
    home.drift();
    await vi.advanceTimersByTimeAsync(1000);
    // The time stands on both sides so that a failure names its row. The older home gets there by
    // `drift`, the new one below has to begin in the same state.
    expect([time, ...look(home)]).toEqual([time, ...expected]);
    expect(look(makeHome('lived', '1', new Schedule()))).toEqual(expected);
  }
});

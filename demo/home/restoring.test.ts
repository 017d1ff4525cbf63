/*
 * Checks what survives when a new unit takes the place of a former one: triggers that find their
 * capabilities, heating that follows its times and the windows, and the tags of the app's own
 * states. Homes are made from named seeds, the former is restored into the new one, and faked time
 * then drives them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Schedule } from '../server/schedule.ts';
import { idOfLink } from './home.ts';
import { restoreHome } from './restoring.ts';
import { makeHome } from './seeds.ts';

beforeEach(() => {
  // The time is fixed before a home is made, because seeds and schedules read the clock. Vitest
  // runs the returned function after each test.
  vi.useFakeTimers({ now: Date.parse('2026-06-05T03:00:00Z') });
  return () => void vi.useRealTimers();
});

test.each([
  ['lived', 'empty'],
  ['lived', 'emptyVirtual'],
  ['classic30', 'empty'],
  ['classic21', 'empty'],
  ['classic21', 'emptyVirtual'],
  ['classic21', 'emptyClassic'],
  ['classic30', 'emptyClassic21'],
])('the rules of the home "%s" go on when the unit of "%s" takes its place', async (seed, next) => {
  const home = makeHome(next, 'new', new Schedule());
  restoreHome(home, makeHome(seed, 'former', new Schedule()));
  const triggers = [...home.interactions.values()].flatMap(({ rules }) =>
    rules.flatMap((rule) => rule.triggers ?? []),
  );
  const isKnown = ({ source = '' }) => home.capabilities.has(idOfLink(source));
  expect(triggers.filter((trigger) => !isKnown(trigger))).toEqual([]);
  expect(home.unitDevice.capabilities!.every((source) => isKnown({ source }))).toBe(true);
  // Compared both ways: no capability lacks states, and no states remain of a capability that is
  // gone.
  expect([...home.capabilityStates.keys()].toSorted()).toEqual([...home.capabilities.keys()].toSorted());

  const targetIn = async (room: string) => {
    // Changes may be scheduled rather than immediate, so a second has to pass before the value is
    // read.
    await vi.advanceTimersByTimeAsync(1000);
    const [setpoint] = home.deviceNamed(room).capabilities!;
    return home.capabilityStates.get(idOfLink(setpoint!))!.pointTemperature!.value;
  };
  // By 04:01 UTC the room must have its warmer target, by 20:01 the lower one.
  home.drift(Date.parse('2026-06-05T04:01:00Z'));
  expect(await targetIn('Living room')).toBe(21);
  home.drift(Date.parse('2026-06-05T20:01:00Z'));
  expect(await targetIn('Living room')).toBe(18);

  // The open window lowers the target to 6. Closing it must bring back the 20 set by hand, so that
  // value has to be remembered meanwhile.
  home.operate('Kitchen', { pointTemperature: 20 });
  home.operate('Kitchen window', { isOpen: true });
  expect(await targetIn('Kitchen')).toBe(6);
  home.operate('Kitchen window', { isOpen: false });
  expect(await targetIn('Kitchen')).toBe(20);
});

test('after a move the app knows its own states again, and only the use of devices is open', () => {
  const former = makeHome('classic30', 'former', new Schedule());
  const lamp = [...former.devices.values()].find(({ tags }) => tags?.type)!;
  // Installed again under its own id, the device now has both a use and a state of the app among
  // its tags.
  former.install({ ...lamp, tags: { ...lamp.tags, internalStateId: 'Vacation' } });
  const home = makeHome('empty', 'new', new Schedule());
  restoreHome(home, former);
  // The use is gone and has to be chosen again; the app's state stays.
  expect(home.devices.get(lamp.id)!.tags).toEqual({ internalStateId: 'Vacation' });

  const justMoved = [...makeHome('migrated', 'new', new Schedule()).devices.values()];
  // The order counts here as well, and a third such state would fail.
  expect(justMoved.flatMap(({ tags }) => tags?.internalStateId ?? [])).toEqual(['HomeAway', 'Vacation']);
});

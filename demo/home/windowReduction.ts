import { actions } from './actions.ts';
import { setpointOf } from './climateControl.ts';
import { findIn, type Home, idOfLink, type ThingEvent } from './home.ts';

interface Reduction {
  /** What the room was set to before a window opened. */
  before: unknown;
  isEndedByRule: boolean;
}

/** By the id of the room's set point. */
const reductions = new WeakMap<Home, Map<string, Reduction>>();

const reductionsIn = (home: Home): Map<string, Reduction> => {
  const all = reductions.get(home) ?? new Map<string, Reduction>();
  reductions.set(home, all);
  return all;
};

const set = (home: Home, capabilityId: string, pointTemperature: unknown): void =>
  void home.schedule.after(300, () => home.report(`/capability/${capabilityId}`, { pointTemperature }));

actions.OnWindowReduction = (home, target, { value }) => {
  const all = reductionsIn(home);
  const id = setpointOf(home, target);
  const { pointTemperature } = findIn(home.capabilityStates, id, 'capability');
  const { minTemperature } = findIn(home.capabilities, id, 'capability').config;
  // Rules for a room climate switch it on and off. Those for thermostats, as a classic unit has them, give no value.
  if (!all.has(id)) all.set(id, { before: pointTemperature?.value, isEndedByRule: value !== undefined });
  set(home, id, minTemperature);
  return {};
};

actions.OffWindowReduction = (home, target) => {
  const all = reductionsIn(home);
  const id = setpointOf(home, target);
  const reduction = all.get(id);
  if (reduction) set(home, id, reduction.before);
  all.delete(id);
  return {};
};

/** Thermostats end the reduction themselves, when the last window of the room is closed. */
export function followWindows(home: Home): void {
  const deviceAt = (link: string) =>
    home.devices.get(idOfLink(home.capabilities.get(idOfLink(link))?.device ?? ''));
  const isOpenIn = (room: string) =>
    [...home.capabilityStates].some(([id, { isOpen }]) => isOpen?.value && deviceAt(id)?.location === room);

  home.onEvent(({ source, properties }: ThingEvent) => {
    const room = deviceAt(source)?.location;
    if (properties.isOpen !== false || !room || isOpenIn(room)) return;
    for (const [id, { isEndedByRule }] of [...reductionsIn(home)]) {
      if (!isEndedByRule && deviceAt(id)?.location === room)
        actions.OffWindowReduction!(home, id, {}, { type: '', target: '' }, true);
    }
  });
}

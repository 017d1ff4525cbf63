import { actions } from './actions.ts';
import { setpointOf } from './climateControl.ts';
import { findIn, type Home, idOfLink, type ThingEvent } from './home.ts';

interface Reduction {
  /** What the room is set to when the window is closed again. */
  target: unknown;
  isEndedByRule: boolean;
}

/** By the id of the room's set point. */
const reductions = new WeakMap<Home, Map<string, Reduction>>();

const reductionsIn = (home: Home): Map<string, Reduction> => {
  const all = reductions.get(home) ?? new Map<string, Reduction>();
  reductions.set(home, all);
  return all;
};

const minimumOf = (home: Home, id: string) => home.capabilities.get(id)?.config.minTemperature;

const set = (home: Home, capabilityId: string, pointTemperature: unknown): void =>
  void home.schedule.after(300, () => home.report(`/capability/${capabilityId}`, { pointTemperature }));

actions.OnWindowReduction = (home, target, { value }) => {
  const all = reductionsIn(home);
  const id = setpointOf(home, target);
  const { pointTemperature } = findIn(home.capabilityStates, id, 'capability');
  // Rules for a room climate switch it on and off. Those for thermostats, as a classic unit has them, give no value.
  if (!all.has(id)) all.set(id, { target: pointTemperature?.value, isEndedByRule: value !== undefined });
  set(home, id, minimumOf(home, id));
  return {};
};

actions.OffWindowReduction = (home, target) => {
  const all = reductionsIn(home);
  const id = setpointOf(home, target);
  const reduction = all.get(id);
  if (reduction) set(home, id, reduction.target);
  all.delete(id);
  return {};
};

/** Thermostats end the reduction themselves, when the last window of the room is closed. */
export function followWindows(home: Home): void {
  const deviceAt = (link: string) =>
    home.devices.get(idOfLink(home.capabilities.get(idOfLink(link))?.device ?? ''));
  const isOpenIn = (room: string) =>
    [...home.capabilityStates].some(([id, { isOpen }]) => isOpen?.value && deviceAt(id)?.location === room);

  // The heating plan goes on meanwhile.
  home.onEvent(({ source, properties: { pointTemperature } }) => {
    const reduction = reductionsIn(home).get(idOfLink(source));
    if (reduction && pointTemperature !== undefined && pointTemperature !== minimumOf(home, idOfLink(source)))
      reduction.target = pointTemperature;
  });
  home.onEvent(({ source, properties }: ThingEvent) => {
    const room = deviceAt(source)?.location;
    if (properties.isOpen !== false || !room || isOpenIn(room)) return;
    for (const [id, { isEndedByRule }] of [...reductionsIn(home)]) {
      if (!isEndedByRule && deviceAt(id)?.location === room)
        actions.OffWindowReduction!(home, id, {}, { type: '', target: '' }, true);
    }
  });
}

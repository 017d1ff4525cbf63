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

const set = (home: Home, capabilityId: string, pointTemperature: unknown): void =>
  void home.schedule.after(300, () => home.report(`/capability/${capabilityId}`, { pointTemperature }));

const { SetState } = actions;
/** What is set meanwhile holds when the window is closed. A heating plan waits until then, somebody at home doesn't. */
actions.SetState = (home, id, values, action, byRule) => {
  const target = values.pointTemperature ?? values.setpointTemperature;
  const reduction = target === undefined ? undefined : reductionsIn(home).get(setpointOf(home, id));
  if (reduction) reduction.target = target;
  return reduction && byRule ? {} : SetState!(home, id, values, action, byRule);
};

actions.OnWindowReduction = (home, target, { value }) => {
  const all = reductionsIn(home);
  const id = setpointOf(home, target);
  const { pointTemperature } = findIn(home.capabilityStates, id, 'capability');
  // Rules for a room climate switch it on and off. Those for thermostats, as a classic unit has them, give no value.
  if (!all.has(id)) all.set(id, { target: pointTemperature?.value, isEndedByRule: value !== undefined });
  set(home, id, home.capabilities.get(id)?.config.minTemperature);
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

  home.onEvent(({ source, properties }: ThingEvent) => {
    const room = deviceAt(source)?.location;
    if (properties.isOpen !== false || !room || isOpenIn(room)) return;
    for (const [id, { isEndedByRule }] of [...reductionsIn(home)]) {
      if (!isEndedByRule && deviceAt(id)?.location === room)
        actions.OffWindowReduction!(home, id, {}, { type: '', target: '' }, true);
    }
  });
}

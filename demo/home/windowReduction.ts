import { generalStatic } from '../../src/config/generalStatic.ts';
import { actions } from './actions.ts';
import { setpointOf } from './climateControl.ts';
import { findIn, type Home, idOfLink, type ThingEvent } from './home.ts';

/** What rooms were set to before a window opened, by the id of their set point. */
const reduced = new WeakMap<Home, Map<string, unknown>>();

const reducedIn = (home: Home): Map<string, unknown> => {
  const before = reduced.get(home) ?? new Map<string, unknown>();
  reduced.set(home, before);
  return before;
};

const set = (home: Home, capabilityId: string, pointTemperature: unknown): void =>
  void home.schedule.after(300, () => home.report(`/capability/${capabilityId}`, { pointTemperature }));

actions.OnWindowReduction = (home, target) => {
  const before = reducedIn(home);
  const id = setpointOf(home, target);
  const { pointTemperature } = findIn(home.capabilityStates, id, 'capability');
  const { minTemperature } = findIn(home.capabilities, id, 'capability').config;
  if (!before.has(id)) before.set(id, pointTemperature?.value);
  set(home, id, minTemperature);
  return {};
};

actions.OffWindowReduction = (home, target) => {
  const before = reducedIn(home);
  const id = setpointOf(home, target);
  if (before.has(id)) set(home, id, before.get(id));
  before.delete(id);
  return {};
};

/** A classic unit ends the reduction itself, when the last window of the room is closed. */
export function followWindows(home: Home): void {
  if (home.unit.type !== generalStatic.SHC_CLASSIC) return;
  const deviceAt = (link: string) =>
    home.devices.get(idOfLink(home.capabilities.get(idOfLink(link))?.device ?? ''));
  const isOpenIn = (room: string) =>
    [...home.capabilityStates].some(([id, { isOpen }]) => isOpen?.value && deviceAt(id)?.location === room);

  home.onEvent(({ source, properties }: ThingEvent) => {
    const room = deviceAt(source)?.location;
    if (properties.isOpen !== false || !room || isOpenIn(room)) return;
    for (const id of [...reducedIn(home).keys()]) {
      if (deviceAt(id)?.location === room)
        actions.OffWindowReduction!(home, id, {}, { type: '', target: '' }, true);
    }
  });
}

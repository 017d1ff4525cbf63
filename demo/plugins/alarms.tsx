import type { ReactNode } from 'react';
import type { Device } from '../../src/records/records.ts';
import { core, shared } from './parts/host.ts';

/** By the type of the detector: the state that raises the alarm, and the tag of what it says. */
const alarms = Object.entries({
  SmokeDetector: { state: 'isSmokeAlarm', tag: 'Smoke' },
  WLS: { state: 'isWet', tag: 'Water' },
});

/** Its room; a detector that stands in none is found by its name. */
function placeOf({ location, config }: Device): string {
  const { getFirstIdFromLocationPathArray, getLocationById } = shared.sharedLocations();
  return getLocationById(getFirstIdFromLocationPathArray(location))?.config.name || config.name!;
}

/** One that has fallen silent since has not given the all-clear. */
function placesInAlarm(type: string, state: string): Set<string> {
  const { getCapabilityStateByDeviceId } = shared.sharedCapabilities();
  const isRaised = ({ id }: Device) => getCapabilityStateByDeviceId(id, state)?.stateEntity[state]?.value;
  const raised = shared.sharedDeviceOperations().getDevicesByTypes([type]).filter(isRaised);
  return new Set(raised.map(placeOf));
}

/** Where there is smoke or water, for as long as a detector reports it; else what the app says. */
export function AlarmSummary({ children }: { children?: ReactNode }) {
  const lines = alarms.flatMap(([type, { state, tag }]) => {
    const places = [...placesInAlarm(type, state)];
    return places.length ? [`${core.localize(tag)} ${places.join(', ')}`] : [];
  });
  if (!lines.length) return children;
  return lines.map((line) => (
    <div key={line} className="category_line danger">
      {line}
    </div>
  ));
}

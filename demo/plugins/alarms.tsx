import type { ReactNode } from 'react';
import type { Device } from '../../src/records/records.ts';
import { core, shared } from './parts/host.ts';

/** By the type of the detector: the state that raises the alarm, and the tag of what it says. */
const alarms: Record<string, { name: string; tag: string }> = {
  SmokeDetector: { name: 'isSmokeAlarm', tag: 'Smoke' },
  WLS: { name: 'isWet', tag: 'Water' },
};

/** Its room; a detector that stands in none is found by its name. */
function placeOf({ location, config }: Device): string {
  const { getFirstIdFromLocationPathArray, getLocationById } = shared.sharedLocations();
  return getLocationById(getFirstIdFromLocationPathArray(location))?.config.name || config.name!;
}

/** One that has fallen silent since has not given the all-clear. Asked at each event of the home, so nothing is copied. */
function isRaised({ id, type }: Device): boolean {
  const { name } = alarms[type]!;
  const entries = shared.sharedCapabilities().getDeviceCapabilityStateArray(id);
  return entries.some(({ state }) => state.some(({ stateEntity }) => stateEntity[name]?.value));
}

/** Where there is smoke or water, for as long as a detector reports it; else what the app says. */
export function AlarmSummary({ children }: { children?: ReactNode }) {
  const raised = shared.sharedDeviceOperations().getDevicesByTypes(Object.keys(alarms)).filter(isRaised);
  const lines = Object.entries(alarms).flatMap(([type, { tag }]) => {
    const places = new Set(raised.filter((device) => device.type === type).map(placeOf));
    return places.size ? [`${core.localize(tag)} ${[...places].join(', ')}`] : [];
  });
  if (!lines.length) return children;
  return lines.map((line) => (
    <div key={line} className="category_line danger">
      {line}
    </div>
  ));
}

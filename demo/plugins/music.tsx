import type { Device } from '../../src/records/records.ts';
import { components, core } from './parts/host.ts';

interface CategoryProps {
  category: { localization: Record<string, Record<string, string>> };
  deviceCount?: number;
  devices?: Device[];
  lastActivityData?: { lastActivity: number; locationName: string; status: string };
}

/** What plays, in the words of somebody who listens. */
export function MusicSummary({ lastActivityData }: CategoryProps) {
  const { lastActivity, locationName, status } = lastActivityData ?? {};
  // No speaker has told anything yet: the status would be a guess.
  if (lastActivity === 0) return <small>{core.localize('categoryStatusStillLoadingTag')}…</small>;
  return (
    <small>
      {status} {locationName && `· ${locationName}`}
    </small>
  );
}

/** The speakers, one below the other, whatever the width of the window. */
export function MusicDisplay({ devices = [] }: CategoryProps) {
  const { DeviceSummary: Tile } = components;
  return (
    <section>
      {devices.map((device) => (
        <Tile key={device.id} device={device} extendedViewTag="False" />
      ))}
    </section>
  );
}

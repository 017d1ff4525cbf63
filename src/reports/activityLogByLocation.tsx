import { staticConfig } from '../config/staticConfig.ts';
import { getShcConfig } from '../data/domain/shcDeviceHelpers.ts';
import type { Location } from '../records/records.ts';
import { ReportsEmptyState } from './reportsEmptyState.tsx';
import { hasReports, RoomReportsPanel } from './roomReportsPanel.tsx';

interface ActivityLogByLocationProps {
  rooms: Location[];
  /** Of rooms that were touched; all others are closed. */
  openStates: { categoryId: string; shouldCategoryCollapsed: boolean }[];
}

/** The rooms with what their devices have reported, at last those in none. */
export function ActivityLogByLocation({ rooms, openStates }: ActivityLogByLocationProps) {
  const shown = getShcConfig()?.activityLogEnabled === false ? [] : [...rooms, undefined].filter(hasReports);
  if (shown.length === 0) {
    return <ReportsEmptyState type={staticConfig.generalStatic.reportTypes[1]!} />;
  }
  return shown.map((room) => {
    // The list of devices keeps its rooms in the same store, where the flag stands for closed ones.
    const id = `reports/${room?.id ?? 'noRoom'}`;
    const isOpen = openStates.find(({ categoryId }) => categoryId === id)?.shouldCategoryCollapsed ?? false;
    return <RoomReportsPanel key={id} id={id} room={room} isOpen={isOpen} />;
  });
}

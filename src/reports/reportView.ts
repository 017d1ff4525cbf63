import { isEqual } from 'es-toolkit';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { Selection } from './graph/reportOverlays.ts';

/** What a report page shows. Its parts write their own down when they go. */
export interface ReportView {
  selection?: Selection;
  kind?: string;
  chosenPeriod?: { kind: string; period: string };
  /** With all curves, the base report first. Without bounds it is the present period, whichever that is then. */
  chart?: {
    kind: string;
    period: string;
    chosen?: { start: number; end: number };
    selections: Selection[];
  };
}

/** By device. */
const views = new Map<string, ReportView>();
onDeInitialize(() => views.clear());

/** On the way back, the page shows what it showed before. Opened by a link, it begins anew. */
export const formerView = (deviceId: string): ReportView | undefined =>
  NavigationHistoryCache.getHistoryObj().location.action === 'POP' ? views.get(deviceId) : undefined;

export function viewOf(deviceId: string, selection: Selection | undefined): ReportView {
  const former = formerView(deviceId);
  const view = former && isEqual(former.selection, selection) ? former : { selection };
  views.set(deviceId, view);
  return view;
}

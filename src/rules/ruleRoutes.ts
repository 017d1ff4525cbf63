import { asSegment } from '../text/linkHelpers.ts';

// The ids of stored rules come from every app that writes rules.

export const summaryRoute = (id: string): string => `/scenarioSummaryView/${asSegment(id)}`;

/** Of a rule that a wizard has made. */
export const wizardSummaryRoute = (templateId: string, id: string): string =>
  `/summaryViewAbstractScenario/${templateId}/${asSegment(id)}`;

/** In place of the central unit's reason: it was never asked. */
export const incomplete = 'Incomplete';

/** The same: it was not reached. */
export const unanswered = 'Unanswered';

/** Tells how a save went: "valid", "error", "timeout". */
export const outcomeRoute = (status: string, id: string, reason = ''): string =>
  `/positiveFeedback/${status}/${asSegment(id)}${reason && `/${encodeURIComponent(reason)}`}`;

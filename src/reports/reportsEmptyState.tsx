import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemMain } from '../ui/lists/listItems.tsx';

const [insights, facts, combined] = staticConfig.generalStatic.reportTypes;
const texts: Record<string, TextTag> = {
  [insights!]: 'ReportsInsightsEmptyStateText',
  [facts!]: 'ReportsFactsEmptyStateText',
  [combined!]: 'ReportsCombinedEmptyStateText',
};

/** Stands for a content of the reports screen that has nothing to show. */
export function ReportsEmptyState({ type }: { type: string }) {
  return texts[type] ? <ListItemMain title={coreLocalise(texts[type])} /> : null;
}

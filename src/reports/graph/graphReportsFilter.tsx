/*
 * Shows a report's periods as an overlay of choices, with the current one marked as active, and
 * hands the chosen period to its caller.
 */
import type { ReportPeriod } from '../../records/reportRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChoiceOverlay } from '../choiceOverlay.tsx';

export interface GraphReportsFilterProps {
  filterDatelist: ReportPeriod[];
  selectedDate: string;
  onCloseHandler: () => void;
  onFilterDateSelectedHandler: (period: string) => void;
}

/** The periods that a report offers. */
export function GraphReportsFilter({
  filterDatelist,
  selectedDate,
  onCloseHandler,
  onFilterDateSelectedHandler,
}: GraphReportsFilterProps) {
  // With a single period there is nothing to choose, so no overlay appears, and neither handler is
  // called.
  if (filterDatelist.length === 1) return null;
  return (
    <ChoiceOverlay
      title={coreLocalise('ShowingText')}
      choices={filterDatelist.map((period) => ({
        id: period,
        label: coreLocalise(period),
        active: period === selectedDate,
        onChoose: () => onFilterDateSelectedHandler(period),
      }))}
      onClose={onCloseHandler}
    />
  );
}

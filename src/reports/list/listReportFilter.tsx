/*
 * Offers the days to which a list report can be narrowed, as an overlay of choices. The entry for
 * the last 30 days comes first, then the given dates without duplicates, in their given order. A
 * choice passes its number to `onFiltered`, and the one that equals `selectedDate` is active.
 * Without `dates` nothing is drawn.
 */
import { uniq } from 'es-toolkit';
import { currentFormats } from '../../data/domain/shcTimeHelpers.ts';
import { day as aDay, dayjs } from '../../data/domain/time.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChoiceOverlay } from '../choiceOverlay.tsx';
import { getStartDate } from '../reportPeriods.ts';

export interface ListReportFilterProps {
  /** Beginnings of the home's days, as if its clock showed UTC. */
  dates?: number[];
  selectedDate: number;
  onFiltered: (choice: { day: number }) => void;
  /** Stands for the last 30 days. */
  last30Days: number;
  onClosed: () => void;
}

function nameOf(day: number): string {
  const age = getStartDate('24hour') - day;
  if (age === 0) return coreLocalise('TodayText');
  // Both are midnights of the home's calendar written as UTC, so yesterday is exactly 24 hours
  // back, even over a clock change.
  if (age === aDay) return coreLocalise('YesterdayText');
  return dayjs.utc(day).locale(languageService.getCurrentLanguage()).format(currentFormats().day);
}

/** The days to choose from. */
export function ListReportFilter({
  dates,
  selectedDate,
  onFiltered,
  last30Days,
  onClosed,
}: ListReportFilterProps) {
  if (!dates) return null;
  // The day itself is the id, so a date given twice would yield two choices with one id.
  const choice = (day: number, label: string) => ({
    id: day,
    label,
    active: day === selectedDate,
    onChoose: () => onFiltered({ day }),
  });
  return (
    <ChoiceOverlay
      title={coreLocalise('ShowingText')}
      choices={[
        choice(last30Days, coreLocalise('Last30DaysTag')),
        ...uniq(dates).map((day) => choice(day, nameOf(day))),
      ]}
      onClose={onClosed}
    />
  );
}

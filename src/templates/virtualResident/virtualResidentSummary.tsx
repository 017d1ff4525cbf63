/*
 * Shows the finished settings to read only: the dates if they are used, a chart of the times of
 * day with a line for each span, and the lamps. It takes everything from the view model and
 * changes nothing. Lamps are drawn by the row that the editing view uses too, here without its
 * delete button.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { currentFormats } from '../../data/domain/shcTimeHelpers.ts';
import { ReportChart } from '../../reports/chart/reportChart.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { getTimeAndHour } from '../hoursOfDay.ts';
import { DatesOver } from './datesOver.tsx';
import { getPreviewOptions } from './virtualResidentChart.ts';
import { VirtualResidentLightRow } from './virtualResidentLightRow.tsx';
import type { VirtualResidentViewModel } from './virtualResidentViewModel.ts';

/**
 * Expects two values, in the order of the placeholders. They are passed as functions because
 * replace gives signs such as $& a special meaning in a plain string. Only the first {0} and the
 * first {1} are filled.
 */
const fill = (tag: TextTag, [from, to]: string[]): string =>
  coreLocalise(tag)
    .replace('{0}', () => from!)
    .replace('{1}', () => to!);

export function VirtualResidentSummary({ viewModel }: { viewModel: VirtualResidentViewModel }) {
  const { datesEnabled, startDate, endDate, morningTimespan, eveningTimespan, lights } = viewModel;
  // A span can be empty, and then has no bounds to put into the text. The chart gets the same
  // filtered list, so it matches the lines below it.
  const spans = [morningTimespan, eveningTimespan].filter(({ length }) => length > 0);
  // The format is asked for at each render, so the days follow the one in use at the time.
  const days = [startDate, endDate].map((date) => date.format(currentFormats().date));
  return (
    <>
      {datesEnabled && (
        <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResident_Dates')}>
          <ListItemMain>{fill('AbstractScenarioVirtualResident_SummaryDatesInfo', days)}</ListItemMain>
          {viewModel.areDatesOver && <DatesOver />}
        </SectionHeaderWithContent>
      )}
      <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResident_TimespanOverview')}>
        <ReportChart options={getPreviewOptions(spans)} />
        {spans.map((span) => {
          const times = span.map(({ value }) => getTimeAndHour(value));
          return (
            <ListItemMain key={times.join()}>
              {fill('AbstractScenarioVirtualResident_SummaryTimespanInfo', times)}
            </ListItemMain>
          );
        })}
      </SectionHeaderWithContent>
      {lights.length > 0 && (
        <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResident_Lights')}>
          {lights.map((light) => (
            <VirtualResidentLightRow key={light.id} light={light} />
          ))}
        </SectionHeaderWithContent>
      )}
    </>
  );
}

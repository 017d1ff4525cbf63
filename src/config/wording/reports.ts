import type { Texts } from './texts.ts';

/** Reports, meters, insights and camera pictures. */
export const reportTexts = {
  TariffNightTag: ['Night', 'Nacht'],
  TariffDayTag: ['Day', 'Tag'],
  TariffEveningTag: ['Evening', 'Abend'],
  AllCameras: ['All cameras', 'Alle Kameras'],

  SvgAlt_ReportList: ['List', 'Liste'],
  SvgAlt_ReportLine: ['Curve', 'Kurve'],
  SvgAlt_ReportBar: ['Columns', 'Säulen'],
  ChartStripTag: ['Moment', 'Zeitpunkt'],
  ReportTypeTitleTag: ['Show as', 'Anzeigen als'],

  '1hour': ['1 hour', '1 Stunde'],
  '4hour': ['4 hours', '4 Stunden'],
  '24hour': ['Day', 'Tag'],
  week: ['Week', 'Woche'],
  month: ['Month', 'Monat'],
  year: ['Year', 'Jahr'],
  decade: ['10 years', '10 Jahre'],
  PreviousButtonTag: ['Earlier', 'Früher'],
  NextButtonTag: ['Later', 'Später'],
  ReportFailedTag: ['The report could not be loaded', 'Der Bericht konnte nicht geladen werden'],
  ReportPartlyFailedTag: ['Not everything could be loaded', 'Es konnte nicht alles geladen werden'],
  ReportsDetailTitle: ['History', 'Verlauf'],
  ReportsOverlayReportsTitle: ['Show with it', 'Dazu anzeigen'],
  ReportsBaseReportTitle: ['Report', 'Bericht'],
  ChooseReport: ['Choose a report', 'Bericht wählen'],
  ShowingText: ['Period', 'Zeitraum'],
  Last30DaysTag: ['Last 30 days', 'Letzte 30 Tage'],

  CompareButtonTag: ['Compare', 'Vergleichen'],
  ReportsComparisonTitle: ['Comparison', 'Vergleich'],
  ComparePeriod1: ['First period', 'Erster Zeitraum'],
  ComparePeriod2: ['Second period', 'Zweiter Zeitraum'],

  ReportsInsightsTabTag: ['Insights', 'Einblicke'],
  ReportsFactsTabTag: ['History', 'Verlauf'],
  ReportsCombinedTabTag: ['Both', 'Beides'],
  ReportsInsightsEmptyStateText: ['No insights yet', 'Noch keine Einblicke'],
  ReportsFactsEmptyStateText: ['No history yet', 'Noch kein Verlauf'],
  ReportsCombinedEmptyStateText: ['Nothing here yet', 'Hier ist noch nichts'],
  NotEnoughInsightDataYet: ['This insight is still gathering data', 'Dieser Einblick sammelt noch Daten'],
  ReportsInsightDetailTitle: ['Insight', 'Einblick'],
  ReportsInsightDeviceTitle: ['Devices', 'Geräte'],
} satisfies Texts;

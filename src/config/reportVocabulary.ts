/** Contents, kinds and limits of the reports. */
export const reportVocabulary = {
  /** Insights, facts, and both together: what the reports page may find nothing of. */
  reportTypes: ['insights', 'facts', 'combined'],
  /** Kind of report → its icon. */
  SystemReports: {
    list: 'GR_Icons_System_report_list',
    event: 'GR_Icons_System_report_line',
    area: 'GR_Icons_System_report_line',
    column: 'GR_Icons_System_report_bar',
  },
  /** Tags of the names of a meter's tariffs 0, 1 and 2. */
  tariffTypeTitle: ['TariffNightTag', 'TariffDayTag', 'TariffEveningTag'] as const,

  /** A page of readings that is shorter than asked for is the last. */
  MAX_PAGE_SIZE: 500,
  MAX_PAGE_SIZE_FOR_UTILITY: 500,
  /** Days that short periods can go back. */
  MAX_REPORT_INTERVAL: 30,
};

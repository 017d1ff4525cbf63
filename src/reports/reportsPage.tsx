/*
 * Gathers slices of four stores into one component state and hands them to the tabs, with the
 * activity log as the tabs' child. The constructor first asks for fresh insight subscriptions,
 * then connects the stores; each selector returns just the fields the page needs, under the names
 * the state uses. Rendering has no logic of its own beyond turning two flags into pending and
 * failed.
 */
import { sortLocations } from '../data/domain/locationHelpers.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import type { InsightSubscription } from '../data/transport/dataOperations.ts';
import type { InsightRecord } from '../records/insightRecord.ts';
import type { Location } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { ActivityLogByLocation } from './activityLogByLocation.tsx';
import { ReportsTabs } from './reportsTabs.tsx';

interface ReportsPageState {
  language: string;
  rooms: Location[];
  /**
   * Passed on unchanged as the open states of the rooms in the activity log.
   */
  categoryStatues: { categoryId: string; shouldCategoryCollapsed: boolean }[];
  subscriptions: InsightSubscription[];
  results: any[];
  loading: boolean;
  available: boolean;
  plugins: InsightRecord[];
}

/** What the home has done: insights, and the latest of every device, room by room. */
export class ReportsPage extends StoreConnectedPage<{}, ReportsPageState> {
  constructor(props: {}) {
    super(props);
    // At each visit: no event tells of new insights.
    systemActions.updateInsightSubscriptions();
    this.connect('application', ({ language }) => ({ language }));
    // Object.values builds a new array, so sorting cannot reorder anything inside the store.
    this.connect('locations', ({ locations }) => ({ rooms: sortLocations(Object.values(locations)) }));
    this.connect('scrollState', ({ categoryStatues }) => ({ categoryStatues }));
    this.connect('insights', ({ subscriptions, results, loading, available, plugins }) => ({
      subscriptions,
      results,
      loading,
      available,
      plugins,
    }));
  }

  override render() {
    // Pending and failed both derive from available. During a first load (loading true, available
    // false) both are true, so failed alone does not tell a failure from a wait. During a reload
    // with available true both are false.
    const { language, rooms, categoryStatues, subscriptions, results, loading, available, plugins } =
      this.state;
    return (
      <>
        <PageHeader title={coreLocalise('ReportsTag')}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          <ReportsTabs
            insights={subscriptions}
            pending={loading && !available}
            failed={!available}
            results={results}
            language={language}
            plugins={plugins}
          >
            <ActivityLogByLocation rooms={rooms} openStates={categoryStatues} />
          </ReportsTabs>
        </MainContentFrame>
      </>
    );
  }
}

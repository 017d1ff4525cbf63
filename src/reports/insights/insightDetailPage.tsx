/*
 * Shows one insight finding in full: its title, its properties filled with the values of the
 * result, the devices concerned and an explanation. The data come from the `insights` store and
 * the language from the `application` store, both connected in the constructor; the route's
 * `insightType` and `resultIndex` pick the finding at each render. If nothing is available at the
 * start, the constructor asks for an update, and `loading` and `available` then decide between
 * animation, failure notice and content.
 */
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import type { InsightSubscription } from '../../data/transport/dataOperations.ts';
import type { InsightRecord } from '../../records/insightRecord.ts';
import { coreLocalise, metadataLocalise, textsIn } from '../../text/localisationHelpers.ts';
import { DeviceListItem } from '../../tiles/deviceListItem.tsx';
import { ListItemMain, ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { Markup } from '../../ui/markup.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { ReportFailedNotice } from '../reportFailedNotice.tsx';
import {
  findResults,
  formatAsMarkup,
  formatUnits,
  getDeviceIdsByUtilityIds,
  getInsightsInfo,
  getInsightsLocalisation,
  getInsightTitle,
} from './insightHelpers.ts';
import './insights.css';

interface InsightDetailPageState {
  language: string;
  plugins: InsightRecord[];
  subscriptions: InsightSubscription[];
  /**
   * One row for each subscription, in the same order, since `findResults` takes the row at the
   * position of the subscription.
   */
  results: any[];
  loading: boolean;
  /**
   * Once true, it keeps the content on screen during later updates, as the animation appears only
   * for `loading` without `available`.
   */
  available: boolean;
}

/** One finding in full, with the devices that it is about. */
export class InsightDetailPage extends StoreConnectedPage<
  { params: { insightType?: string; resultIndex?: string } },
  InsightDetailPageState
> {
  constructor(props: { params: { insightType?: string; resultIndex?: string } }) {
    super(props);
    // The app may begin with this page. Not at each change of the store: after a failure that would never end.
    if (!getStore('insights').state.available) systemActions.updateInsightSubscriptions();
    this.connect('application', ({ language }) => ({ language }));
    this.connect('insights', ({ plugins, subscriptions, results, loading, available }) => ({
      plugins,
      subscriptions,
      results,
      loading,
      available,
    }));
  }

  #content(insight: string) {
    const { language, plugins, subscriptions, results, available } = this.state;
    // A missing or non-numeric `resultIndex` becomes NaN, which finds no result, so one of the two
    // messages below appears.
    const result = findResults(subscriptions, results, insight, Number(this.props.params.resultIndex));
    // Two reasons for a missing result are told apart: with nothing available, the notice offers a
    // retry; with the store available, the text about not enough data appears further down.
    if (!result && !available) {
      return <ReportFailedNotice onRetry={() => systemActions.updateInsightSubscriptions()} />;
    }
    const wording = getInsightsLocalisation(plugins, insight);
    // A plug-in without `Info` gives an empty list of properties and no explanation, rather than
    // an error.
    const { Properties = [], Explanation } = getInsightsInfo(plugins, insight) ?? {};
    const explanation = textsIn(wording, language)?.[Explanation ?? ''];
    // Without a result this list is empty, and the section of devices is left out.
    const devices = getDeviceIdsByUtilityIds(result?.deviceId);
    return (
      <>
        <SectionHeaderSmall>{coreLocalise('ReportsInsightDetailTitle')}</SectionHeaderSmall>
        {!wording || !result ? (
          <ListItemMain title={coreLocalise('NotEnoughInsightDataYet')} />
        ) : (
          Properties.map(({ DisplayName, PropertyName }) => (
            <ListItemMain key={DisplayName} title={metadataLocalise(wording, DisplayName)}>
              <Markup
                className="insight_text"
                text={formatUnits(formatAsMarkup(language, metadataLocalise(wording, PropertyName), result))}
              />
            </ListItemMain>
          ))
        )}
        {devices.length > 0 && (
          <>
            <SectionHeaderSmall>{coreLocalise('ReportsInsightDeviceTitle')}</SectionHeaderSmall>
            {devices.map((id) => (
              <DeviceListItem
                key={id}
                device={entityCache.devices.get(id)}
                extendedViewTag="False"
                buttonHidden
                infoHidden
                buttonNext
              />
            ))}
          </>
        )}
        {explanation && <Markup className="list_item info" text={explanation} />}
      </>
    );
  }

  #title(insight: string): string {
    const { language, plugins, subscriptions, results } = this.state;
    const wording = getInsightsLocalisation(plugins, insight);
    // Until the plug-in and its wording are there, a general title stands in.
    if (!wording) return coreLocalise('ReportsInsightDetailTitle');
    const result = findResults(subscriptions, results, insight, Number(this.props.params.resultIndex));
    // Without a result the indication is undefined, and the title then takes the name of the
    // plug-in's first parameter.
    return getInsightTitle(plugins, language, insight, result?.indication, wording);
  }

  override render() {
    const { insightType = '' } = this.props.params;
    const { loading, available } = this.state;
    return (
      <>
        <PageHeader title={<Markup as="span" text={this.#title(insightType)} />}>
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBack()} />
        </PageHeader>
        <MainContentFrame>
          {loading && !available ? <ListItemPendingAnimation /> : this.#content(insightType)}
        </MainContentFrame>
      </>
    );
  }
}

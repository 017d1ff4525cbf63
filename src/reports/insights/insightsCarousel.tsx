/*
 * Shows the findings of the subscribed insights as cards in a carousel. Subscriptions and results
 * are matched by position: the list at index 2 of results belongs to the subscription at index 2.
 * cardOf turns a finding into a linked card, a missing one into a card that says there is not
 * enough data yet, and one whose texts cannot be found into nothing. The cards that are left
 * decide between carousel, empty state and failure notice, so pending has to be checked first.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDeviceName } from '../../data/domain/deviceHelpers.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import type { InsightSubscription } from '../../data/transport/dataOperations.ts';
import { log } from '../../log/log.ts';
import type { InsightRecord } from '../../records/insightRecord.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';
import { Link } from '../../ui/link.tsx';
import { Carousel } from '../../ui/lists/carousel.tsx';
import { ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { Markup } from '../../ui/markup.tsx';
import { ReportFailedBanner, ReportFailedNotice } from '../reportFailedNotice.tsx';
import { ReportsEmptyState } from '../reportsEmptyState.tsx';
import {
  formatAsMarkup,
  formatUnits,
  getDeviceIdsByUtilityIds,
  getInsightsDetails,
  getInsightTitle,
  getParameterByIndication,
  getPicture,
  type InsightResult,
} from './insightHelpers.ts';
import './insights.css';

const { gatheringDataImage, reportTypes } = staticConfig.generalStatic;

export interface InsightsCarouselProps {
  insights: InsightSubscription[];
  pending: boolean;
  /** Not all of them could be read. */
  failed: boolean;
  /** One list for each subscription. */
  results: (readonly (InsightResult | null)[] | undefined)[];
  language: string;
  plugins: InsightRecord[];
}

function Card({ picture, children }: { picture?: string; children: ReactNode }) {
  return (
    <div className="insight_card">
      {picture && <img src={picture} alt="" />}
      {children}
    </div>
  );
}

/** What the back end has found out, a card for each finding. */
export function InsightsCarousel({
  insights,
  pending,
  failed,
  results,
  language,
  plugins,
}: InsightsCarouselProps) {
  if (pending) return <ListItemPendingAnimation />;

  const cardOf = (insight: string, result: InsightResult | null, index: number) => {
    // The index counts within one subscription and also goes into the link. For the results [null,
    // finding] the finding has index 1, so its link ends in /1 although it is the first real one.
    const key = `${insight} ${index}`;
    if (!result) {
      log.error('Error 3000');
      return (
        <Card key={key} picture={gatheringDataImage}>
          <h3>{coreLocalise('NotEnoughInsightDataYet')}</h3>
        </Card>
      );
    }
    const plugin = getInsightsDetails(plugins, insight);
    const parameter = getParameterByIndication(plugins, insight, result.indication);
    // Both are needed: the plugin brings the localization, the parameter the description, and the
    // picture takes the two together. A finding without them gives null and is filtered out below.
    if (!plugin || !parameter) {
      log.error('An error occured when getting insights, cannot read insight text.');
      return null;
    }
    const { localization } = plugin;
    const text = metadataLocalise(localization, parameter.Description);
    return (
      <Link key={key} to={`/insightDetail/${insight}/${index}`} className="list_item_tap">
        <Card picture={getPicture(plugin, parameter)}>
          <Markup
            as="h3"
            text={getInsightTitle(plugins, language, insight, result.indication, localization)}
          />
          <Markup as="p" text={formatUnits(formatAsMarkup(language, text, result))} />
          <small>{getDeviceIdsByUtilityIds(result.deviceId).map(getDeviceName).join(', ')}</small>
        </Card>
      </Link>
    );
  };

  // Filtering comes after map, or the cards behind a dropped one would get a lower index and link
  // to another finding. A subscription without a list adds no cards.
  const cards = insights.flatMap(({ insight }, position) =>
    (results[position] ?? []).map((result, index) => cardOf(insight, result, index)).filter((card) => card),
  );
  const retry = () => systemActions.updateInsightSubscriptions();
  // Placeholder cards count too, so null results alone still get the carousel. With cards and a
  // failure, the banner below the carousel offers the retry.
  if (cards.length === 0) {
    return failed ? <ReportFailedNotice onRetry={retry} /> : <ReportsEmptyState type={reportTypes[0]!} />;
  }
  return (
    <>
      <Carousel label={coreLocalise('ReportsInsightsTabTag')}>{cards}</Carousel>
      {failed && <ReportFailedBanner onRetry={retry} />}
    </>
  );
}

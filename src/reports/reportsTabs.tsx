import { type ReactNode, useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { TabControl } from '../ui/pages/tabControl.tsx';
import { InsightsCarousel, type InsightsCarouselProps } from './insights/insightsCarousel.tsx';
import { ReportsEmptyState } from './reportsEmptyState.tsx';

const [insights, facts, combined] = staticConfig.generalStatic.reportTypes;

const firstTab = 1;
let lastTab = firstTab;
onDeInitialize(() => (lastTab = firstTab));

/** The way back from an insight leads to the insights. */
function formerTab(): number {
  if (NavigationHistoryCache.getHistoryObj().location.action !== 'POP') lastTab = firstTab;
  return lastTab;
}

interface ReportsTabsProps extends InsightsCarouselProps {
  /** The activity log. It stays the same element when the tabs appear, or its open rooms would load twice. */
  children: ReactNode;
}

/** The activity log, and insights for those who have subscribed to some. */
export function ReportsTabs({ children, ...carousel }: ReportsTabsProps) {
  const [selected, select] = useState(formerTab);
  const hide = carousel.insights.length === 0;
  const tabs = [
    { id: insights!, title: coreLocalise('ReportsInsightsTabTag'), hide },
    { id: facts!, title: coreLocalise('ReportsFactsTabTag'), hide },
    { id: combined!, title: coreLocalise('ReportsCombinedTabTag'), hide: true },
  ];
  const contents = [
    <InsightsCarousel key={insights} {...carousel} />,
    children,
    <ReportsEmptyState key={combined} type={combined!} />,
  ];
  return (
    <TabControl tabs={tabs} selectedTab={selected} onChange={({ next }) => select((lastTab = next))}>
      {contents[hide ? firstTab : selected]}
    </TabControl>
  );
}

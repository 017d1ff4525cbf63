import { type ReactNode, useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { TabControl } from '../ui/pages/tabControl.tsx';
import { InsightsCarousel, type InsightsCarouselProps } from './insights/insightsCarousel.tsx';
import { ReportsEmptyState } from './reportsEmptyState.tsx';

const [insights, facts, combined] = staticConfig.generalStatic.reportTypes;

interface ReportsTabsProps extends InsightsCarouselProps {
  /** The activity log. It stays the same element when the tabs appear, or its open rooms would load twice. */
  children: ReactNode;
}

/** The activity log, and insights for those who have subscribed to some. */
export function ReportsTabs({ children, ...carousel }: ReportsTabsProps) {
  const [selected, select] = useState(1);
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
    <TabControl tabs={tabs} selectedTab={selected} onChange={({ next }) => select(next)}>
      {contents[hide ? 1 : selected]}
    </TabControl>
  );
}

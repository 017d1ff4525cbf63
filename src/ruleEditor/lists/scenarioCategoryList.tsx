/*
 * Groups scenarios into one panel per category, with a panel ahead of them for those that match
 * none. A scenario belongs to a category when one of its tag values is the category's id, so it
 * can stand in several panels. Which category panels are open is read from the scroll state store,
 * and a toggle goes back there through an action.
 */
import { useState } from 'react';
import { getCategoryName } from '../../categories/categoryHelpers.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { findTemplatesByCategory } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemLink, ListItemMain } from '../../ui/lists/listItems.tsx';
import { Panel } from '../../ui/lists/panel.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { showNormalScenarios } from './scenarioListHelpers.tsx';

/**
 * Takes the category first, so that the result can be handed straight to filter. The key of the
 * tag is ignored: { category: 'LightingId' } and { x: 'LightingId' } both match the id
 * 'LightingId'. Without tags nothing matches.
 */
const isIn =
  ({ CategoryId }: CategoryRecord) =>
  ({ tags }: InteractionDto): boolean =>
    Object.values(tags ?? {}).includes(CategoryId);

/**
 * Fills the panel of a category that has no scenarios. The link needs both the right to write
 * rules and at least one template for the category; without the right, the templates are not even
 * looked up.
 */
function Recommended({ categoryId, legit }: { categoryId: string; legit: boolean }) {
  return (
    <>
      <ListItemMain>{coreLocalise('NoScenariosForCategory')}</ListItemMain>
      {legit && findTemplatesByCategory(categoryId).length > 0 && (
        <>
          <SectionHeaderSmall>{coreLocalise('RecommendedScenariosTag')}</SectionHeaderSmall>
          <ListItemLink
            link={`/browsingByCategory/${categoryId}`}
            title={coreLocalise('AdditionalScenariosTag')}
          />
        </>
      )}
    </>
  );
}

interface ScenarioCategoryListProps {
  scenarios: InteractionDto[];
  categories: CategoryRecord[];
  /** The user may write rules. */
  legit: boolean;
}

export function ScenarioCategoryList({ scenarios, categories, legit }: ScenarioCategoryListProps) {
  /** Also of a category that this home doesn't have: each rule stands somewhere. */
  const hasNoCategory = (scenario: InteractionDto) =>
    !categories.some((category) => isIn(category)(scenario));
  // Settled once, so that no panel comes or goes under the finger.
  const [showNoCategory] = useState(() => scenarios.some(hasNoCategory));
  // A category without an entry here counts as closed.
  const panels = useStore('scrollState', ({ categoryStatues }) => categoryStatues);
  // Here the flag is set for an open one.
  const isOpen = (id: string) =>
    panels.some(({ categoryId, shouldCategoryCollapsed }) => categoryId === id && shouldCategoryCollapsed);

  return (
    <>
      {showNoCategory && (
        <Panel header={coreLocalise('CustomScenariosNoCategory')} headingLevel={2}>
          {showNormalScenarios(scenarios.filter(hasNoCategory))}
        </Panel>
      )}
      {categories.map((category) => {
        const id = category.CategoryId;
        const own = scenarios.filter(isIn(category));
        return (
          <Panel
            key={id}
            header={getCategoryName(category)}
            headingLevel={2}
            expanded={isOpen(id)}
            onToggle={(open) => actions.scrollStateChanged(open, id)}
          >
            {own.length ? showNormalScenarios(own) : <Recommended categoryId={id} legit={legit} />}
          </Panel>
        );
      })}
    </>
  );
}

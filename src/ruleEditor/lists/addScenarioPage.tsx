/*
 * Offers the start of a new rule in two sections. The upper one lists categories, taken from the
 * templates that name at least one, and a tap opens the templates of that category. The lower one
 * calls startCustomScenario on the click, not while rendering, and goes to the address it returns.
 */
import { getCategoryName } from '../../categories/categoryHelpers.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { getTemplates } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { IconTitleListItem } from '../../ui/lists/iconTitleListItem.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { startCustomScenario } from './startCustomScenario.ts';

/** The categories that ready-made rules belong to. */
function TemplateCategoryList({ templates }: { templates: ScenarioTemplate[] }) {
  // Has to stay above the early return: React needs the same hooks in the same order at each
  // render, and the templates may be empty in one render and not in the next.
  const categories = useStore('categories', ({ plugins }) => plugins);
  if (templates.length === 0) return <ListItemMain>{coreLocalise('NoScenariosTag')}</ListItemMain>;
  // Collects the category ids of all templates without duplicates: ['a', 'b'] and ['b'] give a and
  // b, so two rows at most. The default covers a template without categories.
  const offered = new Set(templates.flatMap(({ Categories = [] }) => Categories));
  // Rows follow the order of the store's categories, not that of the templates, and a category
  // that no template names gets no row.
  return (
    <RowList>
      {categories
        .filter(({ CategoryId }) => offered.has(CategoryId))
        .map((category) => (
          <IconTitleListItem
            key={category.CategoryId}
            title={getCategoryName(category)}
            iconName={category.Icon}
            buttonClicked={() => NavigationHistoryCache.goTo(`/browsingByCategory/${category.CategoryId}`)}
          />
        ))}
    </RowList>
  );
}

/** Two ways to a new rule: from a template, or all of it one's own. */
export const AddScenarioPage = () => (
  <>
    <Header
      localisedTitle={coreLocalise('CustomScenario_AddHeaderTag')}
      onClick={() => NavigationHistoryCache.goBackTo(NavigationHistoryCache.getBackUrlFrom('/addScenario'))}
    />
    <MainContentFrame>
      <SectionHeaderLarge>{coreLocalise('PredefinedScenariosHeaderTag')}</SectionHeaderLarge>
      <TemplateCategoryList templates={getTemplates().filter(({ Categories }) => Categories?.length)} />
      <section>
        <SectionHeaderLarge>{coreLocalise('AddScenario_CustomScenarios')}</SectionHeaderLarge>
        <ListItemMain>
          <p>{coreLocalise('AddScenario_SetUpCustomScenarios')}</p>
          <Button onClick={() => NavigationHistoryCache.goTo(startCustomScenario())}>
            {coreLocalise('AddScenario_CreateScenario')}
          </Button>
        </ListItemMain>
      </section>
    </MainContentFrame>
  </>
);

/*
 * Builds the page that lists the home's rules. The page reads the user's rights and the scenarios
 * from the stores, filters them, and shows either the tabs or a notice that there are none. The
 * tabs pass the same scenarios to a plain list or to the list by category. The chosen tab lives in
 * the scroll state store rather than in the component, so it is still known when the page is drawn
 * anew.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { filterScenarios } from '../../data/domain/scenarioDtoHelpers.ts';
import { mayConfigure } from '../../data/domain/users.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { IconLink } from '../../ui/iconLink.tsx';
import { Link } from '../../ui/link.tsx';
import { MenuButton } from '../../ui/pages/menuButton.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { TabControl } from '../../ui/pages/tabControl.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { ScenarioCategoryList } from './scenarioCategoryList.tsx';
import { showNormalScenarios } from './scenarioListHelpers.tsx';

const { System } = staticConfig.generalStatic;

interface ScenarioTabsProps {
  scenarios: InteractionDto[];
  /** The user may write rules. */
  legit: boolean;
}

/**
 * Drawn only when at least one scenario is left after filtering.
 */
function ScenarioTabs({ scenarios, legit }: ScenarioTabsProps) {
  const categories = useStore('categories', ({ plugins }) => plugins);
  const tab = useStore('scrollState', (state) => state.tab);
  const tabs = [
    { id: 'list', title: coreLocalise('ScenariosAZ') },
    { id: 'categories', title: coreLocalise('ScenariosCategories') },
  ];
  // findIndex gives -1 for a tab that is unknown or not yet stored, and the maximum turns that
  // into 0, the plain list. A stored 'categories' gives 1.
  const selected = Math.max(
    0,
    tabs.findIndex(({ id }) => id === tab),
  );
  // The id is saved and not the index, so the stored choice does not depend on the order of the
  // tabs.
  return (
    <TabControl
      tabs={tabs}
      selectedTab={selected}
      onChange={(next) => actions.saveScrollPosition(next.tab.id)}
    >
      {selected === 0 ? (
        showNormalScenarios(scenarios)
      ) : (
        <ScenarioCategoryList scenarios={scenarios} categories={categories} legit={legit} />
      )}
    </TabControl>
  );
}

/** The rules of the home, by name or by category. */
export function ScenariosPage() {
  const legit = useStore('user', mayConfigure);
  // The emptiness check below uses the filtered list, so a home whose scenarios are all filtered
  // out gets the notice too.
  const scenarios = filterScenarios(Object.values(useStore('scenarios', (state) => state.scenarios)));
  // Without the right to write rules this is false, which draws nothing; the link in the notice
  // hangs on the same right.
  const add = legit && <IconLink icon="add" to="/addScenario" />;
  return (
    <div className="sticky-header">
      <PageHeader title={coreLocalise('ScenariosTag')} action={add}>
        <MenuButton />
      </PageHeader>
      <MainContentFrame>
        {scenarios.length ? (
          <ScenarioTabs scenarios={scenarios} legit={legit} />
        ) : (
          <NoticePage picture={<SvgIcon iconName={System.Scenario} />} title={coreLocalise('NoScenariosTag')}>
            {legit && (
              <Link to="/addScenario" className="button_square positive">
                {coreLocalise('CustomScenario_AddHeaderTag')}
              </Link>
            )}
          </NoticePage>
        )}
      </MainContentFrame>
    </div>
  );
}

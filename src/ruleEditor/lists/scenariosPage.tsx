import { isEqual } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { filterScenarios } from '../../data/domain/scenarioDtoHelpers.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { IconLink } from '../../ui/iconLink.tsx';
import { Link } from '../../ui/link.tsx';
import { MenuButton } from '../../ui/pages/menuButton.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { type Tab, TabControl } from '../../ui/pages/tabControl.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { type OpenPanels, ScenarioCategoryList } from './scenarioCategoryList.tsx';
import { showNormalScenarios } from './scenarioListHelpers.tsx';

const { System } = staticConfig.generalStatic;

interface State {
  savedScenarios: Record<string, InteractionDto>;
  categories: PluginRecord[];
  scroll: OpenPanels;
  tab?: string;
  /** The user may write rules. */
  legit: boolean;
}

/** The rules of the home, by name or by category. */
export class ScenariosPage extends StoreConnectedPage<object, State> {
  constructor(props: object) {
    super(props);
    this.connect('user', ({ owner, friend }) => ({ legit: owner || friend }));
    this.connect('scenarios', ({ scenarios }) => ({ savedScenarios: scenarios }));
    this.connect('categories', ({ plugins }) => ({ categories: plugins }));
    this.connect(
      'scrollState',
      ({ categoryStatues, tab }) => ({ scroll: categoryStatues, tab }),
      (next, current) => !isEqual(next, current),
    );
  }

  #tabs(scenarios: InteractionDto[]) {
    const tabs: Tab[] = [
      { id: 'list', title: coreLocalise('ScenariosAZ') },
      { id: 'categories', title: coreLocalise('ScenariosCategories') },
    ];
    const { tab, categories, scroll, legit } = this.state;
    const selected = Math.max(
      0,
      tabs.findIndex(({ id }) => id === tab),
    );
    return (
      <TabControl
        tabs={tabs}
        selectedTab={selected}
        onChange={(next) => actions.saveScrollPosition(next.tab.id)}
      >
        {selected === 0 ? (
          showNormalScenarios(scenarios)
        ) : (
          <ScenarioCategoryList scenarios={scenarios} categories={categories} scroll={scroll} legit={legit} />
        )}
      </TabControl>
    );
  }

  override render() {
    const { savedScenarios, legit } = this.state;
    const scenarios = filterScenarios(Object.values(savedScenarios));
    const add = legit && <IconLink icon="add" to="/addScenario" />;
    return (
      <div className="sticky-header">
        <PageHeader title={coreLocalise('ScenariosTag')} action={add}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          {scenarios.length ? (
            this.#tabs(scenarios)
          ) : (
            <NoticePage
              picture={<SvgIcon iconName={System.Scenario} />}
              title={coreLocalise('NoScenariosTag')}
            >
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
}

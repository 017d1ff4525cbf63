import { getCategoryName } from '../../categories/categoryHelpers.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { getTemplates } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { IconTitleListItem } from '../../ui/lists/iconTitleListItem.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { startCustomScenario } from './startCustomScenario.ts';

interface TemplateCategoryListProps {
  templates: ScenarioTemplate[];
}

/** The categories that ready-made rules belong to. */
class TemplateCategoryList extends StoreConnectedPage<
  TemplateCategoryListProps,
  { categories: PluginRecord[] }
> {
  constructor(props: TemplateCategoryListProps) {
    super(props);
    this.connect('categories', ({ plugins }) => ({ categories: plugins }));
  }

  override render() {
    const { templates } = this.props;
    if (templates.length === 0) return <ListItemMain>{coreLocalise('NoScenariosTag')}</ListItemMain>;
    const offered = new Set(templates.flatMap(({ Categories = [] }) => Categories));
    return (
      <RowList>
        {this.state.categories
          .filter(({ CategoryId }) => offered.has(CategoryId))
          .map((category) => (
            <IconTitleListItem
              key={category.CategoryId}
              title={getCategoryName(category)}
              iconName={category.Icon}
              buttonClicked={() => this.goTo(`/browsingByCategory/${category.CategoryId}`)}
            />
          ))}
      </RowList>
    );
  }
}

/** Two ways to a new rule: from a template, or all of it one's own. */
export class AddScenarioPage extends StoreConnectedPage<object, { templates: ScenarioTemplate[] }> {
  constructor(props: object) {
    super(props);
    this.connect('scenarios', () => ({
      templates: getTemplates().filter(({ Categories }) => Categories?.length),
    }));
  }

  override render() {
    return (
      <>
        <PageHeader title={coreLocalise('CustomScenario_AddHeaderTag')}>
          <SvgButton icon="back" onClick={() => this.goBackTo(this.getBackUrl('/addScenario'))} />
        </PageHeader>
        <MainContentFrame>
          <SectionHeaderLarge>{coreLocalise('PredefinedScenariosHeaderTag')}</SectionHeaderLarge>
          <TemplateCategoryList templates={this.state.templates} />
          <section>
            <SectionHeaderLarge>{coreLocalise('AddScenario_CustomScenarios')}</SectionHeaderLarge>
            <ListItemMain>
              <p>{coreLocalise('AddScenario_SetUpCustomScenarios')}</p>
              <button
                type="button"
                className="button_square positive"
                onClick={() => this.goTo(startCustomScenario())}
              >
                {coreLocalise('AddScenario_CreateScenario')}
              </button>
            </ListItemMain>
          </section>
        </MainContentFrame>
      </>
    );
  }
}

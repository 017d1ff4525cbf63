/*
 * Draws the rules part of a category: a small heading, then the rules or a text in their place,
 * then a button that leads to another rule. Whether there is a template to offer decides the
 * button's icon, wording and destination, and also the text for a category without rules, so these
 * four follow one getter and stay in step. The class sets no state of its own; what it shows is
 * worked out from the props at each render.
 */
import type { ReactNode } from 'react';
import { getCategoryName } from '../categories/categoryHelpers.ts';
import type { TextTag } from '../config/laterTexts.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../records/scenarioTemplate.ts';
import { ScenarioInfo } from '../ruleEditor/lists/scenarioInfo.tsx';
import { startCustomScenario } from '../ruleEditor/lists/startCustomScenario.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { GrowingList } from '../ui/lists/growingList.tsx';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { Markup } from '../ui/markup.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { MoreButton } from './moreButton.tsx';

interface CategoryScenariosSectionProps {
  category: CategoryRecord;
  /** The rules that the category shows. */
  scenarios: InteractionDto[];
  totalScenarioCount: number;
  /** The user may write rules. */
  legit: boolean;
  /** Templates for this category that the home can use. */
  predefinedScenarios: ScenarioTemplate[];
}

/** The rules of a category, and the way to a new one. */
export class CategoryScenariosSection extends PromiseTrackingPage<CategoryScenariosSectionProps> {
  get #hasTemplates(): boolean {
    return this.props.predefinedScenarios.length > 0;
  }

  /**
   * The name is passed as a function because replace() gives sequences such as $& in a plain
   * string a special meaning. Only the first {category} is filled in, and a text without it comes
   * back unchanged.
   */
  #coreText(tag: TextTag): string {
    return coreLocalise(tag).replace('{category}', () => getCategoryName(this.props.category));
  }

  #emptyText(): string {
    const { category, totalScenarioCount } = this.props;
    const { EmptyState = {}, localization } = category;
    // Asked for only when no rule is shown. A total of 3 then means that all 3 are hidden, and a
    // total of 0 that there are none yet. The category's own wording wins; if it is missing or
    // empty, the shared tag is used.
    const [own, usual]: [string | undefined, TextTag] = totalScenarioCount
      ? [EmptyState.AllScenariosHiddenDescription, 'ScenariosHiddenTag']
      : [
          EmptyState.ScenariosDescription,
          this.#hasTemplates ? 'ScenariosPredefinedDescriptionTag' : 'ScenariosDescriptionTag',
        ];
    return own ? metadataLocalise(localization, own) : this.#coreText(usual);
  }

  #addScenario = (): void => {
    const { CategoryId } = this.props.category;
    // startCustomScenario() is called only on a press without templates, and what it returns is
    // the place to go to.
    this.goTo(this.#hasTemplates ? `/browsingByCategory/${CategoryId}` : startCustomScenario());
  };

  override render(): ReactNode {
    const { category, scenarios, totalScenarioCount, legit } = this.props;
    // Few rules belong there. No advice where there are none.
    if (category.CategoryId === 'StatesId' && !scenarios.length) return null;
    // The text needs both an empty list and a user with the right to write rules. Without that
    // right an empty list is drawn with no explanation.
    return (
      <>
        <SectionHeaderSmall>
          {coreLocalise(totalScenarioCount ? 'ScenariosTag' : 'WorldOfScenariosTag')}
        </SectionHeaderSmall>
        {legit && !scenarios.length ? (
          <ListItemInfo>
            <Markup text={this.#emptyText()} />
          </ListItemInfo>
        ) : (
          <GrowingList
            className="category_devices"
            items={scenarios}
            row={(scenario) => <ScenarioInfo scenario={scenario} />}
          />
        )}
        <MoreButton icon={this.#hasTemplates ? 'search' : 'add'} onClick={this.#addScenario}>
          {this.#coreText(this.#hasTemplates ? 'AdditionalScenariosTag' : 'CustomScenario_AddHeaderTag')}
        </MoreButton>
      </>
    );
  }
}

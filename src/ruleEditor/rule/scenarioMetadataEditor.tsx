/*
 * Holds name, description and category in its own state and reports each change to its owner
 * together with a verdict on validity. The given metadata only fills the state at the start, so
 * later changes of that prop are not taken over. For a scenario made from a template, mounting
 * already reports changes, because the category is then chosen in advance.
 */
import { isUndefined, omitBy } from 'es-toolkit';
import type { ReactNode } from 'react';
import { getCategoryName } from '../../categories/categoryHelpers.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { Scenario, ScenarioMetadata } from '../../rules/model/scenario.ts';
import { isValidMetadata } from '../../rules/model/scenarioValidity.ts';
import { findTemplate, isTemplateActive } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Field } from '../../ui/fields/field.tsx';
import { TextArea } from '../../ui/fields/textArea.tsx';
import { ListGroup, ListGroupItem } from '../../ui/lists/listGroup.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';

export interface ScenarioMetadataEditorProps {
  /**
   * May be incomplete. What is missing is filled with defaults.
   */
  metadata: Partial<ScenarioMetadata>;
  /** Those to choose from. */
  categories: readonly CategoryRecord[];
  scenario: Scenario;
  /** After each change. For a scenario made from a template every change counts as valid. */
  onMetadataChanged: (isValid: boolean, metadata: ScenarioMetadata) => void;
}

const { max32CharacterLimitation, max160CharacterLimitation, System, TEMPLATE_ID } =
  staticConfig.generalStatic;

const nameId = 'scenarioMetaDataName';

/** Name, description and category of a scenario. */
export class ScenarioMetadataEditor extends PromiseTrackingPage<
  ScenarioMetadataEditorProps,
  ScenarioMetadata
> {
  constructor(props: ScenarioMetadataEditorProps) {
    super(props);
    // Undefined entries are taken out before the spreading, since they would overwrite the
    // defaults. A name of undefined would otherwise replace the empty text and leave the input
    // without a value.
    this.state = { isActive: true, showActive: true, name: '', ...omitBy(props.metadata, isUndefined) };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { scenario, categories } = this.props;
    const template = scenario.isPredefinedScenario ? findTemplate(scenario.tags[TEMPLATE_ID]) : undefined;
    if (!template) return;
    // This change and the next are merged, so neither undoes the other.
    if (!isTemplateActive(template.ScenarioId)) this.#change({ showActive: false });
    const offered = categories.map(({ CategoryId }) => CategoryId);
    // The template's first category is preferred, then the one the scenario was opened in, but
    // only if it is offered. With A and B offered, a template category C and B as openedIn, the
    // result is B.
    const usual = [template.Categories?.[0], scenario.openedIn].find((id) => id && offered.includes(id));
    // A category that is already set is kept. If nothing else fits, the first one offered is
    // taken, and with no categories it stays undefined.
    this.#change({ category: this.state.category ?? usual ?? offered[0] });
  }

  /**
   * The single way to change the state here, so that the owner hears of each change.
   */
  #change(change: Partial<ScenarioMetadata>): void {
    // The report waits for the callback, because this.state still holds the old values right after
    // setState. The cast is possible since setState merges the part into the rest.
    this.setState(change as ScenarioMetadata, () => {
      const { scenario, onMetadataChanged } = this.props;
      onMetadataChanged(scenario.isPredefinedScenario || isValidMetadata(this.state), this.state);
    });
  }

  /**
   * The check mark and the active look both follow the state, so exactly the entry with the chosen
   * id is marked.
   */
  #category(category: CategoryRecord): ReactNode {
    const id = category.CategoryId;
    const isChosen = id === this.state.category;
    return (
      <ListGroupItem key={id} active={isChosen} onClick={() => this.#change({ category: id })}>
        <MainContentWithSides action={isChosen && <SvgIcon iconName={System.Check} />}>
          {getCategoryName(category)}
        </MainContentWithSides>
      </ListGroupItem>
    );
  }

  override render() {
    const { categories } = this.props;
    // The description has no default in the state, so the text area gets an empty text until there
    // is one.
    const { name, description = '' } = this.state;
    return (
      <>
        <Field id={nameId} label={coreLocalise('CustomScenario_ScenarioName')}>
          <input
            id={nameId}
            className="input"
            value={name}
            maxLength={max32CharacterLimitation}
            onChange={({ target }) => this.#change({ name: target.value })}
          />
        </Field>
        <TextArea
          id="scenarioMetaDataDescription"
          labelHtml={coreLocalise('CustomScenario_ScenarioDescription')}
          value={description}
          maximumLength={max160CharacterLimitation}
          onChange={(text) => this.#change({ description: text })}
        />
        {categories.length > 1 && (
          <section>
            <SectionHeaderSmall>{coreLocalise('CustomScenario_ScenarioCategory')}</SectionHeaderSmall>
            <ListItemInfo>{coreLocalise('CustomScenario_ScenarioCategory_Note')}</ListItemInfo>
            <ListGroup>{categories.map((category) => this.#category(category))}</ListGroup>
          </section>
        )}
      </>
    );
  }
}

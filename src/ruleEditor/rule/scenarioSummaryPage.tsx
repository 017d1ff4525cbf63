import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { convertNumberToTime } from '../../data/domain/timeFormatting.ts';
import { mayConfigure } from '../../data/domain/users.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { log } from '../../log/log.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { dropEditedScenario, getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
// Fills in what the store needs to open a stored scenario.
import '../../rules/scenarioService.ts';
import { hasMissingDevice } from '../../rules/readyMade/templateAvailability.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FullbleedContainer, MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { WizardCancelHeader } from '../wizardCancelHeader.tsx';
import { EditorRow } from './editorRow.tsx';
import { EditScenarioForm, isTurningIntoCustom } from './editScenarioForm.tsx';
import { LoadingScenarioAnimation } from './loadingScenarioAnimation.tsx';
import { RuleNotice } from './ruleNotice.tsx';
import { RuleSummary } from './ruleSummary.tsx';
import { RuleSwitch } from './ruleSwitch.tsx';

const { System, TEMPLATE_ID } = staticConfig.generalStatic;

interface ScenarioSummaryPageProps {
  params: { scenarioId: string; categoryId?: string; position?: string };
}

interface State {
  /** Not before it is there. */
  scenario?: Scenario;
  isNextButtonDisabled: boolean;
  hasMissingDevices: boolean;
  /** The user may write rules. */
  legit: boolean;
}

function lacksDevices({ isPredefinedScenario, tags }: Scenario): boolean {
  if (!isPredefinedScenario) return false;
  const template = findTemplate(tags[TEMPLATE_ID]);
  if (!template) log.warn(`Scenario has missing template: ${tags[TEMPLATE_ID]}`);
  return template !== undefined && hasMissingDevice(template);
}

const loadData = (
  scenario: Scenario,
): Pick<State, 'scenario' | 'isNextButtonDisabled' | 'hasMissingDevices'> => ({
  scenario,
  isNextButtonDisabled: !scenario.rules.every((rule) => rule.isValid()),
  hasMissingDevices: lacksDevices(scenario),
});

/** One scenario in words, with its switch. One made from a template is also completed and edited here. */
class ScenarioSummary extends StoreConnectedPage<ScenarioSummaryPageProps, State> {
  readonly #id = this.props.params.scenarioId;
  #stored = findScenarioRecord(this.#id);
  readonly #existingScenario = this.#stored !== undefined;
  /** Until then the store holds the scenario shown before. */
  #isAskedFor = false;

  constructor(props: ScenarioSummaryPageProps) {
    super(props);
    this.state = {
      isNextButtonDisabled: true,
      hasMissingDevices: false,
      legit: false,
    };
    // These two also draw the names of the people again that a message goes to.
    this.connect('user', (user) => ({ legit: mayConfigure(user) }));
    this.connect('members', () => ({}));
    this.connect('currentScenario', ({ scenario }) =>
      this.#isAskedFor && scenario ? loadData(scenario) : undefined,
    );
    this.observe('scenarios', () => this.#followStored());
    // A plug-in that comes late may know what was read as unknown.
    this.observe('devices', ({ plugins }) => {
      if (plugins && this.#stored && this.state.scenario?.isInEditMode === false) this.#load();
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.defer(() => this.#load(), 0);
  }

  /** The owner has taken the right to write rules: an edit that was begun is given up. */
  override componentDidUpdate(_: ScenarioSummaryPageProps, before: State): void {
    const isGuest = getStore('user').state.relationships.length > 0;
    if (before.legit && !this.state.legit && isGuest) this.#load();
  }

  #load(): void {
    InteractionValueStore.putBackKeptFragments();
    const { legit } = this.state;
    if (!legit && !this.#existingScenario) return this.#back();
    const copy = getEditedScenario(this.#id);
    const isEditedHere = legit && copy?.isPredefinedScenario && copy.isInEditMode;
    // What was changed on other pages and not saved is given up.
    if (this.#existingScenario && !isEditedHere) dropEditedScenario(this.#id);
    this.#isAskedFor = true;
    currentScenarioActions.setScenario(this.#id);
    if (!getStore('currentScenario').state.scenario) this.#back();
  }

  /** Somebody else may have changed, switched or deleted it, and the central unit may have refused a change. */
  #followStored(): void {
    const stored = findScenarioRecord(this.#id);
    const { scenario } = this.state;
    if (stored === this.#stored || !scenario) return;
    this.#stored = stored;
    if (scenario.isInEditMode) return;
    if (stored) this.#load();
    else this.#back();
  }

  /** The page that this one was opened from. Once the rule is saved, the way back skips the templates. */
  #opener(): string {
    const templates = this.#existingScenario ? [] : ['browsingByCategory'];
    return this.getFilteredBackUrl(['scenarios', 'device', 'home', ...templates]);
  }

  #back = (): void => {
    // One that was never saved is given up.
    if (!this.#existingScenario) dropEditedScenario(this.#id);
    this.goBackTo(this.#opener());
  };

  /** The carousel opens at the slide that it was left from. */
  #getRedirectLink(): string {
    const opener = this.#opener();
    if (!opener.toLowerCase().startsWith('/browsingbycategory/')) return opener;
    const { position } = this.props.params;
    const carousel = opener.split('/').slice(0, 3).join('/');
    return position && position !== '-1' ? `${carousel}/${position}` : carousel;
  }

  #edit = (): void => {
    currentScenarioActions.setEditMode(true);
    if (!this.state.scenario!.isPredefinedScenario) this.goTo('/editScenario');
  };

  #header({ name, isPredefinedScenario, isInEditMode }: Scenario): ReactNode {
    if (isPredefinedScenario && isInEditMode) {
      return (
        <WizardCancelHeader
          title={name}
          redirectLink={this.#getRedirectLink()}
          showPopUpConfirmation
          setCancelButtonBottom
          onButtonClicked={() => dropEditedScenario(this.#id)}
        />
      );
    }
    const canEdit = this.#existingScenario && this.state.legit;
    return (
      <PageHeader title={name} action={canEdit && <SvgButton icon="edit" onClick={this.#edit} />}>
        <SvgButton icon={isPredefinedScenario ? 'cancel' : 'back'} onClick={this.#back} />
      </PageHeader>
    );
  }

  #content(scenario: Scenario): ReactNode {
    const { hasMissingDevices, isNextButtonDisabled, legit } = this.state;
    const { isInEditMode, isPredefinedScenario, showActive, freezeTime } = scenario;
    const isOpen = isInEditMode || !this.#existingScenario;
    const isIncomplete = isPredefinedScenario ? isNextButtonDisabled : !scenario.isValid();
    return (
      <>
        {hasMissingDevices && (
          <RuleNotice icon={System.BrokenError}>
            {coreLocalise('PredefinedScenariosMissingDevicesHeader')}
          </RuleNotice>
        )}
        {isOpen && isIncomplete && (
          <RuleNotice>{coreLocalise('CustomScenario_InvalidNotification')}</RuleNotice>
        )}
        {showActive && !isInEditMode && legit && <RuleSwitch ruleId={this.#id} />}
        {scenario.rules.map((rule, position) => (
          <RuleSummary key={rule.id} rule={rule} ruleIndex={position + 1} scenario={scenario} />
        ))}
        {freezeTime > 0 && (
          <EditorRow icon="GR_Icons_System_delay" className="delay saved">
            {coreLocalise('CustomScenario_FreezeTime') + convertNumberToTime(freezeTime)}
          </EditorRow>
        )}
      </>
    );
  }

  override render() {
    const { scenario, isNextButtonDisabled } = this.state;
    if (!scenario) return <LoadingScenarioAnimation />;
    const { isPredefinedScenario, isInEditMode } = scenario;
    return (
      <FullbleedContainer
        className={isPredefinedScenario ? 'predefined' : undefined}
        hideButton={!isPredefinedScenario || this.#existingScenario}
        buttonText={coreLocalise('CustomScenario_Next')}
        buttonDisabled={isNextButtonDisabled}
        onButtonClick={() => this.goTo('/editScenarioMetadata')}
      >
        {this.#header(scenario)}
        <MainContentFrame>{this.#content(scenario)}</MainContentFrame>
        {this.#existingScenario && isInEditMode && (isPredefinedScenario || isTurningIntoCustom()) && (
          <EditScenarioForm scenario={scenario} />
        )}
      </FullbleedContainer>
    );
  }
}

/** Made anew for each scenario, and not for each address: a save may lead to a shorter one, where the page goes on. */
export const ScenarioSummaryPage = (props: ScenarioSummaryPageProps) => (
  <ScenarioSummary key={props.params.scenarioId} {...props} />
);

/*
 * Shows how the saving of a scenario ended and leads on from there. The status in the route picks
 * one of three notices: refused, unconfirmed or saved. Their buttons first bring the edited copy
 * and its edit mode into the state the next page needs, and then leave through the navigation
 * history. Scenarios made by a wizard take other routes than those made in the editor, which is
 * why several handlers ask for the wizard's summary first.
 */
import type { ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getScenarioTemplateId, isActive } from '../../data/domain/scenarioDtoHelpers.ts';
import { findScenarioRecord, getScenarioCategoryID } from '../../data/domain/scenarioLookups.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { dropEditedScenario, getEditedScenario, setEditMode } from '../../rules/model/editorScenarioList.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { incomplete, summaryRoute, unanswered, wizardSummaryRoute } from '../../rules/ruleRoutes.ts';
import { addScenarioToHomeScreen } from '../../rules/scenarioService.ts';
import { getNextChangeText } from '../../templates/heatingRoom/heatingRoomNextChange.ts';
import { getControllerForCurrentViewModel } from '../../templates/templateControllerFactory.ts';
import { templateViewHolder } from '../../templates/templateViewHolder.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { SuccessTick } from '../../ui/pages/progress.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';

const {
  duplicateSensorCombinationError,
  POSITIVE_FEEDBACK_ERROR_PARAMETER,
  POSITIVE_FEEDBACK_TIMEOUT_PARAMETER,
} = staticConfig.generalStatic;

/** Where the central unit has not refused it. */
const reasons: Record<string, TextTag> = {
  [incomplete]: 'RuleIsIncomplete',
  [unanswered]: 'RuleIsUnanswered',
};

/**
 * The edited copy is asked only if the lookup by id gives no category. The result stays undefined
 * if neither has one, and #saved relies on that.
 */
const categoryOf = (id: string): string | undefined =>
  getScenarioCategoryID(id) ?? getEditedScenario(id)?.category;

/** The summary of a scenario that a wizard has made. */
function wizardSummaryOf(id: string): string | undefined {
  // Gives a route only if the template of the stored record is abstract. In the other cases the
  // result is undefined, and the callers fall back to a route of their own with ??.
  const stored = findScenarioRecord(id);
  const template = findTemplate(stored && getScenarioTemplateId(stored));
  return template?.IsAbstract ? wizardSummaryRoute(template.ScenarioId, id) : undefined;
}

interface PositiveFeedbackPageProps {
  /**
   * The errorCode is read only for a refused save.
   */
  params: { status: string; scenarioId: string; errorCode?: string };
}

/** How the saving of a scenario went. A step back never leads here again. */
export class PositiveFeedbackPage extends PromiseTrackingPage<
  PositiveFeedbackPageProps,
  { pending: boolean; hasFailed: boolean }
> {
  /** What a wizard has made and the home not taken is known to nobody else. */
  readonly #isKnown = Boolean(
    getEditedScenario(this.#id) ?? findScenarioRecord(this.#id) ?? getControllerForCurrentViewModel(),
  );

  /**
   * The field #isKnown is set as soon as super returns, and it reads the props through #id. It is
   * worked out once, so a later drop of the edited copy does not blank the page.
   */
  constructor(props: PositiveFeedbackPageProps) {
    super(props);
    this.state = { pending: false, hasFailed: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Leaving is a side effect and so waits for the mounting. Until then render draws nothing.
    if (!this.#isKnown) this.#gotoScenarios();
  }

  /**
   * The same page can get a new status while it is shown. The overlay of the earlier outcome would
   * otherwise stay over the new one. The update caused by setState brings the same status again,
   * so this does not go round in circles.
   */
  override componentDidUpdate({ params }: PositiveFeedbackPageProps): void {
    const isOtherOutcome = params.status !== this.props.params.status;
    if (isOtherOutcome && this.state.pending) this.setState({ pending: false });
  }

  get #id(): string {
    return this.props.params.scenarioId;
  }

  #addToHomescreen = async (): Promise<void> => {
    const add = () => addScenarioToHomeScreen(this.#id);
    // After a failure the page stays and edit mode is left as it is, so the user can try again or
    // decline.
    if (!(await this.attempt(add, 'A rule was not put on the home screen'))) return;
    setEditMode(this.#id, false);
    // With the category LightId and no wizard summary this leads to /home/LightId.
    NavigationHistoryCache.giveWayTo(wizardSummaryOf(this.#id) ?? `/home/${categoryOf(this.#id)}`);
  };

  /**
   * Ends editing without touching the home screen. This is the answer "no thanks" to a save that
   * went well.
   */
  #finished = (): void => {
    setEditMode(this.#id, false);
    NavigationHistoryCache.giveWayTo(wizardSummaryOf(this.#id) ?? `${summaryRoute(this.#id)}/-1/-1`);
  };

  /** Back to the edits that were refused. */
  #editScenario = (): void => {
    const scenario = getEditedScenario(this.#id);
    // The editor doesn't hold what a wizard makes.
    if (!scenario || wizardSummaryOf(this.#id))
      return NavigationHistoryCache.giveWayTo(
        getControllerForCurrentViewModel()?.getEditLink() ?? '/scenarios',
      );
    // The route /editScenario names no scenario, so the one to edit has to be made current before
    // going there.
    setEditMode(this.#id, true);
    currentScenarioActions.setScenario(this.#id);
    NavigationHistoryCache.giveWayTo(
      scenario.isPredefinedScenario ? `${summaryRoute(this.#id)}/-1/-1` : '/editScenario',
    );
  };

  #gotoScenarios = (): void => NavigationHistoryCache.giveWayTo('/scenarios');

  /**
   * Gives up the refused edits for good: the edited copy is dropped, not just hidden.
   */
  #discard = (): void => {
    dropEditedScenario(this.#id);
    // A step back leads past the pages of the wizard that has made it.
    templateViewHolder.setView(undefined);
    this.#gotoScenarios();
  };

  #gotoHome = (): void => NavigationHistoryCache.giveWayTo('/home');

  #saved(): ReactNode {
    const picture = <SuccessTick />;
    const title = coreLocalise('CustomScenario_ScenarioWasSaved');
    // Without a category #addToHomescreen could end at /home/undefined, so only a confirmation is
    // offered here.
    if (!categoryOf(this.#id)) {
      return (
        <NoticePage picture={picture} title={title}>
          <Button onClick={this.#gotoScenarios}>{coreLocalise('OkTag')}</Button>
        </NoticePage>
      );
    }
    const stored = findScenarioRecord(this.#id);
    // Without a stored record this is undefined, which counts as not switched off.
    const isOff = stored && !isActive(stored);
    // Parts that don't apply are falsy and are filtered out before the joining. A rule that is
    // switched off therefore gets two sentences, since its next change is not told.
    const text = [
      coreLocalise(isOff ? 'RuleIsSwitchedOff' : 'CustomScenario_CategoryCheckTag'),
      stored && !isOff && getNextChangeText(stored),
      coreLocalise('CustomScenario_AddSenarioToHome'),
    ];
    return (
      <NoticePage picture={picture} title={title} text={text.filter(Boolean).join(' ')}>
        {this.state.hasFailed && <ErrorBanner text={coreLocalise('RuleNotOnHomeScreen')} />}
        <Button onClick={this.#addToHomescreen}>{coreLocalise('CustomScenario_AddToHomeScreen')}</Button>
        <Button look="secondary" onClick={this.#finished}>
          {coreLocalise('CustomScenario_NoThanks')}
        </Button>
      </NoticePage>
    );
  }

  #refused(): ReactNode {
    const { errorCode } = this.props.params;
    // A missing or unlisted code gets the general text.
    const text: TextTag[] = [reasons[errorCode ?? ''] ?? 'CustomScenario_ScenarioWasNotSavedText'];
    // This sentence is added to the one before and does not replace it.
    if (errorCode === duplicateSensorCombinationError) text.push('DuplicateScenarioTag');
    return (
      <NoticePage
        warning
        title={coreLocalise('CustomScenario_ScenarioWasNotSaved')}
        text={text.map((tag) => coreLocalise(tag)).join(' ')}
      >
        <Button onClick={this.#editScenario}>{coreLocalise('GoBackTag')}</Button>
        <Button look="negative" onClick={this.#discard}>
          {coreLocalise('CustomScenario_Discard')}
        </Button>
      </NoticePage>
    );
  }

  /**
   * It is open whether the save went through, so neither discarding nor editing is offered, and
   * the edited copy is left alone.
   */
  #unconfirmed(): ReactNode {
    return (
      <NoticePage
        warning
        title={coreLocalise('CustomScenario_ScenarioWasNotSavedDueToTimeout')}
        text={coreLocalise('CustomScenario_ScenarioWasNotSavedDueToTimeoutText')}
      >
        <Button onClick={this.#gotoHome}>{coreLocalise('ContinueTag')}</Button>
      </NoticePage>
    );
  }

  /**
   * Only the error and the timeout are compared. Every other status counts as saved, so a new kind
   * of failure needs a branch of its own here.
   */
  #outcome(): ReactNode {
    const { status } = this.props.params;
    if (status === POSITIVE_FEEDBACK_ERROR_PARAMETER) return this.#refused();
    return status === POSITIVE_FEEDBACK_TIMEOUT_PARAMETER ? this.#unconfirmed() : this.#saved();
  }

  override render() {
    if (!this.#isKnown) return null;
    return (
      <>
        <PageHeader title={coreLocalise('CustomScenario_YourScenario')} />
        <MainContentFrame>{this.#outcome()}</MainContentFrame>
        <PendingOverlay showOverlay={this.state.pending} pendingText="SavingChangesPendingModal" />
      </>
    );
  }
}

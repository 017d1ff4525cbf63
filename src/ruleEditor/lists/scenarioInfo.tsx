/*
 * Shows a stored scenario as a row and works out from its rules whether it is off, incomplete or
 * dead. A click on the row prepares the shared scenario data and goes to the summary. A click on
 * the play button stays in the button: it starts a run that calls the home and keeps its progress
 * in the component's state, from which render takes the highlight, the spoken status and the
 * notice of a refusal.
 */
import type { MouseEvent, ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapabilityIdFromLinkDTO } from '../../data/domain/capabilityReportLookups.ts';
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { namedBy } from '../../data/domain/lostDevices.ts';
import {
  getScenarioDescriptionFromDTO,
  getScenarioTemplateId,
  hasViaUiTrigger,
  isActive,
} from '../../data/domain/scenarioDtoHelpers.ts';
import { triggerScenario } from '../../data/domain/scenarioQueries.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { delay } from '../../data/transport/promiseUtils.ts';
import { log } from '../../log/log.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { dropEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { isInteractionEntityRuleValid } from '../../rules/model/ruleValidity.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { summaryRoute, wizardSummaryRoute } from '../../rules/ruleRoutes.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { oneAtATime } from '../../ui/oneAtATime.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import '../../ui/lists/listItems.css';
import './scenarioInfo.css';

const { System } = staticConfig.generalStatic;

/**
 * The least time, not the whole: a start that is answered sooner stays highlighted this long, a
 * slower one until its answer comes.
 */
const highlightTime = 1400;

/**
 * The check for an empty list is needed because every() is true for one, which would pass a
 * scenario without rules as complete.
 */
const isIncomplete = ({ rules }: InteractionDto): boolean =>
  !rules?.length || !rules.every(isInteractionEntityRuleValid);

/**
 * A link that yields no capability id does not count as gone, so sources and targets that are not
 * devices keep a rule alive.
 */
function isGone(link: string | undefined): boolean {
  const capabilityId = getCapabilityIdFromLinkDTO(link);
  return Boolean(capabilityId) && !getDeviceByCapabilityId(capabilityId as string);
}

/**
 * One lost device is enough here, while sources and targets count as lost only when all of them
 * are gone: a condition cannot be answered in part.
 */
const needsLost = (part: unknown): boolean => namedBy(part).some((id) => !getDeviceByCapabilityId(id));

/**
 * A part of it has nothing left that starts it or to act on, or asks for the state of a device that is gone. While the home
 * is loaded anew, devices only seem to be gone.
 */
const isDead = ({ rules }: InteractionDto): boolean =>
  !getStore('restart').state.checking &&
  rules.some(
    ({ triggers = [], constraints, actions = [] }) =>
      [triggers.map(({ source }) => source), actions.map(({ target }) => target)].some(
        (links) => links.length && links.every(isGone),
      ) ||
      needsLost(constraints) ||
      actions.some(({ target, params }) => !isGone(target) && needsLost(params)),
  );

/** Prepares the page of the scenario, and gives its path. */
function pathOf(scenario: InteractionDto): string {
  // The name is stored for both kinds of page. An abstract template then returns early, so the
  // edited scenario and the current interaction stay untouched on that way.
  const { scenarioData } = entityCache;
  scenarioData.addOrUpdateObject('LoadingScenario', { name: scenario.name });
  const template = findTemplate(getScenarioTemplateId(scenario));
  if (template?.IsAbstract) return wizardSummaryRoute(template.ScenarioId, scenario.id);
  // The page builds the editor's model afresh.
  dropEditedScenario(scenario.id);
  scenarioData.currentInteraction = undefined;
  return summaryRoute(scenario.id);
}

/**
 * Only a refused start passes the alert role, so that it is read out when it appears; the notice
 * about an invalid rule is a lasting state.
 */
const Notification = ({ tag, role }: { tag: TextTag; role?: 'alert' }) => (
  <div className="notification" role={role}>
    <SvgIcon iconName={System.OverlayError} />
    <span>{coreLocalise(tag)}</span>
  </div>
);

interface ScenarioInfoProps {
  scenario: InteractionDto;
}

/**
 * The two change separately: after 'begun' the highlight still runs on, while 'refused' comes with
 * its end.
 */
interface State {
  isTriggered: boolean;
  /** What the home says to the last start. */
  answer?: 'begun' | 'refused';
}

/** A stored scenario in a list: opens its summary, and runs it when the user may start it by hand. */
export class ScenarioInfo extends PromiseTrackingPage<ScenarioInfoProps, State> {
  constructor(props: ScenarioInfoProps) {
    super(props);
    this.state = { isTriggered: false };
  }

  /** Highlighted until it has begun, and long enough to be seen. */
  #run = oneAtATime(async () => {
    // Clears the last answer too, so the notice of a refusal goes as soon as the user tries again.
    this.setState({ isTriggered: true, answer: undefined });
    // Reported as soon as the home answers, not at the end of the highlight. The row may have left
    // the page by then, hence the check for being mounted.
    const begun = triggerScenario(this.props.scenario).then(() =>
      this.setStateIfMounted({ answer: 'begun' }),
    );
    // Takes the same promise, so that a failure is still told when there is no row left to show
    // it.
    this.tellIfLeft(begun, 'RuleNotStarted');
    try {
      // Success waits for the slower of the two; a refusal rejects at once and cuts the highlight
      // short.
      await Promise.all([begun, delay(highlightTime).promise]);
      this.setStateIfMounted({ isTriggered: false, answer: undefined });
    } catch (error) {
      log.warn('The scenario could not be started', error);
      this.setStateIfMounted({ isTriggered: false, answer: 'refused' });
    }
  });

  #press = (event: MouseEvent): void => {
    // Without this the click would reach the row and open the summary as well.
    event.stopPropagation();
    void this.#run();
  };

  #open = (): void => this.goTo(pathOf(this.props.scenario));

  /**
   * The order decides: being off hides everything else, a scenario that cannot be started by hand
   * gets the arrow, and an incomplete one gets nothing. A dead scenario keeps its button, since
   * that is not asked here.
   */
  #side(): ReactNode {
    const { scenario } = this.props;
    if (!isActive(scenario)) {
      return (
        <span className="sleep_scenario">
          <SvgIcon iconName={System.ScenarioSleep} />
          {coreLocalise('Off')}
        </span>
      );
    }
    if (!hasViaUiTrigger(scenario)) return <SvgIcon iconName={System.Next} />;
    if (isIncomplete(scenario)) return null;
    const { isTriggered, answer } = this.state;
    return (
      <>
        <button
          type="button"
          className={classes(
            'button_icon trigger play',
            ('ontouchstart' in window || navigator.maxTouchPoints > 0) && 'touch_enabled',
            isTriggered && 'triggered',
          )}
          onClick={this.#press}
        >
          <SvgIcon iconName={System.TriggerScenario} />
          <span className="only_heard">{`${coreLocalise('Accessibility_Play_Scenario')}: ${scenario.name}`}</span>
        </button>
        <span className="only_heard" role="status">
          {answer === 'begun' && coreLocalise('RuleStartedTag')}
        </span>
      </>
    );
  }

  /**
   * The test for an incomplete scenario has to stand before the one for a dead one, which reads
   * the rules without a guard. Enter is handled on the inner link alone, so that pressing it on
   * the play button does not open the row too.
   */
  override render() {
    const { scenario } = this.props;
    const description = getScenarioDescriptionFromDTO(scenario);
    return (
      <div
        className={classes('list_item notify linked', !isActive(scenario) && 'asleep')}
        onClick={this.#open}
      >
        <div className="content_with_sides">
          <div
            className="content_main"
            role="link"
            tabIndex={0}
            onKeyDown={({ key }) => key === 'Enter' && this.#open()}
          >
            <RowTitle>{scenario.name}</RowTitle>
            {description && <p>{description}</p>}
          </div>
          <div className="content_action">{this.#side()}</div>
        </div>
        {(isIncomplete(scenario) || isDead(scenario)) && (
          <Notification tag="CustomScenario_InvalidNotification" />
        )}
        {this.state.answer === 'refused' && <Notification tag="RuleNotStartedTag" role="alert" />}
      </div>
    );
  }
}

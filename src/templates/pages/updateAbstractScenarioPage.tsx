import { log } from '../../log/log.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { ScenarioSavingPage } from '../../ruleEditor/rule/scenarioSavingPage.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { incomplete, outcomeRoute, unanswered } from '../../rules/ruleRoutes.ts';
import { createInteractionDTO } from '../../rules/stored/scenarioWriter.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { getController } from '../templateControllerFactory.ts';
import { templateViewHolder } from '../templateViewHolder.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { asEditPageOfAny } from './wizardPageGuard.tsx';

interface UpdateAbstractScenarioPageProps {
  params: { templateId: string; operation: string; requiresDiscoveredDevice?: string };
}

/** Only the protection from mould has these. */
interface ViewWithStateDevice extends TemplateViewModel {
  selectedVariableActuator?: unknown;
  getAction?(): { notification?: unknown };
}

/** A rule of it would never start or do nothing, and might replace one that works: the plug-in behind it may be missing. */
const isDead = ({ rules }: InteractionDto): boolean =>
  rules.some(({ triggers, actions }) => !triggers?.length || !actions?.length);

/** Saves or deletes what a wizard has made. Nothing is to be seen but that it goes on. */
class UpdateAbstractScenario extends ScenarioSavingPage<
  UpdateAbstractScenarioPageProps,
  { isSaving: boolean }
> {
  readonly #controller = getController(this.props.params.templateId);
  #scenarioId = '';
  #isBegun = false;
  #isSent = false;

  constructor(props: UpdateAbstractScenarioPageProps) {
    super(props);
    // Its reset at the sign-out says nothing about a device.
    this.observe('mouldProtection', (change) => 'id' in change && this.#onStateDevice(change.id));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#isBegun) return;
    this.#isBegun = true;
    const { operation } = this.props.params;
    const { viewModel } = this.#controller;
    // A device may have been removed since the last step.
    if (operation === 'save' && viewModel.isInvalid())
      return this.goInto(outcomeRoute('error', this.#settled(this.#controller.getScenario()).id, incomplete));
    // The view may get its state device while the scenario is built.
    const isWaiting = this.#needsStateDevice();
    const scenario = this.#settled(this.#controller.getScenario(operation === 'save'));
    if (operation === 'delete') this.delete(scenario);
    else if (operation !== 'save') log.warn(`Unknown operation: ${operation}`);
    else if (!isWaiting) this.#saveUnlessDead(scenario);
  }

  #needsStateDevice(): boolean {
    const view: ViewWithStateDevice = this.#controller.viewModel;
    const isAnnounced = this.props.params.requiresDiscoveredDevice === 'true';
    return !view.selectedVariableActuator && (isAnnounced || Boolean(view.getAction?.().notification));
  }

  #settled(scenario: Scenario): Scenario {
    templateViewHolder.settleId(scenario);
    this.#scenarioId = scenario.id;
    scenario.isInEditMode = this.#controller.viewModel.isInEditMode;
    return scenario;
  }

  #onStateDevice(deviceId: string | undefined): void {
    // The answer to a save that was left may come while another scenario is being deleted.
    if (this.#isSent || this.props.params.operation !== 'save') return;
    if (deviceId)
      this.#saveUnlessDead(this.#settled(this.#controller.getScenarioWithVariableActuator!(deviceId)));
    // No rule was sent: the next try makes the state.
    else this.goInto(outcomeRoute('error', this.#scenarioId, unanswered));
  }

  #saveUnlessDead(scenario: Scenario): void {
    if (isDead(createInteractionDTO(scenario)))
      return this.goInto(outcomeRoute('error', scenario.id, incomplete));
    this.#isSent = true;
    this.save(scenario);
  }

  protected override onSaved({ id }: Scenario): void {
    // A step back from the outcome leads past the pages that have made it.
    templateViewHolder.setView(undefined);
    this.goInto(outcomeRoute('valid', id));
  }

  /** A step back from the outcome must not save again. */
  protected override tellFailure(route: string): void {
    this.goInto(route);
  }

  protected override onDeleted(): void {
    this.goBackTo(this.getBackUrl('/deleteScenario'));
  }

  override render() {
    return <PendingOverlay showOverlay pendingText="SavingChangesPendingModal" />;
  }
}

export const UpdateAbstractScenarioPage = asEditPageOfAny(UpdateAbstractScenario);

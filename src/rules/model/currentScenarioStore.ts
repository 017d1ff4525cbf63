import { noop } from 'es-toolkit';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { log } from '../../log/log.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import { currentScenarioActions } from './currentScenarioActions.ts';
import { addNewScenario, dropEditedScenario, getEditedScenario } from './editorScenarioList.ts';
import { InteractionValueStore } from './interactionValueStore.ts';
import type { Scenario, ScenarioMetadata } from './scenario.ts';
import type { ScenarioInteraction } from './scenarioInteraction.ts';
import { ScenarioRule } from './scenarioRule.ts';
import { scenarioSources } from './scenarioSources.ts';

function keepInWorkingList(scenario: Scenario): void {
  const scenarios: Scenario[] = entityCache.scenarioData.scenarios;
  const position = scenarios.findIndex(({ id }) => id === scenario.id);
  if (position >= 0) scenarios[position] = scenario;
  else scenarios.push(scenario);
}

/** The scenario that the rule editor shows. A change goes into a copy: screens that hold the old one never see it change. */
export class CurrentScenarioStore extends Store<{ scenario?: Scenario }> {
  constructor() {
    super(() => ({ scenario: undefined }), currentScenarioActions, systemActions);
  }

  /** Somebody may rename, remove or add a device while its rule is being edited. */
  #publish(scenario: Scenario): void {
    scenarioSources.followDevices(scenario);
    scenarioSources.completeScenario(scenario);
    this.setState({ scenario });
  }

  /** Publishes a changed copy of the scenario on show. */
  #change(change: (scenario: Scenario) => void): void {
    if (!this.state.scenario) return;
    const scenario = deepCopy(this.state.scenario);
    change(scenario);
    this.#publish(scenario);
  }

  /** The same, and the working list takes the copy too. */
  #changeAndKeep(change: (scenario: Scenario) => void): void {
    this.#change((scenario) => {
      change(scenario);
      keepInWorkingList(scenario);
    });
  }

  onSetScenario(scenarioId: string): void {
    let scenario = getEditedScenario(scenarioId);
    if (!scenario) {
      scenario = scenarioSources.readStoredScenario(scenarioId);
      if (!scenario) {
        log.warn(`There is no scenario ${scenarioId}`);
        return this.setState({ scenario: undefined });
      }
      addNewScenario(scenario);
    }
    scenarioSources.prepareScenarioSummary(scenario);
    keepInWorkingList(scenario);
    this.#publish(scenario);
  }

  onSetEditMode(editing: boolean): void {
    this.#changeAndKeep((scenario) => (scenario.isInEditMode = editing));
  }

  onUpdateMetadata(metadata: ScenarioMetadata): void {
    this.#changeAndKeep((scenario) => scenario.setMetadata(metadata));
  }

  onAddOrUpdateInteraction(ruleId: string, interaction: ScenarioInteraction): void {
    if (!this.state.scenario?.getRule(ruleId)) return log.warn(`The scenario has no rule ${ruleId}`);
    InteractionValueStore.forgetKeptFragments();
    // The pages go on changing theirs.
    const own = deepCopy(interaction);
    this.#changeAndKeep((scenario) => scenario.getRule(ruleId)!.addOrUpdateInteraction(own));
  }

  onUpdateScenario(given: Scenario): void {
    InteractionValueStore.forgetKeptFragments();
    const scenario = deepCopy(given);
    keepInWorkingList(scenario);
    this.#publish(scenario);
  }

  onUpdateScenarioInStorage(scenario: Scenario): void {
    keepInWorkingList(scenario);
  }

  onAddRule(): void {
    this.#change((scenario) => scenario.addRule(new ScenarioRule()));
  }

  onDeleteRule(ruleId: string): void {
    this.#change((scenario) => {
      if (scenario.deleteRule(ruleId)) InteractionValueStore.deleteRule(ruleId);
    });
  }

  onDeleteInteraction(ruleId: string, interactionId: string): void {
    this.#changeAndKeep((scenario) => {
      if (!scenario.deleteInteractionFromRule(ruleId, interactionId)) return;
      scenario.tryResetDelayOrFreezeTimers(ruleId);
      InteractionValueStore.deleteInteraction(ruleId, interactionId);
    });
  }

  onSetFreezeTime(seconds: number): void {
    this.#change((scenario) => (scenario.freezeTime = seconds));
  }

  // Pages read names and rooms from the home when they draw the scenario: a new copy lets them draw again.

  onInitialized(): void {
    this.#change(noop);
  }

  onAddOrUpdateDevice(): void {
    this.#change(noop);
  }

  /** Rules can use a new device only now: its capabilities come after it. */
  onChangeCapability(): void {
    this.#change(noop);
  }

  onPluginsInstalled(): void {
    this.#change(noop);
  }

  onChangeLocation(): void {
    this.#change(noop);
  }

  onRemoveDevice(): void {
    this.#change(noop);
  }

  onDeleteScenario(): void {
    if (this.state.scenario) dropEditedScenario(this.state.scenario.id);
  }
}

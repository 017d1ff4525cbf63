import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';

interface ScenariosState {
  /** The rules as the central unit stores them, by id. */
  scenarios: Record<string, InteractionDto>;
}

/** The rules. Tells of new templates, too: `getTemplates` has them. */
export class ScenarioPluginStore extends Store<ScenariosState> {
  constructor() {
    super(() => ({ scenarios: {} }), systemActions);
  }

  override reset(): void {
    entityCache.predefinedScenarios.clear();
    entityCache.scenarios.unload();
    super.reset();
  }

  #publishScenarios(): void {
    this.setState({ scenarios: { ...entityCache.scenarios.value() } });
  }

  onInitialized(): void {
    this.#publishScenarios();
  }

  /** A first start shows the home before the templates are there. */
  onPluginsInstalled(): void {
    this.#publishScenarios();
  }

  onAddScenarioPlugin(plugin: ScenarioTemplate): void {
    entityCache.predefinedScenarios.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.#publishScenarios();
  }

  onAddInteraction(interaction: InteractionDto): void {
    this.onChangeInteraction(interaction);
  }

  onChangeInteraction(interaction: InteractionDto): void {
    entityCache.scenarios.define(interaction.id, interaction);
    this.#publishScenarios();
  }

  onRemoveInteraction(interactionId: string): void {
    void entityCache.scenarios.undefine(interactionId);
    this.#publishScenarios();
  }
}

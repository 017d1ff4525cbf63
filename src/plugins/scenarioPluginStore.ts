/*
 * Keeps the rules and the templates for them available to the user interface. Actions write to the
 * entity cache first and then publish a fresh shallow copy from it, so the cache stays the source
 * and the state is a snapshot. A change made to the cache alone does not show until something is
 * published.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

interface ScenariosState {
  /** Templates for rules. */
  plugins: PluginRecord[];
  /** The rules as the central unit stores them, by id. */
  scenarios: Record<string, InteractionDto>;
}

/** The rules and their templates. */
export class ScenarioPluginStore extends Store<ScenariosState> {
  constructor() {
    super(() => ({ plugins: [], scenarios: {} }), systemActions);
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
    this.setState({
      plugins: [...entityCache.predefinedScenarios.all()],
      scenarios: { ...entityCache.scenarios.value() },
    });
  }

  onAddScenarioPlugin(plugin: PluginRecord): void {
    // A template with a known id takes the place of the old one instead of appearing twice.
    entityCache.predefinedScenarios.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.setState({ plugins: [...entityCache.predefinedScenarios.all()] });
  }

  /**
   * Adding and changing share one path, since a rule is stored under its id either way.
   */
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

/**
 * Extends the registry's interface for the type checker only; nothing is registered at run time by
 * this.
 */
declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    scenarios: ScenarioPluginStore;
  }
}

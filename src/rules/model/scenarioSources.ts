import type { Scenario } from './scenario.ts';

interface ScenarioSources {
  /** The editor's scenario of a stored rule set. */
  readStoredScenario(id: string): Scenario | undefined;
  /** Completes a scenario made from a ready-made template. */
  prepareScenarioSummary(scenario: Scenario): Scenario;
  /** Renames and takes out devices as somebody has done in the home meanwhile. */
  followDevices(scenario: Scenario): void;
}

/** What the store needs of the rule screens' modules. They come with those screens, not with the first one. */
export const scenarioSources: ScenarioSources = {
  readStoredScenario: () => undefined,
  prepareScenarioSummary: (scenario) => scenario,
  followDevices: () => {},
};

export const provideScenarioSources = (sources: Partial<ScenarioSources>): void =>
  void Object.assign(scenarioSources, sources);

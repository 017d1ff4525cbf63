import type { Scenario } from './scenario.ts';

interface ScenarioSources {
  /** The editor's scenario of a stored rule set. */
  readStoredScenario(id: string): Scenario | undefined;
  /** Gives a scenario that is being opened what its ready-made template tells of. */
  prepareScenarioSummary(scenario: Scenario): void;
  /** Completes these parts, as far as the home has the devices for them. */
  completeScenario(scenario: Scenario): void;
  /** Renames and takes out devices as somebody has done in the home meanwhile. */
  followDevices(scenario: Scenario): void;
}

/** What the store needs of the rule screens' modules. They come with those screens, not with the first one. */
export const scenarioSources: ScenarioSources = {
  readStoredScenario: () => undefined,
  prepareScenarioSummary: () => {},
  followDevices: () => {},
  completeScenario: () => {},
};

export const provideScenarioSources = (sources: Partial<ScenarioSources>): void =>
  void Object.assign(scenarioSources, sources);

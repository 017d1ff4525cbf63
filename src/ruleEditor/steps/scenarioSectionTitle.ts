import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';

/** "When" or "Then": the title of a page that edits the interaction. */
export const getTitle = ({ scenarioCapabilityType }: ScenarioInteraction): string =>
  coreLocalise(
    scenarioCapabilityType === ScenarioCapabilityType.CONDITION
      ? 'CustomScenario_When'
      : 'CustomScenario_Then',
  );

/*
 * Turns scenarios and templates into lists of rows, and decides for a device which of the two to
 * show. Scenarios the user already has come first: a single one hides the recommendations.
 */
import type { ReactNode } from 'react';
import type { Device } from '../../records/records.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { getTemplatesForDevice } from '../../rules/readyMade/templateAvailability.ts';
import { metadataLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { GrowingList } from '../../ui/lists/growingList.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { ScenarioSummary } from '../../ui/lists/scenarioSummary.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { PredefinedScenarioInfo } from './predefinedScenarioInfo.tsx';
import { ScenarioInfo } from './scenarioInfo.tsx';

/**
 * Keeps the order in which the scenarios are given.
 */
export const showNormalScenarios = (scenarios: readonly InteractionDto[]): ReactNode => (
  <GrowingList items={scenarios} row={(scenario) => <ScenarioInfo scenario={scenario} />} />
);

/**
 * The name is worked out before sorting, because the order follows the text in the user's language
 * and not the id. The sort makes a new array, so the caller's list stays as it was.
 */
export const showPredefinedScenarios = (templates: readonly ScenarioTemplate[]): ReactNode => (
  <RowList>
    {templates
      .map((plugin) => ({ plugin, name: metadataLocalise(plugin.localization, plugin.ScenarioId) }))
      .toSorted(byName(({ name }) => name))
      .map(({ plugin, name }) => (
        <PredefinedScenarioInfo key={plugin.ScenarioId} plugin={plugin} name={name} />
      ))}
  </RowList>
);

interface UsedOrRecommendedProps {
  /** Those that use the device, or what is asked about it. */
  findScenarios: () => readonly InteractionDto[];
  /**
   * Without a device nothing is recommended, even when that is asked for.
   */
  device: Device | undefined;
  showRecommended?: boolean;
}

/** What the user has made of a device. As long as that is nothing, what they could. */
export function UsedOrRecommended({ findScenarios, device, showRecommended }: UsedOrRecommendedProps) {
  // The value is not used, but the subscription is needed: it draws the component again when
  // scenarios change, and findScenarios then looks afresh.
  useStore('scenarios', (state) => state.scenarios);
  const scenarios = findScenarios();
  if (scenarios.length) {
    return <ScenarioSummary titleTag="ScenariosTag">{showNormalScenarios(scenarios)}</ScenarioSummary>;
  }
  const templates = showRecommended && device ? getTemplatesForDevice(device) : [];
  // Leaves out the heading as well, so no empty section appears.
  if (!templates.length) return null;
  return (
    <ScenarioSummary titleTag="RecommendedScenariosTag">{showPredefinedScenarios(templates)}</ScenarioSummary>
  );
}

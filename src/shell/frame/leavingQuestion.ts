import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { hasUnsavedChanges } from '../../devices/deviceSettingsChanges.ts';
import { getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { hasUnsavedForm } from '../../ui/dialogs/unsavedForm.ts';

/** The question to ask before the page is left by the menu, if there is unfinished work on it. */
export function leavingQuestion(path: string, scenarioId?: string): TextTag | undefined {
  if (hasUnsavedChanges() || hasUnsavedForm()) return 'UnsavedChangesWarning';
  const { inclusionUrls, scenarioUrls } = staticConfig.generalStatic;
  if (inclusionUrls.some((fragment) => path.includes(fragment))) return 'AbortInclusionTag';
  if (!scenarioUrls.some((fragment) => path.includes(fragment))) return undefined;
  if (path.includes('scenarioSummaryView')) {
    const scenario = getEditedScenario(scenarioId);
    // Only a ready-made scenario is edited on its summary.
    if (!(scenario?.isPredefinedScenario && scenario.isInEditMode)) return undefined;
  }
  return 'UnsavedChangesWarning';
}

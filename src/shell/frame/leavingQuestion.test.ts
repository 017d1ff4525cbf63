/*
 * Checks which question, if any, leavingQuestion gives for a path and scenario id, with one row
 * per case.
 */
import { beforeEach, expect, test } from 'vitest';
import { addNewScenario, getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { leavingQuestion } from './leavingQuestion.ts';

// Makes both scenarios editable before each case, so that only isPredefinedScenario tells them
// apart. The id 'gone' is never added, which covers a lookup that finds no scenario.
beforeEach(() => {
  for (const [id, isPredefinedScenario] of Object.entries({ readyMade: true, own: false })) {
    // The list outlives a single test, so a scenario is added only when it isn't there yet.
    if (!getEditedScenario(id)) addNewScenario({ id, isPredefinedScenario } as never);
    getEditedScenario(id)!.isInEditMode = true;
  }
});

test.each([
  ['/home', undefined, undefined],
  ['/addDevice/lamps', undefined, 'AbortInclusionTag'],
  ['/selectDeviceCategory', undefined, undefined],
  ['/deviceInclusionFinish', undefined, undefined],
  ['/specifyDevices/rule/1', undefined, 'UnsavedChangesWarning'],
  ['/jsScenarioPluginPage/alarm/recipients', undefined, 'UnsavedChangesWarning'],
  ['/scenarioSummaryView/readyMade', 'readyMade', 'UnsavedChangesWarning'],
  ['/scenarioSummaryView/own', 'own', undefined],
  ['/scenarioSummaryView/gone', 'gone', undefined],
])('leaving %s by the menu', (path, scenarioId, question) => {
  expect(leavingQuestion(path, scenarioId)).toBe(question);
});

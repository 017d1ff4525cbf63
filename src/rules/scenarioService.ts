import { omit } from 'es-toolkit';
import { addScenario, showCategories } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { assure } from '../data/domain/assure.ts';
import { changeRecord } from '../data/domain/changeRecord.ts';
import { waitForInteractionDeleted, waitForInteractionUpdated } from '../data/domain/eventWaiters.ts';
import { isActive } from '../data/domain/scenarioDtoHelpers.ts';
import { findScenarioRecord } from '../data/domain/scenarioLookups.ts';
import { deleteScenarioFromServer } from '../data/domain/scenarioQueries.ts';
import { endWindowReduction, isWindowOpen } from '../data/domain/windowReduction.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
// oxlint-disable-next-line no-restricted-imports -- sent by `assure`
import { getScenarioById, postScenario, putScenario } from '../data/transport/homeOperations.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { completeScenario } from './completeScenario.ts';
import { dropEditedScenario } from './model/editorScenarioList.ts';
import { Scenario } from './model/scenario.ts';
import { provideScenarioSources } from './model/scenarioSources.ts';
import { prepareScenarioSummary } from './readyMade/predefinedScenarioSupport.ts';
import { getScenarioMetadata, handleAddToHomeScreenTag } from './readyMade/scenarioMetadata.ts';
import { addTemplateMarks } from './readyMade/templateMarks.ts';
import { incomplete } from './ruleRoutes.ts';
import { beginEditOf, findEditOf, isSameSave } from './stored/editedRecords.ts';
import { followDevices } from './stored/followDevices.ts';
import { readRule } from './stored/ruleReader.ts';
import { createInteractionDTO, lacksParts } from './stored/scenarioWriter.ts';

const { errorCodes, generalStatic } = staticConfig;
const { AddToHomeScreenTag, CategoryTag, DescriptionTag } = generalStatic;

interface ReadingOptions {
  /** Leaves the rules out. Reading them files their fragments anew, also under an edit that is going on. */
  ignoreRules?: boolean;
  /** Names of further tags that the model takes over. */
  tags?: readonly string[];
}

/** The editor's model of a stored scenario. */
export function getStoreScenario(record: InteractionDto, options: ReadingOptions = {}): Scenario {
  const scenario = new Scenario();
  scenario.id = record.id;
  scenario.freezeTime = record.freezeTime ?? 0;
  scenario.addToHomeScreen = handleAddToHomeScreenTag(record.tags);
  scenario.setMetadata(getScenarioMetadata(record));
  if (!options.ignoreRules) scenario.addRules((record.rules ?? []).map(readRule));
  addTemplateMarks(scenario, record);
  for (const name of options.tags ?? []) {
    if (record.tags?.[name]) scenario.addTag({ [name]: record.tags[name] });
  }
  return scenario;
}

export function readStoredScenario(id: string): Scenario | undefined {
  const record = findScenarioRecord(id);
  if (!record) return undefined;
  beginEditOf(record);
  const scenario = getStoreScenario(record);
  // A wizard whose plug-in is missing for a while, or another app, finds its own again after a save.
  scenario.addTag(omit(record.tags ?? {}, [AddToHomeScreenTag, CategoryTag, DescriptionTag]));
  return scenario;
}

/** No editor has a control for these: whatever happened to them since it was opened counts. */
function followStored(scenario: Scenario): void {
  const stored = findScenarioRecord(scenario.id);
  if (!stored) return;
  scenario.isActive = isActive(stored);
  scenario.addToHomeScreen = handleAddToHomeScreenTag(stored.tags);
}

/**
 * What the editor's model has no place for, such as the day on which the rule ends. That it is off isn't among it: where
 * the app has no switch for the rule, a save is what puts it in force again.
 */
function membersOfOthers(id: string): Partial<InteractionDto> {
  const stored = findScenarioRecord(id);
  return !stored || isActive(stored) ? { ...stored } : omit(stored, ['validFrom', 'validTo']);
}

async function send(record: InteractionDto): Promise<unknown> {
  if (!entityCache.scenarios.has(record.id)) return postScenario(record);
  try {
    return await putScenario(record);
  } catch (error: any) {
    // Somebody has deleted it, and the user wants it all the same.
    if (error?.errorcode === errorCodes.entityNotFound) return postScenario(record);
    throw error;
  }
}

/** Completes when the home has it. */
export async function saveScenario(scenario: Scenario): Promise<void> {
  // Without a condition that the user sees in it, a rule would always act.
  if (lacksParts(scenario)) {
    const refusal = { errorcode: errorCodes.invalidInteraction, description: incomplete };
    throw Object.assign(new Error('A plug-in has not written its part of the rule'), refusal);
  }
  followStored(scenario);
  const record = { ...membersOfOthers(scenario.id), ...createInteractionDTO(scenario) };
  const { id } = record;
  const edit = findEditOf(id);
  const before = findScenarioRecord(id);
  // The open window was taken out: the rule would never hear that it is closed. A save gives its parts new ids.
  if (before && isWindowOpen(before) && !isWindowOpen(record)) await endWindowReduction(before);
  const found = await assure({
    send: () => send(record),
    told: waitForInteractionUpdated(id),
    read: () => getScenarioById(id, true),
    isIn: (stored) => isSameSave(record, stored),
  });
  if (found) systemActions.changeInteraction(found);
  if (findEditOf(id) !== edit) return;
  // The next edit is compared with what is stored now: the back end may have put it in its own form.
  const stored = findScenarioRecord(id);
  beginEditOf(stored && isSameSave(record, stored) ? stored : record);
}

/** Completes when the home has it. */
export async function removeScenario(id: string): Promise<void> {
  await deleteScenarioFromServer(id, waitForInteractionDeleted(id));
  dropEditedScenario(id);
}

/** Nothing else of the rule changes. Completes when the home has it. */
export async function addScenarioToHomeScreen(id: string): Promise<void> {
  const { tags } = await changeRecord('interaction', id, (record) => {
    record.tags = { ...record.tags, [AddToHomeScreenTag]: 'true' };
  });
  const category = tags?.[CategoryTag];
  if (!category) return;
  addScenario(category, id);
  showCategories([category]);
}

provideScenarioSources({ readStoredScenario, prepareScenarioSummary, followDevices, completeScenario });

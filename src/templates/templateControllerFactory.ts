/*
 * Makes wizard controllers for the view that the holder keeps. A reset first replaces that view;
 * without one, a new controller joins the answers already given, which is how the pages of a
 * wizard share them. Each controller also gets the dirty check, which compares its view with the
 * copy that the holder took when the view was set.
 */
import { isEqual, omit } from 'es-toolkit';
import { findScenarioRecord } from '../data/domain/scenarioLookups.ts';
import { beginEditOf } from '../rules/stored/editedRecords.ts';
import {
  getControllerCreatorFromTemplateId,
  getViewFromScenario,
  getViewFromTemplateId,
} from './templateRegistry.ts';
import { templateViewHolder } from './templateViewHolder.ts';
import type { TemplateViewModel } from './templateViewModel.ts';
import type { TemplateWizardController } from './templateWizardController.ts';

/** Where the wizard was opened is no answer: without the position in the carousel. */
const contentOf = (view: TemplateViewModel): object =>
  omit({ ...view } as Record<string, unknown>, ['position', 'startPosition']);

/**
 * Needs a view in the holder. Edits made in place show up because the reference is a separate deep
 * copy.
 */
const isDirty = (view: TemplateViewModel): boolean =>
  !isEqual(contentOf(view), contentOf(templateViewHolder.getView(true)!));

/** With a reset the view of the stored scenario, or else a fresh one, becomes the current view. */
export function getController(
  templateId: string,
  scenarioId?: string,
  reset = false,
): TemplateWizardController<any> {
  // The choice below hangs on the id, not on the record: an id without a record must not end in a
  // fresh view that looks like the stored scenario.
  if (reset) {
    const stored = findScenarioRecord(scenarioId);
    if (stored) beginEditOf(stored);
    templateViewHolder.setView(scenarioId ? getViewFromScenario(stored) : getViewFromTemplateId(templateId));
  }
  // The template id has to be in the registry, or this call throws.
  const controller = getControllerCreatorFromTemplateId(templateId)!(templateViewHolder.getView()!);
  // Until this is set, a controller answers that nothing has changed.
  controller.setIsDirtyCallback(isDirty);
  return controller;
}

type Shortcut = (scenarioId?: string, reset?: boolean) => TemplateWizardController<any>;

const shortcut =
  (templateId: string): Shortcut =>
  (scenarioId, reset) =>
    getController(templateId, scenarioId, reset);

export const getHeatingRoomController = shortcut('HeatingRoom');
export const getWindowReductionController = shortcut('WindowReduction');
export const getMouldProtectionController = shortcut('MouldProtection');
export const getVirtualResidentController = shortcut('VirtualResident');
export const getEcoOverwriteController = shortcut('EcoOverwrite');

export function getControllerForCurrentViewModel(): TemplateWizardController<any> | undefined {
  // Without a reset, so the answers given so far stay.
  const view = templateViewHolder.getView();
  return view && getController(view.templateId);
}

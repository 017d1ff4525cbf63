import type { InteractionDto } from '../records/ruleRecords.ts';
import { EcoOverwriteTemplateEntry } from './ecoOverwrite/ecoOverwriteController.ts';
import { HeatingRoomTemplateEntry } from './heatingRoom/heatingRoomController.ts';
import { MouldProtectionTemplateEntry } from './mouldProtection/mouldProtectionController.ts';
import type { TemplateViewModel } from './templateViewModel.ts';
import { VirtualResidentTemplateEntry } from './virtualResident/virtualResidentController.ts';
import { WindowReductionTemplateEntry } from './windowReduction/windowReductionController.ts';
import type { WizardEntry } from './wizardEntry.ts';

/** The first that matches counts. */
const templateRegistry: readonly WizardEntry[] = [
  HeatingRoomTemplateEntry,
  WindowReductionTemplateEntry,
  MouldProtectionTemplateEntry,
  VirtualResidentTemplateEntry,
  EcoOverwriteTemplateEntry,
];

const entryOf = (templateId: string): WizardEntry | undefined =>
  templateRegistry.find((entry) => entry.templateId === templateId);

/** Any tag may name the template. */
export function getViewFromScenario(stored: InteractionDto | undefined): TemplateViewModel | undefined {
  if (!stored) return undefined;
  const values = Object.values(stored.tags ?? {});
  return templateRegistry.find(({ templateId }) => values.includes(templateId))?.getView(stored);
}

export const getViewFromTemplateId = (templateId: string): TemplateViewModel | undefined =>
  entryOf(templateId)?.getView();

export const getControllerCreatorFromTemplateId = (
  templateId: string,
): WizardEntry['createController'] | undefined => entryOf(templateId)?.createController;

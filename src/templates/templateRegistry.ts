/*
 * Finds the wizard that belongs to a template id or to a stored scenario, and hands out its view
 * or the function that creates its controller. A stored scenario is matched through the values of
 * its tags, and its view is then marked if the home's lists are unread and it names devices they
 * lack. An unknown id, or a scenario that no entry matches, gives undefined.
 */
import { getCapability } from '../data/domain/capabilityHelpers.ts';
import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { namedBy } from '../data/domain/lostDevices.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { EcoOverwriteWizardEntry } from './ecoOverwrite/ecoOverwriteController.ts';
import { HeatingRoomWizardEntry } from './heatingRoom/heatingRoomController.ts';
import { MouldProtectionWizardEntry } from './mouldProtection/mouldProtectionController.ts';
import type { TemplateViewModel } from './templateViewModel.ts';
import { VirtualResidentWizardEntry } from './virtualResident/virtualResidentController.ts';
import { WindowReductionWizardEntry } from './windowReduction/windowReductionController.ts';
import type { WizardEntry } from './wizardEntry.ts';

/** The first that matches counts. */
const templateRegistry: readonly WizardEntry[] = [
  HeatingRoomWizardEntry,
  WindowReductionWizardEntry,
  MouldProtectionWizardEntry,
  VirtualResidentWizardEntry,
  EcoOverwriteWizardEntry,
];

const entryOf = (templateId: string): WizardEntry | undefined =>
  templateRegistry.find((entry) => entry.templateId === templateId);

/** While the home's lists are late, the phone's older ones may lack what somebody has just added to a rule. */
const namesUnread = ({ rules }: InteractionDto): boolean =>
  (isUnread('devices') || isUnread('capabilityConfigs')) &&
  namedBy(rules).some((id) => !getCapability(id) || !getDeviceByCapabilityId(id));

/** Any tag may name the template. */
export function getViewFromScenario(stored: InteractionDto | undefined): TemplateViewModel | undefined {
  // The factory passes undefined on when the scenario's record is gone.
  if (!stored) return undefined;
  // Only the values are compared, whatever their keys. If they name two templates, the order of
  // the registry decides and not that of the tags.
  const values = Object.values(stored.tags ?? {});
  const view = templateRegistry.find(({ templateId }) => values.includes(templateId))?.getView(stored);
  // Set before the holder copies the view, so the flag is in the reference too and doesn't count
  // as a change.
  if (view) view.hasUnreadDevices = namesUnread(stored);
  return view;
}

export const getViewFromTemplateId = (templateId: string): TemplateViewModel | undefined =>
  entryOf(templateId)?.getView();

/**
 * The function is handed out apart from its entry, so it must not rely on `this`.
 */
export const getControllerCreatorFromTemplateId = (
  templateId: string,
): WizardEntry['createController'] | undefined => entryOf(templateId)?.createController;

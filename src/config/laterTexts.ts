/*
 * Registers the wording of the subsystems as a side effect of being imported. One tuple gathers
 * the records of texts, `addTexts` receives it once while the module is evaluated, and the type
 * `TextTag` is computed from the same tuple, so registration and compile-time checking cover the
 * same texts. An `import type` of `TextTag` is erased and registers nothing; code that needs the
 * texts at run time has to load the module itself.
 */
import { addTexts, type FirstTag } from './coreLocalisation.ts';
import { deviceTexts } from './wording/devices.ts';
import { ecoOverwriteTexts } from './wording/ecoOverwrite.ts';
import { firstStepsTexts } from './wording/firstSteps.ts';
import { homeTexts } from './wording/home.ts';
import { householdTexts } from './wording/household.ts';
import { inclusionTexts } from './wording/inclusion.ts';
import { inputTexts } from './wording/inputs.ts';
import { messageTexts } from './wording/messages.ts';
import { migrationTexts } from './wording/migration.ts';
import { mouldProtectionTexts } from './wording/mouldProtection.ts';
import { networkTexts } from './wording/network.ts';
import { privacyTexts } from './wording/privacy.ts';
import { reportTexts } from './wording/reports.ts';
import { roomTexts } from './wording/rooms.ts';
import { ruleChoiceTexts } from './wording/ruleChoices.ts';
import { ruleTexts } from './wording/rules.ts';
import { serviceTexts } from './wording/services.ts';
import { settingsTexts } from './wording/settings.ts';
import { setupTexts } from './wording/setup.ts';
import type { TagOf } from './wording/texts.ts';
import { timeZoneTexts } from './wording/timeZones.ts';
import { virtualResidentTexts } from './wording/virtualResident.ts';
import { wifiTexts } from './wording/wifi.ts';
import { wizardTexts } from './wording/wizards.ts';

/** The texts of the subsystems. Their screens and the plug-ins wait for this module, the first screen doesn't. */
const laterTexts = [
  deviceTexts,
  firstStepsTexts,
  homeTexts,
  householdTexts,
  inputTexts,
  inclusionTexts,
  messageTexts,
  roomTexts,
  ruleTexts,
  ruleChoiceTexts,
  reportTexts,
  serviceTexts,
  settingsTexts,
  privacyTexts,
  setupTexts,
  timeZoneTexts,
  wifiTexts,
  networkTexts,
  wizardTexts,
  migrationTexts,
  virtualResidentTexts,
  ecoOverwriteTexts,
  mouldProtectionTexts,
] as const;
// Imports are evaluated first, so the records are complete here. Importing a further record isn't
// enough: until it stands in the tuple, its texts are neither registered nor part of `TextTag`.
addTexts(laterTexts);

/** The tag of a text that exists. */
export type TextTag = FirstTag | TagOf<typeof laterTexts>;

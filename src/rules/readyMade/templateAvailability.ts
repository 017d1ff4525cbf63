import { escapeRegExp } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { compareVersions } from '../../data/domain/compareVersions.ts';
import {
  filterDevicesByTypesList,
  getDevicesByDeviceUid,
  getDeviceUid,
  getDeviceUIdWithoutVersion,
} from '../../data/domain/deviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import {
  getSupportedDeviceForPlugin,
  getSupportedDevicesByCapabilityClass,
} from '../../plugins/supportedDeviceHelpers.ts';
import type { Device } from '../../records/records.ts';
import type { ScenarioTemplate, TemplateRequirement } from '../../records/scenarioTemplate.ts';
import { getEditedScenario } from '../model/editorScenarioList.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { getScenarioDevices } from '../offer/scenarioDeviceLines.ts';
import { findGroupById, getTemplates } from './templateLookups.ts';

const { TEMPLATE_GROUP_ID, TEMPLATE_ID } = staticConfig.generalStatic;

/**
 * Devices count once for each capability of the class, and all of them again when their kind has it on both sides of
 * a rule: the numbers in templates are meant so.
 */
const devicesOfClass = (capabilityClass: string): Device[] =>
  getSupportedDevicesByCapabilityClass(capabilityClass).flatMap(
    ({ DeviceUid, InteractionCapabilities = [], ActionMapping = [] }) =>
      [...InteractionCapabilities, ...ActionMapping]
        .filter(({ CapabilityClass }) => CapabilityClass === capabilityClass)
        .flatMap(() => getDevicesByDeviceUid(DeviceUid)),
  );

/** Any part of a UID will do, such as "HLL" of "BT-HLL", but "HLLE" is another kind. */
function devicesOfPlugin({ Plugin = '', TypeCategoryFilter }: TemplateRequirement): Device[] {
  const wanted = new RegExp(String.raw`${escapeRegExp(Plugin)}(?![a-z\d])`, 'i');
  const devices = entityCache.devices.filter((device) => wanted.test(getDeviceUid(device)));
  return TypeCategoryFilter ? filterDevicesByTypesList(devices, TypeCategoryFilter) : devices;
}

/** Behaviours that reach down to no less than a certain value; those without a range reach to 2. */
function countInRange(devices: readonly Device[], { Id, MinAvailable = 0 }: TemplateRequirement): number {
  const pairs = devices.map((device) => ({ id: device.id, deviceUid: getDeviceUid(device) }));
  return (['Triggers', 'Conditions', 'Actions'] as const)
    .flatMap((behaviourType) => getScenarioDevices(pairs, behaviourType, { id: Id }))
    .filter(({ range }) => (range?.min ?? 2) >= MinAvailable).length;
}

function isMet(requirement: TemplateRequirement): boolean {
  const { CapabilityClass, Plugin, MinAvailable, Number: needed } = requirement;
  const candidates = CapabilityClass ? devicesOfClass(CapabilityClass) : [];
  if (CapabilityClass && needed !== undefined && candidates.length >= needed) return true;
  if (Plugin && devicesOfPlugin(requirement).length >= (needed ?? 1)) return true;
  return MinAvailable !== undefined && countInRange(candidates, requirement) >= (needed ?? 1);
}

/** Whether the home lacks a device that the template cannot do without. */
export const hasMissingDevice = ({ RequiredPlugins = [] }: ScenarioTemplate): boolean =>
  !RequiredPlugins.every((alternatives) => alternatives.some(isMet));

/** "a.b.c.1.0" is version "0" of "a.b.c.1". */
const split = (uid: string): [base: string, version: string] => {
  const end = uid.lastIndexOf('.');
  return [uid.slice(0, end), uid.slice(end + 1)];
};

function isReplacedBy(known: string, wanted: string): boolean {
  const [base, version] = split(wanted);
  const [knownBase, knownVersion] = split(known);
  return knownBase === base && compareVersions(knownVersion, version) <= 0;
}

/** Kinds of devices to buy for a part of a ready-made scenario. */
export function getMissingDeviceUids(scenarioId: string, interaction: ScenarioInteraction): string[] {
  const templateId = getEditedScenario(scenarioId)?.tags[TEMPLATE_ID];
  const group = findGroupById(templateId, interaction.tags[TEMPLATE_GROUP_ID]);
  let missing: string[] = [];
  for (const uid of group?.Filter ?? []) {
    const supportedDevice = getSupportedDeviceForPlugin(uid);
    if (!supportedDevice) continue;
    const wanted: string[] = supportedDevice.PredefinedRequiredDevices?.[
      interaction.capability?.nameId ?? ''
    ] ?? [uid];
    missing = missing.filter((known) => !wanted.some((each) => isReplacedBy(known, each)));
    missing.push(...wanted);
  }
  return missing;
}

/** The templates to recommend for a device. */
export function getTemplatesForDevice(device: Device): ScenarioTemplate[] {
  const uid = getDeviceUid(device).toUpperCase();
  const kind = getDeviceUIdWithoutVersion(device).toUpperCase();
  return getTemplates().filter((template) => {
    const { PlugInGroups = {}, RequiredPlugins = [] } = template;
    const isMeant =
      Object.values(PlugInGroups).some(({ Filter }) => Filter?.some((each) => each.toUpperCase() === uid)) ||
      RequiredPlugins.flat().some(({ Plugin }) => Plugin?.toUpperCase() === kind);
    return isMeant && !hasMissingDevice(template);
  });
}

/*
 * Builds the two-level list of what can be added by hand: categories, and in each the entries of
 * plug-ins or of single devices. The offered plug-ins are gone through one by one and write into
 * one shared array of nodes, where a category is found or made and an entry like a former one is
 * left out. The order of adding therefore decides what stays. The ids given to the entries can be
 * taken apart again into plug-in and device.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { compareVersions } from '../data/domain/compareVersions.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Introduction } from '../records/inclusionDeclarations.ts';
import type { PluginRecord, SupportedDevice } from '../records/pluginRecord.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { byName } from '../text/nameOrder.ts';
import { getProduct, isSet } from './productHelpers.ts';

/** "" without a plug-in. */
export function getPluginManufacturer(plugin: PluginRecord | undefined): string {
  if (!plugin) return '';
  return plugin.DeviceManufacturer
    ? metadataLocalise(plugin.localization, plugin.DeviceManufacturer)
    : coreLocalise('ZelvioManufacturer');
}

export interface CatalogueEntry {
  /** The plug-in's id, or that, "_" and a device UID. */
  id: string;
  label: string | undefined;
  manufacturer: string;
  icon?: string;
}
export interface CatalogueNode {
  id: string;
  label: string | undefined;
  children: CatalogueEntry[];
}

/** A plug-in may hide while its driver is missing. */
function isOffered({ type, Type, HideWhenNoDriver, SupportedDevices, PreDetection }: PluginRecord): boolean {
  const { supportedManualInclusionPluginTypes } = staticConfig.generalStatic;
  if (type !== 'device' || !supportedManualInclusionPluginTypes.includes(Type ?? '')) return false;
  if (!HideWhenNoDriver) return true;
  // The first device with a `PreDetection` decides; the plug-in's own counts only where no device
  // has one.
  const detection = SupportedDevices?.find((device) => device.PreDetection)?.PreDetection ?? PreDetection;
  return isSet(getProduct(detection?.DetectionProductName)?.provisioned);
}

/** "WenraDevices.ORX.HLL.1.0" is version "1.0" of the model "WenraDevices.ORX.HLL". */
const modelIn = (uid: string): string => uid.split('.').slice(0, 3).join('.');
const versionIn = (uid: string): string => uid.split('.').slice(3).join('.');

/** Plug-in and device of an entry's id. The UID may hold a "_" itself. */
export function readEntryId(id: string): { pluginId: string; deviceUid?: string } {
  // The first "_" parts the two, so a plug-in's id must hold none: "Lamp_A.B.C_D.1.0" gives "Lamp"
  // and "A.B.C_D.1.0". Without any "_" the UID is undefined.
  const [pluginId = '', ...uid] = id.split('_');
  return { pluginId, deviceUid: uid.join('_') || undefined };
}

/** "Lamp_WenraDevices.ORX.HLL.1.0" is of the model "WenraDevices.ORX.HLL", whatever its version. */
function modelOf({ id }: CatalogueEntry): string | undefined {
  const { deviceUid } = readEntryId(id);
  return deviceUid && modelIn(deviceUid);
}

/**
 * Entries of plug-ins have no model. Two undefined models must not count as equal, or a category
 * could hold just one such entry. The plug-in's id is not compared for models, so two plug-ins
 * that serve the same model share the entry of the first.
 */
const isSameEntry = (one: CatalogueEntry, other: CatalogueEntry): boolean =>
  one.id === other.id || (modelOf(one) !== undefined && modelOf(one) === modelOf(other));

function addToCatalogue(nodes: CatalogueNode[], label: string | undefined, entry?: CatalogueEntry): void {
  // Labels that differ only in other signs fall into one node under the first label: "Heating &
  // Air" and "Heating Air" both give "HeatingAir".
  const id = (label ?? '').replace(/[^A-Za-z0-9]/g, '');
  const node = nodes.find((known) => known.id === id);
  if (!node) nodes.push({ id, label, children: entry ? [entry] : [] });
  else if (entry && !node.children.some((known) => isSameEntry(known, entry))) node.children.push(entry);
}

const byVersionDescending = (one: SupportedDevice, other: SupportedDevice): number =>
  compareVersions(versionIn(other.DeviceUid), versionIn(one.DeviceUid));

function addPluginToCatalogue(nodes: CatalogueNode[], plugin: PluginRecord): void {
  const { id, localization, SupportedDevices = [] } = plugin;
  // A plug-in without texts has no labels.
  const say = (tag: string) => localization && metadataLocalise(localization, tag);
  const manufacturer = getPluginManufacturer(plugin);
  const add = (source: Introduction, entryId: string, icon?: string) => {
    const { Description, DeviceCategories = [] } = source;
    for (const category of DeviceCategories) {
      // Without a `Description` there is no entry, yet its category is still made and may stay
      // empty.
      const entry = Description ? { id: entryId, label: say(Description), manufacturer, icon } : undefined;
      addToCatalogue(nodes, say(category), entry);
    }
  };
  // The plug-in's own entry borrows the icon of the first device as listed, before any sorting.
  add(plugin, id, SupportedDevices[0]?.Icon);
  // One device with a `PreDetection` is enough for all devices of the plug-in to be added singly,
  // also those without one.
  if (!SupportedDevices.some(({ PreDetection }) => PreDetection)) return;
  // The highest version of a model comes first, and keeps the others out.
  for (const device of SupportedDevices.toSorted(byVersionDescending)) {
    add(device, `${id}_${device.DeviceUid}`, device.Icon);
  }
}

const byLabel = byName<{ label: string | undefined }>(({ label }) => label);

/** What the user can add by hand, by category. */
export function getLocalizedPluginDeviceCategory(): CatalogueNode[] {
  const nodes: CatalogueNode[] = [];
  for (const plugin of entityCache.plugins.filter(isOffered)) addPluginToCatalogue(nodes, plugin);
  // Sorting by label has to wait until everything is added, since it would otherwise disturb which
  // of two like entries came first.
  return nodes.map((node) => ({ ...node, children: node.children.toSorted(byLabel) })).toSorted(byLabel);
}

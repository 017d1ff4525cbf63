import type { ComponentType } from 'react';
import { getPluginEntry } from '../data/domain/deviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { PluginRecord, SupportedDevice } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import type { CapabilityDeclaration } from '../records/ruleDeclarations.ts';

/** Without a UID the first entry with a `PluginInfo` of its own. */
export const getSupportedDeviceOf = (plugin: PluginRecord, uid?: string): SupportedDevice | undefined =>
  plugin.SupportedDevices?.find(({ DeviceUid, PluginInfo }) => (uid ? DeviceUid === uid : PluginInfo));

/** A page that the plug-in brings. With a UID, the pages of that entry stand for the plug-in's own when it has any. */
export function getPluginJsPage(
  plugin: PluginRecord | undefined,
  name: string | undefined,
  uid?: string,
): ComponentType<any> | undefined {
  const pages = (plugin && uid && getSupportedDeviceOf(plugin, uid)?.JsPages) || plugin?.JsPages;
  return name === undefined ? undefined : pages?.[name];
}

export const getSupportedDeviceForPlugin = (uid: string): SupportedDevice | undefined =>
  entityCache.devicePluginByUid.get(uid)?.supportedDevice;

export function doesDeviceBelongToPlugin(device: Device | undefined, pluginId: string | undefined): boolean {
  if (!device || !pluginId) return false;
  return getPluginEntry(device).plugin?.id === pluginId;
}

/** The setting that tells like capabilities of the device apart. */
export function getDiscriminantNameByCapabilityType(
  capabilityType: string,
  deviceId: string,
  kind?: 'reports' | 'actions' | (string & {}),
): string | undefined {
  const supportedDevice = entityCache.devicePluginByDeviceId.get(deviceId)?.supportedDevice;
  if (kind === 'reports') {
    const reports = supportedDevice?.Reports?.data;
    return reports?.find(({ PropertyType }) => PropertyType === capabilityType)?.DiscriminantName;
  }
  const declarations: CapabilityDeclaration[] | undefined =
    kind === 'actions' ? supportedDevice?.ActionMapping : supportedDevice?.InteractionCapabilities;
  return declarations?.find(({ CapabilityType }) => CapabilityType === capabilityType)?.DiscriminantName;
}

/** A device that offers the class to both sides of a rule is listed twice. */
export function getSupportedDevicesByCapabilityClass(capabilityClass: string): SupportedDevice[] {
  const offers = (declarations: CapabilityDeclaration[] | undefined) =>
    declarations?.some(({ CapabilityClass }) => CapabilityClass === capabilityClass);
  return entityCache.plugins
    .all()
    .flatMap(({ SupportedDevices = [] }) => [
      ...SupportedDevices.filter(({ InteractionCapabilities }) => offers(InteractionCapabilities)),
      ...SupportedDevices.filter(({ ActionMapping }) => offers(ActionMapping)),
    ]);
}

/*
 * Reads from a plug-in's record what kind it is, whether its driver calls for a restart, and which
 * texts and images introduce it. The functions keep no state. Most weigh what the plug-in says
 * against what its supported device says, and which of the two goes first differs between them.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { PluginRecord, SupportedDevice } from '../records/pluginRecord.ts';
import { getFilePath } from '../text/linkHelpers.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { getSupportedDeviceOf } from './supportedDeviceHelpers.ts';

export const isAddIn = ({ type, Type }: PluginRecord): boolean =>
  type === 'device' && (Type === 'AddIn' || Type === 'VirtualAddIn');

/** Whether the central unit must restart after the device's driver was installed. */
export function isShcResetNeeded(plugin: PluginRecord, deviceUid?: string): boolean {
  const ofDevice = getSupportedDeviceOf(plugin, deviceUid)?.PluginInfo;
  // One flag is enough: a device can ask for the restart where the plug-in's own `Info` does not.
  return (
    plugin.type === 'device' &&
    [plugin.Info, ofDevice].some((info) => Boolean(info?.ShcRebootAfterDriverInstall))
  );
}

export interface IntroPageData {
  introImageUrl?: string;
  logoUrl?: string;
  description?: string;
  introHtml?: string;
}

export function getDeviceIntroPageDataFromPlugin(
  plugin: PluginRecord | undefined,
  supportedDevice?: SupportedDevice,
): IntroPageData | undefined {
  if (!plugin) return undefined;
  // The device takes the plug-in's place as a whole, not field by field: if it has no `Image`,
  // there is no intro image, even where the plug-in has one. The logo and the localised texts
  // still come from the plug-in.
  const { Image, Description, Intro } = supportedDevice ?? plugin;
  const fileOf = (name: string | undefined) => (name ? getFilePath(plugin, name) : undefined);
  const say = (tag: string | undefined) => (tag ? metadataLocalise(plugin.localization, tag) : undefined);
  return {
    introImageUrl: fileOf(Image),
    logoUrl: fileOf(plugin.Logo),
    description: say(Description),
    introHtml: say(Intro?.HtmlTag),
  };
}

/** A plug-in that is known to serve the device speaks for all its devices, else the device for itself. */
export function getPluginDescriptionFromPlugin(
  plugin: PluginRecord | undefined,
  deviceUid: string,
): string | undefined {
  const known = entityCache.devicePluginByUid.get(deviceUid);
  const isKnown = known?.plugin && known.supportedDevice;
  // The tag must be looked up in the texts of the plug-in it came from, which may be another than
  // the one passed in.
  const speaker = isKnown ? known.plugin : plugin;
  const tag = isKnown
    ? (known.plugin!.Description ?? known.supportedDevice!.Description)
    : plugin && (getSupportedDeviceOf(plugin, deviceUid)?.Description ?? plugin.Description);
  if (tag) return metadataLocalise(speaker?.localization, tag);
  log.warn(`Plugin description not found by device UID ${deviceUid} in plugin: `, speaker?.id);
  return undefined;
}

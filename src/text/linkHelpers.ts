import { staticConfig } from '../config/staticConfig.ts';
import type { Device } from '../records/records.ts';

interface PluginVersion {
  id: string;
  version: string;
}

/** Takes from a foreign id or name whatever would end or change the address that it becomes a part of. */
export const asSegment = (text: string): string => text.replace(/[%&+#?/\\\s\p{Cc}]/gu, encodeURIComponent);

export const makeUrl = (parts: readonly string[]): string => parts.join('/');

export function getRootPath(plugin: PluginVersion): string {
  const { paths, constants } = staticConfig;
  return makeUrl([
    paths.resourcesServerIp,
    asSegment(plugin.id),
    asSegment(plugin.version),
    constants.tenant,
  ]);
}

export const getFilePath = (plugin: PluginVersion | undefined, file: string): string =>
  plugin ? `${getRootPath(plugin)}/${file}` : '';

/** "" when the path is missing or ends with "/". */
export const getIdFromLinkPath = (link: string | undefined | null): string =>
  link?.slice(link.lastIndexOf('/') + 1) ?? '';

/** The name under which the data server keeps the device's history. */
export const getEntityIdFromDevice = (
  device: Pick<Device, 'manufacturer' | 'type' | 'serialNumber'>,
): string => [device.manufacturer, device.type, device.serialNumber].join('.');

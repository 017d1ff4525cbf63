import { getPluginEntry } from '../data/domain/deviceHelpers.ts';
import type { Device } from '../records/records.ts';
import { getFilePath } from '../text/linkHelpers.ts';

/** Of the device's maker; stands at the foot of its pages. */
export function PluginBrandLogo({ device }: { device: Device }) {
  const plugin = getPluginEntry(device).plugin;
  return (
    plugin?.Logo && <img className="list_item brand_logo" src={getFilePath(plugin, plugin.Logo)} alt="" />
  );
}

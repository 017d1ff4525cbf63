/*
 * Shows what the toolTip store holds for as long as the store says it is visible; closing sends an
 * action, and the banner goes once the store has changed.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import { useStore } from '../../ui/useHome.tsx';
import { Banner } from './banner.tsx';

/** Explains a device or a setting in a few words. */
export function DeviceTooltipBanner() {
  const { visible, title, text } = useStore('toolTip', (state) => state);
  if (!visible) return null;
  return (
    <Banner
      className="tool_tip Message"
      icon={staticConfig.generalStatic.System.Tooltip}
      title={title}
      text={text}
      onClose={() => pluginActions.clearDeviceTooltip()}
    />
  );
}

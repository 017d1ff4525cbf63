import { staticConfig } from '../../config/staticConfig.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { Banner } from './banner.tsx';
import type { ToolTipState } from './toolTipStore.ts';

/** Explains a device or a setting in a few words. */
export class DeviceTooltipBanner extends StoreConnectedPage<{}, ToolTipState> {
  constructor(props: {}) {
    super(props);
    this.connect('toolTip', ({ visible, title, text }) => ({ visible, title, text }));
  }

  override render() {
    const { visible, title, text } = this.state;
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
}

/*
 * Holds the one tooltip that is on show, with its texts already localised, and takes it down after
 * `SHORT_TIMEOUT`. Showing and clearing share `#timer`: every way of clearing cancels it first, so
 * the timer of an earlier tooltip cannot take down a later one.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { pluginActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { getPluginByName } from '../../plugins/pluginLookup.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';

export interface ToolTipState {
  visible: boolean;
  title?: string;
  text?: string;
}

export interface DeviceTooltip {
  /** Whose wording holds the tags; without it the core's. */
  pluginName?: string;
  tooltipTitle: string;
  tooltipText: string;
}

/** One short explanation at a time; each clears itself. */
export class ToolTipStore extends Store<ToolTipState> {
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    super(() => ({ visible: false, title: undefined, text: undefined }), pluginActions);
  }

  onShowDeviceTooltip({ pluginName, tooltipText, tooltipTitle }: DeviceTooltip): void {
    const localised = (tag: string) =>
      pluginName ? metadataLocalise(getPluginByName(pluginName)?.localization, tag) : coreLocalise(tag);
    const [text, title] = [localised(tooltipText), localised(tooltipTitle)];
    // Has to come before the new timer is set, because it cancels whatever `#timer` holds.
    this.onClearDeviceTooltip();
    this.#timer = setTimeout(() => this.onClearDeviceTooltip(), staticConfig.generalStatic.SHORT_TIMEOUT);
    this.setState({ visible: true, text, title });
  }

  onClearDeviceTooltip(): void {
    clearTimeout(this.#timer);
    // With nothing on show there is nothing to reset, and the state is left alone.
    if (this.state.visible) super.reset();
  }

  override reset(): void {
    clearTimeout(this.#timer);
    super.reset();
  }
}

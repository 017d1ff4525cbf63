/*
 * Draws a plug-in's own control within `PluginView` and hands it the device's states,
 * configuration and wording. Any change in the store of capability states redraws it, and the
 * changes that the control asks for go out through `requestStateChange`.
 */
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { PluginView } from '../plugins/pluginBoundary.tsx';
import type { StateChange } from '../records/componentProps.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { requestStateChange } from './pluginOrders.ts';

export interface CustomSummaryControlHostProps {
  device: Device;
  /** Nothing where the plug-in has none for this place. */
  Control: SummaryEntry['CustomControlJsPage'];
  /**
   * Not passed on as it is: the control hears `true` only if the home's capability states aren't
   * unread either.
   */
  statesLoaded: boolean;
  hasError: boolean;
}

/** Holds a control, or a text, that the plug-in draws itself. */
export class CustomSummaryControlHost extends StoreConnectedPage<CustomSummaryControlHostProps> {
  constructor(props: CustomSummaryControlHostProps) {
    super(props);
    // It may tell of other devices, too.
    this.observe('capabilityState', () => this.forceUpdate());
  }

  /**
   * One function for the life of the host, so the control gets the same one at every render. It
   * reads the props when called, and an order therefore goes to the device shown at that time.
   */
  #onStateChange = (change: StateChange) => requestStateChange(this.props.device.id, change);

  override render() {
    const { device, Control, statesLoaded, hasError } = this.props;
    if (!Control) return null;
    return (
      <PluginView>
        <Control
          deviceId={device.id}
          deviceInfo={getStatesForDevice(device.id)}
          deviceConfig={device.config}
          statesLoaded={statesLoaded && !isUnread('capabilityStates')}
          hasError={hasError}
          onStateChangeEvent={this.#onStateChange}
          localisationMetadata={getLocalisationMetaData(device)}
        />
      </PluginView>
    );
  }
}

import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { getAllDeviceStates } from '../data/stores/capabilityState.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import type { Device } from '../records/records.ts';
import { DeviceStateFollower, requestStateChange, type StateChange } from './deviceStateFollower.ts';
import type { SummaryEntry } from './summaryEntry.ts';

export interface CustomSummaryControlHostProps {
  device: Device;
  summaryInfo: SummaryEntry;
  statesLoaded: boolean;
  hasError: boolean;
}

/** Holds a control, or a text, that the plug-in draws itself. */
export class CustomSummaryControlHost extends DeviceStateFollower<CustomSummaryControlHostProps> {
  protected get deviceId(): string {
    return this.props.device.id;
  }

  #onStateChange = (change: StateChange) => requestStateChange(this.props.device.id, change);

  override render() {
    const { device, summaryInfo, statesLoaded, hasError } = this.props;
    const Control = summaryInfo.CustomControlJsPage ?? summaryInfo.CustomTextJsPage;
    if (!Control) return null;
    return (
      <PluginBoundary>
        <Control
          deviceId={device.id}
          deviceInfo={getAllDeviceStates(device.id)}
          deviceConfig={device.config}
          statesLoaded={statesLoaded}
          hasError={hasError}
          onStateChangeEvent={this.#onStateChange}
          localisationMetadata={getLocalisationMetaData(device)}
        />
      </PluginBoundary>
    );
  }
}

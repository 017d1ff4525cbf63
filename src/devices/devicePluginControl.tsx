/*
 * Hands a plug-in's control the data of its device and passes the changes it reports to the page.
 * The base class follows the device named by `deviceId`, and the 'application' store adds whether
 * states are loaded. Each render reads states, capabilities and wording anew.
 */
import { getDeviceCapabilityArray } from '../data/domain/capabilityHelpers.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { PluginView } from '../plugins/pluginBoundary.tsx';
import type { StateChange } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import { DeviceStateFollower } from '../tiles/deviceStateFollower.ts';
import { ifChanged } from '../ui/pages/storeConnectedPage.ts';

export interface DevicePluginControlProps {
  device: Device;
  onStateChangeEvent: (change: StateChange) => void;
}

/** The large control that the device's plug-in draws for its page. */
export class DevicePluginControl extends DeviceStateFollower<
  DevicePluginControlProps,
  { statesLoaded: boolean }
> {
  constructor(props: DevicePluginControlProps) {
    super(props);
    this.connect('application', ({ statesLoaded }) => ({ statesLoaded }), ifChanged);
  }

  /**
   * Taken from the properties at each access, so it names the device currently shown.
   */
  protected get deviceId(): string {
    return this.props.device.id;
  }

  override render() {
    const { device, onStateChangeEvent } = this.props;
    const Control = entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.PropertiesUi?.Js;
    // A plug-in without a control of its own leaves this part of the page empty.
    if (!Control) return null;
    // `statesLoaded` needs both conditions: the store may say true while 'capabilityStates' is
    // still unread. The control then gets false and can tell an empty `deviceInfo` from a device
    // that has no states.
    return (
      <PluginView>
        <Control
          deviceId={device.id}
          deviceInfo={getStatesForDevice(device.id)}
          deviceConfig={device.config}
          statesLoaded={this.state.statesLoaded && !isUnread('capabilityStates')}
          deviceCapabilities={getDeviceCapabilityArray(device.id)}
          onStateChangeEvent={onStateChangeEvent}
          localisationMetadata={getLocalisationMetaData(device)}
        />
      </PluginView>
    );
  }
}

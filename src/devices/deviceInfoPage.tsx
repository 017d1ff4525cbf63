/*
 * Shows the technical facts of one device: a help link, the firmware with its update button, the
 * serial number, and what the plug-in declares or draws itself. The device and its states come
 * from the 'devices' store through `connect`, while the plug-in's declaration is read from
 * `entityCache` at each render. Values of capability states are not part of the component's state,
 * so their events force a redraw. An update runs through `attempt`, and `updatedFrom` keeps its
 * button hidden until other states arrive.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { isVrcc } from '../data/domain/deviceHelpers.ts';
import { updateDeviceFirmware } from '../data/domain/shcCommands.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import { PluginView } from '../plugins/pluginBoundary.tsx';
import type { DeviceInfoDeclaration } from '../records/pluginRecord.ts';
import type { Device, StateMap } from '../records/records.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { getBaseHelpLink, replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { PluginBrandLogo } from '../tiles/pluginBrandLogo.tsx';
import { Button } from '../ui/button.tsx';
import { FactRow } from '../ui/lists/factRow.tsx';
import { ListItemAnchor, ListItemPendingAnimation } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { ifChanged } from '../ui/pages/storeConnectedPage.ts';
import { buildInfoComponent } from './deviceInfoRow.tsx';
import { DeviceScreen } from './deviceScreen.ts';

interface DeviceInfoPageProps {
  params: { deviceID?: string };
}

interface State {
  device?: Device;
  deviceState?: StateMap;
  /** An update is being asked for. */
  pending: boolean;
  /**
   * Here it only gets its first value and is read; the change to true comes from the base class
   * when an attempt fails.
   */
  hasFailed: boolean;
  /** The states with which it was asked for: the button comes back with newer ones. */
  updatedFrom?: StateMap;
}

/** The technical facts of one device. */
export class DeviceInfoPage extends DeviceScreen<DeviceInfoPageProps, State> {
  constructor(props: DeviceInfoPageProps) {
    super(props);
    this.state = { pending: false, hasFailed: false };
    const { deviceID = '' } = props.params;
    // The id is taken once, at construction, and holds for the life of this page object.
    this.connect(
      'devices',
      ({ devices, states }) => ({ device: devices[deviceID], deviceState: states[deviceID] }),
      ifChanged,
    );
    // Some facts are states of its capabilities.
    this.observe('capabilityState', () => this.forceUpdate());
  }

  override get device(): Device | undefined {
    return this.state.device;
  }

  triggerDeviceUpdate = async (): Promise<void> => {
    const { device, deviceState } = this.state;
    // Noted before the request goes out, so the button disappears while it runs and a second tap
    // cannot ask again.
    this.setState({ updatedFrom: deviceState });
    // `device!` holds because the button that leads here is only drawn once there is a device.
    const update = () => updateDeviceFirmware(device!.id);
    // After a success `updatedFrom` stays, and the button remains hidden until the device reports
    // something new. After a failure it is cleared, which brings the button back beside the error.
    if (await this.attempt(update, 'The update of a device could not be started'))
      this.setState({ pending: false });
    else this.setState({ updatedFrom: undefined });
  };

  #firmware(info: DeviceInfoDeclaration | undefined): ReactNode {
    const { deviceState, pending, updatedFrom, hasFailed } = this.state;
    const version = deviceState?.firmwareVersion?.value;
    // Compares the objects, not their content. Asked with states A, the offer is hidden while A is
    // current; when an uptime report replaces A by B and B still says 'UpdateAvailable', it is
    // made again.
    const isOffered = deviceState?.updateState?.value === 'UpdateAvailable' && deviceState !== updatedFrom;
    return (
      <>
        {version && !info?.HideFirmware && (
          <FactRow name={coreLocalise('Firmware')} isTopLevel>
            {version}
          </FactRow>
        )}
        {hasFailed && <ErrorBanner text={coreLocalise('DeviceUpdateFailedTag')} />}
        {isOffered && info && !info.HideUpdateBtn && (
          <Button onClick={() => void this.triggerDeviceUpdate()}>{coreLocalise('UpdateButtonTag')}</Button>
        )}
        {pending && <ListItemPendingAnimation />}
      </>
    );
  }

  #facts(device: Device): ReactNode {
    const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
    const info: DeviceInfoDeclaration | undefined = supportedDevice?.DeviceInfo ?? supportedDevice?.Info;
    // The first entry of this list is taken as the type of virtual devices, so the order in the
    // configuration matters.
    const [virtual] = staticConfig.generalStatic.supportedManualInclusionPluginTypes;
    // Needs a declaration, a plug-in of the kind 'device' and a type that is not virtual. It also
    // guards the uses of `plugin` and `info` further down, where a plug-in may otherwise be
    // absent.
    const hasOwnFacts = info !== undefined && plugin?.type === 'device' && plugin.Type !== virtual;
    if (hasOwnFacts && !info.Properties)
      log.warn(`The plug-in ${plugin.id} lists no facts about its devices`);
    // Stays undefined for virtual devices even if their plug-in has a label, and the general
    // wording for the serial number is used then.
    const serialLabel = hasOwnFacts ? plugin.CustomSerialNumberLabel : undefined;
    const Custom = info?.CustomJsPage;
    return (
      <>
        {this.#firmware(info)}
        {info && !info.HideSerial && device.serialNumber && (
          <FactRow
            name={
              serialLabel ? metadataLocalise(plugin!.localization, serialLabel) : coreLocalise('SerialNumber')
            }
            isTopLevel
          >
            {device.serialNumber}
          </FactRow>
        )}
        {Custom && (
          <PluginView>
            <Custom deviceId={device.id} />
          </PluginView>
        )}
        {hasOwnFacts &&
          info.Properties?.map((property, index) =>
            buildInfoComponent(device, this.state.deviceState, property, index),
          )}
        <PluginBrandLogo device={device} />
      </>
    );
  }

  override render() {
    const { device } = this.state;
    // Nothing can be drawn before the store has given the device, nor after it was removed.
    if (!device) return null;
    const { supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
    const info: DeviceInfoDeclaration | undefined = supportedDevice?.DeviceInfo ?? supportedDevice?.Info;
    // The help link stands for every device: the plug-in's own after `replaceLinks`, otherwise the
    // general one. Where `isVrcc` holds, it is all the page shows, and no fact is read.
    return (
      <>
        <Header localisedTitle={coreLocalise('DeviceInfo')} />
        <MainContentFrame>
          <SectionHeaderSmall>{coreLocalise('Help')}</SectionHeaderSmall>
          <ListItemAnchor
            title={coreLocalise('OnlineHelpTag')}
            opens="browser"
            onClick={() =>
              platformAdapter.open(info?.HelpLink ? replaceLinks(info.HelpLink) : getBaseHelpLink())
            }
          />
          {!isVrcc(device) && this.#facts(device)}
        </MainContentFrame>
      </>
    );
  }
}

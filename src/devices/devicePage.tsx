/*
 * Draws the page of one device: a header, the card of its tile, the plug-in's control and the
 * sections that belong to the device. It comes in two stages: first the inert card, then, after
 * `entranceWait`, `isVisible` brings in the rest. The stores supply the devices and the user's
 * right to configure through `connect`, and changes from the control go out through
 * `requestStateChange`. The device is looked up by the current parameters, so the same page object
 * can pass from one device to another.
 */
import type { ReactNode } from 'react';
import { DevicePicture } from '../cameras/devicePicture.tsx';
import { getNameOf } from '../data/domain/deviceHelpers.ts';
import { mayConfigure } from '../data/domain/users.ts';
import { isVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import { isUtilityDevice } from '../plugins/deviceReports.ts';
import type { StateChange } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import { DeviceReportPanel } from '../reports/deviceReportPanel.tsx';
import { DeviceScenarioSummary } from '../ruleEditor/lists/deviceScenarioSummary.tsx';
import { isIOS } from '../signIn/environmentChecks.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { PluginBrandLogo } from '../tiles/pluginBrandLogo.tsx';
import { requestStateChange } from '../tiles/pluginOrders.ts';
import { IconLink } from '../ui/iconLink.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { wayBack } from '../ui/pages/formerPlace.ts';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { ifChanged } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { DevicePluginControl } from './devicePluginControl.tsx';
import { DeviceScreen } from './deviceScreen.ts';
import { deleteUnsavedChanges } from './deviceSettingsChanges.ts';
import { IntegratedDevicesSection } from './integratedDevicesSection.tsx';
import './devicePage.css';

interface DevicePageProps {
  params: { deviceID?: string };
}

interface State {
  /**
   * All devices are kept, not just one, because the id in the parameters can change while the page
   * stays mounted.
   */
  devices: Record<string, Device>;
  /** Owners and friends may set the device up. */
  legit: boolean;
  /** The page has had its moment to come in. Before, it shows the empty card of the device's tile. */
  isVisible: boolean;
}

const entranceWait = 200;

/** What the plug-in calls devices like this one. Without a plug-in its own name has to do. */
function descriptionOf(device: Device): string {
  const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
  if (!plugin) log.warn(`No plug-in describes the device ${device.id}`);
  // Plural goes before singular, and within each the plug-in before its entry for this device. An
  // empty text counts as missing. With only 'Lamps' in the entry and a plug-in that words it as
  // 'All lamps', the link reads 'All lamps'.
  const tag =
    plugin?.PluralDescription ||
    supportedDevice?.PluralDescription ||
    plugin?.Description ||
    supportedDevice?.Description;
  return tag ? metadataLocalise(plugin?.localization, tag) : getNameOf(device);
}

/** One device: what it does, how to control it, and all that belongs to it. */
export class DevicePage extends DeviceScreen<DevicePageProps, State> {
  /** To where it was left, further down. An empty card would only flash by. */
  readonly #scrollsBack = wayBack() > 0;

  constructor(props: DevicePageProps) {
    super(props);
    this.state = { devices: {}, legit: false, isVisible: false };
    this.connect('user', (user) => ({ legit: mayConfigure(user) }), ifChanged);
    this.connect('devices', ({ devices }) => ({ devices }), ifChanged);
  }

  /**
   * Undefined for a missing id, an unknown device and one that was removed; `render` draws nothing
   * then.
   */
  override get device(): Device | undefined {
    return this.state.devices[this.props.params.deviceID ?? ''];
  }

  override componentDidMount(): void {
    super.componentDidMount();
    deleteUnsavedChanges();
    this.#settle();
    // Starts the second stage. Until then the heavier parts, among them the plug-in's control, are
    // not mounted at all.
    this.defer(() => this.setState({ isVisible: true }), entranceWait);
  }

  override componentDidUpdate(): void {
    super.componentDidUpdate();
    this.#settle();
  }

  /** Some web views draw a changed page only after it was moved. */
  #settle(): void {
    // Runs after every update, so it must not set state: that would lead straight back here
    // without end.
    if (isIOS()) window.scrollBy(0, 1);
  }

  /** Made anew for each device: a control must never act on the one before. */
  #content(device: Device): ReactNode {
    const { legit, isVisible } = this.state;
    // Variable actuators are shown without location, info link and brand logo.
    const isState = isVariableActuator(device);
    const { supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
    // Both flags hide something, so a plug-in that declares neither gets the summary and the info
    // link.
    const { ScenarioSummaryHide, DeviceInfoHide } = supportedDevice?.PropertiesUi ?? {};
    const isCamera = Boolean(supportedDevice?.IsCamera);
    // The card stands outside the condition on `isVisible`, so it is the same element in both
    // stages and keeps its place. `inert` keeps taps and focus away from it until the rest is
    // there. The info link also needs the right to configure, which can come or go while the page
    // is open.
    return (
      <MainContentFrame key={device.id}>
        <div className="device_card" inert={!isVisible}>
          <DeviceListItem device={device} extendedViewTag="True" dontRedirect locationHidden={isState} />
        </div>
        {isVisible && (
          <div className="device_transition">
            <DevicePluginControl
              device={device}
              onStateChangeEvent={(change: StateChange) => requestStateChange(device.id, change)}
            />
            {isCamera && <DevicePicture deviceId={device.id} />}
            <DeviceReportPanel
              deviceId={device.id}
              isCamera={isCamera}
              useUtility={isUtilityDevice(device)}
            />
            {!ScenarioSummaryHide && <DeviceScenarioSummary device={device} showRecommended={legit} />}
            <IntegratedDevicesSection deviceId={device.id} />
            {legit && !DeviceInfoHide && !isState && (
              <section>
                <SectionHeaderSmall>{coreLocalise('DeviceInfo')}</SectionHeaderSmall>
                <ListItemLink link={`/deviceInfo/${device.id}`} title={descriptionOf(device)} />
              </section>
            )}
            {!isState && <PluginBrandLogo device={device} />}
          </div>
        )}
      </MainContentFrame>
    );
  }

  override render() {
    const { device } = this;
    if (!device) return null;
    // Without the right to configure this is `false`, and the header gets no link to the settings.
    const settings = this.state.legit && <IconLink icon="settings" to={`/deviceSettings/${device.id}`} />;
    // On a first visit the content is drawn at once, as the card alone. On a return to a place
    // further down only the header stands until `isVisible`, and then card and sections come
    // together, with the height needed to scroll back.
    return (
      <>
        <PageHeader title={getNameOf(device)} action={settings}>
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBack()} />
        </PageHeader>
        {(this.state.isVisible || !this.#scrollsBack) && this.#content(device)}
      </>
    );
  }
}

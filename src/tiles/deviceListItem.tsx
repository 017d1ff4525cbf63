/*
 * Draws a device as a row with its icon or the plug-in's own summary, name, room, controls and
 * notifications, and opens a page when tapped. `render` notes in `#shown` what it drew from, and
 * `#look` compares this with the present whenever the stores of devices or capabilities report
 * something, so that a long list doesn't redraw for every event. Anything else that `render` comes
 * to read from the cache needs a place in `getKnown` or a subscription of its own, or the tile
 * goes stale.
 */
import type { ComponentType, MouseEvent, ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceCapabilityArray } from '../data/domain/capabilityHelpers.ts';
import { withDefaultTags } from '../data/domain/deviceCategoryHelpers.ts';
import { getCustomNameOf, isVrcc } from '../data/domain/deviceHelpers.ts';
import { calculateLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { getAltTextForDeviceIcon, getIconForDevice } from '../data/domain/deviceMetadataHelpers.ts';
import { getStatesBehind, isSilent } from '../data/domain/silentDevices.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { PluginView } from '../plugins/pluginBoundary.tsx';
import type { Device } from '../records/records.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { Link } from '../ui/link.tsx';
import { RowTitle } from '../ui/lists/rowTitle.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { isForLink } from '../ui/tappable.ts';
import { useStore } from '../ui/useHome.tsx';
import { hasDeviceError } from './deviceReadiness.ts';
import { DeviceSummaryInfo } from './deviceSummaryInfo.tsx';
import { DeviceTileNotification } from './deviceTileNotification.tsx';
import '../ui/lists/listItems.css';
import './deviceListItem.css';

export interface DeviceListItemProps {
  /**
   * Without one the tile draws nothing.
   */
  device?: Device;
  locationHidden?: boolean;
  /** No summary below the name. */
  infoHidden?: boolean;
  /** No controls at the right. */
  buttonHidden?: boolean;
  /** An arrow in their place. */
  buttonNext?: boolean;
  singleRow?: boolean;
  /** The tile doesn't lead to the device's page. */
  dontRedirect?: boolean;
  /** "True" shows more. */
  extendedViewTag?: 'True' | 'False';
  /** A confirmation below the tile. */
  notificationContent?: ReactNode;
}

/** As after the tap: the page may go, and the tile with it. */
const goSoon = (path: string): void => void setTimeout(() => NavigationHistoryCache.goTo(path));

const { System } = staticConfig.generalStatic;

/** What its tile depends on beside its record. Its capabilities may come later than that, and its plug-in, too. */
function getKnown(device: Device): unknown[] {
  // `#look` compares these one by one with `===`, so a record that is changed in place goes
  // unnoticed. Of the capabilities only the number counts: one replaced by another makes no
  // difference here.
  const { devicePluginByDeviceId, deviceConfigs } = entityCache;
  return [
    devicePluginByDeviceId.get(device.id)?.supportedDevice,
    getDeviceCapabilityArray(device.id).length,
    deviceConfigs.get(device.id),
    ...getStatesBehind(device),
  ];
}

/** It may read any state of the home while it is drawn. */
function CustomSummary({
  Summary,
  deviceId,
}: {
  Summary: ComponentType<{ deviceId: string }>;
  deviceId: string;
}) {
  // The value isn't needed. Selecting the whole state makes every change of the store redraw the
  // summary, whichever states the plug-in reads.
  useStore('capabilityState', (state) => state);
  return <Summary deviceId={deviceId} />;
}

/** The device as every list of the app and of plug-ins shows it. */
export class DeviceListItem extends StoreConnectedPage<DeviceListItemProps, { statesLoaded: boolean }> {
  /**
   * Empty until the first render, and compared by position, so `getKnown` has to keep its order.
   */
  #shown: unknown[] = [];

  constructor(props: DeviceListItemProps) {
    super(props);
    this.connect('application', ({ statesLoaded }) => ({ statesLoaded }), ifChanged);
    this.observe('locations', () => this.forceUpdate());
    // `#look` is declared further down but exists already: fields are set up as soon as `super`
    // returns.
    this.observe('devices', this.#look);
    // Mostly it tells of states.
    this.observe('capabilities', ({ capabilities }) => capabilities && this.#look());
  }

  /** The stores tell of every device, and their maps are the same for good. */
  #look = (): void => {
    const known = this.props.device ? getKnown(this.props.device) : [];
    // The length has to be compared as well, since `every` would pass a list that has merely lost
    // its last entries.
    const isSame = known.length === this.#shown.length && known.every((one, at) => one === this.#shown[at]);
    if (!isSame) this.forceUpdate();
  };

  #openDevice = (event: MouseEvent): void => {
    // A click that is the link's own goes on unstopped; `#openPage` makes the same check and
    // leaves it alone, too.
    if (isForLink(event)) return;
    // Stopped even if nothing is opened below. Otherwise the tile's handler would open a page as
    // well, or open one for a click that a control has already dealt with by `preventDefault`.
    event.stopPropagation();
    if (!event.defaultPrevented) goSoon(`/device/${this.props.device!.id}`);
  };

  /** Outside of the name: a page of the plug-in, if it has one for that. */
  #openPage(event: MouseEvent, linkTo: string | undefined): void {
    if (isForLink(event)) return;
    const { device, dontRedirect } = this.props;
    // `dontRedirect` holds back only the device's page; a page of the plug-in opens all the same.
    // With "More" as `linkTo`, the device "fan" leads to "/pluginPage/fan/More".
    if (linkTo) goSoon(`/pluginPage/${device!.id}/${linkTo}`);
    else if (!dontRedirect) goSoon(`/device/${device!.id}`);
  }

  override render() {
    const { infoHidden, buttonHidden, buttonNext, singleRow, dontRedirect, extendedViewTag } = this.props;
    if (!this.props.device) return null;
    const device = withDefaultTags(this.props.device);
    const { statesLoaded } = this.state;
    this.#shown = getKnown(device);
    // Both are undefined until the plug-in is known. The tile then shows the plain name and room,
    // and its icon has no alternative text.
    const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
    const { Js: Summary, LinkTo } = supportedDevice?.CustomDeviceSummaryUi ?? {};
    const altTag = getAltTextForDeviceIcon(device);
    const hasError = hasDeviceError(device, statesLoaded);
    const capabilityCount = getDeviceCapabilityArray(device.id).length;
    // Shared by the summary below the name and the controls at the right, so that both judge the
    // device by the same data.
    const summary = { device, supportedDevice, extendedViewTag, statesLoaded, hasError, capabilityCount };

    const name = <RowTitle>{getCustomNameOf(device)}</RowTitle>;
    // `false` draws nothing. A device without a room gets the wording for that, so the line is
    // there unless it is hidden on purpose.
    const room = !this.props.locationHidden && !isVrcc(device) && (
      <p>{calculateLocationNameForDevice(device, plugin) || coreLocalise('NoLocationSet')}</p>
    );
    const path = `/device/${device.id}`;
    const plain = dontRedirect ? (
      <div className="device_name">
        {name}
        {room}
      </div>
    ) : (
      <Link to={path}>
        {name}
        {room}
      </Link>
    );
    // The keys with the device's id make React build the plug-in's view and the notification anew
    // when the row is given another device, so nothing of the former one lingers, such as a
    // failure. With `dontRedirect` the name has no handler, so a tap on it reaches the outer one,
    // which may still open the plug-in's page.
    return (
      <div
        className={classes(
          'list_item notify linked',
          singleRow && 'single_line',
          hasError && 'error',
          isSilent(device) && 'silent',
        )}
        onClick={(event) => this.#openPage(event, LinkTo)}
      >
        <div className="content_with_sides">
          <div className="content_side">
            {!Summary && (
              <SvgIcon
                key={`${device.id} ${altTag}`}
                iconName={getIconForDevice(device)}
                altText={altTag && plugin ? metadataLocalise(plugin.localization, altTag) : undefined}
              />
            )}
          </div>
          <div className="content_main" onClick={dontRedirect ? undefined : this.#openDevice}>
            {Summary ? (
              <PluginView key={device.id} standIn={plain}>
                <CustomSummary Summary={Summary} deviceId={device.id} />
                {/* The whole area answers a finger; this is for the keyboard. */}
                {!dontRedirect && (
                  <Link to={path} className="only_heard">
                    {getCustomNameOf(device)}
                  </Link>
                )}
              </PluginView>
            ) : (
              plain
            )}
            {!infoHidden && <DeviceSummaryInfo position="main" {...summary} />}
          </div>
          {buttonNext ? (
            <div className="content_action">
              <SvgIcon iconName={System.Next} />
            </div>
          ) : (
            !buttonHidden && <DeviceSummaryInfo position="side" {...summary} />
          )}
        </div>
        <DeviceTileNotification key={device.id} deviceId={device.id} />
        {this.props.notificationContent && (
          <div className="notification">
            <SvgIcon iconName={System.Success} />
            <span id="messageName">{this.props.notificationContent}</span>
          </div>
        )}
      </div>
    );
  }
}

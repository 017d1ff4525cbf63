/*
 * Lists the devices that the central unit finds, and sends the one the user taps on to the next
 * step. Mounting starts a search; events of the detection store then make the page read its list
 * anew from that store into its own state. Two timers limit this: a check whether anything has
 * turned up, and an outer end to taking in results. What happens without a find depends on the
 * parameters: with a plug-in the time-out page follows, without one the page stays and says so.
 * Leaving ends the search, unless the time-out page is next.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceUid } from '../data/domain/deviceHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { isVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import type { Timer } from '../data/transport/promiseUtils.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { Modal, warningLook } from '../ui/dialogs/modal.tsx';
import { ListItemClickable, ListItemInfo, ListItemMain } from '../ui/lists/listItems.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { RowTitle } from '../ui/lists/rowTitle.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, MainContentWithSides, PageHeader } from '../ui/pages/pageElements.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { AbortInclusionModal } from './abortInclusionModal.tsx';
import {
  getDeviceManufacturer,
  getDetectedDeviceName,
  getPropertyOfDeviceToDisplay,
} from './detectedDeviceTexts.ts';
import type { DetectedDevice } from './deviceDetectionStore.ts';
import { stagePath, timeOutPath } from './inclusionPaths.ts';
import { getDetectionProductFilter } from './inclusionStagePages.ts';
import { SelectDeviceTypeLink } from './selectDeviceTypeLink.tsx';

interface AddDevicePageProps {
  /** With a plug-in only its devices are looked for, with a UID only those of its type. */
  params: { pluginId?: string; deviceUid?: string };
}

interface State {
  /** In the order in which they stand on the page. */
  devices: DetectedDevice[];
  plugins: PluginRecord[];
  /** Results are still taken in. */
  isDiscoveryModeActive: boolean;
  /** The unit has not begun to look for devices. */
  isRefused: boolean;
  discoveryFailureErrorOccurred: boolean;
  showModalBeforeAbort: boolean;
}

const {
  DeviceKeyServiceUnreachable,
  EXTRA_LONG_TIMEOUT,
  INCLUSION_STAGE_PREINCLUDE,
  LONG_TIMEOUT,
  NoDeviceKeyAvailable,
  System,
} = staticConfig.generalStatic;

const silentFailures: unknown[] = [NoDeviceKeyAvailable, DeviceKeyServiceUnreachable];
/** Silent ones are only named beside others. */
const isLoud = ({ failureCode }: { failureCode?: unknown }): boolean => !silentFailures.includes(failureCode);

function DetectedDeviceRow({ device, onClick }: { device: DetectedDevice; onClick: () => void }) {
  const supportedDevice = entityCache.devicePluginByUid.get(getDeviceUid(device.data))?.supportedDevice;
  const manufacturer = getDeviceManufacturer(device);
  return (
    <ListItemClickable onClick={onClick}>
      <MainContentWithSides
        side={<SvgIcon iconName={supportedDevice?.Icon ?? System.AddDevice} />}
        action={<SvgIcon iconName={System.Next} />}
      >
        <RowTitle>
          {callPlugin(() => supportedDevice?.GetDeviceName?.(device.data)) ?? getDetectedDeviceName(device)}
        </RowTitle>
        {manufacturer && <p>{manufacturer}</p>}
        <p>{getPropertyOfDeviceToDisplay(device)}</p>
      </MainContentWithSides>
    </ListItemClickable>
  );
}

function SearchingRow() {
  return (
    <MainContentWithSides className="list_item" side={<InlinePendingAnimation />}>
      {coreLocalise('lookForNewDevice')}
    </MainContentWithSides>
  );
}

/** Looks for new devices, and hands the chosen one to the next step. */
export class AddDevicePage extends StoreConnectedPage<AddDevicePageProps, State> {
  readonly #store = getStore('detectedDevices');
  /** The time-out page lets the search go on. */
  #keepDiscoveryActive = false;
  /**
   * At most one check is pending: #awaitResult cancels the former one before it sets the next, and
   * #query cancels it as soon as there is a find.
   */
  #noResultCheck?: Timer<void>;
  /** When the search is over at the latest. */
  #end = 0;

  constructor(props: AddDevicePageProps) {
    super(props);
    this.state = {
      devices: [],
      plugins: [],
      isDiscoveryModeActive: true,
      isRefused: false,
      discoveryFailureErrorOccurred: false,
      showModalBeforeAbort: false,
    };
    this.connect('devices', ({ plugins }) => ({ plugins }), ifChanged);
    // The event brings the device along, but the page asks the store again, because filter and
    // order are made in #find. Once the search is over or refused, later finds leave the list as
    // it is.
    this.observe('detectedDevices', ({ originator, data }) => {
      if (originator === 'deviceDetected' && this.state.isDiscoveryModeActive) this.#query();
      if (originator === 'deviceDiscoveryRefused') {
        this.cancelAll();
        this.setState({ isDiscoveryModeActive: false, isRefused: true });
      }
      // What was there already is found once more.
      if (originator === 'deviceDiscoveryRenewed' && this.state.isDiscoveryModeActive) this.#awaitResult();
      if (originator === 'deviceDiscoveryFailure' && isLoud(data as { failureCode?: unknown })) {
        this.setState({ discoveryFailureErrorOccurred: true });
      }
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Failures told before the page listened are still in the store's list, and their events do
    // not come again.
    if (this.#store.getDeviceDiscoveryFailureList().some(isLoud)) {
      this.setState({ discoveryFailureErrorOccurred: true });
    }
    this.#search();
  }

  /** After a rest it begins again, also one that was over. */
  #search = () => {
    // Must come before #awaitResult: for another filter than last time the store forgets its
    // finds, and the query there would otherwise show the old ones.
    deviceDetectionActions.startDeviceDiscovery(this.#productFilter());
    this.setState({ isDiscoveryModeActive: true, isRefused: false });
    this.#end = Date.now() + EXTRA_LONG_TIMEOUT;
    this.defer(() => this.setState({ isDiscoveryModeActive: false }), EXTRA_LONG_TIMEOUT);
    this.#awaitResult();
  };

  #awaitResult(): void {
    this.#noResultCheck?.cancel();
    // The check must not outlast the search. Were LONG_TIMEOUT 30 s and a renewal came 10 s before
    // #end, the check would follow after 10 s.
    const rest = Math.min(LONG_TIMEOUT, this.#end - Date.now());
    this.#noResultCheck = this.defer(() => this.#checkResult(), rest);
    // Comes last, so that devices known already cancel the check just set.
    this.#query();
  }

  override componentWillUnmount(): void {
    if (this.props.params.pluginId) deviceDetectionActions.manualInclusionAborted();
    // #checkResult sets the flag before it goes to the time-out page; on the other ways out the
    // search ends here, and the store keeps its finds for a while.
    if (!this.#keepDiscoveryActive) deviceDetectionActions.endDeviceDiscovery();
    // What stayed in the list could open the dialog anew at the next mounting.
    deviceDetectionActions.clearDeviceDiscoveryFailureList();
    super.componentWillUnmount();
  }

  /**
   * Undefined stands for a search without a plug-in, false for a plug-in that is not among those
   * known. The store sends the unit undefined for both, yet tells them apart when it compares
   * filters, so a change from one to the other drops the former finds.
   */
  #productFilter(): string | false | undefined {
    const { pluginId } = this.props.params;
    if (!pluginId) return undefined;
    const plugin = this.state.plugins.find(({ id }) => id === pluginId);
    return plugin ? getDetectionProductFilter(plugin) : false;
  }

  /** The newest first, where one plug-in's devices are wanted; else the oldest. */
  #find(): DetectedDevice[] {
    const { pluginId, deviceUid } = this.props.params;
    const found = pluginId
      ? this.#store.getFilteredDevices(pluginId, deviceUid)
      : this.#store.getValidDevices().filter(({ data }) => !isVariableActuator(data));
    // The two sources run in opposite order, and both are turned round. After finds 1, 2, 3 a
    // plug-in's page gets 1, 2, 3 and shows 3, 2, 1; the general one gets 3, 2, 1 and shows 1, 2,
    // 3. toReversed makes a new array, so the store's list keeps its order.
    return found.toReversed();
  }

  /**
   * Gives the list back because this.state may still hold the former one right after setState.
   */
  #query(): DetectedDevice[] {
    const devices = this.#find();
    if (devices.length) this.#noResultCheck?.cancel();
    this.setState({ devices });
    return devices;
  }

  #checkResult(): void {
    // The plug-in of a device may have come after the device.
    if (this.#query().length) return;
    const { pluginId, deviceUid } = this.props.params;
    if (pluginId) {
      // Has to be set before goTo, since componentWillUnmount reads it.
      this.#keepDiscoveryActive = true;
      this.goTo(timeOutPath(pluginId, deviceUid));
    } else {
      this.setState({ isDiscoveryModeActive: false });
      deviceDetectionActions.endDeviceDiscovery();
    }
  }

  #choose(device: DetectedDevice): void {
    // The store takes the device over if its id is still in its list, and otherwise keeps the
    // former selection or none. The comparison below therefore tells whether the choice has
    // worked.
    deviceDetectionActions.deviceSelected(device);
    // Another phone may have been faster.
    if (this.#store.getSelectedDeviceData()?.id !== device.data.id) {
      // Reads the list anew, which drops the row of a device that is gone; the page stays open for
      // another choice.
      this.#query();
      return;
    }
    if (this.props.params.pluginId) deviceDetectionActions.manualInclusionStarted();
    // The catalogue, and with it the address, knows the newest version only.
    const deviceUid = getDeviceUid(device.data);
    const { plugin, supportedDevice } = entityCache.devicePluginByUid.get(deviceUid) ?? {};
    // A device type with content for the stage before inclusion goes to that stage first; others,
    // and devices the cache does not know, go straight to the location.
    this.goTo(
      plugin && supportedDevice?.PreInclude?.Content
        ? stagePath(plugin.id, INCLUSION_STAGE_PREINCLUDE, 0, deviceUid)
        : '/deviceInclusionLocation',
    );
  }

  #leave = () => this.goBackTo(this.getBackUrl('/addDevice'));

  /**
   * Empties the store's list as well, or the next loud failure would name the old kinds again.
   */
  #hideFailure = () => {
    this.setState({ discoveryFailureErrorOccurred: false });
    deviceDetectionActions.clearDeviceDiscoveryFailureList();
  };

  /**
   * A failure without a device type adds no kind, and equal kinds are named once: two of Lamp by
   * Maker and one without a type give the description followed by Lamp.Maker.
   */
  #failureText(): string {
    const kinds = this.#store
      .getDeviceDiscoveryFailureList()
      .filter(({ deviceType }) => deviceType)
      .map(({ deviceType, manufacturer }) => `${escapeMarkup(deviceType)}.${escapeMarkup(manufacturer)}`);
    return [coreLocalise('DeviceDiscoveryErrorDescTag'), ...new Set(kinds)].join(' ');
  }

  #dialogs(): ReactNode {
    return (
      <>
        <Modal
          show={this.state.discoveryFailureErrorOccurred}
          modalType="oneButton"
          oneButtonType="button_square positive"
          hideCloseButton
          modalTitle={coreLocalise('DeviceDiscoveryErrorTag')}
          messageBody={this.#failureText()}
          {...warningLook}
          actionMessage={coreLocalise('OkTag')}
          triggerActions={this.#hideFailure}
        />
        <AbortInclusionModal
          show={this.state.showModalBeforeAbort}
          stayTag="AbortInclusionButtonProceedTag"
          leaveTag="AbortInclusionButtonCancelTag"
          onLeave={this.#leave}
          onClose={() => this.setState({ showModalBeforeAbort: false })}
        />
      </>
    );
  }

  override render() {
    const { devices, isDiscoveryModeActive, isRefused } = this.state;
    const isManual = Boolean(this.props.params.pluginId);
    // False only when the search is over, was not refused and found nothing; then the title turns
    // to manual selection and the line about no new device appears.
    const hasNews = devices.length > 0 || isDiscoveryModeActive || isRefused;
    return (
      <>
        <PageHeader title={coreLocalise(hasNews ? 'findDevice' : 'manualSelect')}>
          {isManual ? (
            <SvgButton icon="cancel" onClick={() => this.setState({ showModalBeforeAbort: true })} />
          ) : (
            <SvgButton icon="back" onClick={this.#leave} />
          )}
        </PageHeader>
        <MainContentFrame>
          <div role="status">
            {devices.length > 0 && <ListItemInfo>{coreLocalise('selectToAdd')}</ListItemInfo>}
            <RowList>
              {devices.map((device) => (
                <DetectedDeviceRow
                  key={device.data.serialNumber}
                  device={device}
                  onClick={() => this.#choose(device)}
                />
              ))}
            </RowList>
            {!hasNews && <ListItemMain>{coreLocalise('noNewDevice')}</ListItemMain>}
            {isRefused && (
              <NoticePage warning title={coreLocalise('DiscoveryRefusedTag')}>
                <Button onClick={this.#search}>{coreLocalise('RetryingText')}</Button>
              </NoticePage>
            )}
          </div>
          {isDiscoveryModeActive && <SearchingRow />}
          {!isManual && <SelectDeviceTypeLink />}
        </MainContentFrame>
        {this.#dialogs()}
      </>
    );
  }
}

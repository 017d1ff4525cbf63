/*
 * Shows one report of a device as an archive of pictures, a list or a chart, with a selector above
 * it when there is more than one to choose from. The device follows the store, while selection and
 * kind of report are settled once in the constructor. Choosing another report happens on a page of
 * its own, so this one is unmounted and built again; the choice travels through
 * `SelectionComponentStore`, and the kind is written into the view on leaving.
 */
import { ImageArchive } from '../cameras/imageArchive.tsx';
import {
  getCapabilityForDeviceByReport,
  getDeviceCapabilityWithState,
} from '../data/domain/capabilityReportLookups.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { getDefaultReportForDevice } from '../plugins/deviceReports.ts';
import { findDefaultReportType, getReportForSelectedCapability } from '../plugins/reportDefinitions.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../ui/choices/childPanelSelector.tsx';
import { isChoicePage } from '../ui/choices/choicePage.ts';
import { SelectionComponentStore, type SelectionParent } from '../ui/choices/selectionComponentStore.ts';
import { ListItemMain } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { ChartReportDetail } from './chartReportDetail.tsx';
import {
  reportableCapabilities,
  reportsOfCapability,
  type Selection,
  selectionId,
  selectionOf,
  titleOf,
} from './graph/reportOverlays.ts';
import { ActivityListReport } from './list/activityListReport.tsx';
import { formerView, type ReportView, viewOf } from './reportView.ts';

/**
 * The selector, the lookup in the constructor and the deletion on leaving must use the same name,
 * or a choice is not found again.
 */
const componentName = 'CapabilitySelection';
const parentId = '1';

interface DeviceReportPageProps {
  params: { deviceID?: string };
}

interface DeviceReportPageState {
  device?: Device;
  selection?: Selection;
  reportType?: string;
}

/**
 * Undefined when the device has no default report or no capability for it; the page then has no
 * selection.
 */
function defaultSelection(device: Device): Selection | undefined {
  const report = getDefaultReportForDevice(device);
  const capability = report && getCapabilityForDeviceByReport(device.id, report);
  if (!capability) return undefined;
  const { capabilityId } = capability;
  const states = getDeviceCapabilityWithState(device.id, capabilityId)?.state ?? [];
  // Until the home's states are there, nobody knows which ones the device has.
  const isState =
    states.length === 0 ||
    states.some(({ stateEntity }) => getPropertyStateName(stateEntity) === report.StateName);
  // A state the device is known to lack is left out, so that the selection means the capability as
  // a whole. With `isOpen` in the report and only other states on the device, just the
  // `capabilityId` remains.
  return { capabilityId, ...(isState && { stateName: report.StateName }) };
}

/**
 * The ids have to be made by `selectionId`, because the constructor turns the chosen one back into
 * a selection with `selectionOf`.
 */
const choicesOf = (device: Device): SelectionParent[] => [
  {
    id: parentId,
    label: coreLocalise('ChooseReport'),
    children: reportableCapabilities(device).flatMap(({ capabilityId }) =>
      reportsOfCapability(device, capabilityId).map((report) => ({
        id: selectionId(capabilityId, report),
        label: titleOf(device, capabilityId, report),
      })),
    ),
  },
];

/** A device with one state has one report. */
function hasChoice(device: Device): boolean {
  const [first, ...others] = reportableCapabilities(device);
  // Settles two cases at once: no reportable capability gives false, several give true. Only a
  // single one is left for the next line, which needs more than one state for a choice.
  if (!first || others.length > 0) return others.length > 0;
  return (getDeviceCapabilityWithState(device.id, first.capabilityId)?.state.length ?? 0) > 1;
}

/** One report of a device at full size. */
export class DeviceReportPage extends StoreConnectedPage<DeviceReportPageProps, DeviceReportPageState> {
  /**
   * Shared with the chart below the selector. A kind it already has goes before the default of the
   * report.
   */
  readonly #view: ReportView;

  constructor(props: DeviceReportPageProps) {
    super(props);
    // Has to come before the rest of the constructor, which reads the device from the state this
    // fills.
    this.connect('devices', ({ devices }) => ({ device: devices[props.params.deviceID ?? ''] }), ifChanged);
    const { device } = this.state;
    const chosen = SelectionComponentStore.getChosen(componentName);
    // What was just picked on the choice page goes first, then the selection of the former view of
    // this device, then the default.
    const selection =
      device &&
      (chosen ? selectionOf(chosen) : (formerView(device.id)?.selection ?? defaultSelection(device)));
    const report =
      selection && getReportForSelectedCapability(device, selection.capabilityId, selection.stateName);
    this.#view = viewOf(props.params.deviceID ?? '', selection);
    const reportType = this.#view.kind ?? findDefaultReportType(report);
    // Adds to the state instead of replacing it, since the connected `device` is already in there.
    Object.assign(this.state, { selection, reportType });
  }

  /** The device was removed meanwhile, perhaps on another phone. */
  override componentDidUpdate(_: DeviceReportPageProps, before: DeviceReportPageState): void {
    // Acts only when a device that was there is gone. One that was never found leaves the page
    // empty but doesn't navigate.
    if (before.device && !this.state.device) NavigationHistoryCache.giveWayTo('/reports');
  }

  override componentWillUnmount(): void {
    this.#view.kind = this.state.reportType;
    // On the way to the choice page the entry must survive, because the page built afterwards
    // reads it. On other ways out it is deleted: the name is the same for all devices, so the next
    // one would inherit the choice.
    if (!isChoicePage(NavigationHistoryCache.navigatingTo)) {
      SelectionComponentStore.deleteComponent(componentName);
    }
    super.componentWillUnmount();
  }

  #chooseKind = (reportType: string) => this.setState({ reportType });

  #report(device: Device) {
    const { selection, reportType } = this.state;
    // Comes before the check for a selection: a camera without any report still has its archive.
    if (reportType === 'gallery' || (!reportType && isCameraDevice(device.id))) {
      return <ImageArchive cameraId={device.id} />;
    }
    if (!selection || !reportType) return <ListItemMain title={coreLocalise('NoDataTag')} />;
    const shared = {
      device,
      selectedStateName: selection.stateName,
      showModal: false,
      onReportTypeUpdateHandler: this.#chooseKind,
    };
    // Kinds other than `gallery` and `list` are all drawn as charts.
    return reportType === 'list' ? (
      <ActivityListReport {...shared} selectedCapability={selection.capabilityId} />
    ) : (
      <ChartReportDetail
        {...shared}
        selectedBaseCapability={selection.capabilityId}
        reportType={reportType}
        view={this.#view}
      />
    );
  }

  override render() {
    const { device, selection } = this.state;
    if (!device) return null;
    // A missing state is dropped before joining, so no hyphen trails: `Door` and `isOpen` give
    // `Door-isOpen`, and without a state it is `Door`.
    const chosen = selection && [selection.capabilityId, selection.stateName].filter(Boolean).join('-');
    return (
      <>
        <Header localisedTitle={getCustomNameOf(device)} />
        <MainContentFrame>
          {selection && hasChoice(device) && (
            <ChildPanelSelector
              componentName={componentName}
              items={choicesOf(device)}
              selectedItem={parentId}
              selectedChildItem={chosen}
              backPageTitle={coreLocalise('ChooseReport')}
              sectionHeader={coreLocalise('ReportsBaseReportTitle')}
              hideCollapsible
              hideChildItemIcon
              hideChildArrow
            />
          )}
          {this.#report(device)}
        </MainContentFrame>
      </>
    );
  }
}

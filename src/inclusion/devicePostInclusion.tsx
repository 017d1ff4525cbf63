import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { isHalvexDevice } from '../data/domain/deviceOperations.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions, pluginActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import type { ErrorRecord } from '../records/records.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { Modal, warningLook } from '../ui/dialogs/modal.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import type { DetectedDevice } from './deviceDetectionStore.ts';
import { type DevicePosting, hasArrived, sendDevice } from './devicePosting.ts';
import { stagePath, stepPath } from './inclusionPaths.ts';

export interface DevicePostInclusionProps {
  deviceUid?: string;
  /** Of the device's plug-in. */
  hasPostInclusionPages: boolean;
  /** The host is a page of the plug-in's, which may speak about failures itself. */
  postByCustomPage?: boolean;
  /** The PIN was wrong, the plug-in speaks about the failure, or the same entries may do next time. */
  inclusionFailed: () => void;
}

interface State {
  showFailure: boolean;
  response?: { errorCode?: string };
}

const { errorCodes, generalStatic } = staticConfig;
const {
  INCLUSION_STAGE_POSTINCLUDE,
  maximumDeviceCountReachedErrorMessage,
  maximumRouterCountReachedErrorMessage,
} = generalStatic;

/** What the unit has against a device; the plug-in may know better words for it. */
const refusals: number[] = [
  errorCodes.missingArgument,
  errorCodes.invalidParameter,
  errorCodes.tooManyEntitiesOfThisType,
];

const failureTexts: Record<string, { title: TextTag; body?: TextTag; button?: TextTag }> = {
  [maximumDeviceCountReachedErrorMessage]: { title: 'InclusionFailedMaximumDeviceTagInSameLocation' },
  [maximumRouterCountReachedErrorMessage]: {
    title: 'InclusionFailedDeviceLimitReachedTitle',
    body: 'InclusionFailedDeviceLimitReachedMessage',
    button: 'HomeButtonTag',
  },
};

/** Sends the device that was chosen and prepared, and leads on once the unit has it. */
export class DevicePostInclusion extends StoreConnectedPage<DevicePostInclusionProps, State> {
  readonly #entry = entityCache.devicePluginByUid.get(this.props.deviceUid ?? '');
  #isOver = false;
  #hasFailed = false;
  /** Set as long as the look into the app's own records can tell that the device is there. */
  #arriving?: DevicePosting['device'];

  constructor(props: DevicePostInclusionProps) {
    super(props);
    this.state = { showFailure: false };
    this.observe('detectedDevices', ({ originator, data }) =>
      this.#follow(originator, data as DetectedDevice | undefined),
    );
    this.observe('devices', () => this.#look());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!this.hasRested) void this.#post();
  }

  async #post(): Promise<void> {
    const device = getStore('detectedDevices').getSelectedDeviceData();
    if (!device) return this.goInto('/addDevice');
    const include = this.#entry?.supportedDevice?.PreInclude;
    try {
      const posting = await this.whileHere(sendDevice(device, () => callPlugin(() => include?.Prepare?.())));
      const isHalvex = isHalvexDevice(device);
      if (posting.pinAccepted) void this.#followPin(posting, posting.pinAccepted);
      if (posting.isNew && !isHalvex) this.#arriving = posting.device;
      this.#look();
      await this.whileHere(posting.saved);
      if (!isHalvex) this.#arriving = posting.device;
      this.#look();
    } catch (error) {
      this.#fail(error as ErrorRecord);
    }
  }

  async #followPin({ device, saved }: DevicePosting, accepted: Promise<boolean | undefined>): Promise<void> {
    try {
      const isAccepted = await this.whileHere(accepted);
      if (isAccepted === false) {
        deviceDetectionActions.devicePinInclusionFailed();
        this.props.inclusionFailed();
        return;
      }
      // Nobody has judged the PIN: it was right if the unit confirms the device.
      if (isAccepted === undefined) await this.whileHere(saved);
      deviceDetectionActions.halvexDeviceReady(device.id);
      this.#goOn();
    } catch {
      // The page says that the device was not added.
    }
  }

  #follow(originator: string | undefined, entry: DetectedDevice | undefined): void {
    if (!entry || isHalvexDevice(entry.data)) return;
    if (originator === 'deviceInclusionFailed') this.#showFailure();
    else if (originator === 'deviceAndCapabilitiesReady') this.#goOn();
  }

  /** No news comes of a device that the app knew before, or that came while the phone was paused. */
  #look(): void {
    if (this.#arriving && hasArrived(this.#arriving)) this.#goOn();
  }

  /** Whoever comes back with the phone's back key must not find this page: it would post once more. */
  #goOn(): void {
    if (this.#isOver) return;
    this.#isOver = true;
    const { deviceUid, hasPostInclusionPages } = this.props;
    const plugin = this.#entry?.plugin;
    this.goInto(
      hasPostInclusionPages && plugin
        ? stagePath(plugin.id, INCLUSION_STAGE_POSTINCLUDE, 0, deviceUid)
        : '/deviceInclusionFinish',
    );
  }

  #fail(error: ErrorRecord): void {
    if (this.#isOver || this.#hasFailed) return;
    const isRefusal = refusals.includes(error?.errorcode);
    const plugin = this.props.postByCustomPage ? this.#entry?.plugin : undefined;
    if (isRefusal && callPlugin(() => plugin?.HandleInclusionFailure?.(error)) === true) {
      pluginActions.requestErrorHandled(error);
      this.props.inclusionFailed();
    } else if (failureOf(error) === 'refused' || error.errorcode === errorCodes.serviceTimeout) {
      this.#showFailure(isRefusal ? error.data : undefined);
    } else this.props.inclusionFailed();
  }

  #showFailure(response?: State['response']): void {
    this.#hasFailed = true;
    this.setState({ showFailure: true, response });
  }

  #leave = () => {
    if (this.#isOver) return;
    this.#isOver = true;
    const store = getStore('detectedDevices');
    const plugin = this.#entry?.plugin;
    const canSearchAgain = store.getSelectedDevice() && plugin && store.isManualInclusion();
    deviceDetectionActions.resetInclusion(true);
    if (this.state.response?.errorCode === maximumRouterCountReachedErrorMessage) this.goInto('/home');
    else this.goInto(canSearchAgain ? stepPath('addDevice', plugin.id, this.props.deviceUid) : '/addDevice');
  };

  #pendingText(): string {
    const tag = this.#entry?.supportedDevice?.PreInclude?.PostDevicePendingTextTag;
    const text = tag && metadataLocalise(this.#entry?.plugin?.localization, tag, true);
    return text && !text.includes(tag) ? text : coreLocalise('PerformingInclusionTag');
  }

  override render() {
    const { showFailure, response } = this.state;
    const { title, body, button } = failureTexts[response?.errorCode ?? ''] ?? {
      title: 'InclusionFailedTag',
    };
    return (
      <>
        <PendingOverlay showOverlay={!showFailure} pendingText={this.#pendingText()} dontUseLocalisation />
        <Modal
          show={showFailure}
          modalType="oneButton"
          oneButtonType="button_square positive"
          modalTitle={coreLocalise(title)}
          messageBody={coreLocalise(body ?? 'InclusionFailedDescriptionTag')}
          {...warningLook}
          actionMessage={coreLocalise(button ?? 'OkTag')}
          triggerActions={this.#leave}
          closeModal={this.#leave}
        />
      </>
    );
  }
}

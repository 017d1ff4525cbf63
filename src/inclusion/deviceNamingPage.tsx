/*
 * Asks for the name of the new device, suggests a default and warns when a neighbour in the same
 * room already has that name. Saving hands the name to the device detection actions; then either a
 * next page of the stage follows or the posting starts here. Posting is done by
 * DevicePostInclusion, which is drawn only while isPosting is set and reports a failure back to
 * this page.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getDevicesForLocation } from '../data/domain/deviceLocationHelpers.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { InputField } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { DevicePostInclusion } from './devicePostInclusion.tsx';
import { nextInStage, type StageParams } from './inclusionPaths.ts';
import { getPostIncludeContent } from './inclusionStagePages.ts';
import { getDefaultDeviceName, getDeviceLocation, getSelectedDevice } from './selectedDevice.ts';

interface State {
  isPosting: boolean;
  hasFailed: boolean;
}

/** A typed name outlives the way back to the room or the use, until another device is chosen. */
const tracker = new ChangeTracker({ name: '' });

/** What the new device is called. On the app's own way this is the last question before it is added. */
export class DeviceNamingPage extends StoreConnectedPage<{ params: StageParams }, State> {
  /**
   * Read once, so the steps after saving and the posting keep to the device with which the page
   * was opened.
   */
  readonly #deviceUid = getStore('detectedDevices').getSelectedDeviceUid();

  constructor(props: { params: StageParams }) {
    super(props);
    // The tracker belongs to the module and outlives the page, so it has to be claimed for the
    // current device before the default name is stored in it.
    tracker.claim(getSelectedDevice());
    tracker.setStored({ name: getDefaultDeviceName() });
    this.state = { isPosting: false, hasFailed: false };
    this.observe('devices', () => this.forceUpdate());
  }

  /** The device itself may be there already, when it is added once more. */
  #isTaken(): boolean {
    const own = getSelectedDevice();
    const neighbours = own ? getDevicesForLocation(getDeviceLocation()) : [];
    // Compares the exact text, so "Lamp" and "lamp" count as different names. The device itself is
    // left out by its id; otherwise its own stored name would be reported as taken.
    return neighbours.some(({ id, config }) => id !== own!.id && config?.name === tracker.getCurrent('name'));
  }

  #onType = ({ value }: { value: string }) => {
    tracker.setChange('name', value);
    this.forceUpdate();
  };

  #save = () => {
    // The name must be handed over before the way goes on, because the posting component receives
    // only the uid and no name.
    deviceDetectionActions.deviceNameAdded(tracker.getCurrent('name'));
    const next = nextInStage(this.props.params, this.#deviceUid);
    // Clearing hasFailed removes the banner of an earlier attempt. As a failure sets isPosting
    // back to false, each new attempt mounts a fresh DevicePostInclusion.
    if (next) this.goTo(next);
    else this.setState({ isPosting: true, hasFailed: false });
  };

  override render() {
    const { isPosting, hasFailed } = this.state;
    const name = tracker.getCurrent('name');
    // A name of blanks alone is empty after trim() and cannot be saved. The same flag closes the
    // form and the button, so neither can start a second posting while one is running. A name that
    // is taken only shows its error.
    const isClosed = isPosting || !name.trim();
    return (
      <InputForm noButton disabled={isClosed} onSave={this.#save}>
        <FullbleedContainer
          buttonText={coreLocalise('OkTag')}
          buttonDisabled={isClosed}
          onButtonClick={this.#save}
        >
          <Header
            localisedTitle={coreLocalise('NameDevice')}
            inactive={isPosting}
            onClick={() => this.goBackTo(this.getBackUrl('/addDeviceName'))}
          />
          <MainContentFrame>
            <ListItemInfo>{coreLocalise('NameDeviceDesc')}</ListItemInfo>
            <InputField
              labelHtml={coreLocalise('DeviceNameTag')}
              inputValue={name}
              maximumLength={staticConfig.generalStatic.max64CharacterLimitation}
              ignoreLocalization
              hasError={this.#isTaken()}
              errorMessage={coreLocalise('NameAlreadyExists')}
              onChange={this.#onType}
            />
            {hasFailed && <ErrorBanner text={coreLocalise('InclusionFailedTag')} />}
          </MainContentFrame>
          {isPosting && (
            <DevicePostInclusion
              deviceUid={this.#deviceUid}
              hasPostInclusionPages={Boolean(getPostIncludeContent(this.#deviceUid)?.length)}
              inclusionFailed={() => this.setState({ isPosting: false, hasFailed: true })}
            />
          )}
        </FullbleedContainer>
      </InputForm>
    );
  }
}

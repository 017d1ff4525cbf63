/*
 * Shows the introduction that a plug-in supplies for a device and leads from there into adding it.
 * The plug-in data is looked up once at construction; without an introduction the page draws
 * nothing and moves straight on to the driver installation. The button starts the plug-in's own
 * check if there is one, and the outcome decides between the search and the driver installation. A
 * unit that does not support the plug-in leads to the upgrade page instead.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getShcType, isShcQuorel, isShcVirtual } from '../data/domain/currentShc.ts';
import { callPluginForPromise } from '../data/domain/pluginCalls.ts';
import { timeout } from '../data/transport/promiseUtils.ts';
import { getDeviceIntroPageDataFromPlugin, type IntroPageData } from '../plugins/devicePluginMetadata.ts';
import { getPluginByName, isPluginSupportedBySHC } from '../plugins/pluginLookup.ts';
import { PluginText } from '../plugins/pluginText.tsx';
import { getSupportedDeviceOf } from '../plugins/supportedDeviceHelpers.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame, MainContentWithSides } from '../ui/pages/pageElements.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { stepPath } from './inclusionPaths.ts';
import { MissingLayerModal } from './missingLayerModal.tsx';
import './deviceIntroPage.css';

interface DeviceIntroPageProps {
  params: { pluginId?: string; deviceUid?: string; fromHome?: string };
}

interface State {
  isChecking: boolean;
  showMissingLayer: boolean;
}

const { LAYER_TYPE, LONG_TIMEOUT, System } = staticConfig.generalStatic;

/**
 * The layer of the plug-in itself wins; the one in PreDetection is read only when the first is
 * null or undefined. On other types of unit the answer is false whatever the plug-in says.
 */
const needsRadio = (plugin: PluginRecord | undefined): boolean =>
  isShcQuorel() && (plugin?.Layer ?? plugin?.PreDetection?.Layer) === LAYER_TYPE.ZELVIO;

/** Presents a kind of device before it is added. */
export class DeviceIntroPage extends StoreConnectedPage<DeviceIntroPageProps, State> {
  /**
   * These fields build on each other and on the props, so their order matters. They are filled
   * right after super() returns, which is why the constructor can already use the plug-in below.
   */
  readonly #pluginId = this.props.params.pluginId ?? '';
  readonly #plugin = getPluginByName(this.#pluginId);
  readonly #supportedDevice = this.#plugin && getSupportedDeviceOf(this.#plugin, this.props.params.deviceUid);
  readonly #intro: IntroPageData =
    getDeviceIntroPageDataFromPlugin(this.#plugin, this.#supportedDevice) ?? {};

  constructor(props: DeviceIntroPageProps) {
    super(props);
    this.state = { isChecking: false, showMissingLayer: false };
    // Worked out once, as the plug-in does not change during the life of the page. The strict
    // comparison with false below keeps the modal shut while the attached state is still
    // undefined.
    const isNeeded = needsRadio(this.#plugin);
    // The store changes with every report of the unit: that must not open the modal again once the user has closed it.
    this.connect(
      'shc',
      // Missing is only what the unit says so of: it may not have told its states yet.
      ({ state }) => ({ showMissingLayer: isNeeded && state.zelvioLayerAttached?.value === false }),
      ifChanged,
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Goes with the null that render returns in this case: the user sees no empty introduction on
    // the way to the next page.
    if (!this.#intro.introHtml) this.goInto(this.#pathTo('driverInstallation'));
  }

  #pathTo(step: 'addDevice' | 'driverInstallation'): string {
    return stepPath(step, this.#pluginId, this.props.params.deviceUid);
  }

  #goBack = () => {
    if (this.props.params.fromHome) this.goBack();
    else this.goBackTo(this.getBackUrl('/deviceIntro'));
  };

  /** The plug-in may know that the device can be looked for at once. */
  #add = async () => {
    // The supported device is asked before the plug-in, so a check made for one model takes
    // precedence over the general one. If neither has a check, detection is undefined and the
    // driver installation follows without an overlay.
    const detection = [this.#supportedDevice, this.#plugin].find(
      (each) => each?.PreDetection?.Check,
    )?.PreDetection;
    if (typeof detection?.Check !== 'function') return this.goTo(this.#pathTo('driverInstallation'));
    this.setState({ isChecking: true });
    // A timer of the page would end without an answer when the page rests.
    const tooLate = timeout(() => Promise.reject(new Error('No answer')), LONG_TIMEOUT);
    try {
      // Whichever settles first decides. If the check succeeds in time, the way leads to the
      // search; if it rejects or LONG_TIMEOUT passes first, the catch below takes over.
      await this.whileHere(Promise.race([callPluginForPromise(() => detection.Check?.()), tooLate.promise]));
      this.goTo(this.#pathTo('addDevice'));
    } catch {
      // A failed check is no dead end and shows no error: the user goes on as if the plug-in had
      // no check.
      this.goTo(this.#pathTo('driverInstallation'));
    }
  };

  override render() {
    const { introImageUrl, logoUrl, description, introHtml } = this.#intro;
    if (!introHtml) return null;
    // When this is false, the button changes its text and its target, and it can be pressed only
    // on a virtual unit.
    const isSupported = isPluginSupportedBySHC(this.#pluginId, getShcType());
    const { isChecking, showMissingLayer } = this.state;
    return (
      <FullbleedContainer
        className="device_intro"
        buttonText={coreLocalise(isSupported ? 'AddNowTag' : 'DeviceIntro.CentralUnitMissingButton')}
        buttonDisabled={!isSupported && !isShcVirtual()}
        onButtonClick={() => (isSupported ? void this.#add() : this.goTo('/deviceIntro/upgradeNeeded'))}
      >
        <Header localisedTitle={description} onClick={this.#goBack} />
        <MainContentFrame>
          {!isSupported && (
            <MainContentWithSides
              className="list_item missing_unit"
              side={<SvgIcon iconName={System.BrokenError} />}
            >
              {coreLocalise('DeviceIntro.CentralUnitNeeded')}
            </MainContentWithSides>
          )}
          {introImageUrl && (
            <img
              className="device_picture"
              src={introImageUrl}
              alt={coreLocalise('ImgAlt_DeviceImg_Missing')}
            />
          )}
          <PluginText text={introHtml} />
          {logoUrl && <img className="device_brand" src={logoUrl} alt="" />}
        </MainContentFrame>
        <PendingOverlay showOverlay={isChecking} pendingText="InclusionCheckConfigurationPendingTag" />
        <MissingLayerModal
          show={showMissingLayer}
          onGoBack={this.#goBack}
          onHide={() => this.setState({ showMissingLayer: false })}
        />
      </FullbleedContainer>
    );
  }
}

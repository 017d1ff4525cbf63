import type { ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { deviceDetectionActions, pluginActions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import type { HistoryLocation } from '../history/hashHistory.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { pathOf } from '../history/pathOf.ts';
import { getPluginManufacturer } from '../plugins/deviceCatalogue.ts';
import { getPluginDescriptionFromPlugin } from '../plugins/devicePluginMetadata.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import { getPluginByName } from '../plugins/pluginLookup.ts';
import { PluginText } from '../plugins/pluginText.tsx';
import { doesDeviceBelongToPlugin } from '../plugins/supportedDeviceHelpers.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { coreLocalise, localise } from '../text/localisationHelpers.ts';
import { hasMadeWayForChoice, wasLeft } from '../ui/choices/choicePage.ts';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { ifChanged } from '../ui/pages/storeConnectedPage.ts';
import { AbortInclusionModal } from './abortInclusionModal.tsx';
import { DevicePostInclusion } from './devicePostInclusion.tsx';
import { goBackToIntro, noPageName, stagePath, stepPath } from './inclusionPaths.ts';
import {
  getCustomPluginPage,
  getCustomTimeOutPageOfInclusionStage,
  getDetectionProductFilter,
  getJSPageByNameForInclusion,
  getNumberOfPagesOfInclusionStage,
  getPostIncludeContent,
  isFrameworkPagePresentInInclusionStage,
  type StagePage,
} from './inclusionStagePages.ts';
import { RejectedNotice } from './rejectedNotice.tsx';
import { getSelectedDevice } from './selectedDevice.ts';

const {
  Header: headerIcons,
  INCLUSION_STAGE_POSTINCLUDE,
  INCLUSION_STAGE_PREDETECT,
  INCLUSION_STAGE_PREINCLUDE,
  INCLUSION_STAGE_TIMED_OUT,
} = staticConfig.generalStatic;

interface InclusionStagePageProps {
  location: HistoryLocation;
  params: { pluginId?: string; stage?: string; page?: string; jsPageName?: string; deviceUid?: string };
}
type Params = InclusionStagePageProps['params'];

interface State {
  pluginId: string;
  plugin?: PluginRecord;
  stage: string;
  pageNr: number;
  /** The path's own, else that of the device being added. */
  deviceUid?: string;
  numberOfPages: number;
  isTimedOut: boolean;
  /** Nothing where the page only leads on. */
  content?: StagePage;
  title: string;
  buttonText: string;
  description: string;
  showDescription: boolean;
  isPosting: boolean;
  hasError: boolean;
  showAbortModal: boolean;
}

function getSelectedUid(pluginId: string): string | undefined {
  const store = getStore('detectedDevices');
  // A device that was added before may still be selected.
  return doesDeviceBelongToPlugin(store.getSelectedDeviceData(), pluginId)
    ? store.getSelectedDeviceUid()
    : undefined;
}

const titleOf = (plugin: PluginRecord | undefined, tag = 'CustomPrepareTag'): string =>
  localise(plugin?.localization, tag, true) ?? coreLocalise('InclusionTimeoutPrepareTag');

function findContent(
  plugin: PluginRecord | undefined,
  uid: string | undefined,
  params: Params,
): StagePage | undefined {
  const { stage = '', page = '', jsPageName = noPageName } = params;
  if (jsPageName !== noPageName) return getJSPageByNameForInclusion(plugin, uid, jsPageName);
  if (page === INCLUSION_STAGE_TIMED_OUT) return getCustomTimeOutPageOfInclusionStage(plugin, uid, stage);
  return getCustomPluginPage(plugin, uid, stage, Number(page) || 0);
}

/** What there is to see at a path. */
function load(params: Params): State {
  const { pluginId = '', stage = '', page = '' } = params;
  const plugin = getPluginByName(pluginId);
  const deviceUid = params.deviceUid ?? getSelectedUid(pluginId);
  const isTimedOut = page === INCLUSION_STAGE_TIMED_OUT;
  const numberOfPages = getNumberOfPagesOfInclusionStage(plugin, deviceUid, stage);
  const pageNr = Number(page) || 0;
  const isAtEnd = stage === INCLUSION_STAGE_PREINCLUDE && numberOfPages > 0 && pageNr === numberOfPages;
  // Else the app's own questions about the device follow: their last button adds it.
  const isPosting = isAtEnd && NavigationHistoryCache.isAskedFor();
  const content = isPosting ? undefined : findContent(plugin, deviceUid, params);
  // The phone may have thrown the app out of memory, and with it the new device that the component speaks of.
  const isOrphaned = stage === INCLUSION_STAGE_POSTINCLUDE && content?.JsPage && !getSelectedDevice();
  const description = getPluginDescriptionFromPlugin(plugin, deviceUid ?? '') ?? '';
  return {
    pluginId,
    plugin,
    stage,
    pageNr,
    deviceUid,
    numberOfPages,
    isTimedOut,
    content: isOrphaned ? undefined : content,
    title: isTimedOut ? coreLocalise('InclusionTimeoutPageTitleTag') : titleOf(plugin),
    buttonText: coreLocalise(isTimedOut ? 'DeviceInclusionTimeoutButtonTag' : 'DeviceInstallationNextTag'),
    description: `${getPluginManufacturer(plugin)} ${description}`.trim(),
    showDescription: true,
    isPosting,
    hasError: false,
    showAbortModal: false,
  };
}

/** The pages that a plug-in puts into the way of its devices, and the posting after the last one before it. */
export class InclusionStagePage extends PromiseTrackingPage<InclusionStagePageProps, State> {
  #stopListening = () => {};
  /** The time-out page leads back to the search, which then has to go on. */
  #isSearchingAgain = false;

  constructor(props: InclusionStagePageProps) {
    super(props);
    this.state = load(props.params);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#stopListening = listenTo(
      { onRequestErrorHandled: this.#showError, onPause: this.#endSearch, onResume: this.#search },
      pluginActions,
      systemActions,
    );
    this.#search();
    this.#skip();
  }

  override componentWillUnmount(): void {
    this.#stopListening();
    if (!this.#isSearchingAgain) this.#endSearch();
    this.#isSearchingAgain = false;
    super.componentWillUnmount();
  }

  /**
   * After a rest or a new start. A plug-in's own page takes what was found without being listed. To a second order while a
   * search is on, the unit would tell that once more.
   */
  #search = () => {
    const { content, isTimedOut, plugin } = this.state;
    if (!isTimedOut || !content?.JsPage || getStore('detectedDevices').isSearching()) return;
    deviceDetectionActions.startDeviceDiscovery(getDetectionProductFilter(plugin));
  };

  /** Also as soon as the phone is put away: the unit must not stay open for new devices. */
  #endSearch = () => {
    if (this.state.isTimedOut && getStore('detectedDevices').isSearching()) {
      deviceDetectionActions.endDeviceDiscovery();
    }
  };

  #showError = () => this.setState({ isPosting: false, hasError: true });

  /** Leaves no entry in the history where there is nothing to see. */
  #skip(): void {
    const { content, isPosting, isTimedOut, numberOfPages, pageNr, pluginId, stage } = this.state;
    const { page = '' } = this.props.params;
    if (content?.LinkPage) this.goInto(content.LinkPage + pathOf(pluginId, stage, page));
    else if (!content && !isTimedOut && !isPosting) {
      if (pageNr < numberOfPages) this.#navigateToNextPage(true);
      else this.goInto(this.#pathAfterStage());
    }
  }

  #pathAfterStage(): string {
    const { pluginId, stage } = this.state;
    if (stage === INCLUSION_STAGE_PREDETECT) {
      return stepPath('addDevice', pluginId, this.props.params.deviceUid);
    }
    return stage === INCLUSION_STAGE_PREINCLUDE ? '/deviceInclusionLocation' : '/deviceInclusionFinish';
  }

  #navigateToNextPage = (replace?: boolean) => {
    const { deviceUid, isPosting, isTimedOut, numberOfPages, pageNr, plugin, pluginId, stage } = this.state;
    const { location, params } = this.props;
    const isChoosing = !this.mounted && hasMadeWayForChoice(location);
    // A plug-in's page may still be at work when the user has left it.
    if (isPosting || (!this.mounted && wasLeft(location))) return;
    const go = (path: string) => {
      // At once: the choice page leads back unless somebody has moved on.
      if (isChoosing) NavigationHistoryCache.goInto(path);
      else if (replace === true) this.goInto(path);
      else this.goTo(path);
    };
    const nextPage = stagePath(pluginId, stage, pageNr + 1, params.deviceUid, params.jsPageName);
    if (isTimedOut) {
      this.#isSearchingAgain = true;
      go(stepPath('addDevice', pluginId, params.deviceUid));
    } else if (pageNr < numberOfPages - 1) {
      this.setState({ hasError: false });
      go(nextPage);
    } else if (
      stage === INCLUSION_STAGE_PREINCLUDE &&
      isFrameworkPagePresentInInclusionStage(plugin, deviceUid, stage) &&
      // A link may have opened a page that has nothing to show, and leads on by itself.
      NavigationHistoryCache.getHistoryObj().hasUserTapped
    ) {
      // Behind the last page stands an address that posts as well, for want of this page.
      if (this.mounted) this.setState({ isPosting: true, hasError: false });
      else go(nextPage);
    } else go(this.#pathAfterStage());
  };

  #goBack = () => {
    const { isTimedOut, pageNr, pluginId, stage } = this.state;
    if (isTimedOut) this.setState({ showAbortModal: true });
    else if (stage === INCLUSION_STAGE_PREDETECT && pageNr === 0) {
      goBackToIntro(pluginId, this.props.params.deviceUid);
    } else this.goBack();
  };

  #leave = () => this.goBackTo(this.getFilteredBackUrl(['devices', 'statesOverview', 'home']));

  /** A plug-in may call these whenever it is drawn. */
  #retouch(change: Partial<State>): void {
    this.setState((now) => (ifChanged(change, now) ? { ...now, ...change } : null));
  }

  #updateTitleTag = (tag: string) => this.#retouch({ title: titleOf(this.state.plugin, tag) });
  #showPluginDescription = (showDescription = true) => this.#retouch({ showDescription });
  #updateNextButtonText = (buttonText: string) => this.#retouch({ buttonText });

  #content(): ReactNode {
    const { content, deviceUid, hasError, isPosting, plugin, pluginId, stage } = this.state;
    if (content?.HtmlPage) return <PluginText text={content.HtmlPage} />;
    const Page = content?.JsPage;
    if (!Page) return null;
    return (
      <PluginBoundary>
        <Page
          stage={stage}
          pageNr={this.props.params.page}
          deviceUid={deviceUid}
          pluginName={pluginId}
          localisationData={plugin?.localization}
          navigateToNextPage={this.#navigateToNextPage}
          device={getStore('detectedDevices').getSelectedDevice()}
          isInclusionPage
          isPostingDevice={isPosting}
          hasError={hasError}
          updateTitleTag={this.#updateTitleTag}
          showPluginDescription={this.#showPluginDescription}
          updateNextButtonText={this.#updateNextButtonText}
        />
      </PluginBoundary>
    );
  }

  override render() {
    const { buttonText, content, deviceUid, isPosting, isTimedOut, pageNr, pluginId, stage, title } =
      this.state;
    if (content?.LinkPage) return null;
    return (
      <FullbleedContainer
        hideButton={!content?.HtmlPage}
        buttonText={buttonText}
        buttonDisabled={isPosting}
        onButtonClick={this.#navigateToNextPage}
      >
        <Header
          localisedTitle={title}
          iconName={isTimedOut ? headerIcons.Cancel : headerIcons.Back}
          altText={isTimedOut ? 'SvgAlt_ButtonCancel' : 'SvgAlt_ButtonBack'}
          inactive={isPosting}
          disableBackButton={stage === INCLUSION_STAGE_POSTINCLUDE && pageNr === 0}
          onClick={this.#goBack}
        />
        <MainContentFrame>
          {this.state.showDescription && <ListItemInfo>{this.state.description}</ListItemInfo>}
          {this.#content()}
          {!content && this.state.hasError && (
            <RejectedNotice onRetry={() => this.goBackTo(stagePath(pluginId, stage, 0, deviceUid))} />
          )}
        </MainContentFrame>
        {isPosting && (
          <DevicePostInclusion
            deviceUid={deviceUid}
            hasPostInclusionPages={Boolean(getPostIncludeContent(deviceUid)?.length)}
            postByCustomPage
            inclusionFailed={this.#showError}
          />
        )}
        <AbortInclusionModal
          show={this.state.showAbortModal}
          stayTag="CancelTag"
          leaveTag="OkTag"
          onLeave={this.#leave}
          onClose={() => this.setState({ showAbortModal: false })}
        />
      </FullbleedContainer>
    );
  }
}

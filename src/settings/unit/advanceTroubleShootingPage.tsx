/*
 * Shows a page from which logs are sent to the support and where an owner can also restart the
 * unit and watch or switch off its detailed logging. On mounting, an owner's page reads the
 * logging configuration, turns the longest span into seconds and counts them down in the component
 * state. Rendering derives from that state whether to show a pending line, the running time or the
 * offer to switch logging on. Sending runs its requests side by side and adds a status for each as
 * it settles.
 */
import { upperFirst } from 'es-toolkit';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import {
  getLoggingConfig,
  setLoggingConfig,
  uploadLogs,
  uploadSystemInfos,
} from '../../data/domain/shcCommands.ts';
import { currentFormats } from '../../data/domain/shcTimeHelpers.ts';
import { dayjs } from '../../data/domain/time.ts';
import { isShcOwner } from '../../data/domain/users.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { sendLogsToServer } from '../../data/transport/dataOperations.ts';
import { log } from '../../log/log.ts';
import { coreLocalise, localise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { ActionListItem, ListItemMain } from '../../ui/lists/listItems.tsx';
import { oneAtATime } from '../../ui/oneAtATime.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame, MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { RestartShcModal } from './restartShcModal.tsx';
import { rebootShc } from './shcMaintenance.ts';
import './advanceTroubleShootingPage.css';

interface State {
  pendingOperation: boolean;
  /** The kinds of log that the unit keeps in detail. */
  enabledLogs: string[];
  /** Seconds until it does so for none of them any more. */
  remainingTime: number;
  /** The user has switched it off. The unit takes a minute to do so. */
  isSwitchedOff: boolean;
  hasFailed: boolean;
  showModal: boolean;
  logStatuses: { name: string; value: boolean }[];
}

const { System } = staticConfig.generalStatic;

/**
 * Looks the text up by a tag built from the kind, debugLog giving DebugLogTag, and falls back to
 * the raw kind when there is no such text.
 */
const nameOfLog = (kind: string): string => localise(undefined, `${upperFirst(kind)}Tag`, true) ?? kind;

/** Sends logs to the support. The owner can also restart the central unit and have it log in detail. */
export class AdvanceTroubleShootingPage extends PromiseTrackingPage<{}, State> {
  readonly #isOwner = isShcOwner();
  #countdown: { cancel(): void } | undefined;

  constructor(props: {}) {
    super(props);
    this.state = {
      pendingOperation: this.#isOwner,
      enabledLogs: [],
      remainingTime: 0,
      isSwitchedOff: false,
      hasFailed: false,
      showModal: false,
      logStatuses: [],
    };
  }

  /**
   * The time is 0 in a newly constructed page, so the first check matters when the component
   * mounts again with its state kept: the countdown resumes at once, and the fresh reading then
   * corrects it.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    if (this.state.remainingTime > 0) this.#countDown();
    if (this.#isOwner) void this.#readLoggingConfig();
  }

  async #readLoggingConfig(): Promise<void> {
    try {
      const { properties = {} } = (await this.whileHere(getLoggingConfig())) ?? {};
      // Kinds with 0 minutes are off. For debugLog 2 and wireless 1 the longest span counts, 2 *
      // 60 = 120 s. The extra 0 in Math.max keeps an empty list from giving -Infinity.
      const enabled = Object.entries(properties).filter(([, minutes]) => Boolean(minutes));
      const remainingTime = Math.max(0, ...enabled.map(([, minutes]) => Number(minutes))) * 60;
      this.setState({ pendingOperation: false, enabledLogs: enabled.map(([kind]) => kind), remainingTime });
      if (remainingTime > 0) this.#countDown();
    } catch (error) {
      log.warn('getLoggingConfig error', error);
      // Without an answer the time stays as it was, 0 at first, so the owner is still offered to
      // switch logging on.
      this.setState({ pendingOperation: false });
    }
  }

  /**
   * Takes one second off the state per tick and stops itself at 0. Two timers at once would take
   * off two seconds per tick, so an earlier one is cancelled first.
   */
  #countDown(): void {
    // Before and after a rest the page has asked for the time.
    this.#countdown?.cancel();
    const countdown = this.repeat(() => {
      const remainingTime = this.state.remainingTime - 1;
      this.setState({ remainingTime });
      if (remainingTime <= 0) countdown.cancel();
    }, 1000);
    this.#countdown = countdown;
  }

  /**
   * Hides the running time at once, and brings it back with an error banner if the request fails.
   * The countdown isn't stopped meanwhile, so the time shown again has moved on.
   */
  #disableLogging = async () => {
    this.setState({ isSwitchedOff: true, hasFailed: false });
    try {
      // The span is in minutes: logging is ended by asking for the last one.
      await this.whileHere(setLoggingConfig(1));
    } catch (error) {
      log.warn('setLoggingConfig error', error);
      this.setState({ isSwitchedOff: false, hasFailed: true });
    }
  };

  #addStatus(name: string, value: boolean): void {
    // The updater form matters: several requests may settle before the next render, and building
    // on this.state could then lose entries.
    this.setState(({ logStatuses }) => ({ logStatuses: [...logStatuses, { name, value }] }));
  }

  /**
   * Takes a request that is already running and turns its failure into a status, so that one
   * failed upload leaves the others to finish and report.
   */
  async #sendToSupport(name: string, what: string, request: Promise<unknown>): Promise<void> {
    try {
      await this.whileHere(request);
      this.#addStatus(name, true);
    } catch (error) {
      log.error(`Error when sending ${what} to server`, error);
      this.#addStatus(name, false);
    }
  }

  #sendLogs = oneAtATime(async () => {
    this.setState({ logStatuses: [] });
    // One promise may serve two statuses: where uploadLogs covers both, SHC LOG and SYSTEM INFO
    // succeed or fail together.
    const logs = uploadLogs();
    // Newer units send both at once.
    const systemInfos = isShcQuorelOrVirtual() ? logs : uploadSystemInfos();
    await Promise.all([
      this.#sendToSupport('SHC LOG', 'shc logs', logs),
      this.#sendToSupport('SYSTEM INFO', 'system information', systemInfos),
      this.#sendToSupport('ERROR LOGS', 'log file', sendLogsToServer(entityCache.logs.all())),
    ]);
  });

  #restart = () => void rebootShc();

  /**
   * Joins the names with the given outcome in the order they settled, or gives null when there are
   * none. After a partly failed sending both lines show.
   */
  #statusLine(value: boolean, icon: string, tag: TextTag) {
    const names = this.state.logStatuses.filter((status) => status.value === value).map(({ name }) => name);
    if (names.length === 0) return null;
    return (
      <MainContentWithSides className="list_item info" side={<SvgIcon iconName={icon} />}>
        {coreLocalise(tag)} : {names.join(',')}
      </MainContentWithSides>
    );
  }

  #advancedLogging() {
    const title = coreLocalise('AdvanceLoggingTag');
    const { pendingOperation, enabledLogs, remainingTime, isSwitchedOff } = this.state;
    if (pendingOperation) {
      return (
        <ListItemMain title={title} isTopLevel>
          <PendingAnimation show text={coreLocalise('FetchingLoggingConfigurationPending')} />
        </ListItemMain>
      );
    }
    // A time that has run out and a switch-off just requested look the same here, although in the
    // second case seconds may remain in the state.
    if (remainingTime <= 0 || isSwitchedOff) {
      return (
        <ActionListItem
          isTopLevel
          title={title}
          description={coreLocalise('AdvanceLoggingText')}
          buttonText={coreLocalise('EnableAdvanceLoggingButton')}
          onClick={() => this.goTo('/advanceLogging')}
        />
      );
    }
    const time = dayjs.duration(remainingTime, 'seconds').format(currentFormats().day_hour);
    return (
      <ListItemMain title={title} isTopLevel className="logging_status">
        <p>{coreLocalise('EnableLogsTag')}</p>
        {enabledLogs.map((kind) => (
          <p key={kind}>{nameOfLog(kind)}</p>
        ))}
        <p>
          {coreLocalise('RemainingTimeTag')} {time}
        </p>
        <Button look="secondary" onClick={() => void this.#disableLogging()}>
          {coreLocalise('DisableAdvanceLoggingButton')}
        </Button>
      </ListItemMain>
    );
  }

  /**
   * The status element is drawn even when empty, so that assistive technology can announce the
   * text once it is filled in. The restart button just opens the modal, whose confirmation calls
   * #restart.
   */
  override render() {
    const { hasFailed, showModal } = this.state;
    return (
      <>
        <Header
          localisedTitle={coreLocalise('AdvanceTroubleShootingPageHeader')}
          onClick={() => this.goBackTo('/support')}
        />
        <MainContentFrame>
          <ActionListItem
            isTopLevel
            title={coreLocalise('SendLogsTag')}
            description={coreLocalise('SendLogsText')}
            buttonText={coreLocalise('SendLogsButton')}
            onClick={() => void this.#sendLogs()}
          />
          <div role="status">
            {this.#statusLine(true, System.Check, 'AdvanceLoggingSendStatusSuccess')}
            {this.#statusLine(false, System.Cancel, 'AdvanceLoggingSendStatusFail')}
          </div>
          {this.#isOwner && (
            <>
              <ActionListItem
                isTopLevel
                title={coreLocalise('RestartBrivolaTag')}
                description={coreLocalise('RestartBrivolaText')}
                buttonText={coreLocalise('RestartButton')}
                onClick={() => this.setState({ showModal: true })}
              />
              {this.#advancedLogging()}
              {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
            </>
          )}
        </MainContentFrame>
        <RestartShcModal
          show={showModal}
          onConfirm={this.#restart}
          onClose={() => this.setState({ showModal: false })}
        />
      </>
    );
  }
}

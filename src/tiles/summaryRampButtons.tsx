/*
 * Draws an up and a down button for a motor and turns a tap into a request to the store and a call
 * of the plug-in's `JsFunction`. `render` picks the state to go by, and `#button` compares its
 * value with the target to tell whether the motor moves that way. If it does, the button stops the
 * motor through `#run`; otherwise it sends it to its end.
 */
import { isNil } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../data/domain/capabilityHelpers.ts';
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { callToDrive } from '../data/homeStores/orders.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { CapabilityState } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { Markup } from '../ui/markup.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { getControlledStates } from './controlledStates.ts';
import { DeviceStateFollower, getKnownState } from './deviceStateFollower.ts';
import { followRun, getRunTarget } from './motorRuns.ts';
import './summaryControls.css';

export interface SummaryRampButtonsProps {
  deviceId: string;
  summaryInfo: SummaryEntry;
  statesLoaded: boolean;
}

type Direction = 'up' | 'down';

/** Run a shutter or the like up and down. The plug-in drives it; the app only follows the run. */
export class SummaryRampButtons extends DeviceStateFollower<SummaryRampButtonsProps> {
  /** Kept while the states are loaded anew. */
  #state?: CapabilityState;

  protected get deviceId(): string {
    return this.props.deviceId;
  }

  /**
   * `direction` is 1 for up, -1 for down and 0 for a stop, whose `target` is the value last
   * reported.
   */
  #run(target: unknown, direction: 1 | 0 | -1): void {
    const { deviceId, summaryInfo } = this.props;
    const { CapabilityType = '' } = summaryInfo;
    const state = this.#state;
    // The last argument marks the request as posted by the plug-in, whose own function is called
    // below.
    actions.capabilityStateChangeRequested(state, target, true);
    // A stop needs no call here: its request for a value other than the run's target makes the
    // listener in `followRun` end that run.
    if (state && direction !== 0) followRun(state, Number(target));
    const capability = getCapabilityByDeviceIdAndCapabilityType(deviceId, CapabilityType);
    // The tile goes back to the last known value by itself.
    const answer = callToDrive(deviceId, direction === 0, () =>
      callPlugin(() => summaryInfo.JsFunction?.(capability?.capabilityId, direction)),
    );
    // The wrapping takes a plain answer as well as a promise. Without the catch a failed call
    // would become an unhandled rejection.
    Promise.resolve(answer).catch(() => {});
  }

  #button(direction: Direction) {
    const { summaryInfo, statesLoaded } = this.props;
    const isUp = direction === 'up';
    const state = this.#state;
    const value = state?.stateEntity[summaryInfo.Property ?? '']?.value ?? undefined;
    // The followed run goes first, because the state's own `targetValue` may be gone while the
    // motor still moves.
    const target = state && (getRunTarget(state) ?? state.targetValue);
    const end = isUp ? summaryInfo.Max : summaryInfo.Min;
    // An unknown value becomes NaN, which equals no end, so both buttons can be used then.
    const isEnabled = state !== undefined && Number(value) !== Number(end);
    const hasBoth = value !== undefined && !isNil(target);
    // Some makers count how far a blind is closed, or an awning out: its way up leads to the smaller number.
    const isCountedDown = Number(summaryInfo.Max) < Number(summaryInfo.Min);
    // With Max 100 and Min 0, up is rising. With Max 0 and Min 100, up is falling: at 40 on the
    // way to 0 the up button is the running one, since 40 > 0.
    const isRising = isUp !== isCountedDown;
    const isRunning = isEnabled && hasBoth && (isRising ? value < target : value > target);

    const { System, Header, html } = staticConfig.generalStatic;
    const device = entityCache.devices.get(this.deviceId);
    // An end that is missing or no number gives NaN, which is sent as 0.
    const press = () =>
      isRunning ? this.#run(value, 0) : this.#run(Math.trunc(Number(end)) || 0, isUp ? 1 : -1);
    return (
      <button
        type="button"
        className={classes(direction, !isEnabled && 'inactive', isRunning && 'active')}
        aria-disabled={!isEnabled || undefined}
        aria-pressed={isRunning}
        onClick={isEnabled ? press : undefined}
      >
        <span className="only_heard">
          {`${coreLocalise(isUp ? 'UpTag' : 'DownTag')}: ${device ? getCustomNameOf(device) : ''}`}
        </span>
        {statesLoaded ? (
          <span className={isRunning ? 'stop' : 'start'}>
            <SvgIcon iconName={isRunning ? System.Cancel : Header.Back} />
          </span>
        ) : (
          <Markup as="span" text={html.ANIMATED_DOTS} />
        )}
      </button>
    );
  }

  override render() {
    const { deviceId, summaryInfo, statesLoaded } = this.props;
    // `#state` has to be settled before the buttons are built, since `#button` reads it at once
    // and `#run` on a tap.
    const [own] = getControlledStates(deviceId, summaryInfo);
    // Nothing is sent to it: any other capability may tell how far it is.
    this.#state = own ?? getKnownState(deviceId, summaryInfo.Property ?? '') ?? this.#state;
    if (statesLoaded && !this.#state) return null;
    return (
      <div className="ramp_buttons">
        {this.#button('up')}
        {this.#button('down')}
      </div>
    );
  }
}

/*
 * Shows one switch for all channels of a device and sends a tap to each of them. `endsOf` works
 * out which values mean on and off, and `readValue` sifts what the channels report by these.
 * `render` then lets one channel speak for the device: its value decides the look, the text and
 * what the next tap asks for. The switch vanishes once the states are loaded if there is no
 * channel or the reported value has no text to show.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { getLocalisationByDeviceId } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { CapabilityState } from '../records/records.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { readingText } from '../text/localizedNumbers.ts';
import { classes } from '../ui/classes.ts';
import { Markup } from '../ui/markup.tsx';
import { getControlledStates } from './controlledStates.ts';
import { DeviceStateFollower } from './deviceStateFollower.ts';
import '../ui/choices/switch.css';
import './summaryControls.css';

export interface SummarySwitchButtonProps {
  deviceId: string;
  summaryInfo: SummaryEntry;
  statesLoaded: boolean;
  hasError: boolean;
}

const numeric = ['integer', 'float'];

/** The values that stand for on and off, with their texts. Either text may be missing. */
function endsOf(deviceId: string, { PropertyType, Max, Min, DisplayValues }: SummaryEntry) {
  const wording = getLocalisationByDeviceId(deviceId);
  const textOf = (tag?: string) => (wording && tag ? metadataLocalise(wording, tag) : undefined);
  // A numeric entry with Max 99 and Min 0 is on at 99 and off at 0; other types use true and
  // false.
  const isNumeric = numeric.includes(PropertyType ?? '');
  return {
    on: { value: isNumeric ? Number(Max) : true, name: textOf(DisplayValues?.true) },
    off: { value: isNumeric ? Number(Min) : false, name: textOf(DisplayValues?.false) },
  };
}

type Ends = ReturnType<typeof endsOf>;

/** Nothing for a value that the switch cannot mean. */
function readValue(value: unknown, { on, off }: Ends, showsValue?: boolean): unknown {
  // Where the value itself is shown, only numbers count; true and false are dropped.
  if (showsValue) return typeof value === 'number' ? value : undefined;
  // With the ends 99 and 0, a reported `true` is neither and is dropped. Numbers between the ends
  // pass, so 40 still counts as on.
  return typeof value === 'boolean' && value !== on.value && value !== off.value ? undefined : value;
}

/**
 * A number passes even without a text; true or false passes only if the plug-in names that end.
 */
const hasText = (value: unknown, { on, off }: Ends): boolean =>
  typeof value === 'number' ||
  (value === off.value && Boolean(off.name)) ||
  (value === on.value && Boolean(on.name));

/** Switches a device on and off, all of its channels at once. */
export class SummarySwitchButton extends DeviceStateFollower<SummarySwitchButtonProps> {
  protected get deviceId(): string {
    return this.props.deviceId;
  }

  #text(value: unknown, { on, off }: Ends): string {
    const { statesLoaded, hasError, summaryInfo } = this.props;
    const { html, unknownValueSign } = staticConfig.generalStatic;
    if (!statesLoaded) return html.ANIMATED_DOTS;
    if (hasError) return '';
    if (value === undefined || Number.isNaN(value)) return unknownValueSign;
    // Here the text for on serves as a suffix: 40 gives its reading with `on.name` right behind
    // it, while 0 or less gives the text for off alone.
    if (summaryInfo.ShowValue)
      return Number(value) > 0 ? `${readingText(value)}${on.name ?? ''}` : (off.name ?? '');
    // Whatever is not exactly the off value gets the text for on, such as 40 between 0 and 99.
    return (value === off.value ? off.name : on.name) ?? '';
  }

  override render() {
    const { deviceId, summaryInfo, statesLoaded, hasError } = this.props;
    const { Property = '', ShowValue } = summaryInfo;
    const ends = endsOf(deviceId, summaryInfo);
    // What a unit has forgotten comes as null.
    const toldBy = ({ stateEntity }: CapabilityState): unknown => stateEntity[Property]?.value ?? undefined;
    const channels = getControlledStates(deviceId, summaryInfo);
    const telling = channels.filter((one) => toldBy(one) !== undefined);
    // A device is on while one of its channels is.
    const isOn = (one: CapabilityState) =>
      (readValue(toldBy(one), ends, ShowValue) ?? ends.off.value) !== ends.off.value;
    // A channel that is on wins, then one that reports something. A silent one comes last, so that
    // the switch still has a state to show as pending.
    const state = telling.find(isOn) ?? telling[0] ?? channels[0];
    const value = state && readValue(toldBy(state), ends, ShowValue);
    // Units may forget their states, which must not take the switch away. Some values are none for a switch.
    if (statesLoaded && (!state || (telling.length > 0 && !hasText(value, ends)))) return null;

    const device = entityCache.devices.get(deviceId);
    const isUnknown = hasError || !telling.length;
    // Unknown counts as off, so the first tap on a device that reports nothing asks for on.
    const isOff = isUnknown || value === ends.off.value;
    // Only the chosen channel is asked, and an error hides its pending look.
    const isPending = Boolean(state?.pending) && !hasError;
    const isIdle = hasError || !statesLoaded || !state || isPending;
    return (
      <button
        type="button"
        role="switch"
        aria-checked={!isOff}
        aria-disabled={isIdle || undefined}
        data-unknown={(isUnknown && !isPending) || undefined}
        className={classes(
          'button_on_off switch',
          isPending ? 'state_pending' : isOff ? 'state_off' : 'state_on',
          'ontouchstart' in window && 'touch_enabled',
        )}
        onClick={() => {
          // `aria-disabled` does not stop clicks, so the idle switch has to refuse them itself.
          if (isIdle) return;
          const next = isOff ? ends.on.value : ends.off.value;
          // Each channel gets the same value, even one that has it already: with one of two lamps
          // on, a tap asks both to go off.
          for (const channel of channels) actions.capabilityStateChangeRequested(channel, next);
        }}
      >
        <span className="only_heard">{device && getCustomNameOf(device)} </span>
        <Markup as="span" className="state_text" text={this.#text(value, ends)} />
      </button>
    );
  }
}

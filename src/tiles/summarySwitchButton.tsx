import { staticConfig } from '../config/staticConfig.ts';
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { getLocalisationByDeviceId } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getCapabilityStatesArrayWithIdByName } from '../data/stores/capabilityState.ts';
import type { CapabilityState } from '../records/records.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { readingText } from '../text/localizedNumbers.ts';
import { classes } from '../ui/classes.ts';
import { Markup } from '../ui/markup.tsx';
import { DeviceStateFollower } from './deviceStateFollower.ts';
import type { SummaryEntry } from './summaryEntry.ts';
import './summaryControls.css';

export interface SummarySwitchButtonProps {
  deviceId: string;
  summaryInfo: SummaryEntry;
  statesLoaded: boolean;
  hasError: boolean;
}

const numeric = ['integer', 'float'];

/** The values that stand for on and off, with their texts. Either text may be missing. */
function endsOf(deviceId: string, { PropertyType = '', Max, Min, DisplayValues }: SummaryEntry) {
  const wording = getLocalisationByDeviceId(deviceId);
  const textOf = (tag?: string) => (wording && tag ? metadataLocalise(wording, tag) : undefined);
  const isNumeric = numeric.includes(PropertyType);
  return {
    on: { value: isNumeric ? Number(Max) : true, name: textOf(DisplayValues?.true) },
    off: { value: isNumeric ? Number(Min) : false, name: textOf(DisplayValues?.false) },
  };
}

type Ends = ReturnType<typeof endsOf>;

const isUnknown = (value: unknown): boolean => (value ?? undefined) === undefined;

/** Nothing for a value that the switch cannot mean. */
function readValue(value: unknown, { on, off }: Ends, showsValue?: boolean): unknown {
  if (showsValue) return typeof value === 'number' ? value : undefined;
  return typeof value === 'boolean' && value !== on.value && value !== off.value ? undefined : value;
}

const hasText = (value: unknown, { on, off }: Ends): boolean =>
  typeof value === 'number' ||
  (value === off.value && Boolean(off.name)) ||
  (value === on.value && Boolean(on.name));

/** Switches a device on and off, all of its channels at once. Two kinds of capabilities may have a state of one name. */
export class SummarySwitchButton extends DeviceStateFollower<SummarySwitchButtonProps> {
  protected get deviceId(): string {
    return this.props.deviceId;
  }

  #channels(): CapabilityState[] {
    const { Property, CapabilityType } = this.props.summaryInfo;
    return getCapabilityStatesArrayWithIdByName(this.props.deviceId, Property, CapabilityType);
  }

  #toggle(next: unknown): void {
    for (const state of this.#channels()) actions.capabilityStateChangeRequested(state, next);
  }

  #text(value: unknown, { on, off }: Ends): string {
    const { statesLoaded, hasError, summaryInfo } = this.props;
    const { html, unknownValueSign } = staticConfig.generalStatic;
    if (!statesLoaded) return html.ANIMATED_DOTS;
    if (hasError) return '';
    if (value === undefined || Number.isNaN(value)) return unknownValueSign;
    if (summaryInfo.ShowValue)
      return Number(value) > 0 ? `${readingText(value)}${on.name ?? ''}` : (off.name ?? '');
    return (value === off.value ? off.name : on.name) ?? '';
  }

  override render() {
    const { deviceId, summaryInfo, statesLoaded, hasError } = this.props;
    const { Property, ShowValue } = summaryInfo;
    const ends = endsOf(deviceId, summaryInfo);
    const toldBy = ({ stateEntity }: CapabilityState): unknown => stateEntity[Property]?.value;
    const channels = this.#channels();
    const telling = channels.filter((one) => !isUnknown(toldBy(one)));
    // A device is on while one of its channels is.
    const isOn = (one: CapabilityState) =>
      (readValue(toldBy(one), ends, ShowValue) ?? ends.off.value) !== ends.off.value;
    const state = telling.find(isOn) ?? telling[0] ?? channels[0];
    const value = state && readValue(toldBy(state), ends, ShowValue);
    // Units may forget their states, which must not take the switch away. Some values are none for a switch.
    if (statesLoaded && (!state || (telling.length > 0 && !hasText(value, ends)))) return null;

    const device = entityCache.devices.get(deviceId);
    const isOff = hasError || !telling.length || value === ends.off.value;
    const isPending = Boolean(state?.pending) && !hasError;
    const isIdle = hasError || !statesLoaded || !state || isPending;
    return (
      <button
        type="button"
        role="switch"
        aria-checked={!isOff}
        aria-disabled={isIdle || undefined}
        className={classes(
          'button_on_off switch',
          isPending ? 'state_pending' : isOff ? 'state_off' : 'state_on',
          'ontouchstart' in window && 'touch_enabled',
        )}
        onClick={() => {
          if (!isIdle) this.#toggle(isOff ? ends.on.value : ends.off.value);
        }}
      >
        <span className="only_heard">{device && getCustomNameOf(device)} </span>
        <Markup as="span" className="state_text" text={this.#text(value, ends)} />
      </button>
    );
  }
}

/*
 * Shows one reading of a device as a table row, with a label if the entry has one. `render`
 * fetches the value and the plug-in's texts, and `#text` chooses what stands in the cell: dots
 * while loading, a sign for unknown, a text looked up by value, or a number with its unit from
 * `valueText`. A plug-in with a `FormatValue` of its own changes the number before that, and the
 * later rounding takes this into account.
 */
import { isNil } from 'es-toolkit';
import { isOpenOrUnlocked } from '../categories/activityPredicates.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import type { Wording } from '../records/wording.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';
import { coreLocalise, formatDecimal, metadataLocalise } from '../text/localisationHelpers.ts';
import { classes } from '../ui/classes.ts';
import { Markup } from '../ui/markup.tsx';
import { DeviceStateFollower, getKnownState } from './deviceStateFollower.ts';

export interface SummaryValueCellProps {
  device: Device;
  summaryInfo: SummaryEntry;
  statesLoaded: boolean;
  hasError: boolean;
}

const { html, unknownValueSign } = staticConfig.generalStatic;

/**
 * The entry's own number wins, even if it is 0. Otherwise a property with 'Power' in its name gets
 * none and others get two.
 */
function decimalsOf({ NumberOfDecimals, Property }: SummaryEntry): number {
  return NumberOfDecimals ?? (Property?.includes('Power') ? 0 : 2);
}

/** As markup. */
function valueText(
  value: unknown,
  entry: SummaryEntry,
  wording: Wording | undefined,
  isFormatted: boolean,
): string {
  const decimals = decimalsOf(entry);
  // A number that the plug-in's own format has left alone is rounded, but not filled up.
  const given = typeof value === 'number' && isFormatted ? Number(value.toFixed(decimals)) : value;
  // With two decimals, 21.456 from a plug-in with its own format becomes 21.46 and goes on as a
  // string, as 20.5 does. Without such a format the number itself goes on.
  const isPlain = typeof given === 'number' && !isFormatted;
  // Zero and an empty text skip `formatDecimal`, so 0 gets no decimals here.
  const shown = given ? formatDecimal(isPlain ? given : String(given), decimals) : given;
  // Without the device's texts the entry's `Unit` is shown as it stands.
  const unit = entry.Unit && wording ? metadataLocalise(wording, entry.Unit, true) : (entry.Unit ?? '');
  return `${escapeMarkup(shown)} ${unit}`;
}

/** A row of the tile's table: what the device measures or is like. */
export class SummaryValueCell extends DeviceStateFollower<SummaryValueCellProps> {
  protected get deviceId(): string {
    return this.props.device.id;
  }

  #text(wording: Wording | undefined, told: unknown): string {
    const { device, summaryInfo, statesLoaded, hasError } = this.props;
    const { DisplayType, DisplayText, DisplayValues, Property = '' } = summaryInfo;
    if (!statesLoaded) {
      // Without a label the dots would stand alone in the row, so words go before them.
      return DisplayText
        ? html.ANIMATED_DOTS
        : `${coreLocalise('StateStillLoadingTag')} ${html.ANIMATED_DOTS}`;
    }
    let value = told;
    const { supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
    const hasOwnFormat = typeof supportedDevice?.FormatValue === 'function';
    // The plug-in's function gets finite numbers only; texts, NaN and infinities stay as reported.
    if (hasOwnFormat && typeof value === 'number' && Number.isFinite(value)) {
      const given = value;
      // If the plug-in answers with null or undefined, the reported number is kept.
      value = callPlugin(() => supportedDevice.FormatValue?.(Property, given)) ?? value;
    }

    const isUnknown = hasError || isNil(value);
    if (DisplayType === 'Text') {
      if (isUnknown) return unknownValueSign;
      // The keys are strings, so a reported `false` looks up 'false'. A value that is not listed
      // leaves the cell empty.
      const tag = DisplayValues?.[String(value)];
      return tag && wording ? metadataLocalise(wording, tag) : '';
    }
    // The sign for unknown takes this way too, so the unit still stands behind it.
    return valueText(isUnknown ? unknownValueSign : value, summaryInfo, wording, hasOwnFormat);
  }

  override render() {
    const { device, summaryInfo, statesLoaded, hasError } = this.props;
    const { Property = '', CapabilityType } = summaryInfo;
    const value: unknown = getKnownState(device.id, Property, CapabilityType)?.stateEntity[Property]?.value;
    // A value left from before must not mark the cell as active while the states load or the
    // device has an error.
    const isKnown = statesLoaded && !hasError;
    const wording = getLocalisationMetaData(device);
    const label = summaryInfo.DisplayText && wording && metadataLocalise(wording, summaryInfo.DisplayText);
    return (
      <tbody>
        <tr>
          {label && (
            <td className="label">
              <Markup as="span" text={label} />
            </td>
          )}
          {/* Below the values of its neighbours, whether these have labels or not. */}
          <td
            className={classes('value', isKnown && isOpenOrUnlocked(Property, value) && 'active')}
            colSpan={label ? 1 : 2}
          >
            {/* Whoever turns a lock by ear waits for it. Other values change all the time. */}
            <Markup
              as="span"
              role={Property === 'lockState' ? 'status' : undefined}
              text={this.#text(wording, value)}
            />
          </td>
        </tr>
      </tbody>
    );
  }
}

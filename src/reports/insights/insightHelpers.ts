/*
 * Looks up insight plug-ins, their texts and their findings, and turns templates with values into
 * markup. Lookups give undefined or an empty list where something is missing, so that callers can
 * chain them. For a title, the indication selects a parameter, whose localised name is then put
 * into the title's template.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getDeviceByUtilityId } from '../../data/domain/deviceOperations.ts';
import { toShcTime } from '../../data/domain/shcTimeHelpers.ts';
import type { InsightSubscription } from '../../data/transport/dataOperations.ts';
import type { InsightParameter, InsightRecord } from '../../records/insightRecord.ts';
import type { Wording } from '../../records/wording.ts';
import { escapeMarkup } from '../../text/escapeMarkup.ts';
import { getFilePath } from '../../text/linkHelpers.ts';
import { formatDecimal, metadataLocalise } from '../../text/localisationHelpers.ts';

/** A finding of the back end, with the values that its texts name. */
export interface InsightResult {
  indication?: number;
  /** Meter ids, joined by ",". */
  deviceId?: string;
  [value: string]: unknown;
}

type Plugins = readonly InsightRecord[];

export const getInsightsDetails = (plugins: Plugins, insightId: string): InsightRecord | undefined =>
  plugins.find(({ InsightId }) => InsightId === insightId);

export function getParameterByIndication(
  plugins: Plugins,
  insightId: string,
  indication?: number,
): InsightParameter | undefined {
  const plugin = getInsightsDetails(plugins, insightId);
  // Parameters at the top level of the record win over those in `Info`.
  const parameters = plugin?.SelectOnParameter ?? plugin?.Info?.SelectOnParameter ?? [];
  // An indication of 0 counts like none and selects the first parameter as the default.
  if (!indication) return parameters[0];
  return parameters.find(
    ({ Name, Value = '' }) => Name?.startsWith('Indication') && Number.parseInt(Value, 10) === indication,
  );
}

/**
 * Addresses with a scheme, such as `https:`, and paths that begin with "/" stay as they are; a
 * bare name such as `sun.svg` is resolved to a file of the plug-in.
 */
export const getPicture = (plugin: InsightRecord, { Image }: InsightParameter): string | undefined =>
  Image && !/^([a-z][a-z\d+.-]*:|\/)/i.test(Image) ? getFilePath(plugin, Image) : Image;

export const getInsightsLocalisation = (plugins: Plugins, insightId: string): Wording | undefined =>
  getInsightsDetails(plugins, insightId)?.localization;

export const getInsightsInfo = (plugins: Plugins, insightId: string): InsightRecord['Info'] =>
  getInsightsDetails(plugins, insightId)?.Info;

/** Fills "{name}" and "{name(format)}" and gives markup: the values themselves are plain text. */
export function formatAsMarkup(
  language: string,
  template: string | undefined,
  values: Record<string, unknown>,
): string {
  const formats: Record<string, string> = staticConfig.generalStatic.languageFormat[language] ?? {};
  // Names consist of letters alone, so `{with_line}` stays as written. Inserted values are not
  // searched for placeholders again.
  return (template ?? '').replace(/\{([A-Za-z]+)(?:\(([A-Za-z]+)\))?\}/g, (_, name: string, key?: string) => {
    const value = values[name];
    if (key) {
      return value
        ? toShcTime(value as string)
            .locale(language)
            .format(formats[key])
        : '';
    }
    // Zero, missing and empty values all end here. The blank, as after texts below, keeps the
    // value apart from what follows: `{Cost}€` becomes "0 €".
    if (!value) return '0 ';
    if (typeof value !== 'number') return `${escapeMarkup(value)} `;
    // Names that contain Percent or Power get no decimals: an `AveragePower` of 148.4 gives 148,
    // while a `Cost` of 1.5 gives 1,50 in German.
    return `<span>${formatDecimal(value, /Percent|Power/.test(name) ? 0 : 2)}</span>`;
  });
}

/**
 * Entries are in lower case because `formatUnits` lowers each word before the lookup.
 */
const units = new Set(['€', 'kwh', 'watt', '%'].flatMap((unit) => [unit, `${unit}.`]));

/** Marks the units among the words. */
export const formatUnits = (text: string): string =>
  text
    .split(' ')
    .map((word) => (units.has(word.toLowerCase()) ? `<span>${word}</span>` : word))
    .join(' ');

export function findResults(
  subscriptions: readonly InsightSubscription[],
  results: readonly (readonly (InsightResult | null)[] | undefined)[],
  insightId: string,
  index: number,
): InsightResult | undefined {
  // An unknown insight has the position -1, where there is no row.
  return results[subscriptions.findIndex(({ insight }) => insight === insightId)]?.[index] ?? undefined;
}

/** Markup, as `formatAsMarkup` gives it. */
export function getInsightTitle(
  plugins: Plugins,
  language: string,
  insightId: string,
  indication: number | undefined,
  wording: Wording | undefined,
): string {
  const title = metadataLocalise(wording, getInsightsDetails(plugins, insightId)?.Title);
  const name = getParameterByIndication(plugins, insightId, indication)?.Name;
  // `IndicationName` is the only value given, so any other placeholder in a title would be filled
  // as a missing one.
  return name ? formatAsMarkup(language, title, { IndicationName: metadataLocalise(wording, name) }) : title;
}

/**
 * Meters for which no device is found drop out; the order of the others is kept.
 */
export const getDeviceIdsByUtilityIds = (utilityIds?: string): string[] =>
  (utilityIds ? utilityIds.split(',') : [])
    .map((id) => getDeviceByUtilityId(id)?.id)
    .filter((id) => id !== undefined);

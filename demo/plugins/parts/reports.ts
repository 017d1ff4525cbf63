import { omit } from 'es-toolkit';
import type {
  DeviceReports,
  ReportDefinition,
  ReportKind,
  ReportPeriod,
} from '../../../src/records/reportRecords.ts';
import type { Words } from './wording.ts';

/** One report as a plug-in declares it, with the texts behind its tags. */
export interface Report extends ReportDefinition {
  words: Words;
}

/** As far back as the activity log is worth a picture. */
const recent: ReportPeriod[] = ['1hour', '4hour', '24hour', 'week', 'month'];

const report = (
  PropertyType: string,
  StateName: string | undefined,
  name: Words[string],
  more: Omit<ReportDefinition, 'PropertyType'>,
  words: Words = {},
): Report => {
  const Name = `Report${PropertyType}${StateName ?? ''}`;
  return {
    PropertyType,
    StateName,
    Name,
    DefaultPeriod: '24hour',
    ...more,
    words: { ...words, [Name]: name },
  };
};

/** Decimals of the values in a chart. What may be laid over each other has as many. */
const decimals: Record<string, number | undefined> = { '°C': 1, '%': 1, ppm: 0, dB: 0 };

const written = (NumberOfDecimals: number | undefined): Partial<ReportDefinition> =>
  NumberOfDecimals === undefined ? {} : { CustomUnits: [{ NumberOfDecimals }] };

/** Something that is measured. Without a state's name it can be laid over others. */
export const curve = (
  type: string,
  state: string | undefined,
  name: Words[string],
  Unit: string,
  more: Partial<ReportDefinition> = {},
): Report =>
  report(type, state, name, {
    Type: [{ area: { Periods: recent } }, { list: {} }],
    DefaultType: 'area',
    Unit,
    ...written(decimals[Unit]),
    ...more,
  });

/** Something that is set: it keeps its value until the next change. */
export const steps = (
  type: string,
  state: string,
  name: Words[string],
  Unit: string,
  more: Partial<ReportDefinition> = {},
): Report =>
  curve(type, state, name, Unit, {
    Type: [{ area: { Periods: recent, ApplySteps: 'True' } }, { list: {} }],
    ...more,
  });

/** Words in place of values; the tags are those of the plug-in. */
export const wordList = (
  type: string,
  state: string,
  name: Words[string],
  DisplayValues: Record<string, string>,
  more: Partial<ReportDefinition> = {},
): Report => report(type, state, name, { Type: [{ list: {} }], DefaultType: 'list', DisplayValues, ...more });

/** Something that happens. Only its beginnings count. */
export const happenings = (
  type: string,
  state: string,
  name: Words[string],
  text: Words[string],
  DefaultType: ReportKind,
  more: Partial<ReportDefinition> = {},
): Report => {
  const Display = `Happens${type}`;
  const Type = [{ event: { Periods: recent } }, { list: {} }];
  const words = { [Display]: text };
  return report(type, state, name, { Type, DefaultType, Display, DisableYAxis: true, ...more }, words);
};

/** A camera's pictures. */
export const gallery = (type: string, name: Words[string]): Report =>
  report(type, undefined, name, { Type: [{ gallery: {} }], DefaultType: 'gallery' });

/** What a meter counts or measures, from its own histories. */
export const metered = (
  type: string,
  name: Words[string],
  DataSource: ReportDefinition['DataSource'],
  units: { vl: string; cv?: string },
  more: Partial<ReportDefinition>,
): Report => {
  const Legend = Object.entries(units).map(([PropertyName, Unit]) => ({ PropertyName, Unit }));
  return report(type, undefined, name, {
    DataSource,
    Legend,
    ...written(['W', '%'].includes(units.vl) ? 0 : undefined),
    ...more,
  });
};

/** The first report stands for the device. */
export function declaredReports(reports: Report[], perTariff?: string[]): DeviceReports | undefined {
  const [first] = reports;
  if (!first) return undefined;
  return {
    data: reports.map((each) => omit(each, ['words'])),
    DefaultPropertyType: first.PropertyType,
    GroupedProperties: perTariff && { PropertyTypes: perTariff },
  };
}

import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import type { DeviceActivity, ReportDefinition } from '../records/reportRecords.ts';
import { languageService } from '../text/languageService.ts';
import {
  changeDataWithJsFunction,
  convertLastActivityToReportData,
  getDeviceReportLocalizedText,
  getReportTypeName,
  getUnit,
} from './reportTexts.ts';

vi.mock('../data/storage/localDatabase.ts');

const DeviceUid = 'Demo.ORX.Thing.1.0';
const device: Device = { id: 'd', product: 'Demo.ORX', type: 'Thing', version: '1.0', config: {} };
const localization = {
  de: {
    OnTag: 'An',
    AutoTag: 'Nach Plan',
    ManuTag: 'Von Hand',
    Opened: 'Geöffnet',
    HiTag: 'Voll',
    Gallons: 'gal',
  },
};

beforeEach(() => {
  languageService.setLanguage('de');
  entityCache.devicePluginByUid.set({
    [DeviceUid]: { plugin: { localization } as Partial<PluginRecord> as PluginRecord },
  });
});

const modes = { DisplayValues: { Auto: 'AutoTag', Manu: 'ManuTag' }, IndexOfValues: ['Auto', 'Manu'] };
const flags = { DisplayValues: { True: 'OnTag' }, Display: 'Opened' };

test.each<[unknown: Partial<ReportDefinition>, value: string | number, row: string, label: string]>([
  [modes, 'manu', 'Von Hand', 'Von Hand'],
  [modes, 1, 'Von Hand', 'Von Hand'],
  [flags, 'TRUE', 'An', 'An'],
  [flags, 'false', 'Geöffnet', 'false'],
  [{ DisplayValues: { True: 'OnTag' } }, 1, '1', 'An'],
  [{ DisplayValues: { '30.5': 'HiTag' }, Unit: '°C' }, '30.50', 'Voll', 'Voll'],
  [{ DisplayValues: { '30.5': 'HiTag' }, Unit: '°C' }, 21.5, '21,5 °C', ''],
  [{ Display: 'Opened', Unit: 'x' }, '3', 'Geöffnet', '3 x'],
  [{ Unit: '°C' }, '21.5', '21,5 °C', '21,5 °C'],
  [{ Unit: '%' }, '37.254901960784316', '37,25 %', '37,25 %'],
])('%o reads %s as "%s" in a list and "%s" at an axis', (report, value, row, label) => {
  const textFor = (forAxis: boolean) =>
    getDeviceReportLocalizedText(device, { PropertyType: 'P', ...report }, value, forAxis);
  expect([textFor(false), textFor(true)]).toEqual([row, label]);
});

test.each<[value: unknown, report: Partial<ReportDefinition>, dataValues: string[] | undefined]>([
  [true, {}, ['true']],
  [0, {}, ['0']],
  [false, {}, ['false']],
  [false, { Display: 'Opened' }, []],
  ['', {}, undefined],
  [undefined, {}, undefined],
])('the present value %o becomes an entry of the log', (value, report, dataValues) => {
  const stateEntity = { other: { value: 7 }, state: { value, lastChanged: 'then' } };
  const definition = { PropertyType: 'P', StateName: 'state', ...report };
  const list = convertLastActivityToReportData({ stateEntity }, definition, device);
  expect(list?.map(({ dataValue }) => dataValue)).toEqual(dataValues);
});

test('the ends of events are left out before the plug-in sees the list, and the holes that it leaves', () => {
  const activities = ['true', 'false', '3'].map((dataValue) => ({ eventTime: 't', dataValue }));
  const DataFunction = (list: DeviceActivity[]) => list.toReversed();
  const report = { PropertyType: 'P', Display: 'Opened', DataFunction };
  expect(changeDataWithJsFunction(report, activities).map(({ dataValue }) => dataValue)).toEqual([
    '3',
    'true',
  ]);
  expect(changeDataWithJsFunction(undefined, activities)).toBe(activities);
  const withHoles = { PropertyType: 'P', DataFunction: () => [undefined, activities[2]] as never };
  expect(changeDataWithJsFunction(withHoles, activities)).toEqual([activities[2]]);
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const failing = { PropertyType: 'P', DataFunction: () => activities[9]!.dataValue as never };
  expect(changeDataWithJsFunction(failing, activities)).toBe(activities);
});

test('a list has the unit that was chosen for the device, not that of the meter', () => {
  const report: ReportDefinition = {
    PropertyType: 'P',
    Unit: 'l',
    DataSource: { Data: 'water' },
    Legend: [{ PropertyName: 'vl', Unit: 'm³' }],
  };
  const CustomUnits = [{ Unit: 'Gallons' }];
  expect(getDeviceReportLocalizedText(device, report, 3)).toBe('3 l');
  const inGallons = { ...device, tags: { type: 'any' } };
  expect(getDeviceReportLocalizedText(inGallons, { ...report, CustomUnits }, 3)).toBe('3 gal');
});

test('the unit of a meter stands in its legend', () => {
  const Legend = [{ PropertyName: 'vl', Unit: 'kWh' }];
  const report = { PropertyType: 'P', Unit: 'W', Legend };
  expect(getUnit(device, { ...report, DataSource: { Data: 'energy' } })).toBe('kWh');
  expect(getUnit(device, report)).toBe('W');
});

test('a kind is named by the first key that it knows', () => {
  expect([{ column: {} }, { gallery: {} }, { event: {}, list: {} }].map(getReportTypeName)).toEqual([
    'column',
    undefined,
    'list',
  ]);
});

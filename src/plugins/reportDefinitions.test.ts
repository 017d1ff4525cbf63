/*
 * Checks how a report is picked for a device and how its periods, units and temperature markers
 * are worked out. The tests feed the entity cache directly: one helper sets the capabilities that
 * exist, another the reports that the device's plug-in declares, and the functions under test read
 * both from there. Both caches are filled anew before each test, so a test only declares what
 * differs.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import type { ReportDefinition } from '../records/reportRecords.ts';
import { getDefaultReportForDevice, isEnergyDevice, isUtilityDevice } from './deviceReports.ts';
import {
  convertVRCCTemperatureDataValues,
  getCustomUnitData,
  getDefaultPeriod,
  getReportDataWithType,
  getReportForSelectedCapability,
  setHiOffDisplayValueTags,
} from './reportDefinitions.ts';

vi.mock('../data/storage/localDatabase.ts');

/**
 * Product, type and version together make up the key "Demo.ORX.Thing.1.0", under which the
 * declared reports are stored.
 */
const device: Device = { id: 'd', product: 'Demo.ORX', type: 'Thing', version: '1.0', config: {} };

const capability = (type: string, config: CapabilityConfig['config'] = {}): CapabilityConfig => ({
  id: 'd',
  capabilityId: type,
  type,
  device: '/device/d',
  config,
});

/**
 * Replaces the whole list, so a call without arguments leaves the device without capabilities.
 */
const own = (...capabilities: CapabilityConfig[]): void =>
  void entityCache.capabilityConfigs.set(capabilities);

/**
 * Replaces the declared reports as a whole; reports from an earlier call do not remain.
 */
function declare(data: ReportDefinition[], DefaultPropertyType?: string): void {
  const supportedDevice = { DeviceUid: 'Demo.ORX.Thing.1.0', Reports: { data, DefaultPropertyType } };
  entityCache.devicePluginByUid.set({ [supportedDevice.DeviceUid]: { supportedDevice } });
}

beforeEach(() => {
  own();
  declare([{ PropertyType: 'Setpoint' }, { PropertyType: 'Humidity' }], 'Humidity');
});

test("a device's default report belongs to a capability that it has", () => {
  const underlying = { config: { underlyingDeviceIds: '/device/other' } };
  const typeFor = (change: Partial<Device> = {}) =>
    getDefaultReportForDevice({ ...device, ...change })?.PropertyType;
  // Without a known capability the declared default, Humidity, stands.
  expect(typeFor()).toBe('Humidity');
  own(capability('Setpoint'));
  expect(typeFor()).toBe('Setpoint');
  // The only capability has no underlying one, so a device that is built on others gets no report
  // from it.
  expect(typeFor(underlying)).toBeUndefined();
  own(capability('Humidity'), capability('Setpoint', { underlyingCapabilityIds: '/capability/other' }));
  // Humidity is the declared default, but only Setpoint names an underlying capability, so
  // Setpoint wins.
  expect(typeFor(underlying)).toBe('Setpoint');
  // Another type gives another key, for which no reports are declared.
  expect(typeFor({ type: 'Unknown' })).toBeUndefined();
});

test('a report is chosen by capability and state, and keeps its functions', () => {
  const DataFunction = () => [];
  declare([
    { PropertyType: 'Setpoint', StateName: 'mode', Name: 'Mode' },
    { PropertyType: 'Setpoint', StateName: 'point', Name: 'Point', DataFunction },
  ]);
  own(capability('Setpoint'));
  const chosen = (stateName?: string) => getReportForSelectedCapability(device, 'Setpoint', stateName);
  // Without a state name the first report of the capability's type is taken.
  expect(chosen()?.Name).toBe('Mode');
  // The report is handed out as a copy, and the function in it has to survive the copying.
  expect(chosen('point')).toMatchObject({ Name: 'Point', DataFunction });
  expect(chosen('other')).toBeUndefined();
  expect(getReportForSelectedCapability(device, 'gone')).toBeUndefined();
});

test('columns may be drawn from events, and a kind has its first period', () => {
  const report: ReportDefinition = {
    PropertyType: 'Window',
    Type: [{ list: {} }, { event: { Periods: ['24hour', 'week'] } }],
    DefaultType: 'event',
    DefaultPeriod: 'week',
  };
  expect(getReportDataWithType(report, 'column')?.Periods).toEqual(['24hour', 'week']);
  expect(getReportDataWithType(report, 'area')).toBeUndefined();
  // The default period "week" belongs to the default kind "event" alone. A column uses the same
  // event settings but starts with their first period, "24hour"; a list without periods and an
  // area that is not there both give "None".
  expect(['event', 'column', 'list', 'area'].map((kind) => getDefaultPeriod(report, kind))).toEqual([
    'week',
    '24hour',
    'None',
    'None',
  ]);
});

test.each([
  { Data: 'energy', meter: true, energy: true },
  { Data: 'water', meter: true, energy: false },
  { Data: undefined, meter: false, energy: false },
])('a device with data of "$Data"', ({ Data, meter, energy }) => {
  // The report stays the default one in all cases; only its data source differs between the rows.
  declare([{ PropertyType: 'Humidity', DataSource: Data ? { Data } : undefined }], 'Humidity');
  expect([isUtilityDevice(device), isEnergyDevice(device)]).toEqual([meter, energy]);
});

test("the unit follows the device's tags, in the order of usage and units", () => {
  const when = (...pairs: [string, string][]) => pairs.map(([ConfigName, Value]) => ({ ConfigName, Value }));
  // Both units name the same two conditions. Only the one with usage before units may match,
  // although the other stands first.
  const CustomUnits = [
    { Unit: 'Reverse', ShowWhen: when(['units', 'B'], ['usage', 'A']) },
    { Unit: 'Right', ShowWhen: when(['usage', 'A'], ['units', 'B']) },
  ];
  const tagged = { ...device, tags: { usage: 'A', units: 'B' } };
  expect(getCustomUnitData(tagged, { PropertyType: 'P', CustomUnits })?.Unit).toBe('Right');
  expect(getCustomUnitData(device, { PropertyType: 'P', CustomUnits })).toBeUndefined();
  // A single unit without conditions applies even to a device without tags.
  expect(getCustomUnitData(device, { PropertyType: 'P', CustomUnits: [{ Unit: 'Only' }] })?.Unit).toBe(
    'Only',
  );
});

// One of them as somebody has typed it.
const range = { minTemperature: 6, maxTemperature: '30' };
const hiOff: ReportDefinition = {
  PropertyType: 'Setpoint',
  HiDisplayValueTag: 'Hi',
  OffDisplayValueTag: 'Off',
};

// The raw markers are 31 for "Hi" and 5 for "Off". With a range of 6 to 30 they move half a degree
// outside it, to 30.5 and 5.5, or onto the limit itself where the marker is not supported. In the
// last row the "Off" flag is missing altogether, which counts as not supported.
test.each([
  { isHiSupported: true, isOffSupported: true, markers: [30.5, 5.5], texts: { '30.5': 'Hi', '5.5': 'Off' } },
  { isHiSupported: false, isOffSupported: true, markers: [30, 5.5], texts: { '5.5': 'Off' } },
  { isHiSupported: true, markers: [30.5, 6], texts: { '30.5': 'Hi' } },
])('a set point of "Hi" or "Off" is drawn beside the range: $markers', ({ markers, texts, ...supported }) => {
  own(capability('Setpoint', { ...range, ...supported }));
  const points = convertVRCCTemperatureDataValues(
    [
      [1, 31],
      [2, 5],
      [3, 21],
    ],
    'Setpoint',
  );
  expect(points).toEqual([
    [1, markers[0]],
    [2, markers[1]],
    [3, 21],
  ]);
  expect(setHiOffDisplayValueTags(hiOff, 'Setpoint').DisplayValues).toEqual(texts);
  // The definition that was passed in must stay unchanged, because the tags belong to the copy.
  expect(hiOff.DisplayValues).toBeUndefined();
});

test('only numbers of an activity log are temperatures', () => {
  const warn = vi.spyOn(log, 'warn').mockReturnValue();
  const entries = ['31', '21.50', 'Auto', 'false', ''].map((dataValue) => ({ eventTime: 't', dataValue }));
  const values = (report?: ReportDefinition) =>
    convertVRCCTemperatureDataValues(entries, 'gone', report).map(({ dataValue }) => dataValue);
  const TempCapabilityConfig = { ...range, isOffSupported: true, isHiSupported: true };
  // The report brings its own configuration, so the unknown capability "gone" is not missed. "31"
  // becomes the marker 30.5, "21.50" is rewritten as a plain number, and the empty text must not
  // turn into 0.
  expect(values({ ...hiOff, TempCapabilityConfig })).toEqual(['30.5', '21.5', 'Auto', 'false', '']);
  expect(warn).not.toHaveBeenCalled();
  // Without any configuration the entries come back as they were, "21.50" included, and a warning
  // is logged.
  expect(values()).toEqual(['31', '21.50', 'Auto', 'false', '']);
  expect(warn).toHaveBeenCalledWith('No capability found for capabilityId: gone');
});

/*
 * Checks how a device record and its states become flat settings, and how these become titled
 * facts. One device and one set of states serve all cases and hold conflicting values under
 * similar keys, so the result tells which source was read. The kind of unit is global, so each
 * case sets it before it reads anything.
 */
import { expect, test } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { setCurrentShc } from '../../data/domain/currentShc.ts';
import type { Device } from '../../records/records.ts';
import { getSystemInformation } from './shcInformation.ts';
import { getSettings } from './shcSettings.ts';

const { CLASSIC, QUOREL, VIRTUAL } = staticConfig.generalStatic.SHC_TYPE;

const device: Device = {
  id: 'shc',
  product: 'core.ORX',
  type: 'SHC',
  version: '1.0',
  serialNumber: '914',
  config: {
    ...{ hostname: 'new', hostName: 'old', IPAddress: '10.0.0.1', currentUTCOffset: 60, city: 'Bonn' },
    ...{ hardwareVersion: '2.0', firmwareVersion: '1.2', softwareVersion: '79' },
  },
};
/**
 * The IP address ends in 1 in the config, in 2 under `IPAddress` and in 3 under `ethIpAddress`;
 * the offsets are 60, 120 and 0 in the same way. Mixing up two keys therefore shows in the result.
 * The zeros also check that a falsy value survives the mapping.
 */
const stateValues = {
  ...{ ethIpAddress: '10.0.0.3', IPAddress: '10.0.0.2', currentUTCOffset: 120, currentUtcOffset: 0 },
  ...{ cpuUsage: 0, CPULoad: 31, memoryUsage: 50, discoveryActive: true, configVersion: 7 },
  ...{ zelvioLayerAttached: false, twDongleAttached: false, wMBusDongleAttached: null },
};
const states = Object.fromEntries(Object.entries(stateValues).map(([name, value]) => [name, { value }]));

test.each([
  [CLASSIC, '2.1', { ipAddress: '10.0.0.1', utcOffset: 60, city: 'Bonn', cpu: 31, registered: false }],
  [CLASSIC, '3.0', { ipAddress: '10.0.0.2', utcOffset: 120, discoveryActive: true, hostname: 'old' }],
  [QUOREL, '1.2', { ipAddress: '10.0.0.3', utcOffset: 0, hostname: 'new', cpu: 0, configVersion: '7' }],
])('a unit %s %s has its settings where its kind keeps them', (type, version, expected) => {
  setCurrentShc(version, type);
  const settings = getSettings(device, states);
  expect(settings).toMatchObject(expected);
  // `toMatchObject` ignores additional keys, so a field that must be absent needs its own check.
  expect('city' in settings).toBe(version === '2.1');
  expect(getSettings(undefined)).toEqual({});
});

test.each([
  [
    QUOREL,
    {
      Kind: 'Second generation',
      'Serial number': '914',
      'Network name': 'new',
      'USB radio sticks': 'TarnWave: not plugged in',
      'IP address': '10.0.0.3',
      Memory: '50.00% (256 of 512 MB)',
      Configuration: '7',
      Hardware: '2.0',
      Software: '1.2 - 79',
    },
  ],
  [
    VIRTUAL,
    {
      Kind: 'Virtual',
      'Serial number': '914',
      Memory: '50.00% (256 of 512 MB)',
      Configuration: '7',
      Software: '1.2 - 79',
    },
  ],
])('a unit %s tells what it has, and nothing of what nobody knows', (type, expected) => {
  setCurrentShc('1.2', type);
  const facts = getSystemInformation(getSettings(device, states));
  // Comparing the whole object also proves which rows are missing: a CPU load of 0, the stick
  // whose state is null and the unknown last reboot give none.
  expect(Object.fromEntries(facts.map(({ title, lines }) => [title, lines.join(', ')]))).toEqual(expected);
});

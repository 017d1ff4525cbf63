/*
 * Checks which declared capabilities count as available, how they are sorted and grouped, and what
 * a device model contains. The tests furnish a sample home with plug-ins and devices, then read
 * the results through ScenarioCapabilityList or ScenarioModelFactory.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import { languageService } from '../../text/languageService.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioModelFactory } from '../model/scenarioModelFactory.ts';
import { furnish } from '../sampleHome.ts';
import { ScenarioCapabilityList } from './scenarioCapabilityList.ts';

vi.mock('../../data/storage/localDatabase.ts');

const { CONDITION, ACTION } = ScenarioCapabilityType;
const onOff = { CapabilityClass: 'OnOff', CapabilityType: 'Switch', Description: 'OnOffDesc', Action: 'on' };
const localization = { en: { OnOff: 'Switch', OnOffDesc: 'On and off' } };

beforeEach(() => languageService.setLanguage('en'));

test('what several kinds of devices do alike becomes one entry; triggers and actions never mix', () => {
  // It shares the type Switch with onOff, so the lamp can serve it and IsHidden alone decides
  // whether it is listed.
  const hidden = { CapabilityClass: 'Hidden', CapabilityType: 'Switch', IsHidden: true };
  furnish(
    [
      {
        id: 'Lights',
        localization,
        SupportedDevices: [
          { DeviceUid: 'a.b.Lamp.1', ActionMapping: [onOff, hidden], InteractionCapabilities: [onOff] },
          { DeviceUid: 'a.b.Plug.1', ActionMapping: [{ ...onOff, CapabilityClass: 'dim' }, onOff] },
          { DeviceUid: 'a.b.Absent.1', ActionMapping: [onOff] },
        ],
      },
    ],
    [
      { id: 'lamp', uid: 'a.b.Lamp.1', capabilities: ['Switch'] },
      { id: 'plug', uid: 'a.b.Plug.1', capabilities: ['Switch'] },
    ],
  );
  const { availableActions, allAvailableActions, allActions, availableConditions } = ScenarioCapabilityList;
  const classes = [availableActions, allAvailableActions, allActions].map((list) =>
    list.map(({ name }) => name).join(' '),
  );
  // The lists grow from left to right: Hidden is missing only from availableActions, and the OnOff
  // of Absent, a kind without devices, shows up only in allActions. The small d of dim sorts after
  // the capitals.
  expect(classes).toEqual(['OnOff OnOff dim', 'Hidden OnOff OnOff dim', 'Hidden OnOff OnOff OnOff dim']);

  const groups = ScenarioCapabilityList.group([...availableActions, ...availableConditions]);
  // The OnOff actions of lamp and plug merge and dim stands alone. The lamp's OnOff condition gets
  // a third group although its class is the same, because the scenario type differs.
  expect(groups.map(({ capabilities }) => capabilities.length)).toEqual([2, 1, 1]);
  expect(groups[0]).toMatchObject({ localizedName: 'Switch', localizedDescription: 'On and off' });
  expect(groups[0]!.capabilityModel).toEqual({
    name: 'Switch',
    nameId: 'OnOff',
    description: 'On and off',
    capabilityType: 'Switch',
    deviceUid: ['a.b.Lamp.1', 'a.b.Plug.1'],
    action: 'on',
    vrccRequiredDevices: [],
  });
  expect(groups[2]!.capabilityModel).toMatchObject({ nameId: 'OnOff', deviceUid: ['a.b.Lamp.1'] });

  // Absent is declared but has no devices. This query filters it out, whereas
  // getAllAvailableByCapabilityClass would keep it as a former kind when given the same deviceUid.
  const find = (deviceUid: string) =>
    ScenarioCapabilityList.getAvailableByCapabilityClass(ACTION, 'OnOff', deviceUid).length;
  expect([find('a.b.Plug.1'), find('a.b.Absent.1')]).toEqual([1, 0]);
});

const compound = { name: 'x', underlyingDeviceIds: '/device/other' };
// A device serves a capability when the entries left after dropping repeats and checking
// underlying ids are as many as the expected types. Two Level entries without a telling setting
// count 2 against 1 and fail; with the first one numbered 0 or 1, the second is dropped and 1
// matches 1. An empty string counts as not set, so both stay. Suffixes Top and Bottom expect two
// types, so LevelTop alone gives 1 against 2.
test.each([
  ['a plain capability', {}, ['Level'], undefined, true],
  ['none', {}, [], undefined, false],
  ['one that no device needs', { CapabilityType: 'ViaUi' }, [], undefined, true],
  ['both of two suffixes', { StateSuffix: ['Top', 'Bottom'] }, ['LevelBottom', 'LevelTop'], undefined, true],
  ['one of two suffixes', { StateSuffix: ['Top', 'Bottom'] }, ['LevelTop'], undefined, false],
  ['a suffix that is no list', { StateSuffix: 'Top' as any }, ['Level'], undefined, true],
  ['two of one type', {}, ['Level', 'Level'], undefined, false],
  [
    'two that a setting tells apart',
    { DiscriminantName: 'no' },
    [['Level', { no: 1 }], 'Level'],
    undefined,
    true,
  ],
  [
    'two channels that are numbered 0 and 1',
    { DiscriminantName: 'no' },
    [
      ['Level', { no: 0 }],
      ['Level', { no: 1 }],
    ],
    undefined,
    true,
  ],
  [
    'two where that setting is empty',
    { DiscriminantName: 'no' },
    [['Level', { no: '' }], 'Level'],
    undefined,
    false,
  ],
  ['a plain one in a compound device', {}, ['Level'], compound, false],
  ['a compound one there', {}, [['Level', { underlyingCapabilityIds: 'y' }]], compound, true],
] as const)(
  'with %s a capability is available or not',
  (_what, declaration, capabilities, config, available) => {
    // The row is spread last, so it can replace CapabilityType, as ViaUi does, while the class
    // stays Level for the lookup below.
    const level = { CapabilityClass: 'Level', CapabilityType: 'Level', ...declaration };
    const DeviceUid = 'a.b.Lamp.1';
    furnish(
      [{ id: 'Lights', SupportedDevices: [{ DeviceUid, InteractionCapabilities: [level as any] }] }],
      [{ id: 'lamp', uid: DeviceUid, capabilities: capabilities as any, config }],
    );
    const found = ScenarioCapabilityList.getAllAvailableByCapabilityClass(CONDITION, 'Level');
    // An unavailable capability is missing from the list altogether, hence the empty array and not
    // [0].
    expect(found.map((each) => each.availableDevices.length)).toEqual(available ? [1] : []);
  },
);

test('a device names its room, unless a service or nobody stands behind it', () => {
  const device = (id: string, type: string) => ({
    id,
    uid: `a.b.${type}.1`,
    capabilities: [],
    location: '/location/1',
  });
  entityCache.locations.setWith([{ id: '1', config: { name: 'Hall' } }], ({ id }) => id);
  furnish(
    [
      { id: 'Lights', SupportedDevices: [{ DeviceUid: 'a.b.Lamp.1' }] },
      { id: 'Cloud', type: 'service', SupportedDevices: [{ DeviceUid: 'a.b.Cloud.1' }] },
    ],
    [device('lamp', 'Lamp'), device('cloud', 'Cloud'), device('odd', 'Odd')],
  );
  // All three devices stand in the same location. Only the lamp gets a locationName: the cloud's
  // plug-in is of type service, and no plug-in declares the kind Odd.
  const models = ScenarioModelFactory.fromDevices(entityCache.devices.getAll());
  expect(models).toEqual([
    { id: 'lamp', label: 'lamp', deviceUid: 'a.b.Lamp.1', locationName: 'Hall' },
    { id: 'cloud', label: 'cloud', deviceUid: 'a.b.Cloud.1' },
    { id: 'odd', label: 'odd', deviceUid: 'a.b.Odd.1' },
  ]);
});

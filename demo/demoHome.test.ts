/*
 * Tests the demo home from outside, over HTTP and its event stream. One server runs for all tests;
 * before each, the home is reset and anna signs in again and listens, so her event list starts
 * empty and can be compared as a whole. The helpers fetch devices by name and send actions as her.
 * Events arrive after the reply to a request, so checks on them wait through eventually. Tests
 * that fake the date or start a second home undo this through onTestFinished, even when they fail.
 */
import { connect } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { endpoints } from '../src/config/endpoints.ts';
import { errorCodes } from '../src/config/errorCodes.ts';
import { generalStatic } from '../src/config/generalStatic.ts';
import type { Device, StateMap } from '../src/records/records.ts';
import { type DemoHome, startDemoHome } from './demoHome.ts';
import { TestClient } from './testClient.ts';

/**
 * Shared by all tests and set back by reset alone, so the tests of this file cannot run at the
 * same time.
 */
let home: DemoHome;
/**
 * Replaced before each test. The helpers read it when they are called, so they use the present
 * session.
 */
let anna: TestClient;
/**
 * Filled by signedIn, so that afterAll can close clients from all tests.
 */
const clients: TestClient[] = [];

/**
 * Signs in without opening the event stream; a test that checks events adds listen().
 */
async function signedIn(account: string): Promise<TestClient> {
  const client = await new TestClient(home.origin).signIn(account);
  clients.push(client);
  return client;
}

beforeAll(async () => {
  // The tests compare complete event lists, so the home must not change values by itself.
  home = await startDemoHome({ drift: false });
});
beforeEach(async () => {
  // Comes before anna listens, so that nothing the reset may send ends up in her list.
  home.reset();
  home.time(0);
  anna = await (await signedIn('anna.berg')).listen();
});
afterAll(async () => {
  for (const client of clients) client.close();
  await home.stop();
});

/**
 * Asks the server on each call, so it shows the record as it is now. A name that no device has
 * gives undefined, which one test uses to show that a device is gone.
 */
const deviceNamed = async (name: string): Promise<Device> =>
  (await anna.get('device')).find(({ config }: Device) => config.name === name);
/**
 * Gives the link of the first capability, with its leading slash. For a room's climate control
 * this is the one with pointTemperature.
 */
const capabilityOf = async (name: string) => (await deviceNamed(name)).capabilities![0]!;
/**
 * Each call gets a new id unless the test passes one, because an action whose id was already
 * carried out has no effect.
 */
const act = (
  type: string,
  target: string,
  values: Record<string, unknown> = {},
  id: string = crypto.randomUUID(),
) => {
  // Wraps plain values as the action needs them: { onState: true } becomes { onState: { type:
  // 'Constant', value: true } }.
  const params = Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, { type: 'Constant', value }]),
  );
  return anna.send('POST', 'action', { id, type, target, params });
};
/**
 * Tries again every 5 ms until the check passes, for ten seconds at most. It shows that something
 * has come, not that nothing follows; for that, the tests send one more event as a marker.
 */
const eventually = (check: () => void) => vi.waitFor(check, { timeout: 10_000, interval: 5 });
const typesOf = (client: TestClient) => client.events.map(({ type }) => type);

// The second action repeats the id 'same' with the opposite value. The lamp stays on, which shows
// that the repeated action was not carried out.
test('a state action changes the device and tells every session of the home, once', async () => {
  const ben = await (await signedIn('ben.berg')).listen();
  const lamp = await capabilityOf('Floor lamp');
  expect(await act('SetState', lamp, { onState: true }, 'same')).toEqual({ status: 200, body: {} });
  await act('SetState', lamp, { onState: false }, 'same');

  const event = { type: 'StateChanged', source: lamp, properties: { onState: true }, sequenceNumber: 1 };
  // Matching against an array also compares its length, so a second event that had already come
  // would fail here.
  for (const client of [anna, ben]) {
    await eventually(() => expect(client.events).toMatchObject([event]));
  }
  // Without its leading slash the link becomes a path such as 'capability/…/state'.
  const { onState } = await anna.get(`${lamp.slice(1)}/state`);
  expect(onState).toEqual({ value: true, lastChanged: anna.events[0].timestamp });
});

test.each([
  ['POST', 'location', { id: 'attic', config: { name: 'Attic' } }, 'locations'],
  ['POST', 'interaction', { id: 'rule', name: 'Rule', rules: [], unknown: 1 }, 'interactions'],
])('%s %s keeps the record as it came and raises the version', async (method, path, record, list) => {
  // The version is compared with what it was before, so the test does not depend on where it
  // starts. The field named unknown in the second record shows that fields are kept without being
  // understood.
  const before = (await anna.get('status')).gateway.configVersion;
  await anna.send(method, path, record);
  await eventually(() => expect(anna.events).toHaveLength(1));
  expect(anna.events[0]).toMatchObject({
    type: 'ConfigurationChanged',
    data: { configVersion: before + 1, [list]: [record] },
  });
  expect((await anna.get('status')).gateway.configVersion).toBe(before + 1);
  expect(await anna.get(path)).toContainEqual(record);

  await anna.send('DELETE', `${path}/${record.id}`);
  await eventually(() => expect(anna.events.at(-1).data.deleted).toEqual([`/${path}/${record.id}`]));
  // Deleting once more must fail, which shows that the first call really removed the record.
  expect((await anna.send('DELETE', `${path}/${record.id}`)).body.errorcode).toBe(errorCodes.entityNotFound);
});

// An id counts as used only once its action has succeeded. The first try names a device that is
// not there yet; after it is added, the same id works.
test('an action that was refused may be sent again', async () => {
  const update = () => act('UpdateDevice', '/device/unit', { device: '/device/new' }, 'again');
  expect((await update()).body.errorcode).toBe(errorCodes.entityNotFound);
  await anna.send('POST', 'device', { ...(await deviceNamed('Floor lamp')), id: 'new', capabilities: [] });
  // Drops the events of adding the device. Setting the length empties the list in place, so the
  // client keeps the same array.
  anna.events.length = 0;
  await update();
  await eventually(() =>
    expect(anna.events.at(-1)?.properties).toEqual({ updateState: 'UpToDate', firmwareVersion: '2.0' }),
  );
});

test('the unit updates itself: it loads the software, leaves, comes back, and only then works again', async () => {
  // Several tests rely on the unit being first in the device list.
  const [unit] = await anna.get('device');
  await act('TriggerSoftwareUpdate', `/device/${unit.id}`, { shcUpdateAction: 'Update' });
  // Takes operationStatus or else isConnected. Events with neither give undefined and are filtered
  // out, while false is kept, because ?? passes over null and undefined only.
  const statusOf = ({ properties }: any) => properties?.operationStatus ?? properties?.isConnected;
  await eventually(() =>
    expect(anna.events.map(statusOf).filter((status) => status !== undefined)).toEqual([
      'updating',
      'shuttingDown',
      false,
      true,
      'active',
    ]),
  );
  const { firmwareVersion, softwareVersion } = (await anna.get(`device/${unit.id}`)).config;
  const states = (await anna.get('device/states')).find(({ id }: Device) => id === unit.id).state;
  // After the update the installed firmware and software, joined by a hyphen, equal the version
  // that was on offer. The message must name the same one.
  expect(states.updateAvailable.value).toBe(`${firmwareVersion}-${softwareVersion}`);
  const told = anna.events.find(({ type }) => type === 'MessageCreated').data;
  expect(told).toMatchObject({
    type: 'ShcUpdateCompleted',
    properties: { version: states.updateAvailable.value },
  });
});

test('what would break the home is refused or survived', async () => {
  // The unit cannot be deleted, since the home would have none left.
  const [unit] = await anna.get('device');
  expect((await anna.send('DELETE', `device/${unit.id}`)).body.errorcode).toBe(
    errorCodes.shcInvalidOperation,
  );
  // Every plain object inherits a property named 'constructor', so looking up the action type in
  // an object would find something. It must be refused like any unknown type.
  expect((await act('constructor', `/device/${unit.id}`)).body.errorcode).toBe(
    errorCodes.shcInvalidOperation,
  );

  // Keeps the expected error out of the output and lets the test wait for it. The stored rule set
  // has no rules, which shows when the lamp's event makes the home go through them.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  await anna.send('POST', 'interaction', { id: 'half a rule' });
  await act('SetState', await capabilityOf('Floor lamp'), { onState: true });
  await eventually(() => expect(logged).toHaveBeenCalled());

  home.stream({ stall: true });
  // A raw socket can be broken off at the level of TCP, which the server sees as an error and not
  // as an orderly close.
  const socket = connect(Number(new URL(home.origin).port), '127.0.0.1');
  socket.write(
    'GET /api/v1/events HTTP/1.1\r\nHost: home\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n',
  );
  // Waits until the home has noted the attempt, so that the reset hits a connection it already
  // knows.
  await eventually(() => expect(home.requests().at(-1)?.method).toBe('OPEN'));
  socket.resetAndDestroy();
  // An ordinary answer is the proof that the server still runs.
  expect((await anna.get('location')).length).toBe(8);
});

test('a thermostat is found, included with its first values, and gives its room a climate control', async () => {
  const unit = `/device/${(await anna.get('device'))[0].id}`;
  await act('ActivateDeviceDiscovery', unit, { product: '/product/WenraDevices.ORX/1.0' });
  await eventually(() =>
    expect(typesOf(anna)).toEqual(['DeviceDiscoveryStatusChanged', ...Array(3).fill('DeviceFound')]),
  );

  // Not all events carry data, hence the question mark.
  const found = anna.events.map(({ data }) => data).find((data) => data?.type === 'KLN2');
  const office = (await deviceNamed('Office window')).location;
  // Only the inclusion counts from here: one configuration, one inclusion and six first values
  // make the eight events expected below.
  anna.events.length = 0;
  await anna.send('POST', 'device', { ...found, location: office, volatile: { secret: 1 } });
  await eventually(() => expect(anna.events).toHaveLength(8));

  const [configuration, included, ...first] = anna.events;
  // The climate control of the room comes in the same event as the thermostat, after it.
  expect(configuration.data.devices.map(({ type }: Device) => type)).toEqual(['KLN2', 'VRCC']);
  // What was sent as volatile must not be stored or passed on.
  expect(configuration.data.devices[0]).not.toHaveProperty('volatile');
  expect(configuration.data.capabilities).toHaveLength(6);
  expect(included).toMatchObject({
    source: `/device/${found.id}`,
    // The room's climate is silent until a thermostat tells this.
    properties: { deviceInclusionState: 'Included', isReachable: true },
  });
  // The first values come in the order of the capabilities, the thermostat's before those of the
  // climate control.
  expect(first.map(({ source }) => source)).toEqual(
    configuration.data.capabilities.map(({ id }: Device) => `/capability/${id}`),
  );
});

test('nothing is found any more once the discovery has ended', async () => {
  const unit = `/device/${(await anna.get('device'))[0].id}`;
  // Nothing is due before the discovery has ended; then all that still waits comes at once, before the lamp.
  home.time(1000);
  await act('ActivateDeviceDiscovery', unit);
  await act('DeactivateDeviceDiscovery', unit);
  home.time(0);
  // Serves as a marker. Its event comes after whatever the discovery might still have sent, so the
  // exact list below proves that no device was found.
  await act('SetState', await capabilityOf('Floor lamp'), { onState: true });
  await eventually(() => expect(typesOf(anna)).toContain('StateChanged'));
  expect(typesOf(anna)).toEqual([...Array(2).fill('DeviceDiscoveryStatusChanged'), 'StateChanged']);
});

test('a room without thermostats has no climate control any more', async () => {
  const [radiator, climate] = [await deviceNamed('Kitchen radiator'), await deviceNamed('Kitchen')];
  const bedroom = await deviceNamed('Bedroom');
  // Moves the kitchen's radiator to the bedroom, which leaves the kitchen without one and gives
  // the bedroom's control one more.
  await anna.send('PUT', `device/${radiator.id}`, { ...radiator, location: bedroom.location });
  await eventually(() => expect(anna.events).toHaveLength(4));
  expect(anna.events[0].data.deleted).toContain(`/device/${climate.id}`);
  // The first entry is passed over; the second is the bedroom's control, which keeps its id.
  const [, changed] = anna.events[1].data.devices;
  expect(changed.id).toBe(bedroom.id);
  expect(changed.config.underlyingDeviceIds).toContain(radiator.id);
  expect(await deviceNamed('Kitchen')).toBeUndefined();
});

test('a radiator in a room that had none gets it a climate control, with the same target and first values', async () => {
  const radiator = await deviceNamed('Radiator by the sofa');
  const before = await deviceNamed('Living room');
  // Sets a value that the new control can only have taken over from the radiator's former room.
  home.operate('Living room', { pointTemperature: 23 });
  const { location } = await deviceNamed('Office window');
  await anna.send('PUT', `device/${radiator.id}`, { ...radiator, location });
  const control = await deviceNamed('Office');
  // Setting the target has caused events of its own, so only those after the configuration change
  // count. Before that change arrives, indexOf gives -1 and the whole list is returned, so the
  // wait goes on until the length fits.
  const afterMove = () => anna.events.slice(typesOf(anna).indexOf('ConfigurationChanged') + 1);
  await eventually(() => expect(afterMove()).toHaveLength(5));
  // Of the five events, the first is the radiator's setpoint, the second is passed over, and the
  // last three belong to the new control.
  const [heater, , ...first] = afterMove();
  expect(heater).toMatchObject({ source: radiator.capabilities![0], properties: { pointTemperature: 23 } });
  expect(first.map(({ source }) => source)).toEqual(control.capabilities);
  expect(first[0].properties).toMatchObject({ pointTemperature: 23, setpointTemperature: 23 });
  // The living room still has another heater, so its control stays the same device.
  expect(await deviceNamed('Living room')).toMatchObject({ id: before.id, location: before.location });
});

test('a radiator that joins others is set and measures as they do, be it new or from another room', async () => {
  const { location } = await deviceNamed('Living room');
  const radiator = await deviceNamed('Kitchen radiator');
  // The two rooms start with different targets, 18 and 23, so a radiator that kept its old one
  // would show.
  home.operate('Kitchen', { pointTemperature: 18 });
  home.operate('Living room', { pointTemperature: 23, temperature: 22.4 });
  await anna.send('PUT', `device/${radiator.id}`, { ...radiator, location });
  const added = { ...radiator, id: 'added', capabilities: [], location, config: { name: 'Added' } };
  await anna.send('POST', 'device', added);
  // More than one event may come from a capability; the last one tells what holds now.
  const lastTold = (link: string) => anna.events.findLast(({ source }) => source === link)?.properties;
  // Covers the moved radiator, the new one and the room's control. Setpoint and thermometer are
  // their first two capabilities, in this order.
  for (const name of ['Kitchen radiator', 'Added', 'Living room']) {
    const [setpoint, thermometer] = (await deviceNamed(name)).capabilities!;
    await eventually(() => expect(lastTold(setpoint!)).toMatchObject({ pointTemperature: 23 }));
    await eventually(() => expect(lastTold(thermometer!)).toEqual({ temperature: 22.4 }));
  }
  const { pointTemperature } = await anna.get(`${(await capabilityOf('Living room')).slice(1)}/state`);
  expect(pointTemperature.value).toBe(23);
});

test('the heaters of a room are set together', async () => {
  // The first three belong to one room. The kitchen radiator is there for comparison and must stay
  // at 18.
  const names = ['Living room', 'Living room thermostat', 'Radiator by the sofa', 'Kitchen radiator'];
  const links = await Promise.all(names.map(capabilityOf));
  const targets = async () => {
    const states = await Promise.all(links.map((link) => anna.get(`${link.slice(1)}/state`)));
    return states.map(({ pointTemperature }) => pointTemperature.value);
  };
  home.operate('Kitchen', { pointTemperature: 18 });
  home.operate('Living room', { pointTemperature: 24 });
  expect(await targets()).toEqual([24, 24, 24, 18]);
  // Setting a single radiator reaches the rest of its room too, including the control: all three
  // go from 24 to 20.
  home.operate('Radiator by the sofa', { pointTemperature: 20 });
  expect(await targets()).toEqual([20, 20, 20, 18]);
});

test('a refused device is answered as if all were well, then reported', async () => {
  home.refuse({ entityType: 'BaseDevice', errorCode: 'TooMany' });
  const lamp = await deviceNamed('Floor lamp');
  // The status says nothing about the refusal, which comes later as an event.
  expect((await anna.send('PUT', `device/${lamp.id}`, { ...lamp, config: { name: 'New' } })).status).toBe(
    200,
  );
  await eventually(() => expect(anna.events).toHaveLength(1));
  // The report is JSON inside a string property, so it has to be parsed before it can be compared.
  const entry = JSON.parse(anna.events[0].properties.errorEntry);
  expect(entry).toEqual({ entityType: 'BaseDevice', errorCode: 'TooMany', errorParameters: [], id: lamp.id });
  // The refused name must not have been stored.
  expect((await deviceNamed('Floor lamp')).config.name).toBe('Floor lamp');
});

test('a rule runs by hand: after "Good night" no lamp is on, and no shutter up that answers', async () => {
  const devices: Device[] = await anna.get('device');
  const concerned = devices.filter(({ tags }) =>
    ['TCLightId', 'TCShutterId'].includes(String(tags?.typeCategory)),
  );
  // A device counts as on if any of its states is truthy, so true and a level above 0 both count,
  // while false and 0 do not.
  const isOn = async ({ id }: Device) =>
    (await anna.get(`device/${id}/capability/state`)).some(({ state }: { state: StateMap }) =>
      Object.values(state).some(({ value }) => value),
    );
  const namesOn = async () => {
    const on = await Promise.all(concerned.map(isOn));
    return concerned.filter((_, index) => on[index]).map(({ config }) => config.name);
  };
  // One set of values serves lamps and shutters alike, whatever state each of them has.
  const full = { onState: true, dimLevel: 100, brightness: 100, shutterLevel: 100 };
  for (const link of concerned.flatMap(({ capabilities }) => capabilities!))
    await act('SetState', link, full);
  // Makes sure that there is something to switch off; otherwise the check after the rule would
  // prove nothing.
  await eventually(async () => expect(await namesOn()).toHaveLength(16));

  const night = (await anna.get('interaction')).find(({ name }: { name: string }) => name === 'Good night');
  // The rule has no triggers of its own. It is named by its id in an action that goes to the unit.
  await act('TriggerRule', `/device/${devices[0]!.id}`, { ruleId: night.rules[0].id });
  // The rule moves three shutters and leaves out the one in the office, which is therefore the one
  // that remains.
  await eventually(async () => expect(await namesOn()).toEqual(['Office shutter']));
});

test('a rule runs when its event comes and its condition holds', async () => {
  const climate = await capabilityOf('Kitchen');
  // Sets off the rule that openWindow makes for the kitchen, and the reduction brings the room's
  // target down to 6.
  home.operate('Kitchen window', { isOpen: true });
  await expect.poll(async () => (await anna.get(`${climate.slice(1)}/state`)).pointTemperature.value).toBe(6);
});

test('a shutter runs in steps until somebody stops it', async () => {
  // Starts from the bottom, so that the whole way up can be compared.
  home.operate('Terrace shutter', { shutterLevel: 0 });
  const shutter = await capabilityOf('Terrace shutter');
  await act('StartRamp', shutter, { rampDirection: 'RampUp' });
  await eventually(() => expect(anna.events.at(-1).properties).toEqual({ shutterLevel: 100 }));
  // Twenty-one values from 0 to 100 in steps of 5. Nobody stops it here, so it runs to the end.
  expect(anna.events.map(({ properties }) => properties.shutterLevel)).toEqual(
    Array.from({ length: 21 }, (_, step) => step * 5),
  );
});

test('while the unit is away, only what it must do itself is refused', async () => {
  home.unit({ connected: false });
  // These need the unit itself, whereas the list of locations and the status further down are
  // still answered.
  const refused = ['device/states', 'capability', 'capability/states'];
  const answers = await Promise.all(refused.map((path) => anna.get(path)));
  expect(answers.map(({ errorcode }) => errorcode)).toEqual(refused.map(() => errorCodes.controllerOffline));
  expect((await anna.send('POST', 'location', { id: 'x' })).body.errorcode).toBe(
    errorCodes.controllerOffline,
  );
  expect((await anna.get('status')).gateway.connected).toBe(false);
  expect((await anna.get('location')).length).toBe(8);
  expect((await anna.send('GET', 'product/activate/DemoHoliday.ORX')).status).toBe(200);
  home.unit({ connected: true });
  // Events without isConnected give an empty list and vanish in flatMap, while false is kept.
  await eventually(() =>
    expect(anna.events.flatMap(({ properties }) => properties.isConnected ?? [])).toEqual([false, true]),
  );
});

// The last column is the name of the expected error, or undefined where the account may do it.
test.each([
  ['ben.berg', 'POST', 'location', undefined],
  ['clara.voss', 'POST', 'location', 'accessNotAllowed'],
  ['clara.voss', 'POST', 'action', undefined],
  ['ben.berg', 'POST', '/account/1.1/friends', 'accessNotAllowed'],
  ['ben.berg', 'PUT', 'home/family', undefined],
  ['clara.voss', 'PUT', 'home/family', 'accessNotAllowed'],
  ['noah.lind', 'GET', 'device', 'userHasNoShc'],
  ['noah.lind', 'GET', '/account/1.1/friends', 'userHasNoShc'],
  ['noah.lind', 'GET', 'userstorage', undefined],
] as const)('%s: %s %s', async (account, method, path, error) => {
  const guest = await signedIn(account);
  const target = await capabilityOf('Floor lamp');
  // One body serves all paths: the action needs type and target, the other records take id and
  // config. A GET request must not have a body.
  const body = method === 'GET' ? undefined : { id: 'new', type: 'SetState', target, config: {} };
  const reply = await guest.send(method, path, body);
  // A row without an error expects undefined here, as a successful reply has no errorcode.
  expect(reply.body.errorcode).toBe(error && errorCodes[error]);
  expect(reply.status < 300).toBe(!error);
});

test('stored settings are announced to the other sessions of the account only', async () => {
  // The first is a second session of the same account, the other belongs to someone else in the
  // same home.
  const [other, ben] = await Promise.all([signedIn('anna.berg'), signedIn('ben.berg')]);
  await Promise.all([other.listen(), ben.listen()]);
  const entry = { partition: 'A', key: 'one two', value: '1', modifiedTime: '2026-01-01T00:00:00.000Z' };
  await anna.send('PUT', 'userstorage', [entry, { ...entry, key: 'b' }]);
  // Writes the same partition and key again. The entry must be replaced, not added a second time.
  await anna.send('PUT', 'userstorage', [{ ...entry, value: '2' }]);
  expect(await anna.get('userstorage/A/one%20two')).toEqual([{ ...entry, value: '2' }]);
  // Goes to everybody and marks the end, so a list that holds nothing else shows that no
  // announcement came before it.
  home.emit({ type: 'End' });
  await eventually(() => expect(typesOf(ben)).toEqual(['End']));
  expect(typesOf(anna)).toEqual(['End']);
  expect(typesOf(other)).toEqual(['UserDataChanged', 'UserDataChanged', 'End']);
});

test('Noah registers the unit in his house, after it has shown its PIN', async () => {
  const noah = await signedIn('noah.lind');
  const status = async (authorization = '') =>
    (await noah.send('GET', '/local/192.168.1.24/status', undefined, authorization)).body;
  // The unit's own status is asked without a token, and a request that brings one is refused.
  expect((await status('Bearer token')).errorcode).toBe(errorCodes.accessNotAllowed);
  const { serialNumber, registrationPin } = await status();
  // The PIN stays hidden until the button on the unit is pressed.
  expect(registrationPin).toBeUndefined();
  home.pressUnitButton();
  const code = (await status()).registrationPin;
  const register = (number: string, pin: string) =>
    noah.send('POST', '/account/1.1/relationship', { serialNumber: number, config: { code: pin } });
  // A wrong PIN and an unknown serial number are told apart by their error codes.
  expect((await register(serialNumber, 'wrong')).body.errorcode).toBe(errorCodes.missingArgument);
  expect((await register('1', code)).body.errorcode).toBe(errorCodes.entityNotFound);
  // Listens only now, so that the first event is the one about the new connection.
  await noah.listen();
  expect((await register(serialNumber, code)).status).toBe(200);
  await eventually(() => expect(noah.events[0]?.properties).toEqual({ serialNumber, isConnected: true }));
  const types = (await noah.get('device')).map(({ type }: Device) => type);
  // The newly registered home holds nothing but its unit.
  expect(types).toEqual([generalStatic.SHC_QUOREL]);
  // Anna lives in another home and must hear nothing of this.
  expect(anna.events).toEqual([]);

  // Whoever leaves it presses its button again.
  await noah.send('DELETE', '/account/1.1/relationship');
  // After leaving, the unit is waiting to be registered again, and its PIN is hidden as at the
  // start.
  expect(await status()).toMatchObject({
    serialNumber,
    operationStatus: generalStatic.SHCQ_STATUS.REGISTERING,
  });
  expect((await status()).registrationPin).toBeUndefined();
});

test('what was measured fits what is shown now', async () => {
  // One that stands still shows the values of one morning at any time.
  const living = await startDemoHome();
  // This home is separate from the shared one, so the test has to stop it itself.
  onTestFinished(() => living.stop());
  const client = await new TestClient(living.origin).signIn('anna.berg');
  const devices: Device[] = await client.get('device');
  const window = devices.find(({ config }) => config.name === 'Kitchen window')!;
  const { isOpen } = await client.get(`${window.capabilities![0]!.slice(1)}/state`);
  // Turns the present value round, so that the change is real whatever the window showed before.
  living.operate('Kitchen window', { isOpen: !isOpen.value });
  // The history knows a device by manufacturer, type and serial number, not by its id.
  const query = `entityId=${window.manufacturer}.${window.type}.${window.serialNumber}&page=1&pagesize=2&`;
  // The newest entry comes first. The one before it must match the value and time that were shown
  // before the change.
  const [latest, before] = await client.get(`/data/v1/device?${query}`);
  expect(latest).toMatchObject({ dataName: 'isOpen', dataValue: String(!isOpen.value) });
  expect(before).toMatchObject({ eventTime: isOpen.lastChanged, dataValue: String(isOpen.value) });
});

// Each row pairs a moment with the start of the last full month at home, where midnight is 23:00
// UTC in these rows. On 30 December that month is November, which starts on 31 October at 23:00
// UTC. At 23:30 UTC on 31 December it is already January at home, so the month is December.
test.each([
  ['2026-12-30T09:00Z', '2026-10-31T23:00:00.000Z'],
  // At home the new year has begun.
  ['2026-12-31T23:30Z', '2026-11-30T23:00:00.000Z'],
  ['2026-04-02T09:00Z', '2026-02-28T23:00:00.000Z'],
])(
  'at %s the insight into solar power tells what the chart does of the month from %s',
  async (now, month) => {
    // Fakes the date but leaves the timers alone, because the network connections need real ones.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(now) });
    onTestFinished(() => void vi.useRealTimers());
    // Comes after the date is set, so that the home starts out at that date.
    home.reset();
    const client = await signedIn('anna.berg');
    const query = `meterid=meter-solar&aggregation=month&start=2026-01-01T00:00:00Z&end=${now}`;
    const [{ data }] = await client.get(`/data/v1/energy/generation?${query}`);
    const [{ OwnEnergy }] = await client.get('/data/v1/insights/SolarUse/result');
    expect(OwnEnergy).toBe(data.find(({ ti }: { ti: string }) => ti === month).vl);
  },
);

test('the latest entry about who is at home fits who is there, and stays so all day', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  vi.setSystemTime('2026-12-16T07:00Z');
  home.reset();
  // Four times of day with three answers each give twelve texts. If they stay the same all day,
  // the set holds just three.
  const latest = new Set<string>();
  for (const hour of [7, 10, 13, 20]) {
    vi.setSystemTime(Date.UTC(2026, 11, 16, hour));
    const client = await signedIn('anna.berg');
    const members: Device[] = await client.get('member');
    for (const path of ['homepresence', ...members.slice(0, 2).map(({ id }) => `memberpresence/${id}`)]) {
      // The home's answer has somebodyAtHome and a person's has location, so this takes whichever
      // is there.
      const [{ somebodyAtHome, location, timestamp }] = await client.get(`/data/v1/${path}`);
      latest.add(`${somebodyAtHome ?? location} ${timestamp}`);
    }
  }
  // A set keeps the order in which values were first added, so the home's text comes before those
  // of the two members.
  expect([...latest]).toEqual([/^Yes/, /^1/, /^4/].map((start) => expect.stringMatching(start)));
});

test('a home that decides again who is there finds Anna, and the state "At home" follows', async () => {
  const atHome = (await capabilityOf('At home')).slice(1);
  // Reads the same fact in two places, the home's own state and the device that mirrors it, which
  // must agree.
  const found = async () => [
    (await anna.get('homestate')).somebodyAtHome.value,
    (await anna.get(`${atHome}/state`)).value.value,
  ];
  const set = (name: string, value: string) =>
    anna.send('PUT', 'homestate', { name, constant: { type: 'Constant', value } });
  await set('somebodyAtHome', 'No');
  // With this mode the value just set stays; back in 'Auto' the home decides for itself again.
  await set('mode', 'Set');
  expect(await found()).toEqual(['No', false]);
  await set('mode', 'Auto');
  expect(await found()).toEqual(['Yes', true]);
});

test('nothing stands in the history that happened while it was not recorded', async () => {
  const [unit] = await anna.get('device');
  const window = await deviceNamed('Kitchen window');
  const [capability] = await anna.get(`device/${window.id}/capability/state`);
  // Leaves out entries from before the test.
  const start = new Date().toISOString();
  // Recording has two switches, one on the unit for the whole home and one on the capability. An
  // entry is made only if both are on.
  const record = (activityLogEnabled: boolean, activityLogActive = true) =>
    Promise.all([
      anna.send('PUT', `device/${unit.id}`, { ...unit, config: { activityLogEnabled } }),
      anna.send('PUT', `capability/${capability.id}`, { config: { activityLogActive } }),
    ]);
  // The window is operated three times: with the unit's switch off, with the capability's off, and
  // with both on. The first two carry true and the last false, so a single 'false' shows that just
  // the last one was recorded.
  await record(false);
  home.operate('Kitchen window', { isOpen: true });
  await record(true, false);
  home.operate('Kitchen window', { isOpen: true });
  await record(true);
  home.operate('Kitchen window', { isOpen: false });
  const entity = `${window.manufacturer}.${window.type}.${window.serialNumber}`;
  const entries = await anna.get(`/data/v1/device?entityId=${entity}&start=${start}`);
  expect(entries.map(({ dataValue }: { dataValue: string }) => dataValue)).toEqual(['false']);
});

test('a guest who goes is no longer listed at home, and is again when he comes back', async () => {
  const names = async () => (await anna.get('member')).map(({ config }: Device) => config.name);
  // Kept before the deletion, so that the guest can be added again with the same settings.
  const [{ config }] = await anna.get('/account/1.1/friends');
  await anna.send('DELETE', '/account/1.1/friends/ben.berg');
  expect(await names()).toEqual(['Anna', 'Clara']);
  await anna.send('POST', '/account/1.1/friends', { accountName: 'ben.berg', config });
  expect(await names()).toEqual(['Anna', 'Ben', 'Clara']);
  // He returns to his former place in the list, between the other two.
  const ben = (await anna.get('member'))[1];
  await eventually(() => expect(anna.events).toHaveLength(2));
  expect(anna.events.map(({ data }) => data)).toMatchObject([
    { deleted: [`/member/${ben.id}`] },
    { homeMembers: [ben] },
  ]);
});

test('the app may come from another server', async () => {
  // Browsers send this request ahead of the real one and without a token, so it has to succeed
  // without signing in.
  const preflight = await fetch(`${home.origin}/api/v1/device`, { method: 'OPTIONS' });
  expect(preflight.ok).toBe(true);
  expect(preflight.headers.get('Access-Control-Allow-Headers')).toBe('Authorization, Content-Type');
  const answer = await fetch(`${home.origin}/settings.js`);
  expect(answer.headers.get('Access-Control-Allow-Origin')).toBe('*');
  expect(await answer.text()).toContain(`"mapServerIp":"${home.origin}/map"`);
});

test('behind proxies, the app is told the address that the phone knows', async () => {
  // Each proxy adds its own value to these headers. The first one is what the phone used, so
  // 'https, http' counts as https.
  const headers = {
    'X-Forwarded-Proto': 'https, http',
    'X-Forwarded-Host': 'workspace.example, localhost:4300',
  };
  const answer = await fetch(`${home.origin}/settings.js`, { headers });
  expect(await answer.text()).toContain('"apiServerIp":"https://workspace.example"');
});

test('files of plug-ins need no token, and nothing else can be read that way', async () => {
  const read = async (file: string) =>
    (await fetch(`${home.origin}/resources/Windows/1.0/demo/${file}`)).status;
  expect(await read('wenra.svg')).toBe(200);
  // The encoded slash keeps fetch from resolving the dots before it sends the request, so the
  // server itself has to turn the path down.
  expect(await read('..%2Fcatalogue.ts')).toBe(404);
  expect(await read('%2e%2e%2f%2e%2e%2f%2e%2e%2fpackage.json')).toBe(404);
});

test.each([
  ['empty', generalStatic.SHC_TYPE.QUOREL, 1],
  ['virtual', generalStatic.SHC_TYPE.VIRTUAL, undefined],
  ['classic21', generalStatic.SHC_TYPE.CLASSIC, undefined],
  ['classic30', generalStatic.SHC_TYPE.CLASSIC, undefined],
  ['migrated', generalStatic.SHC_TYPE.QUOREL, undefined],
  ['full', generalStatic.SHC_TYPE.QUOREL, undefined],
  ['devices:1000', generalStatic.SHC_TYPE.QUOREL, 1004],
])('the home "%s" has one unit, and a state for every capability', async (seed, type, count) => {
  // Anna's session from before the reset still works with the new home.
  home.reset(seed);
  const [{ gateway }, devices, capabilities, states] = await Promise.all(
    ['status', 'device', 'capability', 'capability/states'].map((path) => anna.get(path)),
  );
  expect(gateway.controllerType).toBe(type);
  const units = [generalStatic.SHC_CLASSIC, generalStatic.SHC_QUOREL, generalStatic.SHC_VIRTUAL];
  expect(devices.filter((device: Device) => units.includes(device.type))).toHaveLength(1);
  // Rows without a number leave the size of the home open.
  if (count) expect(devices).toHaveLength(count);
  // Compares the order too: states and capabilities are listed in the same sequence.
  expect(states.map(({ id }: Device) => id)).toEqual(capabilities.map(({ id }: Device) => id));
  const links = devices.flatMap((device: Device) => device.capabilities);
  // A set drops duplicates, so equal sizes mean that the devices together link to as many
  // different capabilities as there are.
  expect(new Set(links).size).toBe(capabilities.length);
});

test('a discovery finds what the test lays out, or fails as told', async () => {
  const unit = `/device/${(await anna.get('device')).find(({ product }: Device) => product === 'core.ORX').id}`;
  // A copy under a new id and serial number, so that the home does not take it for the lamp it
  // already has.
  const lamp = { ...(await deviceNamed('Floor lamp')), id: 'new', serialNumber: 'new' };
  home.discover([lamp]);
  await act('ActivateDeviceDiscovery', unit);
  await eventually(() =>
    expect(anna.events.at(-1)).toMatchObject({ type: 'DeviceFound', data: { id: 'new' } }),
  );

  const failureCode = generalStatic.NoDeviceKeyAvailable;
  // Replaces the outcome for the next discovery, which then ends in a failure event with this
  // code.
  home.discoveryFails(failureCode);
  await act('ActivateDeviceDiscovery', unit);
  const failure = { type: 'DeviceDiscoveryFailure', properties: { failureCode } };
  await eventually(() => expect(anna.events.at(-1)).toMatchObject(failure));
});

test('a classic unit never runs out of states', async () => {
  home.reset('classic30');
  // Signs in again, so that the events come from the home that has just been set up.
  anna = await (await signedIn('anna.berg')).listen();
  const [unit] = await anna.get('device');
  const product = generalStatic.ADD_VARIABLE_ACTUATOR_DEVICE_UID;
  const found = () => anna.events.filter(({ type }) => type === 'DeviceFound').map(({ data }) => data);
  // Nothing is laid out to be found, so what turns up comes from the product named in the request.
  home.discover([]);
  for (const round of [1, 2]) {
    await act('ActivateDeviceDiscovery', `/device/${unit.id}`, { product: `/product/${product}` });
    // Counts different ids, as one device may be reported more than once. The second round must
    // bring a new one, although the first has been added by then.
    await eventually(() => expect(new Set(found().map(({ id }) => id)).size).toBe(round));
    await anna.send('POST', 'device', found().at(-1));
  }
});

test('answers can come late and the stream can fall silent', async () => {
  home.delay('GET', '/api/v1/location', 200);
  const order: string[] = [];
  // Both requests start together, and the order in which they end shows that the delay holds up
  // one path and not the other.
  await Promise.all(['location', 'status'].map((path) => anna.get(path).then(() => order.push(path))));
  expect(order).toEqual(['status', 'location']);

  home.stream({ noHeartbeat: true });
  home.announce({ type: 'Heartbeat' });
  home.stream({ noHeartbeat: false });
  // Marks the end: had the heartbeat been sent, it would stand before this event in the list.
  home.announce({ type: 'UserDataChanged' });
  await eventually(() => expect(typesOf(anna)).toEqual(['UserDataChanged']));
});

test('a German phone that comes first finds everything named in German, and what happens still finds its device', async () => {
  const namesFor = async (culture: string) => {
    // The language of the first request after a reset decides how things are named, so each
    // language needs a fresh home.
    home.reset();
    const headers = { Authorization: `Bearer ${anna.token}`, 'Accept-Language': culture };
    const lists = await Promise.all(
      ['device', 'location', 'interaction'].map(async (kind) => {
        const response = await fetch(`${home.origin}${endpoints.serviceApiEndPoint.API_URL}${kind}`, {
          headers,
        });
        return (await response.json()) as { name?: string; config?: { name?: string } }[];
      }),
    );
    // Rule sets carry their name at the top, devices and locations inside config.
    return lists.flat().map(({ name, config }) => name ?? config?.name);
  };
  const english = await namesFor('en-US');
  const german = await namesFor('de-DE,de;q=0.9');
  expect(german).toHaveLength(english.length);
  // People and the unit keep theirs.
  expect(german.filter((name) => english.includes(name))).toEqual(['SmartHome', 'Anna', 'Ben', 'Clara']);
  // Uses the English name in a home that now has German ones. The call itself is the check: it
  // must still find the device.
  home.operate('Terrace door', { isOpen: true });
});

import { type DeviceEntry, householdDevices, rooms, waitingDevices } from '../data/household.ts';
import type { Schedule } from '../server/schedule.ts';
import { idOf } from './chance.ts';
import { updateClimateControl } from './climateControl.ts';
import { Home } from './home.ts';
import { makeDevice, makeDeviceStates } from './newDevice.ts';
import { householdConfig, type UnitKind, unitDevice, unitKinds, unitStates } from './unitKinds.ts';

function emptyHome(unit: UnitKind, serialNumber: string, schedule: Schedule): Home {
  const home = new Home(serialNumber, unit, schedule);
  const device = unitDevice(unit, idOf(`unit ${serialNumber}`), serialNumber);
  home.devices.set(device.id, device);
  home.deviceStates.set(device.id, unitStates(unit, home.configVersion));
  home.home = { id: idOf(`home ${serialNumber}`), config: {} };
  home.homeSetup = { id: idOf(`setup ${serialNumber}`), config: {} };
  return home;
}

function furnish(home: Home, entries: DeviceEntry[]): void {
  for (const [key, [name, type]] of Object.entries(rooms)) {
    const id = idOf(`room ${key}`);
    home.locations.set(id, { id, config: { name, type }, tags: {} });
  }
  for (const [index, entry] of entries.entries()) {
    const device = makeDevice(entry, `${index} ${entry.uid}`);
    if (entry.room) device.location = `/location/${idOf(`room ${entry.room}`)}`;
    home.install(device);
    home.deviceStates.set(device.id, makeDeviceStates(device, entry.states));
    updateClimateControl(home, home.devices.get(device.id)!);
  }
  home.homeSetup.config = { ...householdConfig };
}

export function makeHome(seed: string, serialNumber: string, schedule: Schedule): Home {
  const home = emptyHome(unitKinds.quorel, serialNumber, schedule);
  if (seed !== 'empty') furnish(home, householdDevices);
  home.undiscovered.push(...waitingDevices.map((entry, index) => makeDevice(entry, `waiting ${index}`)));
  return home;
}

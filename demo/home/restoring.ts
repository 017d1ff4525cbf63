import { omit } from 'es-toolkit';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Device } from '../../src/records/records.ts';
import type { InteractionDto } from '../../src/records/ruleRecords.ts';
import { kindOf } from './deviceKinds.ts';
import { type Home, idOfLink, uidOf } from './home.ts';
import { offsetOf } from './localTime.ts';
import { storedTime, timeOfDay } from './ruleTriggers.ts';

const { PRODUCT_TYPE, SHC_CLASSIC } = generalStatic;

/** What else the app has noted of a device moves with it, such as which of its own states it is. */
export const tagsWithoutType = ({ tags = {} }: Device): object => omit(tags, ['typeCategory', 'type']);

/** A classic unit serves its devices under its own product, a modern one by a driver. */
function modernised(device: Device): Device {
  const former = { ...device, tags: tagsWithoutType(device) };
  const modern = { ...former, product: PRODUCT_TYPE.WENRA_DEVICES };
  return kindOf(uidOf(modern)) ? modern : former;
}

/** Rules name the clock of the unit that they were made for. */
function takeOverClock(home: Home, former: Home): void {
  const unit = home.unitDevice;
  for (const id of unit.capabilities?.map(idOfLink) ?? []) {
    home.capabilities.delete(id);
    home.capabilityStates.delete(id);
  }
  home.install({ ...unit, capabilities: former.unitDevice.capabilities });
}

/** The oldest units keep times of day in a way of their own. */
function withTimesFor(home: Home, former: Home, rule: InteractionDto): InteractionDto {
  const offset = offsetOf(former);
  return JSON.parse(JSON.stringify(rule), (name, value) =>
    (name === 'startTime' || name === 'endTime') && typeof value === 'string'
      ? storedTime(home, timeOfDay(value, offset))
      : value,
  );
}

/** Rooms, devices and rules of an earlier unit come to the new one. A classic unit knew no types. */
export function restoreHome(home: Home, former: Home): void {
  const isMigration = former.unit.type === SHC_CLASSIC && home.unit.type !== SHC_CLASSIC;
  for (const [id, location] of former.locations) {
    const { type, ...config } = location.config;
    home.locations.set(id, { ...location, config: isMigration ? config : { type, ...config } });
  }
  for (const device of former.devices.values()) {
    if (device.type === former.unit.type) continue;
    home.install(isMigration ? modernised(device) : device);
    home.deviceStates.set(device.id, former.deviceStates.get(device.id) ?? {});
    for (const id of device.capabilities?.map(idOfLink) ?? []) {
      const [capability, states] = [former.capabilities.get(id), former.capabilityStates.get(id)];
      if (capability) home.capabilities.set(id, capability);
      if (states) home.capabilityStates.set(id, states);
    }
  }
  takeOverClock(home, former);
  for (const [id, rule] of former.interactions) home.interactions.set(id, withTimesFor(home, former, rule));
  for (const [id, member] of former.members) home.members.set(id, member);
  for (const [id, states] of former.memberStates) home.memberStates.set(id, states);
  home.homeState = former.homeState;
  // A move asks for it again.
  if (!isMigration) home.homeSetup.config = former.homeSetup.config;
  home.hasMoved = isMigration;
}

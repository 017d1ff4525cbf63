import { useEffect, useState } from 'react';
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import type { Device } from '../../../src/records/records.ts';
import type { InteractionDto } from '../../../src/records/ruleRecords.ts';
import { components, core, shared } from './host.ts';

const { DZL, BT_DZL, RF_DZL } = deviceVocabulary.deviceType;

/** Links to all that heats the room: rules of older units set the thermostats, those of newer ones the room climate. */
function heatersWith(deviceId: string): string[] {
  const { getVRCCByUnderlyingDeviceID } = shared.sharedDeviceOperations();
  const climate = getVRCCByUnderlyingDeviceID(deviceId)?.id ?? deviceId;
  return shared
    .sharedCapabilities()
    .getDeviceCapabilityArray(climate)
    .flatMap(({ capabilityId, config }) => [
      `/capability/${capabilityId}`,
      ...(config.underlyingCapabilityIds?.split(',') ?? []),
    ]);
}

const isOpen = ({ id }: Device): boolean =>
  shared.sharedCapabilities().getCapabilityStateByDeviceId(id, 'isOpen')?.stateEntity.isOpen?.value === true;

const isActive = ({ validTo }: InteractionDto): boolean => !validTo || Date.parse(validTo) > Date.now();

/** Only rules turn a heating down. Their window may be in the next room, and one of this room may be in none of them. */
function findOpenWindows(deviceId: string): Device[] {
  const { getDevicesByTypes, getInteractionsForDevice } = shared.sharedDeviceOperations();
  const heaters = heatersWith(deviceId);
  const isReason = ({ id, capabilities }: Device) =>
    getInteractionsForDevice(id)
      .filter(isActive)
      .flatMap(({ rules }) => rules)
      .some(
        ({ triggers, actions }) =>
          triggers?.some(({ source }) => source && capabilities?.includes(source)) &&
          actions?.some(({ target }) => heaters.includes(target)),
      );
  return getDevicesByTypes([DZL, BT_DZL, RF_DZL]).filter(isOpen).filter(isReason);
}

/** Why the heating of a room is low, for as long as it is. */
export function OpenWindows({ deviceId }: { deviceId: string }) {
  const [, setCount] = useState(0);
  useEffect(() => core.stores.capabilityStateStore.subscribe(() => setCount((count) => count + 1)), []);
  const room = shared.sharedDeviceOperations().getDevice(deviceId)?.location;
  const { DeviceSummary: Tile } = components;
  return (
    <div role="status">
      {findOpenWindows(deviceId).map((device) => (
        <Tile
          key={device.id}
          device={device}
          extendedViewTag="False"
          locationHidden={device.location === room}
        />
      ))}
    </div>
  );
}

import { isVrcc } from '../data/domain/deviceHelpers.ts';
import { getDevicesForLocation } from '../data/domain/deviceLocationHelpers.ts';
import { putDevice } from '../data/domain/deviceOperations.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { askBriefly } from '../data/transport/askBriefly.ts';
import { getDevice } from '../data/transport/homeOperations.ts';
import type { Location } from '../records/records.ts';
import { addOrUpdateDevice } from './deviceArrival.ts';

/**
 * The climate control of a room bears the room's name, and gets the new one when that changes. One that somebody has
 * named himself keeps its name.
 */
export async function renameClimateControl(room: Location, formerName: string | undefined): Promise<void> {
  const isNamedAfterRoom = (id: string) => entityCache.devices.get(id)?.config?.name === formerName;
  for (const { id } of getDevicesForLocation(room).filter(isVrcc)) {
    if (!isNamedAfterRoom(id)) continue;
    const stored = await askBriefly(getDevice(id));
    if (stored) addOrUpdateDevice(stored);
    const control = entityCache.devices.get(id);
    if (!control || !isNamedAfterRoom(id)) continue;
    await putDevice({ ...control, config: { ...control.config, name: room.config.name } });
  }
}

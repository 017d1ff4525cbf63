import { changeRecord } from '../data/domain/changeRecord.ts';
import { isVrcc } from '../data/domain/deviceHelpers.ts';
import { getDevicesForLocation } from '../data/domain/deviceLocationHelpers.ts';
import { log } from '../log/log.ts';
import type { Location } from '../records/records.ts';

/**
 * The climate control of a room bears the room's name, and gets the new one when that changes. One that somebody has
 * named keeps its name. Never fails: the room is saved.
 */
export async function renameClimateControl(room: Location, formerName: string | undefined): Promise<void> {
  for (const { id } of getDevicesForLocation(room).filter(isVrcc)) {
    try {
      await changeRecord('device', id, ({ config }) => {
        if (config.name === formerName) config.name = room.config.name;
      });
    } catch (error) {
      log.warn('The climate control of a room was not renamed', error);
    }
  }
}

import { groupBy } from 'es-toolkit';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { byName } from '../../text/nameOrder.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { WizardView } from '../wizardView.ts';
import { ecoOverwriteHelpers } from './ecoOverwriteHelpers.ts';

/** The climate control of a room, with the heating circuit that follows it. */
export interface RoomClimate extends ScenarioDeviceModel {
  /** 0 for none. */
  circuitId: number;
}

/** Which rooms tell which circuit of the heating system how warm to be. */
export class EcoOverwriteViewModel extends WizardView implements TemplateViewModel {
  readonly templateId = 'EcoOverwrite';
  scenarioId?: string;
  roomClimates: RoomClimate[] = [];

  constructor() {
    super('ClimateId');
  }

  /** Each room has its row, also one that got its first thermostat just now. */
  takeNewDevices(): void {
    const known = new Set(this.roomClimates.map(({ id }) => id));
    for (const room of ecoOverwriteHelpers.getRoomClimates())
      if (!known.has(room.id)) this.roomClimates.push({ ...room, circuitId: 0 });
  }

  getAssignedRoomClimates(): RoomClimate[] {
    return this.roomClimates
      .filter(({ circuitId }) => circuitId !== 0)
      .toSorted(byName(({ label }) => label));
  }
  getUnassignedRoomClimates(): RoomClimate[] {
    return this.roomClimates
      .filter(({ circuitId }) => circuitId === 0)
      .toSorted(byName(({ label }) => label));
  }

  /** By the number of the circuit, ascending as keys that are numbers do. */
  getRoomClimatesGroupedByCircuit(): [circuit: string, rooms: RoomClimate[]][] {
    return Object.entries(groupBy(this.getAssignedRoomClimates(), ({ circuitId }) => circuitId));
  }

  getSelectedCircuit(deviceId: string): number {
    return this.roomClimates.find(({ id }) => id === deviceId)?.circuitId ?? 0;
  }
  updateRoomClimateCircuit(deviceId: string, circuitId: number): void {
    for (const room of this.roomClimates) if (room.id === deviceId) room.circuitId = circuitId;
  }

  /** No room tells a circuit anything, or none that is still there, or a save would leave out a room. */
  isInvalid(): boolean {
    const hasCircuit = this.getAssignedRoomClimates().some(({ circuitId }) =>
      ecoOverwriteHelpers.getHeatingCircuitCapabilityId(circuitId),
    );
    return this.hasUnreadDevices || !hasCircuit;
  }
}

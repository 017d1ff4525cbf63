import { generalStatic } from '../../src/config/generalStatic.ts';
import { digitsOf } from './chance.ts';

const { SHCQ_STATUS, SHC_URL } = generalStatic;

/** A unit as it stands in a house, registered or not. */
export interface Unit {
  serialNumber: string;
  pin: string;
  /** Where it answers on the local network; classic units don't. */
  host?: string;
  /** The home that it brings along. */
  seed: string;
  /** First asked at this time: it then updates itself for a while. */
  askedSince?: number;
  buttonPressed?: boolean;
}

const updateTime = 20_000;

/** All units there are, the family's own among them: it can be registered again once its owner has left. */
export function makeUnits(familyUnit: string): Map<string, Unit> {
  const units: Unit[] = [
    { serialNumber: familyUnit, pin: 'B3RG5HQ7', host: '192.168.1.20', seed: 'empty', askedSince: 0 },
    { serialNumber: digitsOf('unit of Noah Lind', 20), pin: 'N4K7P2QX', host: '192.168.1.24', seed: 'empty' },
    { serialNumber: '914100012345', pin: 'CLASSIC1', seed: 'emptyClassic' },
  ];
  return new Map(units.map((unit) => [unit.serialNumber, unit]));
}

/** What the unit tells on the local network. */
export function localStatus(unit: Unit, registered: boolean, factor: number) {
  if (registered) return { operationStatus: 'active', serialNumber: unit.serialNumber };
  unit.askedSince ??= Date.now();
  const updating = Date.now() - unit.askedSince < updateTime * factor;
  return {
    operationStatus: updating ? SHCQ_STATUS.UPDATING : SHCQ_STATUS.REGISTERING,
    serialNumber: unit.serialNumber,
    ...(!updating && unit.buttonPressed && { registrationPin: unit.pin }),
  };
}

/** The unit's own hotspot has a host of its own. */
export const isHotspot = (host: string) => SHC_URL.startsWith(`${host}/`);

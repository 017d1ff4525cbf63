import { generalStatic } from '../../src/config/generalStatic.ts';
import { digitsOf } from './chance.ts';

const { SHCQ_STATUS, SHC_TYPE, SHC_URL } = generalStatic;

/** A unit as it stands in a house, registered or not. */
export interface Unit {
  serialNumber: string;
  pin: string;
  kind: string;
  /** The home that it brings along. */
  seed: string;
  /** Its address on the local network; classic units don't answer there. */
  host?: string;
  /** In the network, by cable or by Wi-Fi. */
  isOnline: boolean;
  /** Its set-up over Bluetooth is done. */
  hasJoinedWifi?: boolean;
  /** First asked at this time: it then updates itself for a while. */
  askedSince?: number;
  /** When somebody pressed its button last. */
  pressedAt?: number;
  /** Milliseconds from the registration until it is connected; 0 for one that is so from the start. */
  startTime?: number;
}

const updateTime = 20_000;
const pinTime = 120_000;

/** All units there are, the family's own among them: it can be registered again once its owner has left. */
export function makeUnits(familyUnit: string): Map<string, Unit> {
  const modern = { kind: SHC_TYPE.QUOREL, seed: 'empty', isOnline: true };
  const classic = { kind: SHC_TYPE.CLASSIC, isOnline: true };
  const units: Unit[] = [
    { ...modern, serialNumber: familyUnit, pin: 'B3RG5HQ7', host: '192.168.1.20', askedSince: 0 },
    { ...modern, serialNumber: digitsOf('unit of Noah Lind', 20), pin: 'N4K7P2QX', host: '192.168.1.24' },
    // Still without a network cable.
    {
      ...modern,
      serialNumber: digitsOf('unit in the attic', 20),
      pin: 'D8W3R6TZ',
      host: '192.168.1.25',
      isOnline: false,
    },
    {
      ...classic,
      serialNumber: '914100012345',
      pin: '48205716',
      seed: 'emptyClassic',
      startTime: 20_000,
    },
    { ...classic, serialNumber: '914100006789', pin: '30917254', seed: 'emptyClassic21', startTime: 0 },
  ];
  return new Map(units.map((unit) => [unit.serialNumber, unit]));
}

/** What the unit tells on the local network. */
export function localStatus(unit: Unit, registered: boolean, factor: number) {
  if (registered) return { operationStatus: 'active', serialNumber: unit.serialNumber };
  const now = Date.now();
  unit.askedSince ??= now;
  const updating = now - unit.askedSince < updateTime * factor;
  const isPressed = unit.pressedAt !== undefined && now - unit.pressedAt < pinTime;
  return {
    operationStatus: updating ? SHCQ_STATUS.UPDATING : SHCQ_STATUS.REGISTERING,
    serialNumber: unit.serialNumber,
    ...(!updating && isPressed && { registrationPin: unit.pin }),
  };
}

/** The unit's own hotspot has a host of its own. */
export const isHotspot = (host: string) => SHC_URL.startsWith(`${host}/`);

export function pressButton(unit: Unit): void {
  unit.pressedAt = Date.now();
}

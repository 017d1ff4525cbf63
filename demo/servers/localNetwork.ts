/*
 * Plays the central units as a phone meets them on its own network: it lists their hosts, tells
 * the status of one and names the wireless networks around. Requests to a host pass through one
 * lookup, which refuses those that carry a token or reach no unit.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { isHotspot, localStatus, type Unit } from '../home/units.ts';
import type { World } from '../home/world.ts';
import { Refusal, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const { STATUS_PATH, NETWORKS_PATH } = endpoints.localEndPoint;

const networks = [
  { ssid: 'Lind', security: 'wpa2', signalStrength: 82 },
  { ssid: 'Cafe am Eck', security: 'wpa2', signalStrength: 34 },
];

function unitAt(world: World, { params: { host }, headers }: Request): Unit {
  if (headers.authorization) throw new Refusal('accessNotAllowed', 'A token was sent to a stranger');
  const units = [...world.units.values()].filter((unit) => unit.host);
  // A hotspot address belongs to no particular unit, so the first one with a host answers there.
  const unit = units.find((each) => each.host === host || isHotspot(host));
  if (!unit) throw new Refusal('entityNotFound', `Nobody at ${host} is a central unit`);
  return unit;
}

/** Units on the local network: "/local/{host}/…" stands for "http://{host}/…". */
export const localNetwork = (world: World): Record<string, Handler<Request>> => ({
  /** For the stand-in phone: who answers a search. */
  'GET hosts': () => [...world.units.values()].flatMap(({ host }) => host ?? []),
  [`GET :host/${STATUS_PATH}`]: (request) => {
    const unit = unitAt(world, request);
    return localStatus(unit, world.isRegistered(unit.serialNumber), world.schedule.factor);
  },
  [`GET :host/${NETWORKS_PATH}`]: (request) => {
    // Called for its refusals alone: a token or an unknown host must fail here as it does for the
    // status.
    unitAt(world, request);
    return networks;
  },
});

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

function unitAt(world: World, host: string): Unit {
  const units = [...world.units.values()].filter((unit) => unit.host);
  const unit = units.find((each) => each.host === host || isHotspot(host));
  if (!unit) throw new Refusal('entityNotFound', `Nobody at ${host} is a central unit`);
  return unit;
}

/** Units on the local network: "/local/{host}/…" stands for "http://{host}/…". No token may come here. */
export const localNetwork = (world: World): Record<string, Handler<Request>> => ({
  /** For the stand-in phone: who answers a search. */
  'GET hosts': () => [...world.units.values()].flatMap(({ host }) => host ?? []),
  [`GET :host/${STATUS_PATH}`]: ({ params }) => {
    const unit = unitAt(world, params.host);
    return localStatus(unit, world.isRegistered(unit.serialNumber), world.schedule.factor);
  },
  [`GET :host/${NETWORKS_PATH}`]: ({ params }) => {
    unitAt(world, params.host);
    return networks;
  },
});

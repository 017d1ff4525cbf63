import { endpoints } from '../../src/config/endpoints.ts';
import { isHotspot, localStatus, type Unit } from '../home/units.ts';
import { isWifiPassword, wifiNetworks } from '../home/wifiNetworks.ts';
import type { World } from '../home/world.ts';
import { Refusal, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const { STATUS_PATH, NETWORKS_PATH } = endpoints.localEndPoint;

/** Answers every search, and has nothing to do with the home. */
const printer = '192.168.1.7';

function unitAt(world: World, { params: { host }, headers }: Request): Unit {
  if (headers.authorization) throw new Refusal('accessNotAllowed', 'A token was sent to a stranger');
  // It has error codes of its own, and means something else by them.
  if (host === printer) throw new Refusal('tokenLifeTimeExpired', 'Paper tray 2 is empty');
  const units = [...world.units.values()].filter((unit) => unit.host);
  const unit = units.find((each) => (each.isOnline && each.host === host) || isHotspot(host));
  if (!unit) throw new Refusal('entityNotFound', `Nobody at ${host} is a central unit`);
  return unit;
}

/** The unit joins a Wi-Fi network. One that belongs to a home tells so there. */
function joinWifi(world: World, { params: { serialNumber }, body }: Request): { isJoined: boolean } {
  const unit = world.units.get(serialNumber);
  if (!unit || !isWifiPassword(body.password)) return { isJoined: false };
  unit.isOnline = true;
  unit.hasJoinedWifi = true;
  if (!world.isRegistered(serialNumber)) return { isJoined: true };
  const home = world.homes.get(serialNumber)!;
  home.unitDevice.config.wifiActiveSsid = body.ssid;
  home.configure({ devices: [home.unitDevice] });
  home.report(`/device/${home.unitDevice.id}`, {
    inUseAdapter: 'wifi',
    wifiIpAddress: unit.host,
    wifiSignalStrength: 78,
  });
  return { isJoined: true };
}

/** Units on the local network: "/local/{host}/…" stands for "http://{host}/…". */
export const localNetwork = (world: World): Record<string, Handler<Request>> => ({
  /** For the stand-in phone: who answers a search. */
  'GET hosts': () => {
    const units = [...world.units.values()].filter(({ isOnline }) => isOnline);
    return [printer, ...units.flatMap(({ host }) => host ?? [])];
  },
  /** For the stand-in phone: who offers its set-up over Bluetooth. Units of a home do so always. */
  'GET hotspots': () => {
    const units = [...world.units.values()].filter(({ host }) => host);
    const isAtHome = ({ serialNumber }: Unit) => world.isRegistered(serialNumber);
    const isWaiting = (unit: Unit) => !isAtHome(unit) && !unit.hasJoinedWifi;
    return [...units.filter(isWaiting), ...units.filter(isAtHome)].map(({ serialNumber }) => serialNumber);
  },
  'POST hotspots/:serialNumber': (request) => joinWifi(world, request),
  [`GET :host/${STATUS_PATH}`]: (request) => {
    const unit = unitAt(world, request);
    return localStatus(unit, world.isRegistered(unit.serialNumber), world.schedule.factor);
  },
  [`GET :host/${NETWORKS_PATH}`]: (request) => {
    unitAt(world, request);
    return wifiNetworks.map(({ name, security, signal }) => ({
      ssid: new TextDecoder().decode(new Uint8Array(name)).replaceAll('\0', ''),
      security,
      signalStrength: signal,
    }));
  },
});

import type { Product } from '../src/records/records.ts';
import { findIn, type Home } from './home/home.ts';
import type { Disturbance, HomeEvent } from './home/homeEvents.ts';
import { addMessage } from './home/messages.ts';
import { disturbNextSnapshot, type SnapshotFault } from './home/pictures.ts';
import { makeHome } from './home/seeds.ts';
import { pressButton } from './home/units.ts';
import type { World } from './home/world.ts';
import type { PluginFaults } from './plugins/bundles.ts';
import { Refusal } from './server/answers.ts';
import type { EventStream } from './server/eventStream.ts';
import type { Faults } from './server/faults.ts';
import type { LogEntry, RequestLog } from './server/requestLog.ts';
import type { Schedule } from './server/schedule.ts';

interface Parts {
  world: World;
  stream: EventStream;
  faults: Faults;
  log: RequestLog;
  schedule: Schedule;
}

/** What tests do to the outside world. Each is a method here and a POST to "/demo/{name}". */
export function makeSwitches({ world, stream, faults, log, schedule }: Parts) {
  const home = (): Home => world.mainHome;
  return {
    /** A fresh home; who is signed in stays so. */
    reset(seed = 'lived'): void {
      // First: the fresh home has plans of its own.
      schedule.clear();
      world.fill(seed);
      faults.clear();
      Object.assign(stream, { refuse: false, stall: false, silent: false, slowClose: 0 });
      Object.assign(world.tokens, { lifetime: 3600, refuseRefresh: false });
      world.plugins.reset();
      schedule.factor = 1;
      stream.drop(1001);
      log.entries = [];
    },

    requests: (): LogEntry[] => log.entries,

    /** What the app sent to the support. */
    logs: (): unknown[] => world.uploadedLogs,

    /** The e-mails that somebody asked for. */
    mails: () => world.mails,

    fail: faults.fail.bind(faults),
    delay: faults.delay.bind(faults),
    hold: faults.hold.bind(faults),
    release: faults.release.bind(faults),
    silence: faults.silence.bind(faults),
    loseAnswer: faults.loseAnswer.bind(faults),

    tokens({ lifetime, expireNow, refuseRefresh }: TokenFaults): void {
      if (lifetime !== undefined) world.tokens.lifetime = lifetime;
      if (refuseRefresh !== undefined) world.tokens.refuseRefresh = refuseRefresh;
      if (expireNow) world.tokens.expireNow();
    },

    stream({ refuse, stall, drop, noHeartbeat, slowClose }: StreamFaults): void {
      if (refuse !== undefined) stream.refuse = refuse;
      if (stall !== undefined) stream.stall = stall;
      if (noHeartbeat !== undefined) stream.silent = noHeartbeat;
      if (slowClose !== undefined) stream.slowClose = slowClose;
      if (drop) stream.drop();
    },

    numbers: (disturbance: Disturbance): void => home().events.disturb(disturbance),

    /** Exactly as given, malformed or not, to everybody. */
    emit: (event: unknown): void => stream.send(() => true, event),

    /** Like any event of the home: with its time and number. */
    announce: (event: HomeEvent): void => home().send(event),

    confirm(confirming: boolean): void {
      home().events.confirming = confirming;
    },

    refuse(refusal: Home['refusal']): void {
      home().refusal = refusal;
    },

    unit({ connected, announce = true, answering, account }: UnitFaults): void {
      const chosen = account ? world.homeOf(account) : home();
      if (!chosen) throw new Refusal('userHasNoShc', `${account} has no central unit`);
      if (answering !== undefined) chosen.answering = answering;
      if (connected !== undefined) chosen.setConnected(connected, announce);
    },

    /** The network cable of the home's unit goes in or out. Its Wi-Fi stays set up. */
    cable(isIn: boolean): void {
      home().report(`/device/${home().unitDevice.id}`, {
        inUseAdapter: isIn ? 'eth' : 'wifi',
        ethIpAddress: isIn ? '192.168.1.21' : '',
      });
    },

    /** The account has left a unit of that home, and the home can be taken over by the next one. */
    configuration(accountName: string, seed = 'lived'): void {
      findIn(world.accounts, accountName, 'account').storedHome = makeHome(seed, 'former unit', schedule);
    },

    /** Somebody at home does it by hand. The device is named by its name or id. */
    operate(device: string, states: Record<string, unknown>): void {
      home().operate(device, states);
    },

    /** Stored and announced, such as an alarm: { type: 'SmokeDetected', device: 'Smoke detector' }. */
    message: (given: Parameters<typeof addMessage>[1]) => addMessage(home(), given),

    /** Somebody presses a button, counted from 0. */
    press(device: string, index: number): void {
      home().press(device, index);
    },

    discover(devices?: Home['undiscovered']): void {
      const { undiscovered } = home();
      if (devices) undiscovered.splice(0, Infinity, ...devices);
    },

    discoveryFails(code: string): void {
      home().discoveryFailure = code;
    },

    snapshot: (fault: SnapshotFault) => void disturbNextSnapshot(home(), fault),

    /** A new version of a product, or any of its other fields. */
    product(type: string, change: Partial<Product> = { state: { updateAvailable: 'True' } }): void {
      const { products } = home();
      const product = findIn(products, type, 'product');
      products.set(type, { ...product, ...change, state: { ...product.state, ...change.state } });
    },

    plugins: (faults: PluginFaults): void => world.plugins.setFaults(faults),

    terms(accountName: string, open = true): void {
      const account = world.accounts.get(accountName);
      if (account?.user.data) account.user.data.latestTaCAccepted = !open;
    },

    /** The button on the units that wait on the local network; they show their PIN then. */
    pressUnitButton(): void {
      for (const unit of world.units.values()) pressButton(unit);
    },

    /** The home looks at its clock and its sensors, as it does every 20 seconds. */
    drift(): void {
      world.drift();
    },

    /** 0: everything at once. */
    time(factor: number): void {
      schedule.factor = factor;
    },
  };
}

interface TokenFaults {
  /** Seconds. */
  lifetime?: number;
  expireNow?: boolean;
  refuseRefresh?: boolean;
}
interface StreamFaults {
  refuse?: boolean;
  stall?: boolean;
  drop?: boolean;
  noHeartbeat?: boolean;
  slowClose?: number;
}
interface UnitFaults {
  connected?: boolean;
  announce?: boolean;
  answering?: boolean;
  /** Whose unit, if not that of the family. */
  account?: string;
}

export type Switches = ReturnType<typeof makeSwitches>;

import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { makeServers } from './api/servers.ts';
import { World } from './home/world.ts';
import { Refusal, send, sendRefusal } from './server/answers.ts';
import { serveApp } from './server/appPages.ts';
import { EventStream } from './server/eventStream.ts';
import { Faults } from './server/faults.ts';
import { addressOf, originOf, readBody } from './server/incomingRequest.ts';
import { RequestLog } from './server/requestLog.ts';
import { Schedule } from './server/schedule.ts';
import { makeSwitches, type Switches } from './switches.ts';

export interface DemoOptions {
  /** 0 takes any free port. */
  port?: number;
  host?: string;
  seed?: string;
  /** The app's pages come from the build in place of the sources. */
  built?: boolean;
  /** The app asks for name and password itself. */
  local?: boolean;
  /** False: nothing changes by itself. */
  drift?: boolean;
}

export interface DemoHome extends Switches {
  origin: string;
  stop(): Promise<void>;
}

/** The app may come from another server than its back end. */
const forOtherOrigins = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE',
  'Access-Control-Allow-Headers': 'Authorization, Content-Type',
  'Access-Control-Expose-Headers': 'Retry-After',
};

/** Starts the whole outside world of the app: one process, one port. */
export async function startDemoHome(options: DemoOptions = {}): Promise<DemoHome> {
  const {
    port = 0,
    host = '127.0.0.1',
    seed = 'lived',
    built = false,
    local = false,
    drift = true,
  } = options;
  // Idle connections stay: one that ended just as a request came down it would fail that request.
  const server = createServer({ keepAliveTimeout: 0 });
  const ownTasks = new Schedule();
  const schedule = new Schedule();
  // In the evening lamps go on and windows are closed: a home that stands still is the same at any time.
  if (!drift) schedule.beginsAt = Date.parse('2026-12-16T10:00Z');
  const log = new RequestLog();
  const faults = new Faults();
  const world: World = new World(schedule, (isFor, frame) => stream.send(isFor, frame));
  const stream: EventStream = new EventStream(server, ownTasks, {
    authorise: (token) => world.tokens.check(token),
    note: (entry) => log.add(entry),
  });
  const switches = makeSwitches({ world, stream, faults, log, schedule });
  const answerOf = makeServers(world, switches);
  world.fill(seed);
  world.signsInLocally = local;
  if (drift) ownTasks.every(20_000, () => world.drift());

  const app = serveApp(server, built, host);

  async function serve(incoming: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = addressOf(incoming);
    const { method = 'GET', headers } = incoming;
    const path = url.pathname;
    const answer = answerOf(method, path);
    if (!answer) {
      app.serve(incoming, response);
      return;
    }
    for (const [name, value] of Object.entries(forOtherOrigins)) response.setHeader(name, value);
    if (method === 'OPTIONS') {
      send(response, undefined);
      return;
    }
    try {
      const body = await readBody(incoming);
      if (!path.startsWith('/demo/')) {
        log.add({ method, path, query: url.search, headers, body });
        if (await faults.meet(method, path, response)) return;
      }
      const origin = originOf(incoming);
      send(response, await answer({ method, path, origin, query: url.searchParams, headers, body }));
    } catch (error) {
      if (error instanceof Refusal) sendRefusal(response, error);
      else {
        console.error(`${method} ${path}`, error);
        sendRefusal(response, new Refusal('unknownError', 'The demo home stumbled'));
      }
    }
  }

  server.on('request', (incoming, response) => void serve(incoming, response));
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, resolve);
  });

  const { address, port: givenPort } = server.address() as AddressInfo;
  const isAnywhere = ['127.0.0.1', '0.0.0.0', '::', '::1'].includes(address);
  return {
    ...switches,
    origin: `http://${isAnywhere ? 'localhost' : host}:${givenPort}`,
    async stop() {
      ownTasks.clear();
      schedule.clear();
      faults.clear();
      stream.drop();
      await app.close();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}

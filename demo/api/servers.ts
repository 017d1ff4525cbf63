/*
 * Puts all routes of the back end together and finds the function that answers a method and path.
 * Finding and answering are two steps: the lookup only returns a function, and the user is
 * determined, and refusals are thrown, when that function is called with the request. The lookup
 * tries the demo switches first, then the open routes, then those for signed-in users, and the
 * first match wins.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { type World, withUser } from '../home/world.ts';
import { accountPages } from '../pages/accountPages.ts';
import { eventsPage } from '../pages/eventsPage.ts';
import { plainPages } from '../pages/plainPages.ts';
import { unitPage } from '../pages/unitPage.ts';
import { Refusal, type Request } from '../server/answers.ts';
import { Routes } from '../server/routes.ts';
import type { Switches } from '../switches.ts';
import { accountApi } from './accountApi.ts';
import { activityApi } from './activityApi.ts';
import { tokenRoutes } from './authorisation.ts';
import { dataAccountApi } from './dataAccountApi.ts';
import { homeApi } from './homeApi.ts';
import { householdApi } from './householdApi.ts';
import { localNetwork } from './localNetwork.ts';
import { map } from './map.ts';
import { messageApi } from './messageApi.ts';
import { meterApi } from './meterApi.ts';
import { personalApi } from './personalApi.ts';
import { pictureApi } from './pictureApi.ts';
import { productApi } from './productApi.ts';
import { resources } from './resources.ts';
import { scripts } from './scripts.ts';

/**
 * Takes a request without params, since these come from the route that was found and are added
 * just before its handler runs.
 */
type AnswerTo = (request: Omit<Request, 'params'>) => unknown;

const { serviceApiEndPoint, serviceDataEndPoint, accountManagementEndPoint } = endpoints;

/** Addresses that are the back end's, whatever follows. */
const ownPaths = /^\/(api|account|data|auth|resources|local|map|oauth|pages)\//;

/** Gives the answering function for a path of the back end; nothing for one of the app's own files. */
export function makeServers(
  world: World,
  switches: Switches,
): (method: string, path: string) => AnswerTo | undefined {
  const { files, signed } = resources(world);
  const signedIn = [
    new Routes(serviceApiEndPoint.API_URL, {
      ...homeApi,
      ...householdApi,
      ...messageApi,
      ...productApi,
      ...personalApi,
    }),
    new Routes(accountManagementEndPoint.ACCOUNT_URL, accountApi),
    new Routes(serviceDataEndPoint.DATA_API_URL, {
      ...activityApi,
      ...meterApi,
      ...pictureApi,
      ...dataAccountApi,
    }),
    new Routes('/resources/', signed),
  ];
  // Searched before the signed-in routes, so a path that fits both is answered without a user.
  // That matters for "/resources/", which occurs in both lists.
  const open = [
    new Routes('/auth/', tokenRoutes(world)),
    new Routes('/local/', localNetwork(world)),
    new Routes('/map/', map),
    new Routes('/resources/', files),
    new Routes('/', {
      ...accountPages(world),
      ...unitPage(world),
      ...eventsPage(world, switches),
      ...plainPages,
      ...scripts(world),
    }),
  ];

  const turnSwitch: AnswerTo = ({ path, body }) => {
    const name = path.slice('/demo/'.length);
    // Only the switches' own properties count, so inherited names such as "toString" are refused.
    if (!Object.hasOwn(switches, name)) {
      throw new Refusal('unsupportedRequest', `There is no switch ${path}`);
    }
    const turn = switches[name as keyof Switches] as (...values: any[]) => unknown;
    // A list in the body becomes the arguments: [1, 2] calls turn(1, 2). Another value is the
    // single argument, and no body means none; to pass one list, wrap it in a second. A switch
    // that returns nothing is answered with an empty object.
    return turn(...(Array.isArray(body) ? body : body === undefined ? [] : [body])) ?? {};
  };

  return (method, path) => {
    if (method === 'POST' && path.startsWith('/demo/')) return turnSwitch;
    for (const routes of open) {
      const found = routes.find(method, path);
      if (found) return (request) => found.handler({ ...request, params: found.params });
    }
    for (const routes of signedIn) {
      const found = routes.find(method, path);
      // withUser gets the request with its params already in place and makes of it what the
      // signed-in handlers expect.
      if (found) return (request) => found.handler(withUser(world, { ...request, params: found.params }));
    }
    // "/data/x" without a route is refused below, while "/index.html" yields undefined. The slash
    // after the name is needed, so "/data" alone does not count as the back end's.
    if (!ownPaths.test(path)) return undefined;
    return () => {
      throw new Refusal('unsupportedRequest', `There is nothing at ${method} ${path}`);
    };
  };
}

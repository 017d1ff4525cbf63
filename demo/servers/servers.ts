/*
 * Finds the function that answers a request: first among the switches, then among the open routes,
 * then among those whose request passes through withUser. The lookup needs only method and path.
 * The request itself comes later, and the params found in the path are added to a copy of it.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { type World, withUser } from '../home/world.ts';
import { Refusal, type Request } from '../server/answers.ts';
import { Routes } from '../server/routes.ts';
import type { Switches } from '../switches.ts';
import { accountApi } from './accountApi.ts';
import { tokenRoutes } from './authorisation.ts';
import { homeApi } from './homeApi.ts';
import { openPages } from './openPages.ts';

type AnswerTo = (request: Request) => unknown;

const { serviceApiEndPoint, accountManagementEndPoint } = endpoints;

/** Gives the answering function for a path of the back end; nothing for one of the app's own files. */
export function makeServers(
  world: World,
  switches: Switches,
): (method: string, path: string) => AnswerTo | undefined {
  const signedIn = [
    new Routes(serviceApiEndPoint.API_URL, homeApi),
    new Routes(accountManagementEndPoint.ACCOUNT_URL, accountApi),
  ];
  const open = [new Routes('/auth/', tokenRoutes(world)), new Routes('/', openPages(world))];

  const turnSwitch: AnswerTo = ({ path, body }) => {
    const name = path.slice('/demo/'.length);
    // Only own properties count, so an inherited name such as "toString" is refused like an
    // unknown one.
    if (!Object.hasOwn(switches, name)) throw new Refusal('unsupportedRequest', `There is no switch ${path}`);
    const turn = switches[name as keyof Switches] as (...values: any[]) => unknown;
    // An array is spread over the parameters, another body is the single argument, and no body
    // means no argument. A switch that returns nothing is answered with an empty object.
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
      if (found) {
        return (request) => found.handler(withUser(world, { ...request, params: found.params }));
      }
    }
    // A path outside these prefixes, such as "/gallery.html", gives undefined and is left to the
    // caller; one inside them gets an error as its answer.
    if (!/^\/(api|account|data|auth|resources|local|map|oauth|pages)\//.test(path)) return undefined;
    return () => {
      throw new Refusal('unsupportedRequest', `There is nothing at ${method} ${path}`);
    };
  };
}

/*
 * Serves what the app loads before it has a token: its settings as a script, the page it returns
 * to, and a sign-in that asks nothing and redirects at once with a code.
 */
import type { World } from '../home/world.ts';
import { Answer, page, redirect, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { appSettings } from './settings.ts';

const script = (code: string) => new Answer(code, 'text/javascript');

export const openPages = (world: World): Record<string, Handler<Request>> => ({
  'GET settings.js': ({ origin }) =>
    script(`window.appSettings = ${JSON.stringify(appSettings(origin, ''))};`),
  'GET oauth/return': () => page(''),
  'GET auth/AUTH/authorize': ({ query }) => {
    const code = world.tokens.makeCode(query.get('account') ?? 'anna.berg');
    const address = new URL(query.get('redirect_uri') ?? '/');
    // Setting it as a parameter encodes the code's special characters and keeps the address's
    // other parameters.
    address.searchParams.set('code', code);
    address.searchParams.set('state', query.get('state') ?? '');
    return redirect(address.href);
  },
});

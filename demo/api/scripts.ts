/*
 * Answers with two pieces of JavaScript: the app's settings, written as an assignment to
 * window.appSettings, and the bundled phone script.
 */
import { resolve } from 'node:path';
import type { World } from '../home/world.ts';
import { Answer, type Request } from '../server/answers.ts';
import { bundleScript } from '../server/bundle.ts';
import type { Handler } from '../server/routes.ts';
import { appSettings } from './settings.ts';

const phone = { entry: resolve(import.meta.dirname, '../phone/phone.ts'), name: 'demoPhoneScript' };

const script = (code: string) => new Answer(code, 'text/javascript');

/** The two scripts that the index page loads before the app. */
export const scripts = (world: World): Record<string, Handler<Request>> => ({
  'GET settings.js': ({ origin }) => {
    // Built for each request, because the server addresses in it follow the origin that the
    // request came to.
    const settings = appSettings(origin, world.plugins.publicKey, world.signsInLocally);
    return script(`window.appSettings = ${JSON.stringify(settings)};`);
  },
  'GET phone.js': async () => script(await bundleScript(phone)),
});

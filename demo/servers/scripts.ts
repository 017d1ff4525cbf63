/*
 * Answers with two pieces of JavaScript, both worked out on request. The settings depend on the
 * origin the request came to, while the phone script is kept in a module variable and bundled
 * again when a newer file turns up.
 */
import { existsSync, readdirSync, statSync } from 'node:fs';
import { resolve } from 'node:path';
import type { World } from '../home/world.ts';
import { Answer, type Request } from '../server/answers.ts';
import { bundleScript } from '../server/bundle.ts';
import type { Handler } from '../server/routes.ts';
import { appSettings } from './settings.ts';

const phone = resolve(import.meta.dirname, '../phone');

const script = (code: string) => new Answer(code, 'text/javascript');

let bundled: { changed: number; code: Promise<string> } | undefined;

/** The stand-in for the phone, bundled anew after a change of its sources. */
function phoneScript(): Promise<string> {
  // The newest time stands for the whole folder: with files changed at 100 and 250 it is 250, and
  // saving either one raises it.
  const changed = Math.max(...readdirSync(phone).map((file) => statSync(resolve(phone, file)).mtimeMs));
  if (bundled?.changed !== changed) {
    // The promise is kept, not its result, so requests that arrive during the bundling share one
    // run.
    bundled = { changed, code: bundleScript({ entry: resolve(phone, 'phone.ts'), name: 'demoPhoneScript' }) };
  }
  return bundled.code;
}

/** The two scripts that the index page loads before the app. */
export const scripts = (world: World): Record<string, Handler<Request>> => ({
  'GET settings.js': ({ origin }) => {
    const settings = appSettings(origin, world.plugins.publicKey, world.signsInLocally);
    return script(`window.appSettings = ${JSON.stringify(settings)};`);
  },
  'GET phone.js': async () => script(existsSync(resolve(phone, 'phone.ts')) ? await phoneScript() : ''),
});

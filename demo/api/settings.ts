import { paths } from '../../src/config/paths.ts';
import type { AppSettings } from '../../src/config/staticConfig.ts';

export const clientId = 'demo-app';
/** A public client: there is no secret to keep. */
export const encodedClient = Buffer.from(`${clientId}:`).toString('base64');
export const tenant = 'demo';

/** Server roots and client, as the app gets them at run time. */
export function appSettings(origin: string, pluginPublicKey: string, local = false): AppSettings {
  return {
    // Those of an app on the back end's own origin: so it may also stand elsewhere.
    paths: JSON.parse(JSON.stringify(paths).replaceAll('http://localhost', origin)),
    constants: { clientId, encodedClient, tenant, pluginPublicKey, local },
  };
}

import type { AppSettings } from '../../src/config/staticConfig.ts';

export const clientId = 'demo-app';
/** A public client: there is no secret to keep. */
export const encodedClient = Buffer.from(`${clientId}:`).toString('base64');
export const tenant = 'demo';

/** Server roots and client, as the app gets them at run time. */
export function appSettings(origin: string, pluginPublicKey: string, local = false): AppSettings {
  return {
    paths: {
      apiServerIp: origin,
      dataServerIp: origin,
      authServerIp: `${origin}/auth`,
      resourcesServerIp: `${origin}/resources`,
      redirectURL: `${origin}/oauth/return`,
    },
    constants: { clientId, encodedClient, tenant, pluginPublicKey, local },
  };
}

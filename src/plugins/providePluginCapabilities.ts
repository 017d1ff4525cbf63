/*
 * Offers plug-ins the platform adapter's system capability and the app's home capability, under
 * the names "system" and "home".
 */
import { homeCapability } from '../settings/presence.ts';
import { platformAdapter } from '../shell/bridge/platformAdapter.ts';
import { provideCapability } from './pluginCoreApi.ts';

export function providePluginCapabilities(): void {
  provideCapability('system', platformAdapter.capabilities.system);
  provideCapability('home', homeCapability);
}

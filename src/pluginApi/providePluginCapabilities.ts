/*
 * Registers two capability objects under the names by which plug-ins look them up, system and
 * home.
 */
import { homeCapability } from '../household/homeCapability.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { provideCapability } from './pluginRegistry.ts';

export function providePluginCapabilities(): void {
  provideCapability('system', platformAdapter.capabilities.system);
  provideCapability('home', homeCapability);
}

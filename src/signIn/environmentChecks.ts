import { getStore, hasStore } from '../data/stores/storeRegistry.ts';
import { ChartTheme } from '../styles/chartTheme.ts';
import { platformAdapter } from './platformAdapter.ts';

export function isLandscapeMode(): boolean {
  const type = globalThis.screen?.orientation?.type;
  // Old web views know the angle only.
  return type ? type.startsWith('landscape') : Math.abs(Number(globalThis.orientation)) === 90;
}

export const isLargeScreen = (): boolean => globalThis.innerWidth > ChartTheme.css_breakpoint_pc;

export const isAppInForeground = (): boolean =>
  hasStore('application') && !getStore('application').state.inBackground;

/** False in a build for browsers. Its platform adapter is still to come; what the app does differently there stays. */
export const isMobile = (): boolean => platformAdapter.isApp && platformAdapter.name !== 'Other';
export const isAndroid = (): boolean => platformAdapter.name === 'Android';
export const isIOS = (): boolean => platformAdapter.name === 'iOS';

import { staticConfig } from '../../config/staticConfig.ts';

const { SIGNAL_STRENGTH } = staticConfig.generalStatic.BLUETOOTH;

/** The icon of a signal level. */
export const getSignalStrength = (level?: number): string =>
  SIGNAL_STRENGTH[Math.min(level || 0, SIGNAL_STRENGTH.length - 1)]!;

/*
 * Turns a signal strength in percent into a level and that level into the tag of a text, by a
 * reverse lookup in the configured levels.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';

const { WifiSignalStrength } = staticConfig.generalStatic;

/** From percent, as the unit tells it, to levels 0 to 4. */
export const signalLevelOf = (percent = 0): number => Math.floor(percent / 25);

export function getSignalStrengthTag(level: number): TextTag {
  const word = (['Poor', 'Good', 'Low', 'Excellent'] as const).find(
    (name) => WifiSignalStrength[name] === level,
  );
  // A level that matches no configured name is shown as the weakest.
  return `WifiSignalStrength.${word ?? 'Poor'}`;
}

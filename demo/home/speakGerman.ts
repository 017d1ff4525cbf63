import { generalStatic } from '../../src/config/generalStatic.ts';
import { germanTexts } from '../data/germanTexts.ts';
import type { Home } from './home.ts';

const { DescriptionTag } = generalStatic;

const translate = (texts: Record<string, any> | undefined, key: string): void => {
  const german = germanTexts[texts?.[key]];
  if (german) texts![key] = german;
};

/** Gives everything that the family has named its German name. Nobody hears of it: it happens before anybody looks. */
export function speakGerman(home: Home): void {
  for (const { config } of [...home.locations.values(), ...home.devices.values()]) translate(config, 'name');
  for (const rule of home.interactions.values()) {
    translate(rule, 'name');
    translate(rule.tags, DescriptionTag);
    for (const { params } of rule.rules.flatMap(({ actions }) => actions ?? [])) {
      translate(params?.notificationBody, 'value');
    }
  }
}

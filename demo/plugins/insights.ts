import { type Words, wording } from './parts/wording.ts';

/** Each indication of the result has its own words. */
function insight(
  InsightId: string,
  title: Words[string],
  explanation: Words[string],
  results: Words[string][],
) {
  return {
    localization: wording({
      Title: title,
      Explanation: explanation,
      ...Object.fromEntries(results.map((text, index) => [`Result${index + 1}`, text])),
    }),
    InsightId,
    Title: 'Title',
    SelectOnParameter: results.map((_, index) => ({
      Name: 'Indication',
      Value: String(index + 1),
      Description: `Result${index + 1}`,
    })),
    Info: { Explanation: 'Explanation', Properties: [] },
  };
}

export const standby = insight(
  'StandbyUse',
  ['What runs at night', 'Was nachts läuft'],
  [
    'Compares your use between 2 and 4 a.m. with other homes.',
    'Vergleicht den Verbrauch zwischen 2 und 4 Uhr.',
  ],
  [
    ['Your home sleeps well: {watts} W at night.', 'Ihr Zuhause schläft gut: nachts {watts} W.'],
    ['{watts} W run through the night. Look for old chargers.', 'Nachts laufen {watts} W durch.'],
  ],
);

export const solarUse = insight(
  'SolarUse',
  ['Your own electricity', 'Ihr eigener Strom'],
  ['How much of your solar power you use yourself.', 'Wie viel Solarstrom Sie selbst verbrauchen.'],
  [
    ['You used {percent} % of it yourself.', 'Sie haben {percent} % selbst verbraucht.'],
    ['Only {percent} % stayed in the house.', 'Nur {percent} % blieben im Haus.'],
  ],
);

/*
 * Turns short descriptions of insights into the records that a plug-in exports. `insight` moves
 * all texts into the localization under numbered tags and leaves only these tags in the record;
 * `standby` and `solarUse` supply the content. The number of a finding is its place in the list,
 * counted from 1, so reordering `findings` changes which text a given result shows.
 */
import type { InsightParameter, InsightRecord } from '../../src/records/insightRecord.ts';
import type { Exported } from '../../src/records/pluginRecord.ts';
import { type Words, wording } from './parts/wording.ts';

interface Finding {
  /** Fills "{IndicationName}" in the title. */
  name: Words[string];
  /** The text of its card. */
  text: Words[string];
}

interface Insight {
  id: string;
  /**
   * May contain "{IndicationName}", as `standby` does; a title without it reads the same for every
   * finding.
   */
  title: Words[string];
  explanation: Words[string];
  /**
   * One picture for the whole insight: each finding gets the same.
   */
  image: string;
  /** The result tells by a number which of them holds. */
  findings: Finding[];
  properties?: { name: Words[string]; text: Words[string] }[];
}

function insight({
  id,
  title,
  explanation,
  image,
  findings,
  properties = [],
}: Insight): Exported<InsightRecord> {
  // Counts from 1: "Result" with two texts gives `Result1` and `Result2`. The record below builds
  // its tags with the same `index + 1`, and the two have to stay in step. An empty list adds no
  // words.
  const numbered = (prefix: string, texts: Words[string][]): Words =>
    Object.fromEntries(texts.map((text, index) => [`${prefix}${index + 1}`, text]));
  return {
    localization: wording(
      { Title: title, Explanation: explanation },
      numbered(
        'Indication',
        findings.map(({ name }) => name),
      ),
      numbered(
        'Result',
        findings.map(({ text }) => text),
      ),
      numbered(
        'PropertyName',
        properties.map(({ name }) => name),
      ),
      numbered(
        'Property',
        properties.map(({ text }) => text),
      ),
    ),
    InsightId: id,
    Title: 'Title',
    SelectOnParameter: findings.map((_, index): InsightParameter => ({
      Name: `Indication${index + 1}`,
      Value: String(index + 1),
      Description: `Result${index + 1}`,
      Image: image,
    })),
    Info: {
      Explanation: 'Explanation',
      Properties: properties.map((_, index) => ({
        DisplayName: `PropertyName${index + 1}`,
        PropertyName: `Property${index + 1}`,
      })),
    },
  };
}

/**
 * A result with the value "2" selects `Indication2` and `Result2`: the title becomes "At night:
 * something runs", and the card advises looking for old chargers. The other names in braces, such
 * as `AveragePower`, have no text here and need their values from elsewhere.
 */
export const standby = () =>
  insight({
    id: 'StandbyUse',
    title: ['At night: {IndicationName}', 'Nachts: {IndicationName}'],
    explanation: [
      'Compares your use between 2 and 4 a.m. with that of other homes.',
      'Vergleicht Ihren Verbrauch zwischen 2 und 4 Uhr mit dem anderer Haushalte.',
    ],
    image: 'insight-night.svg',
    findings: [
      {
        name: ['all is quiet', 'alles ruhig'],
        text: ['Only {AveragePower} watts run through the night.', 'Nachts laufen nur {AveragePower} Watt.'],
      },
      {
        name: ['something runs', 'etwas läuft'],
        text: [
          '{AveragePower} watts run through the night. Look for old chargers.',
          'Nachts laufen {AveragePower} Watt. Suchen Sie nach alten Ladegeräten.',
        ],
      },
    ],
    properties: [
      {
        name: ['What it costs', 'Was es kostet'],
        text: ['{YearlyCost} € a year at your tariff.', '{YearlyCost} € im Jahr bei Ihrem Tarif.'],
      },
      {
        name: ['Measured', 'Gemessen'],
        text: ['In the nights until {MeasuredUntil(date)}.', 'In den Nächten bis {MeasuredUntil(date)}.'],
      },
    ],
  });

/**
 * "1" stands for well used and "2" for given away. Both texts contain `OwnPercent`, so it is
 * needed whichever of them holds.
 */
export const solarUse = () =>
  insight({
    id: 'SolarUse',
    title: ['Your own electricity', 'Ihr eigener Strom'],
    explanation: [
      'What you use yourself you need not buy. Let the washing machine run at noon.',
      'Was Sie selbst verbrauchen, müssen Sie nicht kaufen. Lassen Sie die Waschmaschine mittags laufen.',
    ],
    image: 'insight-sun.svg',
    findings: [
      {
        name: ['well used', 'gut genutzt'],
        text: ['You used {OwnPercent} % of it yourself.', 'Sie haben {OwnPercent} % selbst verbraucht.'],
      },
      {
        name: ['given away', 'verschenkt'],
        text: ['Only {OwnPercent} % stayed in the house.', 'Nur {OwnPercent} % blieben im Haus.'],
      },
    ],
    properties: [
      {
        name: ['Last month', 'Im letzten Monat'],
        text: ['{OwnEnergy} kWh from your roof.', '{OwnEnergy} kWh von Ihrem Dach.'],
      },
    ],
  });

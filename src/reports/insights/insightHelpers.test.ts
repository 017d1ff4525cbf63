/*
 * Checks how insight texts are filled and escaped, how units are marked, and how titles, pictures
 * and results are found, with attention to missing values. The tests run in German with a fixed
 * UTC offset, and the shared `plugins` entry serves those on titles and on missing findings.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { InsightRecord } from '../../records/insightRecord.ts';
import { languageService } from '../../text/languageService.ts';
import {
  findResults,
  formatAsMarkup,
  formatUnits,
  getInsightTitle,
  getParameterByIndication,
  getPicture,
} from './insightHelpers.ts';

// Vitest lifts this call above the imports, so the modules under test already load the mock.
vi.mock('../../data/storage/localDatabase.ts');
beforeEach(() => {
  languageService.setLanguage('de');
  // The offset is in minutes: 23:30 UTC on 9 March becomes 00:30 on 10 March, the day that the
  // date case below expects.
  entityCache.utcOffset.set(60);
});

test.each([
  ['{AveragePower} Watt', { AveragePower: 148.4 }, '<span>148</span> Watt'],
  ['{Cost} €', { Cost: 1.5 }, '<span>1,50</span> €'],
  ['{Name}da', { Name: 'Heizung & <b>Wasser</b>' }, 'Heizung &amp; &lt;b&gt;Wasser&lt;/b&gt; da'],
  ['{Cost}€ {Gone}', { Cost: 0 }, '0 € 0 '],
  ['bis {Until(date)}', { Until: '2025-03-09T23:30:00Z' }, 'bis 10.03.2025'],
  ['bis {Until(date)}', {}, 'bis '],
  ['{with_line} {1}', { with_line: 1 }, '{with_line} {1}'],
  [undefined, {}, ''],
])('"%s" is filled with %o', (template, values, text) => {
  expect(formatAsMarkup('de', template, values)).toBe(text);
});

test('units are marked as words of their own', () => {
  // "kWh," stays unmarked because of its comma, whereas "KWH." matches in spite of its capitals
  // and full stop.
  expect(formatUnits('12 kWh, 3 KWH. und 4 %')).toBe('12 kWh, 3 <span>KWH.</span> und 4 <span>%</span>');
});

/**
 * The order counts: `Other` comes first and so serves as the default. The entry with the value 3
 * has no name, so indication 3 finds no parameter and leaves the title unfilled.
 */
const plugins = [
  {
    InsightId: 'Use',
    Title: 'Title',
    SelectOnParameter: [{ Name: 'Other' }, { Name: 'Indication2', Value: '2' }, { Value: '3' }],
    localization: { de: { Title: 'Nachts: {IndicationName}', Indication2: 'A & B', Other: 'ruhig' } },
  },
] as Partial<InsightRecord>[] as InsightRecord[];

test.each([
  [undefined, 'Nachts: ruhig '],
  [0, 'Nachts: ruhig '],
  [2, 'Nachts: A &amp; B '],
  [3, 'Nachts: {IndicationName}'],
])('the indication %s chooses the title "%s"', (indication, title) => {
  expect(getInsightTitle(plugins, 'de', 'Use', indication, plugins[0]!.localization)).toBe(title);
});

test('a card finds its words in the information of its plug-in, and its picture by its address, too', () => {
  const Info = { SelectOnParameter: [{ Image: 'sun.svg' }] };
  const plugin = { id: 'Sun', version: '1', InsightId: 'Sun', Info } as unknown as InsightRecord;
  const { Image } = getParameterByIndication([plugin], 'Sun')!;
  const named = [Image, '/images/sun.svg', 'https://maker.example/sun.svg'];
  expect(named.map((name) => getPicture(plugin, { Image: name }))).toEqual([
    expect.stringMatching(/\/Sun\/1\/.*sun\.svg$/),
    ...named.slice(1),
  ]);
});

test('what is not there is nothing', () => {
  expect(getParameterByIndication(plugins, 'Gone', 1)).toBeUndefined();
  const subscriptions = [{ id: '1', insight: 'Use' }];
  expect(findResults(subscriptions, [[null, { indication: 2 }]], 'Use', 1)).toEqual({ indication: 2 });
  // A null result comes out as undefined, just like an unknown insight.
  expect(findResults(subscriptions, [[null]], 'Use', 0)).toBeUndefined();
  expect(findResults(subscriptions, [[null]], 'Gone', 0)).toBeUndefined();
});

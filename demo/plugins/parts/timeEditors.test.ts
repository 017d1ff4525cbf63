/*
 * Renders TimespanEditor at a moment when the home and UTC are on different dates, catches the
 * props of both date pickers, and then picks the day on which summer time begins. Server rendering
 * runs no effects, so useStart sends nothing and the recorded calls come from the two picks alone.
 */
import { createElement } from 'react';
import { renderToString } from 'react-dom/server';
import { expect, onTestFinished, test, vi } from 'vitest';
import { toShcTime } from '../../../src/data/domain/shcTimeHelpers.ts';
import { dayjs } from '../../../src/data/domain/time.ts';
import { standIn } from '../../../src/data/domain/timeZoneFixture.ts';

vi.mock('../../../src/data/storage/localDatabase.ts');

test('a rule for certain days begins and ends with the days of the home', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-20T23:30:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  standIn('Europe/Berlin', 60);
  const pickers: any[] = [];
  const DatePicker = (props: object) => void pickers.push(props);
  const core = { language: 'en', localize: String, components: { DatePicker } };
  vi.stubGlobal('__api__', { core, sharedDependencies: { sharedScenarios: () => ({ toShcTime }) } });
  vi.stubGlobal('__sys__', { storeFramework: {} });
  // Loaded only now because the module takes DatePicker out of components while it loads, so the
  // stubbed globals have to stand first.
  const { TimespanEditor } = await import('./timeEditors.tsx');

  const onStateChangeEvent = vi.fn();
  const props = { onStateChangeEvent, pageIsValidEvent: () => {} } as never;
  renderToString(createElement(TimespanEditor, props));
  // 23:30 UTC on the 20th is 00:30 on the 21st in Berlin.
  expect(pickers.map(({ selected }) => selected)).toEqual(['2026-03-21', '2026-03-28']);
  // In the night to that day, the clock at home is changed.
  for (const { onChange } of pickers) onChange({ value: dayjs('2026-03-29') });
  // The picked day has 23 hours: it begins at UTC+1 and ends at UTC+2.
  expect(onStateChangeEvent.mock.calls.map(([{ value }]) => value)).toEqual([
    '2026-03-28T23:00:00.000Z',
    '2026-03-29T21:59:59.999Z',
  ]);
});

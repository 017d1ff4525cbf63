/*
 * Checks two date rules of the vacation span: setDay pulls the end day along when the start passes
 * it, and a vacation is over by the calendar day at home, not by the UTC day.
 */
import { expect, test, vi } from 'vitest';
import { dayjs } from '../../data/domain/time.ts';
import { standIn } from '../../data/domain/timeZoneFixture.ts';
import { virtualResidentHelpers } from './virtualResidentHelpers.ts';
import { VirtualResidentViewModel } from './virtualResidentViewModel.ts';

test('a first day later than the last takes the last one along', () => {
  const model = new VirtualResidentViewModel();
  const days = () => [model.startDate, model.endDate].map((day) => day.format('YYYY-MM-DD'));
  model.setDay('startDate', dayjs('2026-12-27'));
  model.setDay('endDate', dayjs('2027-01-03'));
  model.setDay('startDate', dayjs('2026-12-30'));
  expect(days()).toEqual(['2026-12-30', '2027-01-03']);
  model.setDay('startDate', dayjs('2027-01-05'));
  expect(days()).toEqual(['2027-01-05', '2027-01-05']);
});

test('a vacation whose last day has passed at home is incomplete', () => {
  // Auckland is 13 hours ahead of UTC in January, so 10:59Z is still 23:59 on 3 January there, and
  // 11:00Z is midnight of the 4th.
  standIn('Pacific/Auckland', 780);
  // The clock is faked before the model is made, because its start and end day are read from it at
  // construction.
  vi.useFakeTimers({ now: new Date('2027-01-03T10:59Z') });
  const model = new VirtualResidentViewModel();
  model.addLight({ id: 'lamp', label: 'Lamp', deviceUid: '', action: 'onState' });
  const isLacking = () => [model.isInvalid(), virtualResidentHelpers.isIncomplete(model)];
  model.datesEnabled = true;
  model.setDay('endDate', dayjs('2027-01-03'));
  expect(isLacking()).toEqual([false, false]);
  vi.setSystemTime('2027-01-03T11:00Z');
  expect(isLacking()).toEqual([true, true]);
  model.datesEnabled = false;
  expect(isLacking()).toEqual([false, false]);
  vi.useRealTimers();
});

import { expect, test } from 'vitest';
import { dayjs } from '../../data/domain/time.ts';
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

/*
 * Turns a table of meters into routes: each path gets one for readings and two for a survey of the
 * earliest date served. A request first has its meter checked against the home's devices, then its
 * series picked and its time span narrowed, and only then are readings produced and cut to the
 * page. Reading and survey share home.keptSince.meters as their lower limit, which the delete
 * route moves forward.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { generalStatic } from '../../src/config/generalStatic.ts';
import { offsetOf } from '../home/localTime.ts';
import { oneTariff, type Reading, readings, samples, type Series, threeTariffs } from '../home/meters.ts';
import { day } from '../home/timeSpans.ts';
import type { UserRequest } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { cutPage, timeRange } from './paging.ts';

const paths = endpoints.serviceDataEndPoint;
const twoYears = 730 * day;

interface Meter {
  /** What the path's last part may name; the first one is meant without it. */
  series: Series[];
  read(
    series: Series,
    aggregation: string,
    span: { from: number; to: number },
    offsetAt: (time: number) => number,
    prices: readonly number[],
  ): Reading[];
}

const meters: Record<string, Meter> = {
  [paths.ENERGY_PATH]: {
    series: ['consumption', 'generation'],
    // Prices go with consumption only; generation is read with an empty price list.
    read: (series, aggregation, span, offsetAt, prices) =>
      readings(series, aggregation, span, offsetAt, series === 'consumption' ? prices : []),
  },
  [paths.POWER_PATH]: {
    series: ['consumption', 'generation'],
    read: (series, _aggregation, span) => samples(series, span),
  },
  [paths.STORAGE_PATH]: {
    series: ['charge'],
    read: (series, _aggregation, span) => samples(series, span),
  },
  [paths.WATER_PATH]: {
    series: ['water'],
    read: (series, aggregation, span, offsetAt) => readings(series, aggregation, span, offsetAt),
  },
};

/** The meter must be one of the home's. */
function checkMeter({ home, query }: UserRequest): void {
  const id = query.get('meterid') ?? query.get('serialNumber');
  // A missing or empty id matches no device, so such a request is refused like one with an unknown
  // id.
  const known = [...home.devices.values()].some(
    ({ serialNumber, config }) => id && (config.meterId === id || serialNumber === id),
  );
  if (!known) throw new Refusal('entityNotFound', `There is no meter ${id}`);
}

/**
 * Months and years count at their longest, so that the limit worked out from them does not fall
 * too late.
 */
const spans: Record<string, number> = { day, month: 31 * day, year: 366 * day };

/** No older reading than this can stand on the page: two years of quarters take a second to work out. */
function oldestOnPage(query: URLSearchParams, to: number): number {
  const readings = (Number(query.get('page')) || 1) * Number(query.get('pagesize'));
  // Without a page size there is no page to reckon with, and 0 leaves the start of the span as it
  // was.
  if (!readings) return 0;
  // Page 2 of 96 quarter hours needs 192 readings; with one more as a margin, the span starts 193
  // quarters, or 48.25 hours, before its end.
  return to - (readings + 1) * (spans[query.get('aggregation') ?? ''] ?? 900_000);
}

function read(meter: Meter): Handler<UserRequest> {
  return (request) => {
    checkMeter(request);
    const { params, query, home } = request;
    // Without a series in the path, the meter's first one is taken; a name that the meter does not
    // list finds nothing and is refused.
    const series = meter.series.find((each) => each === (params.series ?? meter.series[0]));
    if (!series) throw new Refusal('entityNotFound', `There is no series ${params.series}`);
    const [from, to] = timeRange(query, Math.max(Date.now() - twoYears, home.keptSince.meters));
    const span = { from: Math.max(from, oldestOnPage(query, to)), to };
    const offsetAt = (time: number) => offsetOf(home, time);
    const prices = home.unit.type === generalStatic.SHC_VIRTUAL ? oneTariff : threeTariffs;
    const data = meter.read(series, query.get('aggregation') ?? '', span, offsetAt, prices);
    return [{ data: cutPage(data, query) }];
  };
}

const survey: Handler<UserRequest> = (request) => {
  checkMeter(request);
  const minDate = Math.max(Date.now() - twoYears, request.home.keptSince.meters);
  return { minDate: new Date(minDate).toISOString() };
};

/** Two years of electricity, sun, storage and water, worked out for the time that is asked for. */
export const meterApi: Record<string, Handler<UserRequest>> = {
  ...Object.fromEntries(
    Object.entries(meters).flatMap(([path, meter]) => [
      [`GET ${path}/:series?`, read(meter)],
      [`GET ${path}/survey`, survey],
      [`GET ${path}/:series/survey`, survey],
    ]),
  ),
  // No reading is removed here: from now on, read and survey start no earlier than this moment.
  [`DELETE ${paths.HEM_PATH}`]: ({ home }) => {
    home.keptSince.meters = Date.now();
  },
};

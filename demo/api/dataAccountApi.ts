/*
 * Serves insights, data subscriptions, presence histories and uploaded logs. Presence is not read
 * from a log: a habit generates comings and goings for a key, and comingAndGoing trims them until
 * they agree with the state that the home holds now. Deleting a presence history only sets a time,
 * before which later requests show nothing.
 */
import { dropWhile } from 'es-toolkit';
import { endpoints } from '../../src/config/endpoints.ts';
import type { StateValue } from '../../src/records/records.ts';
import { idOf } from '../home/chance.ts';
import { findIn, type Home } from '../home/home.ts';
import { offsetOf } from '../home/localTime.ts';
import { readings } from '../home/meters.ts';
import { type Change, habit } from '../home/signals.ts';
import { day } from '../home/timeSpans.ts';
import type { UserRequest } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { cutPage, timeRange } from './paging.ts';

const paths = endpoints.serviceDataEndPoint;
const keptFor = 30 * day;

/** Away from home: at work, at school. */
const away = habit({ perDay: 1, hours: [8, 18], minutes: 420 });

/** As the chart of the solar panels tells it, in kWh. */
function yieldOfLastMonth(home: Home): number | undefined {
  // Shifted by the home's offset, so that the UTC getters below read the local date.
  const today = new Date(Date.now() + offsetOf(home));
  // Local midnight of the first day as a true time: with an offset of one hour, 1 March begins at
  // 23:00 UTC on the last day of February. The offset is asked for that day, as it may differ from
  // today's.
  const startOfMonth = (month: number) => {
    const start = Date.UTC(today.getUTCFullYear(), month);
    return start - offsetOf(home, start);
  };
  const month = today.getUTCMonth();
  // In January, month - 1 is -1, which Date.UTC takes as December of the year before. Readings
  // deleted since then shorten the span.
  const span = { from: Math.max(startOfMonth(month - 1), home.keptSince.meters), to: startOfMonth(month) };
  return readings('generation', 'month', span, (time) => offsetOf(home, time))[0]?.vl;
}

/** Nothing: still gathering. */
const insightResults: Record<string, (home: Home) => (object | null)[]> = {
  StandbyUse: () => [
    {
      indication: 2,
      deviceId: 'meter-electricity',
      AveragePower: 148,
      YearlyCost: 311.16,
      MeasuredUntil: new Date(Date.now() - day).toISOString(),
    },
  ],
  // Without a yield for last month, or with one of 0, the result is null and counts as still
  // gathering.
  SolarUse: (home) => {
    const OwnEnergy = yieldOfLastMonth(home);
    const deviceId = 'meter-solar,meter-electricity';
    return [OwnEnergy ? { indication: 1, deviceId, OwnPercent: 63, OwnEnergy } : null];
  },
  HeatingUse: () => [null],
};

/** Newest first. The latest is how it still is: since then nobody has come or gone. */
function comingAndGoing(
  key: string,
  isAway: boolean,
  state: StateValue | undefined,
  [from, to]: [number, number],
): Change[] {
  const since = Math.min(Date.now(), Date.parse(state?.lastChanged ?? ''));
  const changes = away(key).changes(from, since).toReversed();
  // Newer changes that contradict the present state are dropped. If everybody is away and the list
  // begins with a return at 17:00 and a departure at 9:00, it starts with the departure. The end
  // of the range is applied only afterwards, or the last change of an earlier range would be
  // forced to fit today's state.
  return dropWhile(changes, ({ value }) => value !== isAway).filter(({ time }) => time <= to);
}

function homePresence({ query, home }: UserRequest) {
  const range = timeRange(query, Math.max(Date.now() - keptFor, home.keptSince.presence));
  const { memberAtHome } = home.homeState;
  const entries = comingAndGoing('everybody', memberAtHome?.value === 'No', memberAtHome, range);
  return cutPage(
    entries.map(({ time, value }) => ({
      timestamp: new Date(time).toISOString(),
      eventPresence: !value,
      memberAtHome: value ? 'No' : 'Yes',
      somebodyAtHome: value ? 'No' : 'Yes',
      mode: 'Auto',
    })),
    query,
  );
}

function memberPresence({ query, params, home, world }: UserRequest) {
  const { accountName = '' } = findIn(home.members, params.member, 'member').config;
  // A member without an account here has no limit of their own, so only the 30 days count.
  const since = world.accounts.get(accountName)?.presenceSince ?? 0;
  const range = timeRange(query, Math.max(Date.now() - keptFor, since));
  const place = home.memberStates.get(params.member)?.memberLocation;
  // Any location but 1 counts as away, also a missing one.
  const entries = comingAndGoing(params.member, place?.value !== 1, place, range);
  return cutPage(
    entries.map(({ time, value }) => ({
      timestamp: new Date(time).toISOString(),
      active: true,
      location: value ? 4 : 1,
      direction: value ? 'Departing' : 'Approaching',
    })),
    query,
  );
}

/** Insights, consents to keep data, presence and uploaded logs. */
export const dataAccountApi: Record<string, Handler<UserRequest>> = {
  [`GET ${paths.INSIGHTS_PATH}/${paths.SUBSCRIPTION}`]: () =>
    Object.keys(insightResults).map((insight) => ({ id: idOf(insight), insight })),
  [`GET ${paths.INSIGHTS_PATH}/:insight/result`]: ({ params, home }) =>
    insightResults[params.insight]?.(home) ?? [null],

  [`GET ${paths.SUBSCRIPTION}`]: ({ account }) => account.dataSubscriptions,
  [`POST ${paths.SUBSCRIPTION}`]: ({ account, body }) => {
    if (!body?.type) throw new Refusal('missingArgument', 'A subscription needs a type');
    // One subscription per type: a new one replaces the old one and moves to the end.
    const others = account.dataSubscriptions.filter(({ type }) => type !== body.type);
    account.dataSubscriptions = [...others, body];
  },
  [`DELETE ${paths.SUBSCRIPTION}/:kind?/:part?`]: ({ account, params: { kind, part } }) => {
    // Without a kind everything goes, with a kind that subscription goes, and with a part as well
    // the subscription stays and loses just this subtype.
    account.dataSubscriptions = account.dataSubscriptions.flatMap((each) => {
      if (kind && each.type !== kind) return [each];
      if (!part) return [];
      return [{ ...each, subTypes: each.subTypes?.filter(({ type }) => type !== part) }];
    });
  },
  [`GET ${paths.SUBSCRIPTION}/onetimerequest/:kind/:part`]: ({ world, account: { accountName }, params }) => {
    world.mails.push({ accountName, kind: params.kind, part: params.part });
  },

  [`POST ${paths.LOGFILE_PATH}`]: ({ world, body }) => {
    // Keeps the ten latest logs; the eleventh pushes out the oldest.
    world.uploadedLogs = [...world.uploadedLogs, body].slice(-10);
  },

  [`GET ${paths.HOME_PRESENCE_PATH}`]: homePresence,
  [`DELETE ${paths.HOME_PRESENCE_PATH}`]: ({ home }) => {
    home.keptSince.presence = Date.now();
  },
  [`GET ${paths.MEMBER_PRESENCE_PATH}/:member`]: memberPresence,
  [`DELETE ${paths.MEMBER_PRESENCE_PATH}`]: ({ account }) => {
    // Kept on the account, not on the home, so the histories of other members stay as they are.
    account.presenceSince = Date.now();
  },
};

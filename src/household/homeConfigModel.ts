import { assure } from '../data/domain/assure.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getHome, getHomePresenceData, putHome } from '../data/transport/accountOperations.ts';
import { askBriefly, untilAnswered } from '../data/transport/askAgain.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import type { Home } from '../records/records.ts';
import { getData } from './presenceHelpers.ts';

interface HomePresence {
  time: string;
  active: boolean;
  atHome: { member: string; somebody: string };
  modeAuto: boolean;
}

/** The settings that have changed in the running task. */
let changes: Home['config'] | undefined;

/** Once for all of them. */
function write(): void {
  const edits = changes!;
  changes = undefined;
  const home = entityCache.home.get();
  if (!home) return;
  systemActions.setHome(home);
  const send = async () => {
    // The home may have changed others by itself.
    const latest = (await askBriefly(getHome())) ?? home;
    return putHome({ ...latest, config: { ...latest.config, ...edits } });
  };
  const isIn = (stored?: Home) => Object.keys(edits).every((key) => stored?.config[key] === edits[key]);
  const isSameUser = Credentials.untilSignOut();
  assure({ send, read: getHome, isIn }).catch((error: unknown) => {
    log.warn('The home was not stored', error);
    if (!isSameUser()) return;
    actions.newTakeOver('HomeSetupNotSaved');
    // Only the back end knows what holds: of several changes, others may have been stored.
    void untilAnswered('household', getHome, systemActions.setHome);
  });
}

const valueOf = (key: string): any => entityCache.home.get()?.config[key];

function setValue(key: string, value: unknown): void {
  const home = entityCache.home.get();
  if (!home) return log.warn(`There is no home yet that has the setting ${key}`);
  // A new record: components notice a change by comparing it with the former one.
  void entityCache.home.set({ ...home, config: { ...home.config, [key]: value } });
  if (!changes) queueMicrotask(write);
  changes = { ...changes, [key]: value };
}

/** When the home's day and night begin, and which of them it is. */
export const homeConfigModel = {
  get dayResetTime(): string | undefined {
    return valueOf('resetTimeForDay');
  },
  set dayResetTime(time: string) {
    setValue('resetTimeForDay', time);
  },
  get nightResetTime(): string | undefined {
    return valueOf('resetTimeForNight');
  },
  set nightResetTime(time: string) {
    setValue('resetTimeForNight', time);
  },
  get timeOfDay(): string | undefined {
    return valueOf('timeOfDay');
  },
  set timeOfDay(time: string) {
    setValue('timeOfDay', time);
  },
};

export const fetchHomePresence = (
  page: number,
  pageSize: number,
  start: string,
  end: string,
): Promise<HomePresence[]> =>
  getData(
    page,
    pageSize,
    start,
    end,
    getHomePresenceData,
    ({ timestamp, eventPresence, memberAtHome, somebodyAtHome, mode }) => ({
      time: timestamp,
      active: eventPresence,
      atHome: { member: memberAtHome, somebody: somebodyAtHome },
      modeAuto: mode === 'Auto',
    }),
  );

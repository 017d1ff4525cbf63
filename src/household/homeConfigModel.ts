import { untilAnswered } from '../data/events/untilAnswered.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getHome, getHomePresenceData, putHome } from '../data/transport/accountOperations.ts';
import { log } from '../log/log.ts';
import { getData } from './presenceHelpers.ts';

interface HomePresence {
  time: string;
  active: boolean;
  atHome: { member: string; somebody: string };
  modeAuto: boolean;
}

let isWriting = false;

/** Once for all settings that change in the running task. */
function write(): void {
  isWriting = false;
  const home = entityCache.home.get();
  if (!home) return;
  systemActions.setHome(home);
  putHome(home).catch((error: unknown) => {
    log.warn('The home was not stored', error);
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
  if (isWriting) return;
  isWriting = true;
  queueMicrotask(write);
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

import { isEmptyObject, omitBy } from 'es-toolkit';
import { askBriefly, untilAnswered } from '../data/domain/askAgain.ts';
import { assure } from '../data/domain/assure.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { getHome, getHomePresenceData, putHome } from '../data/transport/accountOperations.ts';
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

/** The settings that were changed here, until the home has stored or refused them. */
let edits: Home['config'] = {};
onDeInitialize(() => {
  edits = {};
});

/** As the user wants it: what the home has told may be older. */
function editedHome(): Home | undefined {
  const home = entityCache.home.get();
  return home && { ...home, config: { ...home.config, ...edits } };
}

async function write(): Promise<void> {
  const home = editedHome();
  const sent = edits;
  // The former one may have sent all.
  if (!home || isEmptyObject(sent)) return;
  const isSameUser = Credentials.untilSignOut();
  const send = async () => {
    // The home may have changed others by itself.
    const latest = (await askBriefly(getHome())) ?? home;
    return isSameUser() && putHome({ ...latest, config: { ...latest.config, ...sent } });
  };
  const isIn = (stored?: Home) => Object.keys(sent).every((key) => stored?.config[key] === sent[key]);
  const isStored = await assure({ send, read: getHome, isIn }).then(
    () => true,
    (error: unknown) => {
      log.warn('The home was not stored', error);
      return false;
    },
  );
  if (!isSameUser()) return;
  edits = omitBy(edits, (value, key) => value === sent[key]);
  if (isStored) return;
  actions.newTakeOver('HomeSetupNotSaved');
  // Only the back end knows what holds: of several changes, others may have been stored.
  await untilAnswered('household', getHome, systemActions.setHome);
}

/**
 * Each starts from what the home has stored: the next one waits, or it would undo what is still on its way. What takes too
 * long is sent once more with the next one.
 */
let lastWrite: Promise<unknown> = Promise.resolve();

function setValue(key: string, value: unknown): void {
  if (!entityCache.home.get()) return log.warn(`There is no home yet that has the setting ${key}`);
  edits = { ...edits, [key]: value };
  systemActions.setHome(editedHome()!);
  lastWrite = lastWrite.then(() => askBriefly(write()));
}

const valueOf = (key: string): any => editedHome()?.config[key];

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

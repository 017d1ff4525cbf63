import { staticConfig } from '../../config/staticConfig.ts';
import { isConnectionOpen } from '../events/webSocketConnection.ts';
import { listenTo } from '../stores/actionSet.ts';
import { socketActions, systemActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import { failureOf, isGone, unlessGone } from '../transport/failureOf.ts';
import { delay, interval } from '../transport/promiseUtils.ts';
import { askOnce } from '../transport/requestLayer.ts';
import { askBriefly } from './askAgain.ts';

/** What the home is to do, and how to find out whether it has. */
export interface Order<T> {
  send: () => Promise<unknown>;
  /** The event that confirms it: a wait that was begun before, since it may come before the answer. */
  told?: Promise<unknown>;
  /** Asks for what is stored. */
  read: () => Promise<T>;
  /** Whether that is what was ordered. Gets nothing when nothing is stored. */
  isIn: (stored: T | undefined) => unknown;
}

const LOOKS_WITHOUT_EVENTS = 10_000;
const UNTIL_NEXT_LOOK = 4000;

/** In a record of its own, which is empty when nothing is stored. No record: nobody could tell. */
export const askStored = <T>(read: () => Promise<T>): Promise<{ stored?: T } | undefined> =>
  askBriefly(
    read().then(
      (stored) => ({ stored }),
      (error: unknown) => {
        if (isGone(error)) return {};
        throw error;
      },
    ),
  );

/** Hands on the failure of what may have been done all the same. */
function unheard(error: unknown): unknown {
  if (failureOf(error) !== 'unheard') throw error;
  return error;
}

/**
 * Sends an order, and completes once the home has done it. It fails when the home refuses. Where answer or event may have
 * been lost, what is stored decides, and is handed on.
 */
export async function assure<T>({ send, told, read, isIn }: Order<T>): Promise<T | undefined> {
  const isSignedIn = Credentials.untilSignOut();
  const found = Promise.withResolvers<T | undefined>();
  let isOver = false;
  const askNow = async () => {
    if (isOver || !isSignedIn()) {
      found.resolve(undefined);
      return true;
    }
    const answer = await askStored(() => askOnce(read));
    if (answer && isIn(answer.stored)) found.resolve(answer.stored);
    return Boolean(answer);
  };
  let current: Promise<boolean> | undefined;
  /**
   * Tells whether there was an answer. Asks nobody once the wait has an end. A look under way may see what was before: the next
   * one follows it, and is shared by all who wait for it.
   */
  const look = async () => {
    await current;
    current ??= askNow().finally(() => {
      current = undefined;
    });
    return current;
  };
  const confirm = async () => {
    const sending = send();
    const failure = await Promise.all([sending, told]).then(() => undefined, unheard);
    if (!failure) return undefined;
    // The event's time can be over while the request is still on its way.
    await sending.catch(unheard);
    const end = Date.now() + staticConfig.generalStatic.MEDIUM_TIMEOUT;
    let answers = Number(await look());
    // One may come too early: a gateway can give up before the back end does.
    while (answers < 2 && Date.now() < end) {
      await delay(UNTIL_NEXT_LOOK).promise;
      answers += Number(await look());
    }
    if (answers) throw failure;
    const { serviceTimeout } = staticConfig.errorCodes;
    throw Object.assign(new Error('Nobody could tell whether it is done'), { errorcode: serviceTimeout });
  };
  const lookAgain = () => void look();
  // A load of the home, too, drops events that wait for their turn.
  const missed = { onEventsMissed: lookAgain, onInitialized: lookAgain };
  const stopListening = listenTo(missed, socketActions, systemActions);
  const looking = interval(() => isConnectionOpen() || void look(), LOOKS_WITHOUT_EVENTS);
  try {
    const stored = await Promise.race([found.promise, confirm()]);
    if (isSignedIn()) return stored;
    throw new Error('The user who ordered it is not signed in any more');
  } finally {
    isOver = true;
    stopListening();
    looking.cancel();
  }
}

/** Completes once the record is gone, whoever has removed it. */
export async function removeRecord(
  remove: () => Promise<unknown>,
  read: () => Promise<unknown>,
  told?: Promise<unknown>,
): Promise<void> {
  await assure({ send: remove, told, read, isIn: (stored) => stored === undefined }).catch(unlessGone);
}

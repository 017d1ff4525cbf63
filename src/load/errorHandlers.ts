import { staticConfig } from '../config/staticConfig.ts';
import { isShcOwner } from '../data/domain/users.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getRelationship } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { ErrorHandler } from '../data/transport/errorHandlerRegistry.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { ParkedRequest } from '../data/transport/parkedRequest.ts';
import { delay } from '../data/transport/promiseUtils.ts';
import { type RequestContext, type RequestOptions, withoutPin } from '../data/transport/requestLayer.ts';
import { retryAfterTerms } from '../data/transport/termsPrompt.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { isAppOutdated } from '../pluginApi/pluginInstaller.ts';
import type { ErrorRecord } from '../records/records.ts';
import { isAppInForeground } from '../signIn/environmentChecks.ts';
import { renewOrSignOut } from '../signIn/signInEnd.ts';
import { acceptTerms, checkTerms, readRightsAnew } from '../signIn/userHelpers.ts';

const { errorCodes, generalStatic } = staticConfig;

const hasFormerToken = ({ authenticationKey, authenticationValue }: RequestOptions): boolean =>
  authenticationKey === 'Bearer' && authenticationValue !== Credentials.accessToken;

const holds = (error: ErrorRecord, value: string): boolean =>
  Array.isArray(error.data) && error.data.some((entry) => entry?.value === value);

/** The central unit's software is too old for the app. */
export const isVersionMismatch = (error: any): boolean =>
  error?.errorcode === errorCodes.shcInvalidOperation &&
  holds(error, generalStatic.versionMismatchErrorMessage);

/** Ends the start-up without a login error. */
export const isSpecialError = (error: any): boolean => error?.errorcode === errorCodes.controllerOffline;

/** What a load ends with whatever the phone knows of the home: each has a notice of its own. */
export const endsLoad = (error: any): boolean =>
  isVersionMismatch(error) || isAppOutdated(error) || error?.errorcode === errorCodes.userHasNoShc;

/** Owners are offered the move to a new unit, guests are told to ask them. */
async function resolveVersionMismatch(): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  try {
    const isOwner = isShcOwner((await getRelationship())[0]);
    systemActions.setOwnerStatus(isOwner);
    if (!isOwner) return actions.newTakeOver('VersionMismatch');
    await checkTerms();
    if (NavigationHistoryCache.isLastPage('/migrate')) return;
    // One step back the owner can sign out, while the home stays closed; one more has it loaded again.
    NavigationHistoryCache.clear();
    NavigationHistoryCache.goInto('/home');
    NavigationHistoryCache.goThrough(['/settings', '/migrate']);
  } catch (error) {
    log.error('handleVersionMismatchError error', error);
    // The home stays unloaded: without a question the user would wait for good.
    if (isSameUser()) actions.newTakeOver('LoginError');
  }
}

let resolving: Promise<void> | undefined;

/** The terms page makes "/loading" begin anew, which meets the mismatch again: that must not open the page again. */
export function handleVersionMismatchError(): Promise<void> {
  resolving ??= resolveVersionMismatch().finally(() => {
    resolving = undefined;
  });
  return resolving;
}

interface Schedule {
  code: number;
  /** Milliseconds before each retry. Only earlier failures with the same code count. */
  waits: number[];
  reason?: string;
  giveUp?: (error: ErrorRecord) => void;
}

const onSchedule =
  ({ code, waits, reason, giveUp }: Schedule): ErrorHandler =>
  async (context, error) => {
    if (context.options.isAskedOnce) throw error;
    const wait = waits[context.errors.filter((earlier) => earlier === code).length];
    if (wait === undefined) {
      giveUp?.(error);
      throw error;
    }
    if (reason) log.warn(`${reason} - retrying in ${wait} milliseconds.`);
    await delay(wait).promise;
    return context.retry(code);
  };

const unitAway = {
  waits: [5000, 10_000, 15_000],
  reason: 'SHC offline',
  giveUp: (error: ErrorRecord) => {
    log.warn('SHC offline, no more retries');
    systemActions.shcDisconnected(error);
  },
};

export const backendError = onSchedule({ code: errorCodes.unknownError, waits: [2000] });
export const handleOffline = onSchedule({ code: errorCodes.controllerOffline, ...unitAway });
export const commFailed = onSchedule({ code: errorCodes.communicationFailed, ...unitAway });
export const handleLocked = onSchedule({
  code: errorCodes.configurationLocked,
  waits: [2000, 5000, 15_000, 30_000],
  reason: 'Configuration locked',
});
export const handleDowntime = onSchedule({
  code: errorCodes.serviceUnavailable,
  waits: [5000, 20_000, 30_000],
  reason: 'Velk BE downtime',
});

export const transparentError: ErrorHandler = (_context, error) => Promise.reject(error);
export const userError = transparentError;

/** Nobody knows them though the sign-in server has just given them out. For an hour they are not renewed for that. */
const unknownNewTokens = new Set<string | undefined>();

/**
 * The servers have forgotten the token, such as after a change of their keys. It is renewed once it has run out, not before:
 * while a service knows no token at all, each phone would fetch one after the other for nothing.
 */
export const tokenError: ErrorHandler = async (context, error, response) => {
  const { options, errors } = context;
  const { accessToken, isExpired } = Credentials;
  const { tokenLifeTimeExpired } = errorCodes;
  // With the phone's clock ahead this one looks as if it had run out, too.
  if (errors.at(-1) === tokenLifeTimeExpired) {
    const token = options.authenticationValue;
    unknownNewTokens.add(token);
    setTimeout(() => unknownNewTokens.delete(token), 3_600_000);
  }
  const isOld = isExpired ? !unknownNewTokens.has(accessToken) : hasFormerToken(options);
  // An exception also if there is no new token: a record would mean that the answer may have been lost.
  const failure = new Error(error.description);
  if (options.authenticationKey !== 'Bearer' || !isOld) throw failure;
  return handleExpired(context, Object.assign(failure, { errorcode: tokenLifeTimeExpired }), response);
};

export const ignoreError: ErrorHandler = async (context) => {
  const code = errorCodes.connectionAlreadyExist;
  if (!context.errors.includes(code)) return context.retry(code);
  throw new Error(`The error ${code} was already seen and cannot be ignored.`);
};

export const handleInvalid: ErrorHandler = async (_context, error) => {
  if (holds(error, generalStatic.authenticationErrorMessage)) actions.newTakeOver('SessionNotFound');
  throw error;
};

/** The app has offered what the user may not do: what it knows of their rights is old. */
export const handleForbidden: ErrorHandler = async (_context, error) => {
  void readRightsAnew();
  throw error;
};

/** An account that gives up its unit gets a new token. That the former token is refused then is no news to the user. */
export const handleMissing: ErrorHandler = async ({ options }, error) => {
  if (!hasFormerToken(options)) actions.newTakeOver('InvalidTokenRequest');
  throw error;
};

/** Asking for the status sets the session up again. */
export const handleNotFound: ErrorHandler = async (context, error) => {
  const code = errorCodes.sessionNotFound;
  if (context.errors.includes(code)) throw error;
  log.info('Starting request: /initialize (300)');
  // With the code marked as seen, a refusal of this request doesn't ask for the status once more.
  await getControllerStatus({ errors: [code] });
  log.info(`Retrying request: ${withoutPin(context.url)} (${(context.options.timeout ?? 0) / 1000})`);
  return context.retry(code);
};

export const handleChanged: ErrorHandler = (context, error) =>
  retryAfterTerms(context, error, () => acceptTerms('TermsError', 'IgnoreButtonTag'));

const LONGEST_TIMER = 2 ** 31 - 1;
/**
 * All waits of a call together. Only the load of a home waits longer: whoever signs in or registers a unit would stand before
 * the notice for nothing.
 */
const LONGEST_WAIT = 60_000;
const isHomeThere = (): boolean => getStore('application').state.initialized;
const isLoadingHome = (): boolean => Boolean(Credentials.serialNumber) && !isHomeThere();

/** "Retry-After" names seconds, or a date by the server's clock. */
function waitOf(retryAfter: string, { headers }: Response): number {
  const seconds = Number(retryAfter);
  const now = Date.parse(headers.get('Date') ?? '') || Date.now();
  const wait = Number.isNaN(seconds) ? Date.parse(retryAfter) - now : seconds * 1000;
  return Number.isNaN(wait) ? 5000 : Math.min(Math.max(wait, 1000), LONGEST_TIMER);
}

/** How long each call has waited so far, in milliseconds. */
const waited = new WeakMap<RequestOptions, number>();

const busyCalls = new Set<RequestContext>();

export const handleHeavyLoad: ErrorHandler = async (context, error, response) => {
  const { options } = context;
  const retryAfter = response.headers.get('Retry-After');
  if (!retryAfter || options.isAskedOnce) throw error;
  const wait = waitOf(retryAfter, response);
  const total = (waited.get(options) ?? 0) + wait;
  if (total > LONGEST_WAIT && (options.isSilent || !isLoadingHome())) throw error;
  waited.set(options, total);
  const waitAndRetry = async () => {
    await delay(wait).promise;
    return context.retry(errorCodes.serviceBusy);
  };
  // One busy service must not cover all the others.
  if (options.isSilent || (options.requestType === 'GET' && isHomeThere())) return waitAndRetry();
  busyCalls.add(context);
  actions.newTakeOver('HeavyLoad');
  try {
    return await waitAndRetry();
  } finally {
    busyCalls.delete(context);
    // Those of a user who has signed out may wait for long yet, and the overlay is the present user's.
    if ([...busyCalls].every((call) => call.stale?.())) actions.deleteTakeOver('HeavyLoad');
  }
};

/** The calls that wait for a new token, while one is being fetched. */
let waitingForToken: ParkedRequest[] | undefined;

function retryWithToken(request: ParkedRequest, token: string): void {
  const { options } = request.context;
  if (options.authenticationKey === 'Bearer') options.authenticationValue = token;
  request.retry(errorCodes.tokenLifeTimeExpired);
}

async function handleTokenRefresh(waiting: ParkedRequest[]): Promise<void> {
  const isRenewed = await renewOrSignOut();
  const token = Credentials.accessToken;
  waitingForToken = undefined;
  if (!isRenewed || !token) {
    for (const request of waiting) request.cancel();
    return;
  }
  for (const request of waiting) retryWithToken(request, token);
  // A pause has closed the event stream; the resume opens it again.
  if (isAppInForeground()) openConnection();
}

/** A slow answer may refuse the old token when the refresh is already over. */
function newerToken({ options }: RequestContext): string | undefined {
  const { accessToken, isExpired } = Credentials;
  return hasFormerToken(options) && !isExpired ? accessToken : undefined;
}

/**
 * Refused though the sign-in server has just given them out: that service has a wrong clock. For a minute it gets no other one.
 */
const refusedNewTokens = new Set<string | undefined>();

function keepToken(): void {
  const { accessToken } = Credentials;
  refusedNewTokens.add(accessToken);
  setTimeout(() => refusedNewTokens.delete(accessToken), 60_000);
}

export const handleExpired: ErrorHandler = async (context, error) => {
  if (context.stale?.()) throw error;
  // Only right after a refresh: a call that waited long since then may well find its token expired again.
  if (context.errors.at(-1) === errorCodes.tokenLifeTimeExpired) {
    // When the request has run out of time, nobody has refused the new token.
    if (!context.timedOut) keepToken();
    throw error;
  }
  const request = new ParkedRequest(context, error);
  const newer = newerToken(context);
  if (waitingForToken) {
    waitingForToken.push(request);
  } else if (newer) {
    retryWithToken(request, newer);
  } else if (refusedNewTokens.has(Credentials.accessToken)) {
    throw error;
  } else {
    log.info('Token has expired and will be refreshed.');
    waitingForToken = [request];
    void handleTokenRefresh(waitingForToken);
  }
  return request.outcome;
};

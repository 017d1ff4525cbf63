import type { Logger } from 'loglevel';
import { staticConfig } from '../config/staticConfig.ts';
import { actions, usageMetricsActions } from '../data/stores/actionSets.ts';

const keptLevels = ['info', 'warn', 'error'];

/** "31/12/26 15:04:05.006", by the phone's clock. The library for times would come with the first screen. */
function timeOfNow(): string {
  const now = new Date();
  const local = new Date(now.getTime() - now.getTimezoneOffset() * 60_000);
  return local.toISOString().replace(/..(..)-(..)-(..)T(.*)Z/, '$3/$2/$1 $4');
}

/** Sends each line to the console (in debug mode) and to the list of kept entries. */
export function setupLogLevel(logger: Logger): void {
  const output = logger.methodFactory;
  logger.methodFactory = (level, ...rest) => {
    const write = output(level, ...rest);
    return (message?: any, ...extraData: unknown[]) => {
      if (!message) return;
      const time = timeOfNow();
      if (staticConfig.constants.debugModeEnabled) write(time, message, extraData);
      if (level === 'error') usageMetricsActions.recordError();
      else if (level === 'warn') usageMetricsActions.recordWarning();
      if (keptLevels.includes(level)) actions.logFlush({ time, message, extraData });
    };
  };
  // Not remembered in local storage.
  logger.setLevel('trace', false);
}

/** `reRaise` lets the web view's own reporting run too. */
export function registerExceptionHandler(logger: Logger, target: EventTarget = window, reRaise = true): void {
  target.addEventListener('error', (event) => {
    const { error, message } = event as ErrorEvent;
    const reported = error ?? message;
    if (!reported) return;
    logger.error('Client error', reported);
    // At once: an error thrown from a timer would raise this event again, without end.
    if (reRaise) throw reported;
  });
}

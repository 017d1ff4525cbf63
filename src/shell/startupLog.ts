import { registerStore } from '../data/stores/storeRegistry.ts';
import { LogEntryStore } from '../data/usage/logEntryStore.ts';
import { log } from '../log/log.ts';
import { registerExceptionHandler, setupLogLevel } from './logSetup.ts';

// Before all other stores: an uploaded log tells of the way to the sign-in, too.
registerStore('logEntry', new LogEntryStore());
setupLogLevel(log);
registerExceptionHandler(log);

import { eventHandlerRegistration } from '../load/eventHandlerRegistration.ts';
import { storeRegistration } from './storeRegistration.ts';
import { errorHandlerRegistration } from '../load/errorHandlerRegistration.ts';
import { log } from '../log/log.ts';
import { registerExceptionHandler, setupLogLevel } from './logSetup.ts';

setupLogLevel(log);
registerExceptionHandler(log);
errorHandlerRegistration();
eventHandlerRegistration();
storeRegistration();

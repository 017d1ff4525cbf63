import { eventHandlerRegistration } from '../data/events/eventHandlerRegistration.ts';
import { storeRegistration } from '../data/stores/storeRegistration.ts';
import { errorHandlerRegistration } from '../data/transport/errorHandlerRegistration.ts';
import { providePluginCapabilities } from '../plugins/providePluginCapabilities.ts';
import { providePluginComponents } from '../plugins/providePluginComponents.ts';
import { log } from './log/log.ts';
import { registerExceptionHandler, setupLogLevel } from './log/logSetup.ts';

setupLogLevel(log);
registerExceptionHandler(log);
errorHandlerRegistration();
eventHandlerRegistration();
storeRegistration();
providePluginComponents();
providePluginCapabilities();

import { eventHandlerRegistration } from '../data/events/eventHandlerRegistration.ts';
import { onDeInitialize } from '../data/load/deInitialisation.ts';
import { storeRegistration } from './storeRegistration.ts';
import { errorHandlerRegistration } from '../data/transport/errorHandlerRegistration.ts';
import { forgetDeviceUids } from '../plugins/devicePluginDictionary.ts';
import { providePluginCapabilities } from '../plugins/providePluginCapabilities.ts';
import { InteractionValueStore } from '../rules/interactionValueStore.ts';
import { forgetMessageTexts } from '../settings/messages/messageText.ts';
import { restartTrackers } from '../ui/changeTracker.ts';
import { SelectionComponentStore } from '../ui/selectionComponentStore.ts';
import { log } from './log/log.ts';
import { registerExceptionHandler, setupLogLevel } from './log/logSetup.ts';

setupLogLevel(log);
registerExceptionHandler(log);
errorHandlerRegistration();
eventHandlerRegistration();
storeRegistration();
providePluginCapabilities();

// The next account must find nothing of the former one, such as its unsaved edits.
onDeInitialize(restartTrackers);
onDeInitialize(() => InteractionValueStore.clear());
onDeInitialize(() => SelectionComponentStore.clear());
onDeInitialize(forgetMessageTexts);
onDeInitialize(forgetDeviceUids);

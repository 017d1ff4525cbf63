import { eventHandlerRegistration } from '../load/eventHandlerRegistration.ts';
import { onDeInitialize } from '../data/deInitialisation.ts';
import { storeRegistration } from './storeRegistration.ts';
import { errorHandlerRegistration } from '../load/errorHandlerRegistration.ts';
import { forgetDeviceUids } from '../plugins/devicePluginDictionary.ts';
import { providePluginCapabilities } from '../pluginApi/providePluginCapabilities.ts';
import { InteractionValueStore } from '../rules/interactionValueStore.ts';
import { forgetMessageTexts } from '../messages/messageText.ts';
import { restartTrackers } from '../ui/pages/changeTracker.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { log } from '../log/log.ts';
import { registerExceptionHandler, setupLogLevel } from './logSetup.ts';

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

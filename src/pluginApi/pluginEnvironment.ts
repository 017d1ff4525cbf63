import { gcm } from '@noble/ciphers/aes.js';
import { sha256 } from '@noble/hashes/sha2.js';
import * as esToolkit from 'es-toolkit';
import * as React from 'react';
// Plug-ins fall back on the app's own texts.
import '../config/laterTexts.ts';
import { dayjs } from '../data/domain/time.ts';
import { createActionSet, listenTo } from '../data/stores/actionSet.ts';
import { Store } from '../data/stores/store.ts';
import { log } from '../log/log.ts';
import { provideEspTouch } from '../phone/espTouchModule.ts';
import { providePluginCapabilities } from './providePluginCapabilities.ts';
import { providePluginComponents } from './providePluginComponents.ts';

// What only plug-ins need. It is large, so it comes with the first home that is loaded, not with the first screen.

export { checkSignatures, isSignatureValid } from '../plugins/pluginSignature.ts';
export { readPluginRecord } from '../records/readPluginRecord.ts';
export { createCoreApi } from './pluginCoreApi.ts';
export { PluginRun } from './pluginRun.ts';
export { createSharedDependencies } from './sharedDependencies.ts';
export { sharedHelpers } from './sharedHelpers.ts';

/** The very instances the app runs on, so that a plug-in's components and stores live in the app's own frameworks. */
export const libraries = {
  uiFramework: React,
  storeFramework: { createActionSet, listenTo, Store },
  utilityLibrary: esToolkit,
  logger: log,
  dateLibrary: dayjs,
  hashCipherLibrary: { sha256 },
  aesLibrary: { gcm },
};

providePluginCapabilities();
provideEspTouch();
providePluginComponents();

import { gcm } from '@noble/ciphers/aes.js';
import { sha256 } from '@noble/hashes/sha2.js';
import * as esToolkit from 'es-toolkit';
import * as React from 'react';
import { dayjs } from '../data/domain/time.ts';
import type { RawPlugin } from '../data/domain/records.ts';
import { createActionSet, listenTo } from '../data/stores/actionSet.ts';
import { Store } from '../data/stores/store.ts';
import { log } from '../shell/log/log.ts';
import { createCoreApi } from './pluginCoreApi.ts';
import type { PluginRecord } from './pluginRecord.ts';
import { isSignatureValid } from './pluginSignature.ts';

/** The very instances the app runs on, so that a plug-in's components and stores live in the app's own frameworks. */
const libraries = {
  uiFramework: React,
  storeFramework: { createActionSet, listenTo, Store },
  utilityLibrary: esToolkit,
  logger: log,
  dateLibrary: dayjs,
  hashCipherLibrary: { sha256 },
  aesLibrary: { gcm },
};

const sharedDependencies = {};
const sharedHelpers = {};

/** Checks origin and integrity, runs the script once and returns the installed record; nothing when either fails. */
export function evaluate(raw: RawPlugin): PluginRecord | undefined {
  try {
    if (!isSignatureValid(raw)) throw new Error('its signature is missing or wrong');
    const api = { core: createCoreApi(raw), sharedDependencies, sharedHelpers };
    const module: { exports?: { default?: unknown } } = {};
    // oxlint-disable-next-line typescript/no-implied-eval, no-new-func -- how plug-ins run, behind the check above
    new Function('__api__', '__sys__', 'module', 'exports', raw.content)(api, libraries, module, {});
    const plugin = module.exports?.default;
    return typeof plugin === 'object' ? { ...raw, ...plugin, type: raw.type } : undefined;
  } catch (error) {
    log.error(`Error loading plugin ${raw.id}: `, error);
    return undefined;
  }
}

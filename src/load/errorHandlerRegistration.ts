/*
 * Connects the error codes of the back end with their handlers: one pass over a table of pairs
 * enters each handler in the shared registry, under the number that staticConfig holds for the
 * name. A code without a pair, such as brokenPipe, gets no handler from it.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { type ErrorHandler, errorHandlerRegistry } from '../data/transport/errorHandlerRegistry.ts';
import * as handlers from './errorHandlers.ts';

/**
 * The key type turns a misspelt or removed code name into a compile error, instead of a handler
 * registered under undefined.
 */
const table: [keyof typeof staticConfig.errorCodes, ErrorHandler][] = [
  ['unknownError', handlers.backendError],
  ['controllerOffline', handlers.handleOffline],
  ['shcInvalidOperation', handlers.handleInvalid],
  ['communicationFailed', handlers.commFailed],
  ['invalidTokenRequest', handlers.tokenError],
  ['userAlreadyExist', handlers.userError],
  ['unsupportedRequest', handlers.transparentError],
  ['configurationLocked', handlers.handleLocked],
  ['connectionAlreadyExist', handlers.ignoreError],
  ['serviceUnavailable', handlers.handleDowntime],
  ['sessionNotFound', handlers.handleNotFound],
  ['tokenLifeTimeExpired', handlers.handleExpired],
  ['termsAndConditions', handlers.handleChanged],
  ['userHasNoShc', handlers.handleMissing],
  ['accessNotAllowed', handlers.handleForbidden],
  ['serviceBusy', handlers.handleHeavyLoad],
];

/** Tells the request layer what to do about each kind of failure. Once, at the start of the app. */
export function errorHandlerRegistration(): void {
  for (const [name, handler] of table) {
    errorHandlerRegistry.withHandler(staticConfig.errorCodes[name], handler);
  }
}

/*
 * Starts the log while loading, then registers error handlers, event handlers and stores, in this
 * order.
 */
import './startupLog.ts';
import { errorHandlerRegistration } from '../load/errorHandlerRegistration.ts';
import { eventHandlerRegistration } from '../load/eventHandlerRegistration.ts';
import { storeRegistration } from './storeRegistration.ts';

errorHandlerRegistration();
eventHandlerRegistration();
storeRegistration();

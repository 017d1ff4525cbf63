import './startupLog.ts';
import { eventHandlerRegistration } from '../load/eventHandlerRegistration.ts';
import { storeRegistration } from './storeRegistration.ts';
import { errorHandlerRegistration } from '../load/errorHandlerRegistration.ts';

errorHandlerRegistration();
eventHandlerRegistration();
storeRegistration();

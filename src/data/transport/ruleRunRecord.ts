import type { ActionDto } from '../domain/records.ts';
import { createShcAction } from './actionRecords.ts';

/** Runs a rule by hand. */
export const postStateRequest = (ruleId: string): ActionDto => createShcAction('TriggerRule', { ruleId });

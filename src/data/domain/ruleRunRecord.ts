import type { ActionDto } from '../../records/ruleRecords.ts';
import { createShcAction } from './actionRecords.ts';

/** Runs a rule by hand. */
export const createRuleRunRequest = (ruleId: string): ActionDto => createShcAction('TriggerRule', { ruleId });

/*
 * Builds constant parameters and operator names for stored rules; a falsy operator becomes
 * 'Equal'.
 */
import type { ConstantParameter } from '../../records/ruleRecords.ts';

export const createConstantParameter = (value: unknown): ConstantParameter => ({ type: 'Constant', value });

export const createOperatorParameter = (operator?: string): string => String(operator || 'Equal');

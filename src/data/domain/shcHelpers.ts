/** What screens ask about the central unit; plug-ins receive this module as their `shcOperations`. */
export { getShcType, isShcQuorelOrVirtual, isShcVirtual } from './currentShc.ts';
export { getShc, isShc } from './shcDeviceHelpers.ts';
export { registerVshc } from '../transport/shcCommands.ts';

/** What screens ask about the central unit; plug-ins receive this module as their `shcOperations`. */
export { getShcType, isShcQuorelOrVirtual, isShcVirtual } from '../data/domain/currentShc.ts';
export { getShc, isShc } from '../data/domain/shcDeviceHelpers.ts';
export { registerVshc } from '../signIn/unitRegistration.ts';

/** What plug-ins may ask about the central unit: their `shcOperations`. */
export { getShcType, isShcQuorelOrVirtual, isShcVirtual } from '../data/domain/currentShc.ts';
export { getShc, isShc } from '../data/domain/shcDeviceHelpers.ts';
export { registerVshc } from '../setup/unitRegistration.ts';

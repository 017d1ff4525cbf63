/*
 * Keeps the version and type of the current controller in one module variable, which the getters
 * and tests read anew at each call. Setting replaces the pair as a whole, and resetting brings
 * back the empty one.
 */
import { staticConfig } from '../../config/staticConfig.ts';

const { SHC_TYPE, SHC_VERSIONS } = staticConfig.generalStatic;

const unknownShc = { shcVersion: '', shcType: '' };
let current = unknownShc;

/** `version` is "major.minor". */
export function setCurrentShc(version: string, type: string): void {
  current = { shcVersion: version, shcType: type };
}

export function resetCurrentShc(): void {
  // The shared empty pair can be used again because no code here changes a pair in place.
  current = unknownShc;
}

export const getShcVersion = (): string => current.shcVersion;
export const getShcType = (): string => current.shcType;

// Before the controller status is known every test is false: "not second generation" doesn't mean classic.
export const isShcClassic = (): boolean => current.shcType === SHC_TYPE.CLASSIC;
/**
 * The version has to match exactly as text, so a later one doesn't count.
 */
export const isShcClassic21 = (): boolean => isShcClassic() && current.shcVersion === SHC_VERSIONS.CLASSIC21;
export const isShcClassic30 = (): boolean => isShcClassic() && current.shcVersion === SHC_VERSIONS.CLASSIC30;
export const isShcQuorel = (): boolean => current.shcType === SHC_TYPE.QUOREL;
export const isShcVirtual = (): boolean => current.shcType === SHC_TYPE.VIRTUAL;
export const isShcQuorelOrVirtual = (): boolean => isShcQuorel() || isShcVirtual();

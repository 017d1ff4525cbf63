import { DataObjectHelper } from '../rules/dataObjectHelper.ts';
import { PropertyFactory } from './sliderProperties.ts';

/** Each plug-in gets it as `__api__.sharedHelpers`. */
export const sharedHelpers = { DataObjectHelper, PropertyFactory };

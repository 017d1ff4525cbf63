import { DataObjectHelper } from '../rules/model/dataObjectHelper.ts';
import { PropertyFactory } from './sliderProperties.ts';

/** Each plug-in gets it as `__api__.sharedHelpers`. */
export const sharedHelpers = { DataObjectHelper, PropertyFactory };

import { cloneDeepWith } from 'es-toolkit';

const isComponent = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && '$$typeof' in value;

/**
 * Of something that holds a plug-in's functions and components. These stay themselves: the copy of a `memo(…)` would
 * be another component, and lose its state.
 */
export const deepCopy = <T>(value: T): T =>
  cloneDeepWith(value, (part) => (isComponent(part) ? part : undefined));

import { cloneDeepWith } from 'es-toolkit';

const isComponent = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && '$$typeof' in value;

/** Of a part of the editor's model. A plug-in's component in it stays itself: its copy would be another component. */
export const deepCopy = <T>(value: T): T =>
  cloneDeepWith(value, (part) => (isComponent(part) ? part : undefined));

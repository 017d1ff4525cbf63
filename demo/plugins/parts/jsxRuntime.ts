// Stands in for "react/jsx-runtime" inside plug-ins.
import { appReact } from './host.ts';

export const { Fragment } = appReact;

export function jsx(type: any, { children, ...properties }: any, key?: string) {
  // createElement reads the key from the properties, so one that is passed separately has to be
  // put back among them.
  const all = key === undefined ? properties : { ...properties, key };
  return Array.isArray(children)
    ? appReact.createElement(type, all, ...children)
    : appReact.createElement(type, all, children);
}
export const jsxs = jsx;

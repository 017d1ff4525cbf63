import * as listItems from './listItems.tsx';
import * as pageElements from './pageElements.tsx';
import * as progress from './progress.tsx';
import * as sectionHeaders from './sectionHeaders.tsx';
import { ServiceStatusIndicator } from './serviceStatusIndicator.tsx';

/** The building blocks of pages as plug-ins get them: one record. The app's screens import the members. */
export const BasicElements = {
  ...pageElements,
  ...sectionHeaders,
  ...listItems,
  ...progress,
  StateIndicator: ServiceStatusIndicator,
};

import * as listItems from './lists/listItems.tsx';
import * as sectionHeaders from './lists/sectionHeaders.tsx';
import { ServiceStatusIndicator } from './lists/serviceStatusIndicator.tsx';
import * as pageElements from './pages/pageElements.tsx';
import * as progress from './pages/progress.tsx';

/** The building blocks of pages as plug-ins get them: one record. The app's screens import the members. */
export const BasicElements = {
  ...pageElements,
  ...sectionHeaders,
  ...listItems,
  ...progress,
  StateIndicator: ServiceStatusIndicator,
};

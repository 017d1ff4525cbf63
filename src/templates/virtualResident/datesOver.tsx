/*
 * Shows one localised message, looked up by its key, as an error banner.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';

export const DatesOver = () => (
  <ErrorBanner text={coreLocalise('AbstractScenarioVirtualResident_DatesOver')} />
);

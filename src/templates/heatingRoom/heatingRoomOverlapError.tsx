import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';

/** By this id the controller shows and hides it. */
export const overlapErrorId = 'overlappingSectionError';

export const HeatingRoomOverlapError = ({ isHidden }: { isHidden?: boolean }) =>
  isHidden ? null : (
    <ErrorBanner
      id={overlapErrorId}
      text={coreLocalise('AbstractScenarioHeatingARoomEliminateOverlapping')}
    />
  );

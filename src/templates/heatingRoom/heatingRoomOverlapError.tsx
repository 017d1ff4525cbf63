import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import type { HeatingRoomViewModel } from './heatingRoomViewModel.ts';

/** Speaks of times only. What else may be wrong is said where it stands. */
export const HeatingRoomOverlapError = ({ viewModel }: { viewModel: HeatingRoomViewModel }) =>
  viewModel.haveConflictingTimes() ? (
    <ErrorBanner
      id="overlappingSectionError"
      text={coreLocalise('AbstractScenarioHeatingARoomEliminateOverlapping')}
    />
  ) : null;

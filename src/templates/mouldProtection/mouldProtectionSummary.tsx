/*
 * Draws the roles that the view model lists for its current answers, blank devices included.
 */
import { MouldProtectionRoles } from './mouldProtectionRoles.tsx';
import type { MouldProtectionViewModel } from './mouldProtectionViewModel.ts';

export const MouldProtectionSummary = ({ viewModel }: { viewModel: MouldProtectionViewModel }) => (
  <MouldProtectionRoles roles={viewModel.getLocations()} />
);

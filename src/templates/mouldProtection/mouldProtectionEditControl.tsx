/*
 * Shows the chosen devices by role in a finished protection and leads to the page where one is
 * replaced. A click first notes the role and its device in the view model and then goes to the
 * link.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { MouldNotice } from './mouldNotice.tsx';
import { MouldProtectionRoles } from './mouldProtectionRoles.tsx';
import type { MouldProtectionRole, MouldProtectionViewModel } from './mouldProtectionViewModel.ts';

const { Notification } = staticConfig.generalStatic.MOULD_PROTECTION_LOCATION_TYPE;

interface MouldProtectionEditControlProps {
  viewModel: MouldProtectionViewModel;
  editLocationLink: string;
}

export function MouldProtectionEditControl({ viewModel, editLocationLink }: MouldProtectionEditControlProps) {
  const replace = ({ locationId, devices: [device] }: MouldProtectionRole): void => {
    const locationName = device && 'locationName' in device ? device.locationName : undefined;
    viewModel.setSelectedLocations({ locationId, locationName, device });
    NavigationHistoryCache.goTo(editLocationLink);
  };
  // The notification has no device to replace, so it is taken out of the roles and shown as a
  // notice below them.
  const roles = viewModel.getLocations().filter(({ locationId }) => locationId !== Notification);
  return (
    <>
      <MouldProtectionRoles roles={roles} onClick={replace} />
      {viewModel.getAction().notification && <MouldNotice />}
    </>
  );
}

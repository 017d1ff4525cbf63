/*
 * Lists the roles with their devices, to read or to click. With `onClick` the rows get an arrow
 * and hand over the whole role rather than the device. A device without a label gets the text for
 * a missing one, on a copy, so the role itself stays unchanged.
 */
import type { ReactNode } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { TemplateDevicePickList } from '../pages/templateDevicePickList.tsx';
import type { MouldProtectionRole } from './mouldProtectionViewModel.ts';

interface MouldProtectionRolesProps {
  roles: readonly MouldProtectionRole[];
  /** Without it the list only tells. */
  onClick?: (role: MouldProtectionRole) => void;
}

/** Which device does what. */
export const MouldProtectionRoles = ({ roles, onClick }: MouldProtectionRolesProps): ReactNode =>
  roles.map((role) => (
    <section key={role.locationId}>
      <LabelWithDescription text={role.locationName} />
      <TemplateDevicePickList
        devices={role.devices.map((device) => ({
          ...device,
          label: device.label || coreLocalise('MouldReductionMissingDeviceTag'),
        }))}
        outputIconMode={onClick ? 'Arrow' : undefined}
        onSelectionChanged={onClick && (() => onClick(role))}
      />
    </section>
  ));

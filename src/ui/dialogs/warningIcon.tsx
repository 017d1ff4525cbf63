import { staticConfig } from '../../config/staticConfig.ts';
import { SvgIcon } from '../svgIcon.tsx';

const { OverlayError } = staticConfig.generalStatic.System;

/** Above the title of a dialog that asks for care. */
export const WarningIcon = () => (
  <div className="warning">
    <SvgIcon iconName={OverlayError} />
  </div>
);

/** The same for `Modal`, which draws its icon itself. */
export const warningLook = {
  iconRequired: true,
  modalIconName: OverlayError,
  iconParentDivClass: 'warning',
} as const;

/*
 * Tells the user in a dialog that the device wasn't saved. It keeps no state of its own: `show`
 * opens it, and the dialog's own ways of closing and the OK button all call `onClose`.
 */
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { TextDialog } from '../ui/dialogs/textDialog.tsx';

/** The room holds as many of these devices as it can. */
export function DeviceSaveErrorModal({ show, onClose }: { show?: boolean; onClose: () => void }) {
  return (
    <TextDialog
      show={show}
      onHide={onClose}
      closeButton
      closedOutside
      warning
      title={coreLocalise('DeviceSaveError')}
      text={coreLocalise('InclusionFailedMaximumDeviceTagInSameLocation')}
    >
      <Button onClick={onClose}>{coreLocalise('OkTag')}</Button>
    </TextDialog>
  );
}

/*
 * Wraps the device deletion dialog with texts for a picture: the body stays empty at first and
 * carries the error text once hasFailed is set, while all other props pass through unchanged.
 */
import { coreLocalise } from '../text/localisationHelpers.ts';
import { DeleteDeviceModal } from '../ui/dialogs/deleteDeviceModal.tsx';

export interface DeletePictureModalProps {
  show?: boolean;
  /** The picture is still there. */
  hasFailed?: boolean;
  onCancel?: () => void;
  onDelete?: () => void;
}

export function DeletePictureModal({ hasFailed, ...props }: DeletePictureModalProps) {
  const texts = {
    title: coreLocalise('DeletePictureTag'),
    body: hasFailed ? coreLocalise('AccountErrorTag') : '',
    proceed: coreLocalise('OkTag'),
    cancel: coreLocalise('CancelTag'),
  };
  return <DeleteDeviceModal {...props} customText={texts} />;
}

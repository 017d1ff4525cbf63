import { coreLocalise } from '../text/localisationHelpers.ts';
import { DeleteDeviceModal } from '../ui/dialogs/deleteDeviceModal.tsx';

export interface DeletePictureModalProps {
  show?: boolean;
  onCancel?: () => void;
  onDelete?: () => void;
}

export function DeletePictureModal(props: DeletePictureModalProps) {
  const texts = {
    title: coreLocalise('DeletePictureTag'),
    body: '',
    proceed: coreLocalise('OkTag'),
    cancel: coreLocalise('CancelTag'),
  };
  return <DeleteDeviceModal {...props} customText={texts} />;
}

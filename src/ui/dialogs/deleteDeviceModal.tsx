/*
 * Asks whether a device shall go, with each of the four texts either given by a plug-in or taken
 * from the localised defaults. It removes nothing and keeps no state: the buttons call the owner,
 * which takes the dialog away through `show`.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../button.tsx';
import { TextDialog } from './textDialog.tsx';

interface Texts {
  title?: string;
  body?: string;
  proceed?: string;
  cancel?: string;
}

export interface DeleteDeviceModalProps {
  show?: boolean;
  /** A plug-in's own words, already localised; a plain text stands for the body. */
  customText?: string | Texts;
  /** A tap outside counts as the way back. */
  closedOutside?: boolean;
  onCancel?: () => void;
  onDelete?: () => void;
}

export function DeleteDeviceModal({
  show,
  customText,
  closedOutside,
  onCancel,
  onDelete,
}: DeleteDeviceModalProps) {
  // 'Gone for good' becomes `{ body: 'Gone for good' }`, so title and buttons keep their defaults;
  // without custom words the empty object lets all four fall back.
  const custom: Texts = typeof customText === 'string' ? { body: customText } : (customText ?? {});
  return (
    <TextDialog
      show={show}
      onHide={onCancel}
      closeButton
      closedOutside={closedOutside}
      warning
      title={custom.title ?? coreLocalise('DeviceDeleteConfirmTitleTag')}
      text={<p>{custom.body ?? coreLocalise('DeviceDeleteConfirmBodyTag')}</p>}
    >
      <Button look="danger" onClick={() => onDelete?.()}>
        {custom.proceed ?? coreLocalise('ProceedDeleteButtonCaptionTag')}
      </Button>
      <Button look="secondary" onClick={() => onCancel?.()}>
        {custom.cancel ?? coreLocalise('CancelDeleteButtonCaptionTag')}
      </Button>
    </TextDialog>
  );
}

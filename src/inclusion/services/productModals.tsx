/*
 * Holds the dialogs around installing, updating and removing a product. None of them keeps state:
 * the caller shows and hides them through `show` and hears of the user's choice through callbacks.
 * Texts that are passed in replace the general ones.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';

interface ProductModalProps {
  show: boolean;
  /** In place of what is said about any product. */
  title?: string;
  description?: string;
  /**
   * Means that the dialog was dismissed; work that is already under way isn't stopped from here.
   */
  onCancel: () => void;
}

/**
 * A missing title gets the general text, but a missing description leaves the body empty.
 */
export function UninstallProductModal({
  show,
  title,
  description = '',
  onDelete,
  onCancel,
}: ProductModalProps & { onDelete: () => void }) {
  return (
    <DeleteDeviceModal
      show={show}
      customText={{
        title: title ?? coreLocalise('UninstallProduct'),
        body: description,
        proceed: coreLocalise('DeleteButtonTag'),
        cancel: coreLocalise('ProductDeletionConfirmationNo'),
      }}
      onDelete={onDelete}
      onCancel={onCancel}
    />
  );
}

export function UpdatingProductModal({ show, title, description, onCancel }: ProductModalProps) {
  // Hiding the dialog and pressing its button both end in `onCancel`, so the caller has one case
  // to handle.
  return (
    <TextDialog
      show={show}
      onHide={onCancel}
      picture={<InlinePendingAnimation />}
      title={title ?? coreLocalise('UpdatingProductTag')}
      text={<p>{description ?? coreLocalise('TimeNote5Mins')}</p>}
    >
      <Button look="secondary" onClick={onCancel}>
        {coreLocalise('CloseTag')}
      </Button>
    </TextDialog>
  );
}

/** Closing it only hides it. */
export function InstallingServiceModal({ show, onCancel }: Pick<ProductModalProps, 'show' | 'onCancel'>) {
  return (
    <TextDialog
      show={show}
      onHide={onCancel}
      closeButton
      picture={<InlinePendingAnimation />}
      title={coreLocalise('InstallingServiceTag')}
      text={<p>{coreLocalise('TimeNote5Mins')}</p>}
    />
  );
}

export function ServiceDetailsPendingModal({ show }: { show: boolean }) {
  // Gets no callback for hiding, so it is up to the caller to take it away through `show`.
  return <TextDialog show={show} picture={<InlinePendingAnimation />} />;
}

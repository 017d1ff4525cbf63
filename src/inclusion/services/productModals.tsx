import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { KitModal } from '../../ui/dialogs/kitModal.tsx';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';

interface ProductModalProps {
  show: boolean;
  /** In place of what is said about any product. */
  title?: string;
  description?: string;
  onCancel: () => void;
}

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
  return (
    <KitModal show={show} backdrop="static" onHide={onCancel}>
      <KitModal.Header>
        <InlinePendingAnimation />
        <KitModal.Title>{title ?? coreLocalise('UpdatingProductTag')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <p>{description ?? coreLocalise('TimeNote5Mins')}</p>
      </KitModal.Body>
      <KitModal.Footer>
        <Button look="secondary" onClick={onCancel}>
          {coreLocalise('CloseTag')}
        </Button>
      </KitModal.Footer>
    </KitModal>
  );
}

/** Closing it only hides it. */
export function InstallingServiceModal({ show, onCancel }: Pick<ProductModalProps, 'show' | 'onCancel'>) {
  return (
    <KitModal show={show} backdrop="static" onHide={onCancel}>
      <KitModal.Header closeButton>
        <InlinePendingAnimation />
        <KitModal.Title>{coreLocalise('InstallingServiceTag')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        <p>{coreLocalise('TimeNote5Mins')}</p>
      </KitModal.Body>
    </KitModal>
  );
}

export function ServiceDetailsPendingModal({ show }: { show: boolean }) {
  return (
    <KitModal show={show} backdrop="static">
      <KitModal.Header>
        <InlinePendingAnimation />
        <KitModal.Title />
      </KitModal.Header>
    </KitModal>
  );
}

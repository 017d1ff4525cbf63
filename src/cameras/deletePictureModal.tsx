import { staticConfig } from '../config/staticConfig.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

export interface DeletePictureModalProps {
  show?: boolean;
  onCancel?: () => void;
  onDelete?: () => void;
}

export function DeletePictureModal({ show, onCancel, onDelete }: DeletePictureModalProps) {
  return (
    <KitModal show={show} onHide={onCancel} backdrop="static">
      <KitModal.Header closeButton>
        <div className="warning">
          <SvgIcon iconName={staticConfig.generalStatic.System.OverlayError} />
        </div>
        <KitModal.Title>{coreLocalise('DeletePictureTag')}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body />
      <KitModal.Footer>
        <button type="button" className="button_square positive danger" onClick={onDelete}>
          {coreLocalise('OkTag')}
        </button>
        <button type="button" className="button_square positive secondary" onClick={onCancel}>
          {coreLocalise('CancelTag')}
        </button>
      </KitModal.Footer>
    </KitModal>
  );
}

import type { ReactNode } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../button.tsx';
import { KitModal } from '../dialogs/kitModal.tsx';
import { SvgButton } from '../svgButton.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import './pickerField.css';

interface PickerFieldProps {
  /** Names the field and its dialog. */
  label: string;
  /** Symbol of the sprite. */
  icon: string;
  text: string;
  isOpen: boolean;
  onOpen: () => void;
  /** The choice is discarded. */
  onClose: () => void;
  /** The dialog's content; it exists only while the dialog is open. */
  children: ReactNode;
}

/** A field that is filled in through a dialog. */
export function PickerField({ label, icon, text, isOpen, onOpen, onClose, children }: PickerFieldProps) {
  return (
    <div className="picker_field">
      <input
        type="text"
        className="input"
        readOnly
        value={text}
        aria-label={label}
        aria-haspopup="dialog"
        onClick={onOpen}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' && event.key !== ' ') return;
          event.preventDefault();
          // Enter would also save the form around the field.
          event.stopPropagation();
          onOpen();
        }}
      />
      <SvgIcon iconName={icon} />
      <KitModal show={isOpen} onHide={onClose}>
        <KitModal.Header>
          <SvgButton icon="cancel" alt="SvgAlt_ButtonCancel" className="close" onClick={onClose} />
          <KitModal.Title>{label}</KitModal.Title>
        </KitModal.Header>
        {children}
      </KitModal>
    </div>
  );
}

interface PickerPanelProps {
  disabled?: boolean;
  onSave: () => void;
  /** The spinners. */
  children: ReactNode;
}

export function PickerPanel({ disabled, onSave, children }: PickerPanelProps) {
  return (
    <>
      <KitModal.Body className="spinners">{children}</KitModal.Body>
      <KitModal.Footer>
        <Button className={disabled ? 'inactive' : undefined} disabled={disabled} onClick={onSave}>
          {coreLocalise('SaveButtonTag')}
        </Button>
      </KitModal.Footer>
    </>
  );
}

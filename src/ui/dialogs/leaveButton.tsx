import { useState } from 'react';
import { SvgButton } from '../svgButton.tsx';
import { UnsavedChangesModal } from './unsavedChangesModal.tsx';

export interface LeaveButtonProps {
  icon?: 'cancel' | 'back';
  alt?: string;
  isUnsaved: boolean;
  /** Whether it is worth asking, known at the tap; else the button drops what is unsaved. */
  canSave?: () => boolean;
  /** What is unsaved is on its way: the back key just leaves. */
  pending?: boolean;
  onSave: () => void;
  /** Also drops what is unsaved. */
  onLeave: () => void;
}

/** In the header of a form: leaves it, and asks first if something is unsaved, as the phone's back key then does. */
export function LeaveButton(props: LeaveButtonProps) {
  const { icon = 'cancel', alt, isUnsaved, canSave = () => isUnsaved, pending, onSave, onLeave } = props;
  const [isAsking, setIsAsking] = useState(false);
  const leave = () => (canSave() ? setIsAsking(true) : onLeave());
  return (
    <>
      <SvgButton icon={icon} alt={alt} onClick={leave} />
      <UnsavedChangesModal
        show={isAsking}
        onClose={() => setIsAsking(false)}
        onSave={onSave}
        onDiscard={onLeave}
        onBackKey={isUnsaved && !pending && leave}
      />
    </>
  );
}

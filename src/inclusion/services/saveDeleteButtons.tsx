import { useState } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { UninstallProductModal } from './productModals.tsx';

interface SaveDeleteButtonsProps {
  /** Without it there is nothing to save. */
  saveCallback?: () => void;
  saveDisabled?: boolean;
  deleteCallback: () => void;
  buttonName?: string;
  /** Of the question before anything is removed. */
  title?: string;
  description?: string;
}

export function SaveDeleteButtons(props: SaveDeleteButtonsProps) {
  const [isAsking, setAsking] = useState(false);
  const remove = () => {
    setAsking(false);
    props.deleteCallback();
  };
  return (
    <div className="form_buttons list_item">
      {props.saveCallback && (
        <button
          type="button"
          className="button_square positive"
          disabled={props.saveDisabled}
          onClick={props.saveCallback}
        >
          {coreLocalise('SaveButtonTag')}
        </button>
      )}
      <button type="button" className="button_square negative" onClick={() => setAsking(true)}>
        {props.buttonName ?? coreLocalise('DeleteButtonTag')}
      </button>
      <UninstallProductModal
        show={isAsking}
        title={props.title}
        description={props.description}
        onDelete={remove}
        onCancel={() => setAsking(false)}
      />
    </div>
  );
}

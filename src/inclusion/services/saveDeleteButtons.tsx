/*
 * Draws the save and delete buttons of a product page and puts a question before the deletion.
 * Saving calls the parent at once, while deleting first opens the dialog, and only its
 * confirmation reaches `deleteCallback`.
 */
import { useState } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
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
  // Kept here, so the parent needn't know that the question is being asked.
  const [isAsking, setAsking] = useState(false);
  const remove = () => {
    // Closes the question first, so that it doesn't cover what the parent shows during the
    // removal.
    setAsking(false);
    props.deleteCallback();
  };
  return (
    <div className="form_buttons list_item">
      {props.saveCallback && (
        <Button disabled={props.saveDisabled} onClick={props.saveCallback}>
          {coreLocalise('SaveButtonTag')}
        </Button>
      )}
      <Button look="negative" onClick={() => setAsking(true)}>
        {props.buttonName ?? coreLocalise('DeleteButtonTag')}
      </Button>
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

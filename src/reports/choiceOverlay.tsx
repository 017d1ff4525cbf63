import type { ReactNode } from 'react';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { ListGroup, ListGroupItem } from '../ui/lists/listGroup.tsx';

export interface Choice {
  id: string | number;
  label: string;
  active: boolean;
  onChoose: () => void;
}

interface ChoiceOverlayProps {
  title: string;
  choices: readonly Choice[];
  onClose: () => void;
  /** What surrounds the list, such as one that grows while it is scrolled. */
  around?: (list: ReactNode) => ReactNode;
}

/** A list over the screen, of which one is chosen. */
export function ChoiceOverlay({ title, choices, onClose, around = (list) => list }: ChoiceOverlayProps) {
  return (
    <KitModal show onHide={onClose}>
      <KitModal.Header closeButton>
        <KitModal.Title>{title}</KitModal.Title>
      </KitModal.Header>
      <KitModal.Body>
        {around(
          <ListGroup>
            {choices.map(({ id, label, active, onChoose }) => (
              <ListGroupItem key={id} active={active} onClick={onChoose}>
                {label}
              </ListGroupItem>
            ))}
          </ListGroup>,
        )}
      </KitModal.Body>
    </KitModal>
  );
}

import { type ReactNode, useState } from 'react';
import { Button } from '../ui/button.tsx';

/** Name → what is drawn under it. The component tests draw the same. */
export type Examples = Record<string, () => ReactNode>;

/** For dialogs and overlays: a button opens what `draw` gives. */
export function Opened({ label, draw }: { label: string; draw: (close: () => void) => ReactNode }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button look="plain" onClick={() => setOpen(true)}>
        {label}
      </Button>
      {open && draw(() => setOpen(false))}
    </>
  );
}

export const longText =
  'Ground floor hallway ceiling lamp beside the cupboard with the winter coats, Donaudampfschifffahrtsgesellschaftskapitän';

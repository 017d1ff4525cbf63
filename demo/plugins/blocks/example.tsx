/*
 * Gives the component examples their shared helpers: localized texts, two small holders of state
 * and a sample tree of rooms. `Opened` and `Kept` own the state and hand it, or the means to
 * change it, to a `draw` function, so an example can stay a plain expression without hooks of its
 * own.
 */
import { type ReactNode, useState } from 'react';
import { core } from '../parts/host.ts';
import type { Words } from '../parts/wording.ts';

export const say = (tag: string): string => core.localize(tag);

/** For dialogs and overlays: a button opens what `draw` gives. */
export function Opened({ draw }: { draw: (close: () => void) => ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" className="button_square positive secondary" onClick={() => setOpen(true)}>
        {say('OpenIt')}
      </button>
      {isOpen && draw(() => setOpen(false))}
    </>
  );
}

/** Keeps what a component reports, for those that leave that to their owner. */
export function Kept<V>({
  first,
  draw,
}: {
  first: V;
  draw: (value: V, keep: (value: V) => void) => ReactNode;
}) {
  // `first` counts at the first render alone; a later change of it leaves the kept value as it is.
  const [value, keep] = useState(first);
  return draw(value, keep);
}

/**
 * Texts are looked up at each call, not once at loading. Examples pick by position: index 0 is the
 * ground floor, and each floor needs at least one child.
 */
export const rooms = () => [
  {
    id: 'ground',
    label: say('GroundFloor'),
    children: [
      { id: 'kitchen', label: say('Kitchen'), icon: 'GR_Icons_Device_heating' },
      { id: 'hall', label: say('Hall'), icon: 'GR_Icons_Device_door' },
    ],
  },
  { id: 'upper', label: say('UpperFloor'), children: [{ id: 'bath', label: say('Bathroom') }] },
];

export const exampleWords: Words = {
  OpenIt: ['Show', 'Zeigen'],
  CloseIt: ['Close', 'Schließen'],
  Lamp: ['Floor lamp', 'Stehlampe'],
  GroundFloor: ['Ground floor', 'Erdgeschoss'],
  UpperFloor: ['Upper floor', 'Obergeschoss'],
  Kitchen: ['Kitchen', 'Küche'],
  Hall: ['Hall', 'Flur'],
  Bathroom: ['Bathroom', 'Bad'],
  Room: ['Room', 'Raum'],
  Brightness: ['Brightness', 'Helligkeit'],
  Address: ['Address', 'Adresse'],
  Looking: ['Looking for devices …', 'Geräte werden gesucht …'],
  Inside: ['What stands inside', 'Was darin steht'],
  NothingThere: ['There is nothing for this in your home', 'Dafür gibt es in Ihrem Zuhause nichts'],
  More: ['Row {number}', 'Zeile {number}'],
};

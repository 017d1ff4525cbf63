import { type PointerEvent, type MouseEvent, type ReactNode, useRef } from 'react';

interface Gesture {
  pointer: number;
  x: number;
  y: number;
  swiped: boolean;
}

const distance = 50;

/** Tells of a sideways swipe; the tap that ends it does not reach the content. */
export function SwipeArea({ onSwipe, children }: { onSwipe?: () => void; children?: ReactNode }) {
  const gesture = useRef<Gesture | undefined>(undefined);

  const begin = (event: PointerEvent) => {
    // A second finger makes it another gesture.
    gesture.current = event.isPrimary
      ? { pointer: event.pointerId, x: event.clientX, y: event.clientY, swiped: false }
      : undefined;
  };
  const move = (event: PointerEvent) => {
    const current = gesture.current;
    if (!current || current.swiped || event.pointerId !== current.pointer || event.buttons === 0) return;
    const sideways = Math.abs(event.clientX - current.x);
    if (sideways < distance || sideways <= Math.abs(event.clientY - current.y)) return;
    current.swiped = true;
    onSwipe?.();
  };
  const stopTap = (event: MouseEvent) => {
    // A click by keyboard has no detail and belongs to no gesture.
    if (!gesture.current?.swiped || event.detail === 0) return;
    gesture.current = undefined;
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    <div
      style={{ touchAction: 'pan-y' }}
      onPointerDownCapture={begin}
      onPointerMoveCapture={move}
      onPointerCancelCapture={() => (gesture.current = undefined)}
      onClickCapture={stopTap}
    >
      {children}
    </div>
  );
}

import { type KeyboardEvent, type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SvgIcon } from '../svgIcon.tsx';
import './spinner.css';

interface SpinnerProps {
  label: string;
  value: number;
  /** The value in words, for those who cannot see it. */
  valueText?: string;
  /** Has room for words. */
  wide?: boolean;
  onStep: (step: 1 | -1) => void;
  children: ReactNode;
}

const arrows = [
  { step: 1, key: 'ArrowUp', icon: 'GR_Icons_System_date_time_picker_up', tag: 'PickerNextTag' },
  { step: -1, key: 'ArrowDown', icon: 'GR_Icons_System_date_time_picker_down', tag: 'PickerPreviousTag' },
] as const;

/** So many pixels of a swipe are one step. */
const STEP_HEIGHT = 16;

/** Milliseconds until an arrow that is held goes on by itself, and from then on between its steps. */
const HOLD_TIME = 500;
const PACE = 100;

/** Milliseconds that the arrows rest before the value is read out. Else all steps on the way would be, one by one. */
const REST_TIME = 400;

interface ArrowProps {
  label: string;
  icon: string;
  onStep: () => void;
}

function Arrow({ label, icon, onStep }: ArrowProps) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const wasHeld = useRef(false);
  const stop = () => clearTimeout(timer.current);
  useEffect(() => stop, []);
  const goOn = () => {
    wasHeld.current = true;
    onStep();
    timer.current = setTimeout(goOn, PACE);
  };
  const onPointerDown = ({ target, pointerId, button }: PointerEvent) => {
    stop();
    wasHeld.current = false;
    if (button !== 0) return;
    // Else a finger that slips off would not leave the arrow, as a mouse does.
    (target as Element).releasePointerCapture(pointerId);
    timer.current = setTimeout(goOn, HOLD_TIME);
  };
  return (
    <button
      type="button"
      className="button_icon"
      aria-label={label}
      onPointerDown={onPointerDown}
      onPointerUp={stop}
      onPointerLeave={stop}
      // The phone's menu would take the touch away.
      onContextMenu={(event) => event.preventDefault()}
      // Lifting the finger is a click, too; one by keyboard has no detail.
      onClick={({ detail }) => (detail === 0 || !wasHeld.current) && onStep()}
    >
      <SvgIcon iconName={icon} />
    </button>
  );
}

/**
 * A screen reader tells the value itself where that has the focus, but not on an arrow. This gives the text to read out
 * there: where the arrows have led to, once they rest.
 */
function useToldValue(text: string): { told: string; tellNext: () => void } {
  const [told, setTold] = useState('');
  const isAwaited = useRef(false);
  useEffect(() => {
    if (!isAwaited.current) return undefined;
    const timer = setTimeout(() => {
      isAwaited.current = false;
      setTold(text);
    }, REST_TIME);
    return () => clearTimeout(timer);
  }, [text]);
  return { told: told === text ? told : '', tellNext: () => (isAwaited.current = true) };
}

/** A value between an arrow up and an arrow down. A swipe over it takes many steps at once, and so does holding an arrow. */
export function Spinner({ label, value, valueText, wide, onStep, children }: SpinnerProps) {
  const { told, tellNext } = useToldValue(valueText ?? String(value));
  const press = (step: 1 | -1) => {
    tellNext();
    onStep(step);
  };
  const [up, down] = arrows.map(({ step, icon, tag }) => (
    <Arrow key={tag} label={`${label}: ${coreLocalise(tag)}`} icon={icon} onStep={() => press(step)} />
  ));
  /** Where the next step counts from. */
  const swipe = useRef(0);
  const onPointerDown = ({ currentTarget, pointerId, clientY }: PointerEvent) => {
    currentTarget.setPointerCapture(pointerId);
    swipe.current = clientY;
  };
  const onPointerMove = ({ currentTarget, pointerId, clientY }: PointerEvent) => {
    if (!currentTarget.hasPointerCapture(pointerId)) return;
    const steps = Math.trunc((swipe.current - clientY) / STEP_HEIGHT);
    swipe.current -= steps * STEP_HEIGHT;
    for (let count = Math.abs(steps); count > 0; count--) onStep(steps > 0 ? 1 : -1);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const arrow = arrows.find(({ key }) => key === event.key);
    if (!arrow) return;
    event.preventDefault();
    onStep(arrow.step);
  };
  return (
    <div className={wide ? 'spinner wide' : 'spinner'}>
      {up}
      <div
        className="spinner_value"
        role="spinbutton"
        tabIndex={0}
        aria-label={label}
        aria-valuenow={value}
        aria-valuetext={valueText}
        onKeyDown={onKeyDown}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
      >
        {children}
      </div>
      {down}
      <span className="only_heard" role="status">
        {told}
      </span>
    </div>
  );
}

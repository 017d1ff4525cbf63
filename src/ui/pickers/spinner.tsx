import type { KeyboardEvent, ReactNode } from 'react';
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

/** A value between an arrow up and an arrow down. */
export function Spinner({ label, value, valueText, wide, onStep, children }: SpinnerProps) {
  const [up, down] = arrows.map(({ step, icon, tag }) => (
    <button
      key={tag}
      type="button"
      className="button_icon"
      aria-label={`${label}: ${coreLocalise(tag)}`}
      onClick={() => onStep(step)}
    >
      <SvgIcon iconName={icon} />
    </button>
  ));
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
      >
        {children}
      </div>
      {down}
    </div>
  );
}

/*
 * Turns up to two pairs of icon and action into buttons, whose side is passed on as a class name.
 */
import { SvgButton } from '../svgButton.tsx';
import './topButtons.css';

export interface TopButton {
  icon: string;
  action: () => void;
}

/** Circular buttons over a full-screen page. */
export function TopButtons({ leftButton, rightButton }: { leftButton?: TopButton; rightButton?: TopButton }) {
  // A side without a button draws nothing, as React leaves out undefined.
  const draw = (button: TopButton | undefined, side: string) =>
    button && <SvgButton anchor className={side} icon={button.icon} onClick={button.action} />;
  return (
    <div className="top_buttons">
      {draw(leftButton, 'left')}
      {draw(rightButton, 'right')}
    </div>
  );
}

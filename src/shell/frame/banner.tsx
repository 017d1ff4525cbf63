import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { classes } from '../../ui/classes.ts';
import { SwipeArea } from '../../ui/lists/swipeArea.tsx';
import { Markup } from '../../ui/markup.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { isForLink } from '../../ui/tappable.ts';
import './banner.css';

interface BannerProps {
  className?: string;
  icon: string;
  title?: ReactNode;
  /** Markup. */
  text?: string;
  /** A tap anywhere but on a button or a link. */
  onOpen?: () => void;
  /** The close button, or a swipe. */
  onClose: () => void;
  /** Buttons. */
  children?: ReactNode;
}

/** A card that floats over the foot of the page. */
export function Banner({ className, icon, title, text, onOpen, onClose, children }: BannerProps) {
  const place = useRef<HTMLDivElement>(null);
  // So that the end of the page can be scrolled out from below.
  useLayoutEffect(() => {
    const { current } = place;
    const area = current!.closest('.main-container')?.querySelector<HTMLElement>('.main_page_wrapper');
    area?.style.setProperty('--banner-room', `${current!.offsetHeight}px`);
  });
  const heading = <strong className="banner_title">{title}</strong>;
  return (
    <div className="banner_place" ref={place}>
      <SwipeArea onSwipe={onClose}>
        {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions */}
        <div
          className={classes('notification app', className)}
          onClick={onOpen && ((event) => (isForLink(event) ? onClose() : onOpen()))}
        >
          <SvgIcon iconName={icon} />
          <div className="banner_text">
            {onOpen ? <button type="button">{heading}</button> : heading}
            {text && <Markup text={text} />}
            {children && <div className="banner_actions">{children}</div>}
          </div>
          <SvgButton icon="cancelSmall" alt="SvgAlt_ButtonClose" className="button_icon" onClick={onClose} />
        </div>
      </SwipeArea>
    </div>
  );
}

import { type ReactNode, useEffect, useId, useRef, useState } from 'react';
import { classes } from '../classes.ts';
import { tappable } from '../tappable.ts';
import './panel.css';

export interface PanelProps {
  header?: ReactNode;
  /** With it the header is a heading: a screen reader jumps from one to the next. */
  headingLevel?: 2 | 3;
  /** Controls beside the header: inside, a screen reader would not find them. */
  action?: ReactNode;
  defaultExpanded?: boolean;
  /** With it only the owner opens and closes the panel. */
  expanded?: boolean;
  onToggle?: (expanded: boolean) => void;
  /** It has closed, and its body is still seen on its way out. */
  isClosing?: boolean;
  id?: string;
  className?: string;
  children?: ReactNode;
}

export function Panel({
  header,
  headingLevel,
  action,
  defaultExpanded = false,
  expanded,
  onToggle,
  isClosing = false,
  id,
  className,
  children,
}: PanelProps) {
  const [own, setOwn] = useState(defaultExpanded);
  const isOpen = expanded ?? own;
  const wasOpen = useRef(isOpen);
  const bodyId = useId();

  useEffect(() => {
    const hasOpened = isOpen && !wasOpen.current;
    wasOpen.current = isOpen;
    if (!hasOpened) return;
    // Sliders and carousels inside could not measure themselves while hidden.
    const timer = setTimeout(() => window.dispatchEvent(new Event('resize')));
    return () => clearTimeout(timer);
  }, [isOpen]);

  const toggle = () => {
    setOwn(!isOpen);
    onToggle?.(!isOpen);
  };
  return (
    <div id={id} className={classes('panel', isOpen && 'open', className)}>
      {/* Around the button: what lies inside of one is no heading for a phone's screen reader. */}
      <div className="panel_heading" role={headingLevel && 'heading'} aria-level={headingLevel}>
        <div className="panel_header" aria-expanded={isOpen} aria-controls={bodyId} {...tappable(toggle)}>
          {header}
        </div>
      </div>
      {action}
      <div className="panel_body" id={bodyId} hidden={!isOpen && !isClosing} inert={isClosing}>
        {children}
      </div>
    </div>
  );
}

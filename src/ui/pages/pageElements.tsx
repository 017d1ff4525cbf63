/*
 * Draws the frames that pages put around their content: a header, a page or wizard step that has
 * one, a full-height container with a button below, and columns. The other two headers are built
 * on `PageHeader`, which measures itself and writes its height to a CSS variable on the enclosing
 * page wrapper, where stylesheets can use it. The rest only arrange what they are given in classed
 * elements. Nothing here keeps React state; handlers and pending flags belong to the caller.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { Button, type ButtonLook } from '../button.tsx';
import { classes } from '../classes.ts';
import { SvgButton } from '../svgButton.tsx';
import { PageTitle } from './pageTitle.tsx';
import { InlinePendingAnimation } from './progress.tsx';
import './pageElements.css';

export interface PageHeaderProps {
  /** An empty text: the page has its main heading further down. */
  title?: ReactNode;
  /** Stands at the right. */
  action?: ReactNode;
  noBackground?: boolean;
  className?: string;
  /** Stand at the left: a back button or the menu button. */
  children?: ReactNode;
}

export function PageHeader({ title, action, noBackground, className, children }: PageHeaderProps) {
  const header = useRef<HTMLElement>(null);
  // Section headers stick below it, and with large letters it is higher.
  useLayoutEffect(() => {
    // Kept in a constant, since React empties the ref when the header goes, while the observer's
    // callback may still need the element.
    const { current } = header;
    const page = current!.closest<HTMLElement>('.main_page_wrapper');
    // Outside such a wrapper there is nowhere to put the height, so nothing is observed and there
    // is nothing to clean up.
    if (!page) return undefined;
    // An observer also reports once when it begins to observe, so the first height needs no call
    // of its own.
    const observer = new ResizeObserver(() =>
      page.style.setProperty('--header-height', `${current!.offsetHeight}px`),
    );
    observer.observe(current!);
    return () => observer.disconnect();
  }, []);
  // Only an empty string leaves out the heading: an undefined title still draws an `h1`. The bare
  // `div` takes its place, so that the action remains the third child.
  return (
    <header ref={header} className={classes('page_header', noBackground && 'no_background', className)}>
      <div className="page_header_side">{children}</div>
      {title === '' ? <div /> : <PageTitle>{title}</PageTitle>}
      <div className="page_header_action">{action}</div>
    </header>
  );
}

export interface PageWithHeaderProps {
  title?: ReactNode;
  /** Key of the icon button's icon; no button without it. */
  button?: string;
  buttonHandler?: () => void;
  action?: ReactNode;
  className?: string;
  children?: ReactNode;
}

export function PageWithHeader({
  title,
  button,
  buttonHandler,
  action,
  className,
  children,
}: PageWithHeaderProps) {
  // The class name goes to the outer element, not to the header.
  return (
    <div className={classes('page_with_header', className)}>
      <PageHeader title={title} action={action}>
        {button && <SvgButton icon={button} onClick={buttonHandler} />}
      </PageHeader>
      {children}
    </div>
  );
}

export interface WizardHeaderProps {
  title?: ReactNode;
  /** Such as "40%". */
  progress?: string;
  children?: ReactNode;
}

export function WizardHeader({ title, progress = '0%', children }: WizardHeaderProps) {
  // The text serves twice: "40%" is the width of the bar as it stands, and parsed it gives 40 for
  // screen readers. A title that is not plain text can't be a label, so the bar then has none.
  return (
    <div className="wizard_header">
      <PageHeader title={title}>{children}</PageHeader>
      <div
        className="wizard_progress"
        role="progressbar"
        aria-label={typeof title === 'string' ? title : undefined}
        aria-valuenow={Number.parseFloat(progress)}
      >
        <div style={{ width: progress }} />
      </div>
    </div>
  );
}

export interface FullbleedContainerProps {
  className?: string;
  buttonText?: ReactNode;
  buttonLook?: ButtonLook;
  onButtonClick?: () => void;
  buttonDisabled?: boolean;
  hideButton?: boolean;
  /** The button shows that its work is under way. */
  pendingAnimation?: boolean;
  children?: ReactNode;
}

export function FullbleedContainer(props: FullbleedContainerProps) {
  // A pending button can still be pressed unless the caller also disables it. `onButtonClick` is
  // called without the click event.
  return (
    <div className={classes('fullbleed_container', props.className)}>
      <div className="fullbleed_content">{props.children}</div>
      {!props.hideButton && (
        <div className="fullbleed_footer">
          <Button
            look={props.buttonLook}
            disabled={props.buttonDisabled}
            aria-busy={props.pendingAnimation || undefined}
            onClick={() => props.onButtonClick?.()}
          >
            {props.pendingAnimation && <InlinePendingAnimation />}
            {props.buttonText}
          </Button>
        </div>
      )}
    </div>
  );
}

export function MainContentFrame({ children }: { children?: ReactNode }) {
  return <div className="main_content">{children}</div>;
}

export interface MainContentWithSidesProps {
  side?: ReactNode;
  action?: ReactNode;
  className?: string;
  children?: ReactNode;
}

/**
 * The side and action columns are left out when empty; the main column is drawn even without
 * children.
 */
export function MainContentWithSides({ side, action, className, children }: MainContentWithSidesProps) {
  return (
    <div className={classes('content_with_sides', className)}>
      {side && <div className="content_side">{side}</div>}
      <div className="content_main">{children}</div>
      {action && <div className="content_action">{action}</div>}
    </div>
  );
}

/*
 * Provides the building blocks for rows in a list: plain text, links, tappable rows, rows with a
 * button, pictures, frames, a separator and a pending mark. They share the list_item class, and
 * the richer ones are put together from the simpler ones. A row that is a link or button as a
 * whole names itself with RowTitle, which is no heading for a screen reader, while other titled
 * rows use a real h3.
 */
import { type ReactNode, useId } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { Button } from '../button.tsx';
import { classes } from '../classes.ts';
import { Link } from '../link.tsx';
import { MainContentWithSides } from '../pages/pageElements.tsx';
import { InlinePendingAnimation } from '../pages/progress.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { tappable } from '../tappable.ts';
import { unbroken } from '../unbroken.tsx';
import { RowTitle } from './rowTitle.tsx';
import './listItems.css';

interface ListItemProps {
  title?: ReactNode;
  /** No section header stands above. */
  isTopLevel?: boolean;
  className?: string;
  children?: ReactNode;
}

/**
 * At the top level the title stays an h3 for the styles but is announced as level 2, so that no
 * heading level is skipped. Without a title there is no empty heading.
 */
export function ListItemMain({ title, isTopLevel, className, children }: ListItemProps) {
  return (
    <div className={classes('list_item', className)}>
      {title && <h3 aria-level={isTopLevel ? 2 : undefined}>{unbroken(title)}</h3>}
      {children}
    </div>
  );
}

export function ListItemInfo({ className, children }: Pick<ListItemProps, 'className' | 'children'>) {
  return <div className={classes('list_item info', className)}>{children}</div>;
}

export interface ListItemLinkContentProps {
  title?: ReactNode;
  description?: ReactNode;
  /** Symbol of the sprite. */
  icon?: string;
  linked?: boolean;
  noHover?: boolean;
  noArrow?: boolean;
  side?: ReactNode;
}

/**
 * A given side wins over the icon; because of the ??, only null or undefined falls back to it, so
 * side={false} leaves the place empty. The arrow depends on noArrow alone and also appears when
 * linked is false, where the title becomes a real heading.
 */
export function ListItemLinkContent(props: ListItemLinkContentProps) {
  const { title, description, icon, linked = true, noHover, noArrow, side } = props;
  return (
    <MainContentWithSides
      className={classes('list_item', linked && 'linked', noHover && 'no_hover')}
      side={side ?? (icon && <SvgIcon iconName={icon} />)}
      action={!noArrow && <SvgIcon iconName={staticConfig.generalStatic.System.Next} />}
    >
      {linked ? <RowTitle>{title}</RowTitle> : <h3>{unbroken(title)}</h3>}
      {description && <p>{description}</p>}
    </MainContentWithSides>
  );
}

export interface ListItemLinkProps {
  link: string;
  title?: ReactNode;
  description?: ReactNode;
  side?: ReactNode;
}

/**
 * Everything but the address goes on to the content, whose linked stays at its default of true.
 */
export function ListItemLink({ link, ...content }: ListItemLinkProps) {
  return (
    <Link to={link} className="list_item_tap">
      <ListItemLinkContent {...content} />
    </Link>
  );
}

export interface ListItemAnchorProps {
  title?: ReactNode;
  description?: ReactNode;
  /** What a tap opens: an arrow says so. */
  opens?: 'page' | 'browser';
  onClick?: () => void;
}

/**
 * Without opens there is no arrow, and the content stands in the row directly instead of in a
 * layout with sides.
 */
export function ListItemAnchor({ title, description, opens, onClick }: ListItemAnchorProps) {
  const { Next, Browser } = staticConfig.generalStatic.System;
  const content = (
    <>
      <RowTitle>{title}</RowTitle>
      {description && <p>{description}</p>}
    </>
  );
  return (
    <ListItemClickable onClick={onClick}>
      {opens ? (
        <MainContentWithSides action={<SvgIcon iconName={opens === 'browser' ? Browser : Next} />}>
          {content}
        </MainContentWithSides>
      ) : (
        content
      )}
    </ListItemClickable>
  );
}

export interface ListItemClickableProps {
  className?: string;
  onClick?: (event: unknown) => void;
  children?: ReactNode;
}

/**
 * tappable gets a handler even when onClick is missing, so the row is then still set up for taps,
 * which do nothing.
 */
export function ListItemClickable({ className, onClick, children }: ListItemClickableProps) {
  return (
    <div className={classes('list_item linked', className)} {...tappable((event) => onClick?.(event))}>
      {children}
    </div>
  );
}

export interface ActionListItemProps {
  title?: ReactNode;
  /** No section header stands above. */
  isTopLevel?: boolean;
  description?: ReactNode;
  buttonText?: ReactNode;
  onClick?: () => void;
}

/**
 * Many rows may carry the same button text, so the button is described by the row's title. The id
 * sits on a span inside the heading; without a title both the span and the reference are left out.
 * The owner's onClick gets no event.
 */
export function ActionListItem(props: ActionListItemProps) {
  const { title, isTopLevel, description, buttonText, onClick } = props;
  const titleId = useId();
  return (
    <ListItemMain title={title && <span id={titleId}>{unbroken(title)}</span>} isTopLevel={isTopLevel}>
      {description && <p>{description}</p>}
      <Button look="secondary" aria-describedby={title ? titleId : undefined} onClick={() => onClick?.()}>
        {unbroken(buttonText)}
      </Button>
    </ListItemMain>
  );
}

interface ListItemIFrameProps {
  src?: string;
  /** Not of the app's own making: its script reaches neither the phone nor the sign-in. */
  isForeign?: boolean;
}

/**
 * The key makes React build a new frame for each address instead of changing the standing one. The
 * frame is kept from screen readers and from the Tab key. A foreign one may run scripts but,
 * without allow-same-origin, counts as an origin of its own; other frames get no sandbox
 * attribute.
 */
export function ListItemIFrame({ src, isForeign }: ListItemIFrameProps) {
  // A changed address of a standing frame would add an entry to the browser's history.
  return (
    <div className="list_item picture">
      <iframe
        key={src}
        src={src}
        title=""
        aria-hidden
        tabIndex={-1}
        sandbox={isForeign ? 'allow-scripts' : undefined}
      />
    </div>
  );
}

/**
 * The empty alt text marks the picture as decoration, which screen readers pass over.
 */
export function ListItemImage({ src, className }: { src?: string; className?: string }) {
  return (
    <div className={classes('list_item picture', className)}>
      <img src={src} alt="" />
    </div>
  );
}

export function ListItemSeparator() {
  return <hr className="list_item_separator" />;
}

export function ListItemPendingAnimation() {
  return (
    <div className="list_item pending">
      <InlinePendingAnimation />
    </div>
  );
}

/*
 * Draws an icon that can be pressed, either as a real button or as a link that acts like one. Both
 * forms share their attributes, their content and one handler, which keeps the event to itself
 * before it calls `onClick`. The icon's text comes from `alt`, then from the tooltip, then from
 * the table of usual meanings.
 */
import type { KeyboardEvent, MouseEvent } from 'react';
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { classes } from './classes.ts';
import { SvgIcon } from './svgIcon.tsx';
import { tappable } from './tappable.ts';
import './svgButton.css';

export interface SvgButtonProps {
  /** Key of the configuration's `icons`. */
  icon: string;
  /** Tag or text; what the icon usually means when there is none. */
  alt?: string;
  onClick?: () => void;
  anchor?: boolean;
  className?: string;
  id?: string;
  /**
   * Also serves as the icon's text when `alt` is missing.
   */
  tooltip?: string;
  disabled?: boolean;
  /** Of a button that stays pressed. */
  pressed?: boolean;
}

const usualMeaning: Record<string, TextTag> = {
  back: 'SvgAlt_ButtonBack',
  cancel: 'SvgAlt_ButtonCancel',
  cancelSmall: 'SvgAlt_ButtonCancel',
  delete: 'SvgAlt_ButtonDelete',
  add: 'SvgAlt_ButtonAdd',
  edit: 'SvgAlt_ButtonEdit',
  share: 'SvgAlt_ButtonShare',
  refresh: 'SvgAlt_ButtonRefresh',
  settings: 'SvgAlt_ButtonSettings',
  search: 'SvgAlt_ButtonSearch',
  menu: 'SvgAlt_ButtonMenu',
  locationPin: 'SvgAlt_ButtonLocation',
  textShow: 'SvgAlt_ToggleVisibility',
  textHide: 'SvgAlt_ToggleVisibility',
};

/**
 * The usual meaning steps in just for an undefined `alt`. An empty text stays empty and makes the
 * icon decoration, as does an icon that the table does not know.
 */
export const iconOf = (icon: string, alt: string | undefined = usualMeaning[icon]) => (
  <SvgIcon iconName={(staticConfig.icons as Record<string, string>)[icon]} altText={alt} />
);

export function SvgButton(props: SvgButtonProps) {
  const { icon, alt, onClick, anchor, className, id, tooltip, disabled, pressed } = props;
  const attributes = {
    id,
    title: tooltip,
    className: classes('button_icon', className),
    'aria-pressed': pressed,
  };
  // Stopping the event keeps a surrounding row or card from taking the press as its own.
  // Preventing the default keeps the link form from following its "#", which would change the
  // address.
  const press = (event: MouseEvent | KeyboardEvent) => {
    event.stopPropagation();
    event.preventDefault();
    onClick?.();
  };
  const content = iconOf(icon, alt ?? tooltip);
  return anchor ? (
    <a href="#" {...attributes} {...tappable(press)}>
      {content}
    </a>
  ) : (
    <button type="button" disabled={disabled} {...attributes} onClick={press}>
      {content}
    </button>
  );
}

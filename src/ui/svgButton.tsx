import type { MouseEvent } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { classes } from './classes.ts';
import { SvgIcon } from './svgIcon.tsx';
import './svgButton.css';

export interface SvgButtonProps {
  /** Key of the configuration's `icons`. */
  icon: string;
  alt?: string;
  onClick?: () => void;
  anchor?: boolean;
  className?: string;
  id?: string;
  tooltip?: string;
  disabled?: boolean;
}

export function SvgButton({ icon, alt, onClick, anchor, className, id, tooltip, disabled }: SvgButtonProps) {
  const attributes = {
    id,
    title: tooltip,
    className: classes('button_icon', className),
    onClick: (event: MouseEvent) => {
      event.stopPropagation();
      event.preventDefault();
      onClick?.();
    },
  };
  const content = <SvgIcon iconName={(staticConfig.icons as Record<string, string>)[icon]} altText={alt} />;
  return anchor ? (
    <a href="#" role="button" {...attributes}>
      {content}
    </a>
  ) : (
    <button type="button" disabled={disabled} {...attributes}>
      {content}
    </button>
  );
}

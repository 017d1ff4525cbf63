/*
 * Draws a list row that can be tapped, with a title, an optional icon and subtitle, and the "next"
 * icon at its end.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { MainContentWithSides } from '../pages/pageElements.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { ListItemClickable } from './listItems.tsx';
import { RowTitle } from './rowTitle.tsx';

export interface IconTitleListItemProps {
  title?: ReactNode;
  subtitle?: ReactNode;
  /**
   * Without it the side of the row stays empty.
   */
  iconName?: string;
  className?: string;
  /**
   * Belongs to the whole row, not to the icon at its end, which has no handler of its own.
   */
  buttonClicked?: (event: unknown) => void;
}

export function IconTitleListItem(props: IconTitleListItemProps) {
  const { title, subtitle, iconName, className, buttonClicked } = props;
  return (
    <ListItemClickable className={className} onClick={buttonClicked}>
      <MainContentWithSides
        side={iconName && <SvgIcon iconName={iconName} />}
        action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}
      >
        <RowTitle>{title}</RowTitle>
        {subtitle && <p>{subtitle}</p>}
      </MainContentWithSides>
    </ListItemClickable>
  );
}

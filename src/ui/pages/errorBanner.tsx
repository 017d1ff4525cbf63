/*
 * Shows an error as a list row with an icon, announced by screen readers through its alert role.
 * The negative tabIndex lets code focus it while the Tab key passes it by.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { SvgIcon } from '../svgIcon.tsx';
import { MainContentWithSides } from './pageElements.tsx';
import '../lists/listItems.css';
import './errorBanner.css';

export function ErrorBanner({ id, text }: { id?: string; text?: ReactNode }) {
  return (
    <div className="list_item error_banner" id={id} role="alert" tabIndex={-1}>
      <MainContentWithSides side={<SvgIcon iconName={staticConfig.generalStatic.System.Error} />}>
        <p>{text}</p>
      </MainContentWithSides>
    </div>
  );
}

/*
 * Builds a page header whose button runs the caller's handler or, without one, goes a step back in
 * the navigation history. Icon and alternative text fall back to those of a back button.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { SvgIcon } from '../svgIcon.tsx';
import { PageHeader } from './pageElements.tsx';

export interface HeaderProps {
  localisedTitle?: string;
  /** Else one step back. */
  onClick?: () => void;
  inactive?: boolean;
  disableBackButton?: boolean;
  iconName?: string;
  altText?: string;
}

export function Header(props: HeaderProps) {
  const { localisedTitle, onClick, inactive, disableBackButton } = props;
  const { iconName = staticConfig.generalStatic.Header.Back, altText = 'SvgAlt_ButtonBack' } = props;
  const goBack = () => {
    // The inactive button is marked with aria-disabled only, which still lets clicks and focus
    // through, so the handler itself has to refuse.
    if (inactive) return;
    if (typeof onClick === 'function') onClick();
    else NavigationHistoryCache.goBack();
  };
  return (
    <PageHeader title={localisedTitle} className={inactive ? 'inactive' : undefined}>
      {!disableBackButton && (
        <button type="button" className="button_icon" aria-disabled={inactive || undefined} onClick={goBack}>
          <SvgIcon iconName={iconName} altText={altText} />
        </button>
      )}
    </PageHeader>
  );
}

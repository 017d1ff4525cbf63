import type { ReactNode } from 'react';
import { MenuButton } from '../../ui/menuButton.tsx';
import { PageHeader } from '../../ui/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { NoticePage } from './noticePage.tsx';

/** "DeviceSettings" → "Device settings" */
const titleOf = (name: string): string =>
  name.replace(/(Page|Screen)$/, '').replace(/(?<=[a-z])[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

/** Stands in for a screen whose subsystem does not exist yet. The screens nested in it show below. */
export function NotBuiltPage({ name, children }: { name: string; children?: ReactNode }) {
  const isInMenu = document.getElementById('children-render') !== null;
  return (
    <>
      <PageHeader title={titleOf(name)}>
        {isInMenu ? (
          <MenuButton />
        ) : (
          <SvgButton
            icon="back"
            alt="SvgAlt_ButtonBack"
            className="button_icon"
            onClick={() => NavigationHistoryCache.goBack()}
          />
        )}
      </PageHeader>
      <NoticePage
        picture={<SvgIcon iconName="GR_Icons_System_proposal" />}
        title={coreLocalise('NotBuiltTitle')}
        text={coreLocalise('NotBuiltBody')}
      />
      {children}
    </>
  );
}

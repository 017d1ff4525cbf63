/*
 * Shows a page with a header and a notice in the place of a screen, or passes the children through
 * when there are some. The screen's name picks the title, and the header carries either the menu
 * button or a way back through the navigation history.
 */
import { type ReactNode, use } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { MenuButton } from '../../ui/pages/menuButton.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { PageHeader } from '../../ui/pages/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { HasSideMenu } from './menuPageShell.tsx';

/** Of the pages that a person comes to now. */
const titles: Record<string, string> = {
  DevicesScreen: 'DevicesTag',
  MessageListPage: 'MessagesTag',
  ReportsPage: 'ReportsTag',
  ScenariosPage: 'ScenariosTag',
  StatesOverviewPage: 'StatesTag',
};

/** Stands in for a screen whose subsystem does not exist yet. A frame around other screens leaves them the place. */
export function NotBuiltPage({ name, children }: { name: string; children?: ReactNode }) {
  const hasSideMenu = use(HasSideMenu);
  // Children win over the notice, so a route that only frames others stays invisible. Without them
  // the name decides the title: 'ReportsPage' gives the text of 'ReportsTag', while a name missing
  // from the table gets the fixed title, which isn't localised.
  if (children) return children;
  return (
    <>
      <PageHeader title={titles[name] ? coreLocalise(titles[name]) : 'Brivola'}>
        {hasSideMenu ? (
          <MenuButton />
        ) : (
          NavigationHistoryCache.currentIndex > 0 && (
            <SvgButton
              icon="back"
              alt="SvgAlt_ButtonBack"
              className="button_icon"
              onClick={() => NavigationHistoryCache.goBack()}
            />
          )
        )}
      </PageHeader>
      <NoticePage
        picture={<SvgIcon iconName={staticConfig.generalStatic.System.Proposal} />}
        title={coreLocalise('NotBuiltTitle')}
        text={coreLocalise('NotBuiltBody')}
      />
    </>
  );
}

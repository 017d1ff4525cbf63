import { useEffect } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { readRightsAnew } from '../../signIn/userHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { PageHeader } from '../../ui/pages/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import type { Right } from './guardDecisions.ts';

const texts: Record<Right, [title: string, text: string]> = {
  configure: ['MissingConfigureRightTitle', 'MissingConfigureRightBody'],
  owner: ['AccessWarningTitle', 'MissingOwnerRightBody'],
};

const questionPause = 10_000;

/**
 * In place of a screen that the user may not see, but has opened by its address or before the right was taken. Once the owner
 * gives it to him, perhaps sitting beside him, the guard shows the screen.
 */
export function MissingRightPage({ right }: { right: Right }) {
  const [title, text] = texts[right];
  useEffect(() => {
    void readRightsAnew();
    const timer = setInterval(() => void readRightsAnew(), questionPause);
    return () => clearInterval(timer);
  }, []);
  return (
    <>
      <PageHeader title={coreLocalise('MissingRightHeader')}>
        <SvgButton
          icon="back"
          alt="SvgAlt_ButtonBack"
          onClick={() => NavigationHistoryCache.goBackTo(NavigationHistoryCache.getBackUrl())}
        />
      </PageHeader>
      <NoticePage
        picture={<SvgIcon iconName={staticConfig.generalStatic.System.Lock} />}
        title={coreLocalise(title)}
        text={coreLocalise(text)}
      >
        <button
          type="button"
          className="button_square positive"
          onClick={() => NavigationHistoryCache.giveWayTo('/home')}
        >
          {coreLocalise('HomeButtonTag')}
        </button>
      </NoticePage>
    </>
  );
}

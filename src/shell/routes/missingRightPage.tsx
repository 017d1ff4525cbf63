import { useEffect } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { readRightsAnew } from '../../signIn/userHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import type { Right } from './guardDecisions.ts';

const texts: Record<Right, [title: TextTag, text: TextTag]> = {
  configure: ['MissingConfigureRightTitle', 'MissingConfigureRightBody'],
  owner: ['AccessWarningTitle', 'MissingOwnerRightBody'],
};

const questionPause = 10_000;

/**
 * In place of a screen that the user may not see, but has opened by its address or before the right was taken. Once the owner
 * gives it, perhaps sitting beside the user, the guard shows the screen.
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
      <Header
        localisedTitle={coreLocalise('MissingRightHeader')}
        onClick={() => NavigationHistoryCache.goBackTo(NavigationHistoryCache.getBackUrl())}
      />
      <NoticePage
        picture={<SvgIcon iconName={staticConfig.generalStatic.System.Lock} />}
        title={coreLocalise(title)}
        text={coreLocalise(text)}
      >
        <Button onClick={() => NavigationHistoryCache.giveWayTo('/home')}>
          {coreLocalise('HomeButtonTag')}
        </Button>
      </NoticePage>
    </>
  );
}

import { useEffect } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcVirtual } from '../../data/domain/currentShc.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { delay } from '../../data/transport/promiseUtils.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { resetFull } from '../../settings/unit/shcMaintenance.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { ListItemIFrame } from '../../ui/lists/listItems.tsx';
import { Markup } from '../../ui/markup.tsx';
import { TopButtons } from '../../ui/pages/topButtons.tsx';
import { FullScreenPage } from '../pageShells.tsx';
import '../setupText.css';

const { gettingStarted, vshcIncompatibleAnimation } = staticConfig.generalStatic;

/** Outside the page: the guard takes it away as soon as the account has no unit. */
async function leaveVirtualUnit(): Promise<void> {
  actions.changePendingState(true, coreLocalise('MigrationLoading'));
  if ((await resetFull()) !== 'left') return;
  // The guard has ordered its own way, to "/getStart", which would take this one's place.
  await delay(0).promise;
  NavigationHistoryCache.goTo('/firstTimeUse/stackingModules');
}

const wayBack = { icon: 'back', action: () => NavigationHistoryCache.goBack() };

/** A device wants a real central unit, and the home has a virtual one. */
export function UpgradeNeededPage({ params }: { params: { setup?: string } }) {
  const isVirtual = isShcVirtual();
  useEffect(() => {
    // A link leads here too, and the button would cost the home its unit.
    if (!isVirtual) NavigationHistoryCache.goInto('/home');
  }, [isVirtual]);
  if (!isVirtual) return null;

  if (params.setup) {
    return (
      <FullScreenPage
        picture={<ListItemIFrame src={gettingStarted} />}
        title={coreLocalise('UpgradeNeeded.FinalRequest.Headline')}
        buttonText={coreLocalise('UpgradeNeeded.FinalRequest.Button')}
        onButtonClick={() => void leaveVirtualUnit()}
      >
        <TopButtons leftButton={wayBack} />
        <p>{coreLocalise('UpgradeNeeded.FinalRequest.Subline')}</p>
      </FullScreenPage>
    );
  }
  return (
    <FullScreenPage
      hideButton
      picture={<ListItemIFrame src={vshcIncompatibleAnimation} />}
      title={coreLocalise('UpgradeNeeded.Headline')}
    >
      <TopButtons leftButton={wayBack} />
      <Markup text={coreLocalise('UpgradeNeeded.Text')} />
      <p>{coreLocalise('UpgradeNeeded.Hint')}</p>
      <div className="setup_buttons">
        <Button onClick={() => NavigationHistoryCache.goTo('/deviceIntro/upgradeNeeded/setup')}>
          {coreLocalise('UpgradeNeeded.ButtonStart')}
        </Button>
        <Button look="secondary" onClick={() => NavigationHistoryCache.goTo('/selectDeviceCategory')}>
          {coreLocalise('UpgradeNeeded.ButtonBack')}
        </Button>
      </div>
    </FullScreenPage>
  );
}

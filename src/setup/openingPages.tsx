/*
 * Full-screen steps that open the parts of the first set-up: getting started, moving an account to
 * a new unit, setting up the home, and a virtual unit. Each one is a picture, a title and a single
 * button that hands over to NavigationHistoryCache. They hold no state; the only thing written is
 * the unit type, which the migration step selects before it navigates.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemIFrame, ListItemImage } from '../ui/lists/listItems.tsx';
import { Markup } from '../ui/markup.tsx';
import { TopButtons } from '../ui/pages/topButtons.tsx';
import { FullScreenPage } from './pageShells.tsx';

const { generalStatic } = staticConfig;

export function GettingStarted() {
  return (
    <FullScreenPage
      picture={<ListItemIFrame src={generalStatic.gettingStarted} />}
      title={coreLocalise('FTU.GettingStarted.Line1')}
      buttonText={coreLocalise('GetStartedButtonText')}
      onButtonClick={() => NavigationHistoryCache.goTo('/firstTimeUse/selectShc')}
    />
  );
}

/** For an account that moves to a new unit. */
export function GettingStartedMigration() {
  // A newcomer picks the type of unit on the selection page. This path skips that page, so the
  // type has to be set here before the later steps are opened. The last path in the list is the
  // page the user gets to see.
  const goOn = () => {
    actions.selectShc(generalStatic.SHC_TYPE.QUOREL);
    // Back leads through the steps that a newcomer walks.
    NavigationHistoryCache.goThrough([
      '/getStart',
      '/firstTimeUse/gettingStarted',
      '/firstTimeUse/selectShc',
      '/firstTimeUse/stackingModules',
    ]);
  };
  return (
    <FullScreenPage
      picture={<ListItemIFrame src={generalStatic.gettingStarted} />}
      title={coreLocalise('FTU.MigrationGettingStarted')}
      buttonText={coreLocalise('ContinueButtonCaption')}
      onButtonClick={goOn}
    />
  );
}

/** The unit is there; now for the home around it. */
export function PreHomeSetup() {
  // The button uses goInto instead of goTo, so the map takes the place of this step.
  return (
    <FullScreenPage
      picture={<ListItemImage src="images/landing-evening.svg" />}
      title={<Markup as="span" text={coreLocalise('FTU.PreHomeSetup.Line1')} />}
      buttonText={coreLocalise('ContinueButtonCaption')}
      onButtonClick={() => NavigationHistoryCache.goInto('/welcomeScreen/map')}
    />
  );
}

/** A home without any unit of its own. */
export function VSHCSetup() {
  return (
    <FullScreenPage
      picture={<ListItemIFrame src={generalStatic.registering} />}
      title={coreLocalise('FTU.VShcSetup.Title')}
      buttonText={coreLocalise('ContinueButtonCaption')}
      onButtonClick={() => NavigationHistoryCache.goTo('/firstTimeUse/registerVshc')}
    >
      <TopButtons
        leftButton={{
          icon: 'back',
          // Names its target instead of going one step back, so it leads to the selection however
          // this page was reached.
          action: () => NavigationHistoryCache.goInto('/firstTimeUse/selectShc'),
        }}
        rightButton={{ icon: 'settings', action: () => NavigationHistoryCache.goTo('/settings') }}
      />
      <Markup text={coreLocalise('FTU.VShcSetup.Line1')} />
    </FullScreenPage>
  );
}

/*
 * Leads through the first questions about the home: an introduction, five steps that can each be
 * skipped, and a finish page. The steps only collect answers in the welcomeScreen store; their
 * buttons have a route but no handler, so nothing is saved on the way. The finish page starts one
 * save for all of them, unless the unit was migrated, in which case it leads on to the migration
 * pages instead. The overlay around the steps shows while a save is pending.
 */
import type { ComponentType, ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { HomeSetupAnswers } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { Markup } from '../../ui/markup.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { PageHeader } from '../../ui/pages/pageElements.tsx';
import { SuccessTick } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { useStore } from '../../ui/useHome.tsx';
import { HomeLocationMap } from './homeLocationMap.tsx';
import { HomeSetupFloors, HomeSetupHouse, HomeSetupPeople, HomeSetupSize } from './homeSetupSteps.tsx';
import { StepPage } from './stepPage.tsx';

const { constants, generalStatic } = staticConfig;

/** Around the first questions about the home. */
export function Index({ children }: { children?: ReactNode }) {
  // Taken from the store, so the overlay covers whichever page is open when a save runs.
  const pending = useStore('welcomeScreen', (state) => state.pending);
  return (
    <div className="welcome_screens">
      <img src={constants.homeIcon} alt="" />
      {children}
      <PendingOverlay showOverlay={pending} pendingText="SavingChangesPendingModal" />
    </div>
  );
}

/**
 * The first step has nothing to skip and no way back; its button only leads on.
 */
export const AboutFTU = () => (
  <StepPage
    header={{ title: coreLocalise('WelcomeScreenAboutTitle') }}
    button={{ text: coreLocalise('WelcomeScreenNextStepBtnTextNext'), route: '/welcomeScreen/map' }}
  >
    <div className="home_setup_step">
      <img src={generalStatic.bannerOverlayImage} alt="" />
      <h2>{coreLocalise('WelcomeScreenAboutText')}</h2>
    </div>
  </StepPage>
);

/** A step of the first questions. It can be skipped, which leaves an empty answer. */
const stepOf =
  (
    title: TextTag,
    Body: ComponentType,
    next: string,
    skipped: HomeSetupAnswers,
    buttonText: 'Next' | 'Confirm' = 'Next',
  ) =>
  () => (
    <StepPage
      header={{
        title: coreLocalise(title),
        backButton: true,
        skipButton: {
          text: coreLocalise('WelcomeScreenSkipText'),
          route: next,
          // Called before the way leads on. It has to overwrite the answer, since a step notes
          // what it shows even if nobody touched it.
          clickHandler: () => actions.updateWelcomeScreenData(skipped),
        },
      }}
      button={{ text: coreLocalise(`WelcomeScreenNextStepBtnText${buttonText}`), route: next }}
    >
      <Body />
    </StepPage>
  );

export const LocationMapFTU = stepOf(
  'WelcomeScreenMapTitle',
  HomeLocationMap,
  'welcomeScreen/house',
  // A place that is stored stays as it is: it would lose its post code, and stand where it did.
  { postCode: undefined, country: undefined, geoLocation: undefined },
  'Confirm',
);
/**
 * The step has already noted a kind, 'House' if none was known. The empty text replaces it, and on
 * a return the question falls back to the stored kind or to 'House'.
 */
export const HomeSetupHouseFTU = stepOf(
  'WelcomeScreenHomeSetupHouseTitle',
  HomeSetupHouse,
  'welcomeScreen/people',
  { householdType: '' },
);
/**
 * 0 lies outside the slider's range of 1 to 5, so it cannot be confused with a given answer.
 */
export const HomeSetupPeopleFTU = stepOf(
  'WelcomeScreenHomeSetupPeopleTitle',
  HomeSetupPeople,
  'welcomeScreen/floors',
  { numberOfPersons: 0 },
);
export const HomeSetupFloorsFTU = stepOf(
  'WelcomeScreenHomeSetupFloorsTitle',
  HomeSetupFloors,
  'welcomeScreen/size',
  { numberOfFloors: 0 },
);
/**
 * The area starts at 20, so 0 stands for no answer here too. This is the last question; the next
 * page saves.
 */
export const HomeSetupSizeFTU = stepOf(
  'WelcomeScreenHomeSetupSizeTitle',
  HomeSetupSize,
  'welcomeScreen/finish',
  { livingArea: 0 },
);

/** Saves the answers. After a migration that comes later, when the rooms and devices have their types. */
export class FinishFTU extends StoreConnectedPage {
  /**
   * Read once when the page is made, so the page does not change its course while it is open.
   * Without settings it counts as not migrated.
   */
  readonly #isMigrated = getStore('shc').state.settings?.configState === generalStatic.SHC_CONFIG.MIGRATED;

  /**
   * A migrated unit is led on without a save. Otherwise the first showing starts one, and a page
   * that has rested does so again only if the last save failed. finishInstallation also marks the
   * unit as finished, and starts no second save while one is pending.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#isMigrated) this.goInto('/migrationLocations');
    else if (!this.hasRested || getStore('welcomeScreen').state.hasFailed) actions.finishInstallation();
  }

  /** The questions are answered: a step back from the home must not lead to them. */
  #openHome = () => {
    // Cleared before home is opened, so that the questions are gone from the history by then.
    NavigationHistoryCache.clear();
    this.goInto('/home');
  };

  #addDevice = () => {
    // Home is opened first and the device page follows from there, so the questions are cleared
    // away on this path too.
    this.#openHome();
    this.goTo('/addDevice');
  };

  override render() {
    // Draws nothing, since mounting already leads to another page.
    if (this.#isMigrated) return null;
    return (
      <>
        <PageHeader title={coreLocalise('WelcomeScreenAboutTitle')} />
        <NoticePage
          picture={<SuccessTick />}
          title={coreLocalise('WelcomeScreenFinishCompleted')}
          text={<Markup as="span" text={coreLocalise('WelcomeScreenFinishCompletedText')} />}
        >
          <Button onClick={this.#openHome}>{coreLocalise('WelcomeScreenFinishGoToHomeBtnText')}</Button>
          <Button look="secondary" onClick={this.#addDevice}>
            {coreLocalise('WelcomeScreenFinishAddDeviceBtnText')}
          </Button>
        </NoticePage>
      </>
    );
  }
}

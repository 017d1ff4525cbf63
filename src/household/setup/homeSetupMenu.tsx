/*
 * Lists the five things the home set-up may hold, each as a row with its stored answer and buttons
 * to add, change or remove it. The rows come from one table, and what is stored is read through
 * createIntermediate(). Adding and changing lead to the row's own page, while a removal, once
 * confirmed, writes empty values into the welcomeScreen store and saves them from here. That store
 * holds the answers not yet saved, so the list clears it on arrival and again when a save ends.
 * Otherwise an answer left from an earlier step would go along with the next save.
 */
import { isNil } from 'es-toolkit';
import { type ReactNode, useId, useState } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { isUnread } from '../../data/domain/unreadParts.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { HomeSetupAnswers } from '../../records/records.ts';
import { replace } from '../../text/linkPlaceholders.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { ListItemMain, ListItemPendingAnimation } from '../../ui/lists/listItems.tsx';
import { SectionHeaderMain } from '../../ui/lists/sectionHeaders.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { useStore } from '../../ui/useHome.tsx';
import { createIntermediate, personsInWords } from '../homeSetupDto.ts';
import { noAnswers } from '../welcomeScreenStore.ts';
import './homeSetup.css';

/** Around the settings of the home. */
export function Wrapper({ children }: { children?: ReactNode }) {
  const pending = useStore('welcomeScreen', (state) => state.pending);
  return (
    <>
      {children}
      <PendingOverlay showOverlay={pending} pendingText="SavingChangesPendingModal" />
    </>
  );
}

/**
 * One row of the list. `empty` is written to the store as it stands, so it must hold values that
 * `isKnown` refuses: numberOfPersons 0 is stored on removal and then reads as not known.
 */
interface Datum {
  title: TextTag;
  /**
   * Also the React key of the row, so no two rows may share it.
   */
  link: string;
  description: TextTag;
  update: TextTag;
  remove: TextTag;
  add: TextTag;
  /** The answers without it. */
  empty: HomeSetupAnswers;
  isKnown: (answers: HomeSetupAnswers) => boolean;
  /** What is known, in words. */
  answer: (answers: HomeSetupAnswers) => string | undefined;
}

/**
 * The keys are the stored values, spelt as the radio buttons of the house step send them. A kind
 * that is not listed here gives undefined.
 */
const kinds: Record<string, TextTag | undefined> = {
  House: 'HomeIsHouseTag',
  Appartment: 'HomeIsApartmentTag',
};

/**
 * The order here is the order on the screen. The table is built when the module loads, so it holds
 * tags; the texts are looked up at each render.
 */
const data: Datum[] = [
  {
    title: 'HomeLocationPageTag',
    link: '/homeSetup/map',
    description: 'LocationDescription',
    update: 'UpdateLocationTag',
    remove: 'RemoveLocationTag',
    add: 'AddLocationTag',
    empty: { geoLocation: {}, postCode: '', country: '' },
    // A test for truth would lose places on the equator or the zero meridian, where a coordinate
    // is 0. The `{}` that a removal stores has neither coordinate and counts as unknown.
    isKnown: ({ geoLocation }) => !isNil(geoLocation?.lat) && !isNil(geoLocation.lng),
    // A place can be known without a post code; the row then shows no answer but still offers to
    // update and remove.
    answer: ({ postCode }) => postCode && replace(coreLocalise('HomePostCodeTag'), { postCode }),
  },
  {
    title: 'HomeTypePageTag',
    link: '/homeSetup/house',
    description: 'HomeTypeDescription',
    update: 'UpdateHomeTypeTag',
    remove: 'RemoveHomeTag',
    add: 'AddHomeTag',
    empty: { householdType: '' },
    isKnown: ({ householdType }) => Boolean(householdType),
    answer: ({ householdType = '' }) => coreLocalise(kinds[householdType]),
  },
  {
    title: 'NumberOfResidencePageTag',
    link: '/homeSetup/people',
    description: 'NumOfResidanceDescription',
    update: 'UpdatePersonTag',
    remove: 'RemovePersonTag',
    add: 'AddPersonTag',
    empty: { numberOfPersons: 0 },
    // 0 is what a removal or a skipped question leaves, so it counts as no answer and the row
    // offers to add one.
    isKnown: ({ numberOfPersons }) => Boolean(numberOfPersons),
    answer: ({ numberOfPersons = 0 }) => personsInWords(numberOfPersons),
  },
  {
    title: 'AmountOfFloorsPageTag',
    link: '/homeSetup/floors',
    description: 'FloorDescription',
    update: 'UpdateFloorTag',
    remove: 'RemoveFloorTag',
    add: 'AddFloorTag',
    empty: { numberOfFloors: 0 },
    isKnown: ({ numberOfFloors }) => Boolean(numberOfFloors),
    answer: ({ numberOfFloors }) => String(numberOfFloors),
  },
  {
    title: 'SquaremetersPageTag',
    link: '/homeSetup/size',
    description: 'LivingAreaDescription',
    update: 'UpdateAreaTag',
    remove: 'RemoveAreaTag',
    add: 'AddAreaTag',
    empty: { livingArea: 0 },
    isKnown: ({ livingArea }) => Boolean(livingArea),
    answer: ({ livingArea }) => `${livingArea} m²`,
  },
];

/** One thing that the home set-up may hold. */
function HomeSetupOverView({ datum, stored }: { datum: Datum; stored: HomeSetupAnswers }) {
  const [isAsking, ask] = useState(false);
  // The button texts may not say what they act on, so each is tied to the heading of its row for
  // screen readers.
  const titleId = useId();
  const { link, description, update, remove, add, empty } = datum;
  const isKnown = datum.isKnown(stored);
  // Asked for only when the datum is known: otherwise the floors would read "0" or "undefined".
  const answer = isKnown && datum.answer(stored);
  const title = coreLocalise(datum.title);
  const fill = (tag: TextTag) => replace(coreLocalise(tag), { info: title });
  return (
    <>
      <SectionHeaderMain>
        <span id={titleId}>{title}</span>
      </SectionHeaderMain>
      <ListItemMain
        className="home_setup_datum"
        title={
          <>
            <span>{coreLocalise(description)}</span> {answer && <strong>{answer}</strong>}
          </>
        }
      >
        <div className="home_setup_choices">
          <Button
            look="secondary"
            aria-describedby={titleId}
            onClick={() => NavigationHistoryCache.goTo(link)}
          >
            {coreLocalise(isKnown ? update : add)}
          </Button>
          {isKnown && (
            <Button look="plain" aria-describedby={titleId} onClick={() => ask(true)}>
              {coreLocalise(remove)}
            </Button>
          )}
        </div>
      </ListItemMain>
      <DeleteDeviceModal
        show={isAsking}
        closedOutside
        customText={{
          title: fill('RemoveInfo'),
          body: fill('HomeSetupModalBody'),
          proceed: coreLocalise('RemoveTag'),
          cancel: coreLocalise('GoBackTag'),
        }}
        onCancel={() => ask(false)}
        onDelete={() => {
          ask(false);
          // The save builds its data from what is in the store, so the empty values have to be
          // there first. For the floors, numberOfFloors becomes 0 and is then sent.
          actions.updateWelcomeScreenData(empty);
          actions.saveWelcomeScreenData();
        }}
      />
    </>
  );
}

/** What the home set-up holds, to be added, changed and removed. */
export class Menu extends StoreConnectedPage {
  /**
   * Whether a save was under way when last looked at; it lets the end of a save be told from a
   * store that is merely idle.
   */
  #isSaving = false;

  constructor(props: {}) {
    super(props);
    this.connect('home', () => ({}));
    this.observe('welcomeScreen', ({ pending }) => {
      // Only the change from saving to not saving starts afresh, whether the save succeeded or
      // failed. A notice without `pending` leaves the flag as it was.
      if (pending === false && this.#isSaving) this.#begin();
      if (pending !== undefined) this.#isSaving = pending;
    });
  }

  /**
   * Answers that were left unsaved are dropped on arrival. #begin() also lowers the flag, so a
   * save still under way has to be looked up after it, or its end would go unnoticed.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    this.#begin();
    // The phone's back key leads here before a step is saved.
    this.#isSaving = getStore('welcomeScreen').state.pending;
  }

  /** The next save holds only what is answered from now on. */
  #begin(): void {
    this.#isSaving = false;
    actions.updateWelcomeScreenData(noAnswers());
    // The stored answers are read during render and are not part of the state, so a new drawing
    // has to be asked for.
    this.forceUpdate();
  }

  override render() {
    const stored = createIntermediate();
    // The placeholder stands only while nothing is known at all: a cached set-up is shown even if
    // it is still unread.
    const isUnknown = isUnread('homeSetup') && !entityCache.homeSetup.get();
    return (
      <>
        <Header localisedTitle={coreLocalise('SettingsHomeSetupTag')} />
        <MainContentFrame>
          {isUnknown ? (
            <ListItemPendingAnimation />
          ) : (
            data.map((datum) => <HomeSetupOverView key={datum.link} datum={datum} stored={stored} />)
          )}
        </MainContentFrame>
      </>
    );
  }
}

import { isShcVirtual } from '../data/domain/currentShc.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { HistoryLocation } from '../history/hashHistory.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { PageHeader } from '../ui/pages/pageElements.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { HomeCategoryAccordion } from './homeCategoryAccordion.tsx';
import { HomeScreenButtons } from './homeScreenButtons.tsx';
import { QuickAddMenu } from './quickAddMenu.tsx';
import './homeScreen.css';

interface HomeScreenProps {
  location: HistoryLocation;
  params: { activeCategory?: string };
}

interface HomeScreenState {
  owner: boolean;
  friend: boolean;
  /** The household has told nothing of itself yet, and there is a record to take its answers. */
  isNew: boolean;
  /** It was asked in vain: the answers could not be saved. */
  wasAsked: boolean;
  isAdding?: boolean;
}

/** The page that people open twenty times a day. */
export class HomeScreen extends StoreConnectedPage<HomeScreenProps, HomeScreenState> {
  constructor(props: HomeScreenProps) {
    super(props);
    this.connect('user', ({ owner, friend }) => ({ owner, friend }), ifChanged);
    this.connect('welcomeScreen', ({ finishedUnit }) => ({
      wasAsked: finishedUnit !== undefined && finishedUnit === Credentials.serialNumber,
    }));
    this.connect('home', ({ setup }) => ({
      // That it couldn't be asked doesn't make it new.
      isNew: !isUnread('homeSetup') && Boolean(setup?.id) && !Object.keys(setup?.config ?? {}).length,
    }));
  }

  /** The welcome screens are the owner's; the back end refuses the answers of others. */
  get #isWelcome(): boolean {
    const { isNew, wasAsked, owner } = this.state;
    return isNew && owner && !wasAsked;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#isWelcome) this.#welcome();
  }

  override componentDidUpdate(_: HomeScreenProps, before: HomeScreenState): void {
    if (this.#isWelcome && !(before.isNew && before.owner)) this.#welcome();
  }

  #welcome(): void {
    this.goInto(isShcVirtual() ? '/welcomeScreen/map' : '/welcomeScreen');
  }

  override render() {
    if (this.#isWelcome) return null;
    const { owner, friend, isAdding } = this.state;
    const legit = owner || friend;
    const { params, location } = this.props;
    return (
      <div className="home_screen">
        {legit && isAdding && (
          <QuickAddMenu owner={owner} onClose={() => this.setState({ isAdding: false })} />
        )}
        <HomeScreenButtons legit={legit} onShow={() => this.setState({ isAdding: true })} />
        <div className="only_heard">
          <PageHeader title={coreLocalise('HomeTag')} />
        </div>
        <HomeCategoryAccordion activeCategory={params.activeCategory} navigation={location} />
      </div>
    );
  }
}

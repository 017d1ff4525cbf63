import { actions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BackKey } from '../../ui/backKey.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { Markup } from '../../ui/markup.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { FullbleedContainer, PageHeader } from '../../ui/pages/pageElements.tsx';
import { SuccessTick } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';

/** Saves what the owner has told about the home, and ends the move. */
export class FinishMigrationPage extends StoreConnectedPage<{}, { isSaving: boolean }> {
  #hasBegun = false;

  constructor(props: {}) {
    super(props);
    this.state = { isSaving: true };
    this.connect('welcomeScreen', ({ pending }) => ({ isSaving: pending || !this.#hasBegun }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Not while it is drawn: pages around it follow the same store.
    this.#hasBegun = true;
    if (!this.hasRested || getStore('welcomeScreen').state.hasFailed) actions.finishInstallation();
  }

  /** The pages of the move have nothing left to ask: each would lead on to this one, which saves again. */
  #leave = () => {
    if (this.state.isSaving) return;
    NavigationHistoryCache.clear();
    this.goInto('/home');
  };

  #outcome() {
    if (this.state.isSaving) return <PendingOverlay showOverlay pendingText="SavingChangesPendingModal" />;
    return (
      <FullbleedContainer buttonText={coreLocalise('MigrationEnjoyButton')} onButtonClick={this.#leave}>
        <PageHeader title={coreLocalise('MigrationPageTitle')} />
        <NoticePage
          picture={<SuccessTick />}
          title={coreLocalise('MigrationCompleteTitle')}
          text={<Markup as="span" text={coreLocalise('MigrationCompleteBody')} />}
        />
      </FullbleedContainer>
    );
  }

  override render() {
    return (
      <>
        <BackKey onPress={this.#leave} />
        {this.#outcome()}
      </>
    );
  }
}

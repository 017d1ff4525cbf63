import { actions } from '../../data/stores/actionSets.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { Markup } from '../../ui/markup.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { FullbleedContainer, PageHeader } from '../../ui/pages/pageElements.tsx';
import { SuccessTick } from '../../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';

/** Saves what the owner has told about his home, and ends the move. */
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
    actions.finishInstallation();
  }

  override render() {
    if (this.state.isSaving) return <PendingOverlay showOverlay pendingText="SavingChangesPendingModal" />;
    return (
      <FullbleedContainer
        buttonText={coreLocalise('MigrationEnjoyButton')}
        onButtonClick={() => this.goInto('/home')}
      >
        <PageHeader title={coreLocalise('MigrationPageTitle')} />
        <NoticePage
          picture={<SuccessTick />}
          title={coreLocalise('MigrationCompleteTitle')}
          text={<Markup as="span" text={coreLocalise('MigrationCompleteBody')} />}
        />
      </FullbleedContainer>
    );
  }
}

/*
 * Shows what to prepare for a migration and what it entails, and keeps the button locked until the
 * box is ticked. The button then starts the migration and opens the getting-started page.
 */
import { useState } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { CheckBox } from '../../ui/choices/checkBox.tsx';
import { ListItemImage } from '../../ui/lists/listItems.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { SetupText } from '../setupText.tsx';

/** The owner confirms that the home moves to a new central unit. */
export function MigrationStartPage() {
  // Kept in the page alone, so whoever leaves and comes back has to tick the box again.
  const [isConfirmed, confirm] = useState(false);
  const start = () => {
    // Called before the navigation, so the order is given by the time the next page is asked for.
    // Its result isn't waited for, and a failure that comes later doesn't keep the user here.
    actions.startMigration();
    NavigationHistoryCache.goTo('/firstTimeUse/migrationGettingStarted');
  };
  return (
    <FullbleedContainer
      buttonText={coreLocalise('MigrationActionButtonTag')}
      buttonDisabled={!isConfirmed}
      onButtonClick={start}
    >
      <Header localisedTitle={coreLocalise('MigrationPageTitle')} />
      <MainContentFrame>
        <ListItemImage src={staticConfig.generalStatic.stackingModules} />
        <SectionHeaderLarge>{coreLocalise('MigrationInfoHeader')}</SectionHeaderLarge>
        <SetupText tag="MigrationPreparation" />
        <SetupText tag="MigrationWarning" />
        <CheckBox
          id="migration"
          isCheckBoxLeftSide
          label={coreLocalise('MigrationCheckboxText')}
          checked={isConfirmed}
          onChange={({ checked }) => confirm(checked)}
        />
      </MainContentFrame>
    </FullbleedContainer>
  );
}

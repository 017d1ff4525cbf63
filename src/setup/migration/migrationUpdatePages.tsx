/*
 * Leads from the registered unit to its software update in two pages. The first shows a picture
 * and a video, ignores the back key, and continues to '/updateShc'. The second explains the update
 * in three chapters, and its button goes to '/updateFlow/migration'. Neither keeps state; the only
 * link between them is the navigation.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BackKey } from '../../ui/backKey.ts';
import { IntroVideoPlayer } from '../../ui/dialogs/introVideoPlayer.tsx';
import { ListItemImage } from '../../ui/lists/listItems.tsx';
import { SectionHeaderLarge, SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { FullbleedContainer, MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { FullScreenPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';

/** The new unit is registered; what is left is its software. */
export function MigrationHomePage() {
  return (
    <FullScreenPage
      picture={<ListItemImage src={staticConfig.generalStatic.migrationImage} />}
      title={coreLocalise('MigrationHomePageMainTitle')}
      buttonText={coreLocalise('ContinueButtonCaption')}
      onButtonClick={() => NavigationHistoryCache.goTo('/updateShc')}
    >
      {/* Behind it lie only steps that are done, and they lead on to the questions about a new home. */}
      <BackKey onPress={() => {}} />
      <p>{coreLocalise('MigrationHomePageSmallTitle')}</p>
      <IntroVideoPlayer videoUrl={staticConfig.paths.videoPathForMigrationPage} />
    </FullScreenPage>
  );
}

/**
 * Each name makes two text tags: 'WhatWillHappen' gives 'MigrationWhatWillHappenTitle' and
 * 'MigrationWhatWillHappenBody'. A new entry therefore needs both texts. The order here is the
 * order on the page, and 'as const' keeps the names as literal types, so the tags built from them
 * can be checked against the known ones.
 */
const chapters = ['WhatWillHappen', 'NotSupportedFeatures', 'NotSupportedDevices'] as const;

export function MigrationUpdateShcPage() {
  return (
    <FullbleedContainer
      buttonText={coreLocalise('MigrationUpdateShcTitle')}
      onButtonClick={() => NavigationHistoryCache.goTo('/updateFlow/migration')}
    >
      <PageHeader title={coreLocalise('MigrationUpdateShcTitle')} />
      <MainContentFrame>
        <SectionHeaderLarge>{coreLocalise('MigrationJustFewMoreThingsTitle')}</SectionHeaderLarge>
        {chapters.map((chapter) => (
          <SectionHeaderWithContent key={chapter} title={coreLocalise(`Migration${chapter}Title`)}>
            <SetupText tag={`Migration${chapter}Body`} />
          </SectionHeaderWithContent>
        ))}
      </MainContentFrame>
    </FullbleedContainer>
  );
}

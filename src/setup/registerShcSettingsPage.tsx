/*
 * A plain page between the settings and '/installation': the button goes on to the installation,
 * while the header returns to '/settings' by name, whatever page was visited in between.
 */
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { SetupText } from './setupText.tsx';

/** The way from the settings to the registration of a classic unit. */
export function RegisterShcSettingsPage() {
  return (
    <FullbleedContainer
      buttonText={coreLocalise('SettingsRegisterButton')}
      onButtonClick={() => NavigationHistoryCache.goTo('/installation')}
    >
      <Header
        localisedTitle={coreLocalise('SettingsRegisterShcTag')}
        onClick={() => NavigationHistoryCache.goBackTo('/settings')}
      />
      <MainContentFrame>
        <SetupText tag="SettingsRegisterShcBodyTag" />
      </MainContentFrame>
    </FullbleedContainer>
  );
}

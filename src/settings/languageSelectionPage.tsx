import { systemActions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { RadioButtons } from '../ui/choices/radioButtons.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

/** The language of the app. */
export class LanguageSelectionPage extends StoreConnectedPage<{}, { language: string }> {
  constructor(props: {}) {
    super(props);
    this.connect('application', ({ language }) => ({ language }));
  }

  override render() {
    const title = coreLocalise('SettingsLanguageTag');
    return (
      <>
        <Header
          localisedTitle={title}
          // Home, when the app was opened here.
          onClick={() => NavigationHistoryCache.giveWayTo(NavigationHistoryCache.getBackUrl())}
        />
        <MainContentFrame>
          <RadioButtons
            title={title}
            headerHidden
            dataObject={[{ name: 'language', value: this.state.language }]}
            propertyName="language"
            items={languageService.languages.map(({ Name, Code }) => ({ label: Name, value: Code }))}
            onChange={({ value }) => systemActions.setLanguage(value)}
          />
        </MainContentFrame>
      </>
    );
  }
}

/*
 * Lets the user choose the language from radio buttons. The page holds no state: the current value
 * comes from the application store, and a choice goes out through systemActions. The mark follows
 * once the store has the new language.
 */
import { systemActions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { languageService } from '../text/languageService.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { RadioButtons } from '../ui/choices/radioButtons.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { useStore } from '../ui/useHome.tsx';

/** The language of the app. */
export function LanguageSelectionPage() {
  const language = useStore('application', (state) => state.language);
  const title = coreLocalise('SettingsLanguageTag');
  // The back address is asked for at the click, not while rendering. In the data object, the
  // entry's name has to equal `propertyName`, here 'language', for the two to refer to the same
  // value.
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
          dataObject={[{ name: 'language', value: language }]}
          propertyName="language"
          items={languageService.languages.map(({ Name, Code }) => ({ label: Name, value: Code }))}
          onChange={({ value }) => systemActions.setLanguage(value)}
        />
      </MainContentFrame>
    </>
  );
}

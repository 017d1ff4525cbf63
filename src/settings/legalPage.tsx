/*
 * Lists the legal documents and opens the chosen one through the platform adapter. The addresses
 * are templates from the static configuration, and the language from the application store is
 * filled in at the click.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { replace } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemAnchor, ListItemInfo } from '../ui/lists/listItems.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { useStore } from '../ui/useHome.tsx';

/**
 * Read once when the module loads, so a later change to these paths would not reach the page.
 */
const { tacDetailsUrl, dataPolicyUrl, imprintUrl } = staticConfig.paths;

/**
 * Titles serve as React keys too, so two entries must not share one.
 */
const documents = [
  { title: 'TermsCondTag', description: 'TermsCondDescTag', address: tacDetailsUrl },
  { title: 'PrivacyPolicyTag', description: 'PrivacyPolicyDescTag', address: dataPolicyUrl },
  { title: 'ImprintTag', description: 'ImprintDescTag', address: imprintUrl },
] as const;

/** Terms, privacy and who is behind the app, in the user's language. */
export function LegalPage() {
  // Subscribing here renders the page again after a change of language, which gives every click
  // handler the new `lang`. With 'de', for instance, `replace` receives { lang: 'de' }.
  const lang = useStore('application', ({ language }) => language);
  return (
    <>
      <Header
        localisedTitle={coreLocalise('SettingsLegalTag')}
        onClick={() => NavigationHistoryCache.goBackTo('/settings')}
      />
      <MainContentFrame>
        <ListItemInfo>{coreLocalise('SettingsDescTag')}</ListItemInfo>
        <RowList>
          {documents.map(({ title, description, address }) => (
            <ListItemAnchor
              key={title}
              title={coreLocalise(title)}
              description={coreLocalise(description).trim()}
              opens="browser"
              onClick={() => platformAdapter.open(replace(address, { lang }))}
            />
          ))}
        </RowList>
      </MainContentFrame>
    </>
  );
}

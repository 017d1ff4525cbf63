import { staticConfig } from '../config/staticConfig.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { replace } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemAnchor, ListItemInfo } from '../ui/lists/listItems.tsx';
import { RowList } from '../ui/lists/rowList.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

const { tacDetailsUrl, dataPolicyUrl, imprintUrl } = staticConfig.paths;

const documents = [
  { title: 'TermsCondTag', description: 'TermsCondDescTag', address: tacDetailsUrl },
  { title: 'PrivacyPolicyTag', description: 'PrivacyPolicyDescTag', address: dataPolicyUrl },
  { title: 'ImprintTag', description: 'ImprintDescTag', address: imprintUrl },
];

/** Terms, privacy and who is behind the app, in the user's language. */
export class LegalPage extends StoreConnectedPage<{}, { language: string }> {
  constructor(props: {}) {
    super(props);
    this.connect(
      'application',
      ({ language }) => ({ language }),
      (next, current) => next.language !== current.language,
    );
  }

  override render() {
    const { language } = this.state;
    return (
      <>
        <Header
          localisedTitle={coreLocalise('SettingsLegalTag')}
          onClick={() => this.goBackTo('/settings')}
        />
        <MainContentFrame>
          <ListItemInfo>{coreLocalise('SettingsDescTag')}</ListItemInfo>
          <RowList>
            {documents.map(({ title, description, address }) => (
              <ListItemAnchor
                key={title}
                title={coreLocalise(title)}
                description={coreLocalise(description).trim()}
                onClick={() => platformAdapter.open(replace(address, { lang: language }))}
              />
            ))}
          </RowList>
        </MainContentFrame>
      </>
    );
  }
}

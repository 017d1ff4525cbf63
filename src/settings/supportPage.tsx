import { staticConfig } from '../config/staticConfig.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { languageService } from '../text/languageService.ts';
import { replace } from '../text/linkPlaceholders.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemAnchor, ListItemLink } from '../ui/lists/listItems.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';

const { onlineHelp, communityUrl, imprintUrl } = staticConfig.paths;

const openContact = () =>
  platformAdapter.open(replace(imprintUrl, { lang: languageService.getCurrentLanguage() }));

/** Ways to get help. Whoever may configure the home can also look into what went wrong with it. */
export class SupportPage extends StoreConnectedPage<{}, { mayConfigure: boolean; hasUnit: boolean }> {
  constructor(props: {}) {
    super(props);
    this.connect(
      'user',
      ({ owner, friend }) => ({ mayConfigure: owner || friend }),
      (next, current) => next.mayConfigure !== current.mayConfigure,
    );
    this.connect(
      'shc',
      ({ device }) => ({ hasUnit: Boolean(device) }),
      (next, current) => next.hasUnit !== current.hasUnit,
    );
  }

  override render() {
    return (
      <>
        <PageHeader title={coreLocalise('SupportHeaderTag')}>
          {/* Without a unit there is no side menu. */}
          {this.state.hasUnit ? (
            <MenuButton />
          ) : (
            <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => this.goBackTo(this.getBackUrl())} />
          )}
        </PageHeader>
        <MainContentFrame>
          <ListItemAnchor
            title={coreLocalise('OnlineHelpTag')}
            description={coreLocalise('OnlineHelpText')}
            onClick={() => platformAdapter.open(onlineHelp)}
          />
          <ListItemAnchor
            title={coreLocalise('CommunityTag')}
            description={coreLocalise('CommunityText')}
            onClick={() => platformAdapter.open(communityUrl)}
          />
          {this.state.mayConfigure && (
            <>
              <ListItemAnchor
                title={coreLocalise('ContactTag')}
                description={coreLocalise('ContactText')}
                onClick={openContact}
              />
              <ListItemLink
                title={coreLocalise('AdvanceTroubleShootingTag')}
                description={coreLocalise('AdvanceTroubleShootingText')}
                link="/advanceTroubleShooting"
              />
            </>
          )}
        </MainContentFrame>
      </>
    );
  }
}

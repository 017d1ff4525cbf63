import { staticConfig } from '../../config/staticConfig.ts';
import { isShcVirtual } from '../../data/domain/currentShc.ts';
import type { RawPlugin } from '../../records/records.ts';
import { replaceLinks } from '../../text/linkPlaceholders.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';
import { ListItemInfo, ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { Markup } from '../../ui/markup.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import type { ShcSettings } from './shcSettings.ts';
import { ShcUpdateFlow } from './shcUpdateFlow.tsx';

interface State {
  settings?: ShcSettings;
  updateAvailable: boolean;
  plugins: RawPlugin[];
  isUpdating: boolean;
}

/** Which software runs, on the central unit and in the app, and the way to newer one. */
export class SoftwareUpdatePage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { updateAvailable: false, plugins: [], isUpdating: false };
    this.connect('shc', ({ settings, updateAvailable }) => ({ settings, updateAvailable }));
    this.connect('plugins', ({ plugins }) => ({ plugins: plugins.toSorted(byName(({ id }) => id)) }));
  }

  override render() {
    const { settings, updateAvailable, plugins, isUpdating } = this.state;
    return (
      <>
        <Header
          localisedTitle={coreLocalise('SettingsSoftwareUpdateTag')}
          onClick={() => this.goBackTo('/settings')}
        />
        <MainContentFrame>
          <SectionHeaderLarge>{coreLocalise('ShcSoftwareHeaderTag')}</SectionHeaderLarge>
          <ListItemMain title={coreLocalise('ShcSoftwareBodyTag')}>
            {settings?.firmware && (
              <p>
                {settings.firmware} - {settings.software}
              </p>
            )}
            {updateAvailable && !isShcVirtual() && (
              <button
                type="button"
                className="button_square positive"
                onClick={() => this.setState({ isUpdating: true })}
              >
                {coreLocalise('UpdateButtonTag')}
              </button>
            )}
          </ListItemMain>
          <ListItemInfo>
            <Markup text={replaceLinks(coreLocalise('ShcUpdateHelpBodyText'))} />
          </ListItemInfo>

          <SectionHeaderLarge>{coreLocalise('AppVersionHeaderTag')}</SectionHeaderLarge>
          <ListItemMain title={coreLocalise('AppVersionBodyTag')}>
            <p>V: {staticConfig.constants.version}</p>
          </ListItemMain>

          <SectionHeaderLarge>{coreLocalise('AppPluginsHeaderTag')}</SectionHeaderLarge>
          <RowList>
            {plugins.map(({ id, author, version }) => (
              <ListItemMain key={id} title={id}>
                <p>
                  {author && `${author}, `}v{version}
                </p>
              </ListItemMain>
            ))}
          </RowList>
        </MainContentFrame>
        {isUpdating && <ShcUpdateFlow onHide={() => this.setState({ isUpdating: false })} />}
      </>
    );
  }
}

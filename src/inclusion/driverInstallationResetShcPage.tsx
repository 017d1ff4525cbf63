import { getPluginDescriptionFromPlugin } from '../plugins/devicePluginMetadata.ts';
import { getPluginByName } from '../plugins/pluginLookup.ts';
import { rebootShc } from '../settings/unit/shcMaintenance.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemInfo, ListItemMain } from '../ui/lists/listItems.tsx';
import { FullbleedContainer, MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { goBackToIntro, stepPath } from './inclusionPaths.ts';

interface DriverInstallationResetShcPageProps {
  params: { pluginId?: string; deviceUid?: string };
}

/** Some drivers work only after the central unit was restarted. */
export class DriverInstallationResetShcPage extends PromiseTrackingPage<DriverInstallationResetShcPageProps> {
  /** The page that follows finds the driver ready and leads on. */
  #restart = () => {
    const { pluginId = '', deviceUid } = this.props.params;
    void rebootShc();
    this.goInto(stepPath('driverInstallation', pluginId, deviceUid));
  };

  override render() {
    const { pluginId = '', deviceUid } = this.props.params;
    return (
      <FullbleedContainer
        buttonText={coreLocalise('DriverInstallationRestartSHCButtonTag')}
        onButtonClick={this.#restart}
      >
        <PageHeader title={coreLocalise('PrepareTag')}>
          <SvgButton icon="back" onClick={() => goBackToIntro(pluginId, deviceUid)} />
        </PageHeader>
        <MainContentFrame>
          <ListItemInfo>
            {getPluginDescriptionFromPlugin(getPluginByName(pluginId), deviceUid ?? '')}
          </ListItemInfo>
          <ListItemMain title={coreLocalise('DriverInstallationRestartSHCTitleTag')} isTopLevel>
            <p>{coreLocalise('DriverInstallationRestartSHCDescriptionTag')}</p>
          </ListItemMain>
        </MainContentFrame>
      </FullbleedContainer>
    );
  }
}

/*
 * Shows the step at which the user restarts the central unit before the driver installation, and
 * passes itself over when no restart is due. Mounting and a successful restart both end in the
 * same move to the driver installation path, built from the route's plug-in and device. Drawing
 * does not look at whether a restart is due.
 */
import { currentSlot } from '../data/domain/accountSlot.ts';
import { getPluginDescriptionFromPlugin } from '../plugins/devicePluginMetadata.ts';
import { getPluginByName } from '../plugins/pluginLookup.ts';
import { rebootShc } from '../settings/unit/shcMaintenance.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemInfo, ListItemMain } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { goBackToIntro, stepPath } from './inclusionPaths.ts';

interface DriverInstallationResetShcPageProps {
  params: { pluginId?: string; deviceUid?: string };
}

/** Some drivers work only after the central unit was restarted. */
export class DriverInstallationResetShcPage extends PromiseTrackingPage<DriverInstallationResetShcPageProps> {
  /** Also when it comes back after the restart. */
  override componentDidMount(): void {
    super.componentDidMount();
    // This is checked after the first drawing, so the page may be there briefly even when it leads
    // straight on.
    if (!currentSlot().isRestartDue) this.#goOn();
  }

  /** The page that follows finds the driver ready and leads on. */
  #goOn(): void {
    const { pluginId = '', deviceUid } = this.props.params;
    // With plug-in Lamps and no device the path is /driverInstallation/Lamps; a device uid would
    // be added as one more part.
    this.goInto(stepPath('driverInstallation', pluginId, deviceUid));
  }

  #restart = async () => {
    // Only a truthy result leads on. Otherwise the page stays as it is, and its button can be
    // pressed again.
    if (await this.whileHere(rebootShc())) this.#goOn();
  };

  override render() {
    const { pluginId = '', deviceUid } = this.props.params;
    return (
      <FullbleedContainer
        buttonText={coreLocalise('DriverInstallationRestartSHCButtonTag')}
        onButtonClick={() => void this.#restart()}
      >
        <Header
          localisedTitle={coreLocalise('PrepareTag')}
          onClick={() => goBackToIntro(pluginId, deviceUid)}
        />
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

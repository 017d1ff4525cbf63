/*
 * Shows the details and the settings of a service that is identified by its plug-in id alone. Both
 * pages look the plug-in up by the id in their parameters. The details page links to the settings
 * only when the plug-in has content for them, and carries the same id along.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { pathOf } from '../../history/pathOf.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import {
  getAppServiceActiveState,
  getCustomSettingsServiceContent,
  getPluginText,
  getProductDetailsInfoLinks,
  getServiceName,
  getServicePluginById,
} from '../../plugins/servicePluginHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { ServiceDetailsLayout } from './serviceDetailsLayout.tsx';
import { ServiceSettingsLayout } from './serviceSettingsLayout.tsx';

interface AppServicePageProps {
  params: { pluginId: string };
}

const { ACTIVE } = staticConfig.generalStatic.SERVICE_STATUS;

/** A service without a product: there is nothing to install or remove. */
export function AppServiceDetailsPage({ params: { pluginId } }: AppServicePageProps) {
  // It may be active because of what a device does.
  useStore('capabilities', (state) => state);
  // Looked up again in each render, so the subscription above is enough to bring the status up to
  // date; its return value isn't needed.
  const plugin = getServicePluginById(pluginId);
  const name = getServiceName(plugin);
  const status = getAppServiceActiveState(plugin);
  const isActive = status === ACTIVE;
  // Optional component of the plug-in. It is drawn inside a `PluginBoundary`, apart from the app's
  // own rows.
  const Page = plugin?.Info?.CustomUiJsPage;
  return (
    <ServiceDetailsLayout
      name={name}
      title={name}
      description={getPluginText(plugin, plugin?.Description)}
      status={status}
      links={getProductDetailsInfoLinks(plugin, isActive, true)}
      settingsUrl={getCustomSettingsServiceContent(plugin) && pathOf('appServiceSettings', pluginId)}
    >
      {Page && (
        <PluginBoundary>
          <Page active={isActive} localisationMetadata={plugin.localization} state={{}} />
        </PluginBoundary>
      )}
      <SectionHeaderSmall>{coreLocalise('ServicesVersionTag')}</SectionHeaderSmall>
      <ListItemMain>{plugin?.version}</ListItemMain>
    </ServiceDetailsLayout>
  );
}

/**
 * Leaves everything but the lookup to the layout, which gets whatever the lookup finds for this
 * id.
 */
export const AppServiceSettingsPage = ({ params: { pluginId } }: AppServicePageProps) => (
  <ServiceSettingsLayout plugin={getServicePluginById(pluginId)} />
);

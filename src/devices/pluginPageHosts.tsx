import type { ComponentType } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getLocalisationByDeviceId, getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { HistoryLocation } from '../history/hashHistory.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import { getPluginByName } from '../plugins/pluginLookup.ts';
import { getPluginJsPage } from '../plugins/supportedDeviceHelpers.ts';
import type { SettingsPageProps } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { hasMadeWayForChoice, wasLeft } from '../ui/choices/choicePage.ts';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { claimChangesFor, deviceSettingsTracker, editSetting } from './deviceSettingsChanges.ts';

interface HostProps {
  location?: HistoryLocation;
  params: { [name: string]: string | undefined };
}

interface PageProps {
  Content?: ComponentType<any>;
  /** What the component gets. */
  properties?: object;
  /** Another one for each page: a page that has failed must not keep the next page from showing. */
  name?: string;
}

/** In the place of a page that the plug-in does not have, or that fails: its way back would be missing, too. */
const NoSuchPage = () => (
  <NoticePage
    warning
    picture={<SvgIcon iconName={staticConfig.generalStatic.System.BrokenError} />}
    title={coreLocalise('ScreenFailedTitle')}
  >
    <Button onClick={() => NavigationHistoryCache.giveWayTo(NavigationHistoryCache.getBackUrl())}>
      {coreLocalise('GoBackTag')}
    </Button>
  </NoticePage>
);

function Page({ Content, properties, name }: PageProps) {
  return (
    <div className="page_wrapper">
      {Content ? (
        <PluginBoundary key={name} standIn={<NoSuchPage />}>
          <Content {...properties} />
        </PluginBoundary>
      ) : (
        <NoSuchPage />
      )}
    </div>
  );
}

/** A page of the plug-in's own, such as the steps after its service was installed. */
export function CustomContentPage({ params: { pluginId = '', jsPageName, step } }: HostProps) {
  const plugin = getPluginByName(pluginId);
  return (
    <Page
      name={`${pluginId} ${jsPageName}`}
      Content={getPluginJsPage(plugin, jsPageName)}
      properties={{
        pluginName: pluginId,
        localisationData: plugin?.localization,
        urlParams: { jsPageName, pluginName: pluginId, step },
      }}
    />
  );
}

/** A page that a plug-in's part of a rule opens. */
export function JsScenarioPluginPage({ params: { pluginId = '', jsPageName } }: HostProps) {
  const name = `${pluginId} ${jsPageName}`;
  return <Page name={name} Content={getPluginJsPage(getPluginByName(pluginId), jsPageName)} />;
}

/** Follows the records of all devices, and not their states. */
abstract class DevicesFollower extends StoreConnectedPage<HostProps, { devices: Record<string, Device> }> {
  constructor(props: HostProps) {
    super(props);
    this.connect('devices', ({ devices }) => ({ devices }), ifChanged);
  }

  protected get device(): Device | undefined {
    return this.state.devices[this.props.params.deviceId ?? ''];
  }
}

/** A second page of the device settings, drawn by the plug-in. */
export class AdditionalSettingsPage extends DevicesFollower {
  #done: SettingsPageProps['doneCallbackFunction'] = (result) => {
    const isChoosing = !this.mounted && hasMadeWayForChoice(this.props.location!);
    // It may still be at work when the user has left it.
    if (!this.mounted && wasLeft(this.props.location!)) return;
    // By the route: the device may be gone when the plug-in is ready.
    claimChangesFor(this.props.params.deviceId ?? '');
    for (const field of ['deviceConfig', 'custom'] as const) {
      for (const [name, value] of Object.entries(result?.[field] ?? {}))
        deviceSettingsTracker.appendChange(field, name, value);
    }
    for (const [name, value] of Object.entries(result?.capabilityConfig ?? {})) editSetting({ name, value });
    NavigationHistoryCache.go(isChoosing ? -2 : -1);
  };

  override render() {
    const { device } = this;
    const { pageId = '' } = this.props.params;
    const { plugin, supportedDevice } = (device && entityCache.devicePluginByDeviceId.get(device.id)) ?? {};
    const Content: ComponentType<any> | undefined =
      supportedDevice?.JsPages?.[pageId] ?? plugin?.JsPages?.[pageId];
    const properties: Partial<SettingsPageProps> = {
      device,
      location: this.props.location,
      localisationMetadata: device && getLocalisationMetaData(device),
      doneCallbackFunction: this.#done,
    };
    return <Page name={`${device?.id} ${pageId}`} Content={Content} properties={properties} />;
  }
}

/** A page of the device's own, which its tile opens. */
export class PluginPage extends DevicesFollower {
  override render() {
    const { device } = this;
    const { step = '1' } = this.props.params;
    const pages = device && entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.JsPages;
    return (
      <Page
        name={`${device?.id} ${step}`}
        Content={pages?.[step]}
        properties={{
          deviceId: device?.id,
          localisationMetadata: device && getLocalisationByDeviceId(device.id),
          secsToLower: 0,
          secsToRaise: 0,
        }}
      />
    );
  }
}

import { isNil } from 'es-toolkit';
import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { Device, StateMap } from '../records/records.ts';
import { formatDecimal, metadataLocalise } from '../text/localisationHelpers.ts';
import { getKnownState } from '../tiles/deviceStateFollower.ts';
import { ListItemLink, ListItemMain, ListItemPendingAnimation } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';

/** One fact that a plug-in wants to be told about its devices. Texts are tags of its wording. */
export interface InfoProperty {
  DisplayName: string;
  PropertySource: string;
  PropertyName?: string;
  CapabilityType?: string;
  Unit?: string;
  ProcessData?: (value: unknown, deviceId: string) => unknown;
  /** Of a link; "Empty": there is nothing to show. */
  Url?: string;
  Title?: string;
}

/** What a plug-in says about the info page of its devices. */
export interface DeviceInfoDeclaration {
  HelpLink?: string;
  HideFirmware?: boolean;
  HideUpdateBtn?: boolean;
  HideSerial?: boolean;
  CustomJsPage?: ComponentType<{ deviceId: string }>;
  Properties?: InfoProperty[];
}

/** Its name is the heading above. */
export const FactRow = ({ children }: { children: ReactNode }) => (
  <ListItemMain>
    <span className="heading">{children}</span>
  </ListItemMain>
);

type ReadValue = (device: Device, property: InfoProperty, states: StateMap | undefined) => unknown;

const sources: Record<string, ReadValue> = {
  FriendlyName: ({ id, config }, { PropertyName = '' }) => {
    const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(id) ?? {};
    const info = [supportedDevice?.PluginInfo, plugin?.Info].find((each) => each?.GetFriendlyName);
    return callPlugin(() => info?.GetFriendlyName(config)) || config[PropertyName];
  },
  CapabilityState: ({ id }, { PropertyName = '', CapabilityType }) =>
    getKnownState(id, PropertyName, CapabilityType)?.stateEntity[PropertyName]?.value,
  CapabilityConfig: ({ id }, { PropertyName = '' }) => {
    const values = getAllConfigs(id).map(({ config }) => config?.[PropertyName]);
    return values.find(Boolean) ?? values.find((value) => !isNil(value));
  },
  DeviceConfig: ({ config }, { PropertyName = '' }) => config[PropertyName],
  DeviceState: (_device, { PropertyName = '' }, states) => states?.[PropertyName]?.value,
  DeviceProperties: (device, { PropertyName = '' }) => device[PropertyName as keyof Device],
};

const decimalsByUnit: Record<string, number> = { '%': 0, W: 0 };

const { unknownValueSign, SHORT_TIMEOUT } = staticConfig.generalStatic;

function textOf(value: unknown, { Unit }: InfoProperty): string {
  const decimals = (Unit ? decimalsByUnit[Unit] : undefined) ?? 2;
  const text = typeof value === 'number' ? formatDecimal(value, decimals)! : String(value);
  const shown = isNil(value) || (Unit && text === '') ? unknownValueSign : text;
  return Unit ? `${shown} ${Unit}` : shown;
}

/** A state that may still be on its way, until the device seems to keep it to itself. */
function AwaitedFact() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), SHORT_TIMEOUT);
    return () => clearTimeout(timer);
  }, []);
  return isLate ? <FactRow>{unknownValueSign}</FactRow> : <ListItemPendingAnimation />;
}

/** Nothing for a fact that has none. */
export function buildInfoComponent(
  device: Device,
  states: StateMap | undefined,
  property: InfoProperty,
  index: number,
): ReactNode {
  const { DisplayName, PropertySource, Unit, Url, Title } = property;
  if (Url === 'Empty') {
    log.info('Component url is invalid.');
    return null;
  }
  const wording = getLocalisationMetaData(device);
  const isLink = PropertySource === 'Link';
  let value = PropertySource in sources ? sources[PropertySource]!(device, property, states) : '';
  if (typeof property.ProcessData === 'function') {
    const given = value;
    value = callPlugin(() => property.ProcessData!(given, device.id));
  }

  let row: ReactNode = <FactRow>{textOf(value, property)}</FactRow>;
  if (isLink) row = <ListItemLink link={Url ?? ''} title={metadataLocalise(wording, Title)} />;
  else if (Array.isArray(value)) row = value as ReactNode[];
  else if (PropertySource === 'DeviceState' && !Unit && isNil(value)) row = <AwaitedFact />;
  return (
    <section key={index}>
      <SectionHeaderSmall>{metadataLocalise(wording, DisplayName)}</SectionHeaderSmall>
      {row}
    </section>
  );
}

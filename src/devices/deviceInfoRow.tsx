/*
 * Turns one info property declared by a plug-in into a row or a section of the info page.
 * `buildInfoComponent` picks a reader from `sources`, lets the plug-in's `ProcessData` rework the
 * value, and then draws a link, a list of nodes or a row of text. `textOf` adds decimals and unit,
 * and `AwaitedState` holds the place of a device state that has not come yet.
 */
import { isNil } from 'es-toolkit';
import { type ReactNode, useEffect, useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { InfoProperty } from '../records/pluginRecord.ts';
import type { Device, StateMap } from '../records/records.ts';
import { formatDecimal, metadataLocalise } from '../text/localisationHelpers.ts';
import { getKnownState } from '../tiles/deviceStateFollower.ts';
import { FactRow } from '../ui/lists/factRow.tsx';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../ui/lists/sectionHeaders.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';

type ReadValue = (device: Device, property: InfoProperty, states: StateMap | undefined) => unknown;

const sources: Partial<Record<InfoProperty['PropertySource'], ReadValue>> = {
  FriendlyName: ({ id, config }, { PropertyName = '' }) => {
    const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(id) ?? {};
    // Looks for the function and not just the object, so a `PluginInfo` without `GetFriendlyName`
    // does not hide the one in `Info`.
    const info = [supportedDevice?.PluginInfo, plugin?.Info].find((each) => each?.GetFriendlyName);
    // With `||` an empty name, too, gives way to the value in the configuration.
    return callPlugin(() => info?.GetFriendlyName?.(config)) || config[PropertyName];
  },
  CapabilityState: ({ id }, { PropertyName = '', CapabilityType }) =>
    getKnownState(id, PropertyName, CapabilityType)?.stateEntity[PropertyName]?.value,
  CapabilityConfig: ({ id }, { PropertyName = '' }) => {
    // Several capabilities can carry the same key. The first truthy value wins, otherwise the
    // first that is present: [undefined, 0, 2] gives 2, and [undefined, 0] gives 0.
    const values = getAllConfigs(id).map(({ config }) => config?.[PropertyName]);
    return values.find(Boolean) ?? values.find((value) => !isNil(value));
  },
  DeviceConfig: ({ config }, { PropertyName = '' }) => config[PropertyName],
  // The one reader that uses the states handed in by the page, so the row agrees with the rest of
  // that render.
  DeviceState: (_device, { PropertyName = '' }, states) => states?.[PropertyName]?.value,
  DeviceProperties: (device, { PropertyName = '' }) => device[PropertyName as keyof Device],
};

const decimalsByUnit: Record<string, number> = { '%': 0, W: 0 };

const { unknownValueSign, SHORT_TIMEOUT } = staticConfig.generalStatic;

function textOf(value: unknown, { Unit }: InfoProperty): string {
  // `??` keeps the 0 of a listed unit; units not listed, and numbers without one, get two
  // decimals, so 2 reads '2.00'.
  const decimals = (Unit ? decimalsByUnit[Unit] : undefined) ?? 2;
  const text = typeof value === 'number' ? formatDecimal(value, decimals)! : String(value);
  // An empty text becomes the unknown sign only in front of a unit: '– m' instead of a lone 'm'.
  // Without a unit it stays empty.
  const shown = isNil(value) || (Unit && text === '') ? unknownValueSign : text;
  return Unit ? `${shown} ${Unit}` : shown;
}

/** In the place of a state that may still be on its way, until the device seems to keep it to itself. */
function AwaitedState() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), SHORT_TIMEOUT);
    // When the state arrives, the row draws text in place of this component, and the timer must
    // not outlive it.
    return () => clearTimeout(timer);
  }, []);
  return isLate ? unknownValueSign : <InlinePendingAnimation />;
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
  // 'Link' has no reader; its content comes from `Url` and `Title` instead.
  let value = PropertySource in sources ? sources[PropertySource]!(device, property, states) : '';
  if (typeof property.ProcessData === 'function') {
    const given = value;
    // The plug-in gets the raw value, before decimals and unit. A text it returns is not rounded
    // any more: 7 may become '7 days'.
    value = callPlugin(() => property.ProcessData!(given, device.id));
  }

  const name = metadataLocalise(wording, DisplayName);
  // An array holds nodes to draw and goes into a section of its own, since `textOf` would turn it
  // into a string.
  if (isLink || Array.isArray(value)) {
    return (
      <SectionHeaderWithContent key={index} title={name}>
        {isLink ? (
          <ListItemLink link={Url ?? ''} title={metadataLocalise(wording, Title)} />
        ) : (
          (value as ReactNode[])
        )}
      </SectionHeaderWithContent>
    );
  }
  // Checked after `ProcessData`, so a value the plug-in fills in does not wait. With a unit there
  // is no waiting either: the row reads '– W' at once.
  const isAwaited = PropertySource === 'DeviceState' && !Unit && isNil(value);
  return (
    <FactRow key={index} name={name} isTopLevel>
      {isAwaited ? <AwaitedState /> : textOf(value, property)}
    </FactRow>
  );
}

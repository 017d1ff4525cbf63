/*
 * Puts hand-made plug-ins into the shared `entityCache` and asks the lookups about them, so the
 * code runs as in the app except that the local database is mocked. Scenario data, supported
 * central units, the catalogue and descriptions are read from that one cache. A test therefore
 * fills the parts it relies on before it asks.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { languageService } from '../text/languageService.ts';
import { getLocalizedPluginDeviceCategory, readEntryId } from './deviceCatalogue.ts';
import { getPluginDescriptionFromPlugin } from './devicePluginMetadata.ts';
import { getScenarioPlugInsData, isPluginSupportedBySHC } from './pluginLookup.ts';
import { getSupportedDeviceOf } from './supportedDeviceHelpers.ts';

vi.mock('../data/storage/localDatabase.ts');

/**
 * The default `type` stands before the spread, so a plug-in given with its own `type` would keep
 * it. It is a different member from the capitalised `Type`, which the catalogue test sets.
 */
const install = (...plugins: Record<string, unknown>[]) =>
  entityCache.plugins.set(plugins.map((plugin) => ({ type: 'device', ...plugin }) as PluginRecord));

test('what plug-ins offer to rules is copied, but not their components', () => {
  // Shaped like a memo component, so that the copy meets something it has to pass on by reference.
  const control = { $$typeof: Symbol.for('react.memo'), type: () => null };
  install({
    id: 'Lamp',
    SupportedDevices: [
      {
        DeviceUid: 'A',
        InteractionCapabilities: [{ CapabilityType: 'Switch', Triggers: [{ Js: control }] }],
      },
      { DeviceUid: 'B' },
    ],
  });
  const { OPERATOR_UNKNOWN } = staticConfig.generalStatic;
  // The behaviour's id is made of the capability type and the operator. `toEqual` ignores members
  // that are undefined, so the three undefined ones of the added behaviour need not be listed.
  const [changed] = getScenarioPlugInsData({ mappingId: `Switch_${OPERATOR_UNKNOWN}` });
  expect(changed!.interactionCapabilities![0]!.Conditions).toEqual([
    { Id: `Switch_${OPERATOR_UNKNOWN}`, SkipDefaultAction: false, NoUiValue: false },
  ]);
  // The second call shows no `Conditions` and still just one trigger: what the first call added
  // went into its copy, not into the cached plug-in.
  const [plain, other] = getScenarioPlugInsData();
  expect(plain).toMatchObject({ deviceUid: 'A', plugInName: 'Lamp' });
  expect(plain!.interactionCapabilities).toEqual([{ CapabilityType: 'Switch', Triggers: [{ Js: control }] }]);
  expect(plain!.interactionCapabilities![0]!.Triggers![0]!.Js).toBe(control);
  expect(other).toMatchObject({ interactionCapabilities: undefined, actionMapping: undefined });
});

test('a plug-in that names no kinds of central unit runs on all but the virtual one', () => {
  const { CLASSIC, VIRTUAL } = staticConfig.generalStatic.SHC_TYPE;
  install({ id: 'Any' }, { id: 'Cloud', SHCSupported: [VIRTUAL] });
  // `Any` has no list, so the fallback answers by comparing with the virtual type. For `Cloud` its
  // own list decides, and the classic type is not in it.
  expect([CLASSIC, VIRTUAL].map((type) => isPluginSupportedBySHC('Any', type))).toEqual([true, false]);
  expect([CLASSIC, VIRTUAL].map((type) => isPluginSupportedBySHC('Cloud', type))).toEqual([false, true]);
  // A third argument replaces the computed fallback, but it does not help a plug-in that is not in
  // the cache.
  expect(isPluginSupportedBySHC('Any', VIRTUAL, true)).toBe(true);
  expect(isPluginSupportedBySHC('Unknown', CLASSIC, true)).toBe(false);
});

test('the catalogue joins categories of one name, and lists the highest version of each model', () => {
  languageService.setLanguage('en');
  // `Cat` and `Same` differ by an exclamation mark, yet the expected list has a single category
  // for both, labelled "Blinds".
  const localization = {
    en: { Cat: 'Blinds', Same: 'Blinds!', Alarm: 'alarm', Old: 'Old', New: 'New', Dev: 'Zed' },
  };
  // Compared as text, "1.10" would come before "1.9"; the expected entry is 1.10, so the parts
  // must count as numbers.
  const device = (version: string, Description: string) => ({
    DeviceUid: `P.ORX.Plug.${version}`,
    Description,
    DeviceCategories: ['Same'],
    PreDetection: { DetectionProductName: 'P.ORX' },
  });
  // `Silent` has no wording and lands under an undefined label, and `Unit` with its other `Type`
  // appears nowhere.
  install(
    { id: 'Plug', Type: 'Device', localization, Description: 'Dev', DeviceCategories: ['Cat', 'Alarm'] },
    {
      id: 'Many',
      Type: 'Device',
      localization,
      SupportedDevices: [device('1.9', 'Old'), device('1.10', 'New')],
    },
    { id: 'Silent', Type: 'Device', Description: 'Dev', DeviceCategories: ['Cat'] },
    {
      id: 'Driver',
      Type: 'AddIn',
      localization,
      Description: 'Old',
      DeviceCategories: ['Cat'],
      HideWhenNoDriver: true,
      PreDetection: { DetectionProductName: 'D.ORX' },
    },
    { id: 'Unit', Type: 'Other', localization, Description: 'Old', DeviceCategories: ['Cat'] },
  );
  const shown = () =>
    getLocalizedPluginDeviceCategory().map(({ label, children }) => [label, ...children.map(({ id }) => id)]);
  // Without products the driver stays out, because it sets `HideWhenNoDriver`.
  void entityCache.products.set([]);
  expect(shown()).toEqual([
    ['alarm', 'Plug'],
    ['Blinds', 'Many_P.ORX.Plug.1.10', 'Plug'],
    [undefined, 'Silent'],
  ]);
  // The product's type equals the driver's `DetectionProductName`, which brings the driver in. The
  // entries then follow their descriptions New, Old, Zed; by id, `Driver` would come first.
  void entityCache.products.set([{ type: 'D.ORX', version: '1', provisioned: 'True' as never }]);
  expect(shown()[1]).toEqual(['Blinds', 'Many_P.ORX.Plug.1.10', 'Driver', 'Plug']);
});

test('an entry of the catalogue leads to its device, whatever characters its name has', () => {
  // The first underscore ends the plug-in's id. A later one, as in "Plug_2", belongs to the
  // device.
  expect(['Plug', 'Many_P.ORX.Plug_2.1.10'].map(readEntryId)).toEqual([
    { pluginId: 'Plug', deviceUid: undefined },
    { pluginId: 'Many', deviceUid: 'P.ORX.Plug_2.1.10' },
  ]);
});

test('a device is described by the plug-in that serves it, else by its own entry', () => {
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  const plugin = {
    id: 'Lamp',
    localization: { en: { Family: 'Lamps', One: 'A lamp' } },
    Description: 'Family',
    SupportedDevices: [{ DeviceUid: 'A', Description: 'One' }],
  } as unknown as PluginRecord;
  entityCache.devicePluginByUid.set({});
  // Device A has a description of its own. B is not among the devices, so the plug-in's
  // description stands in.
  expect(getPluginDescriptionFromPlugin(plugin, 'A')).toBe('A lamp');
  expect(getPluginDescriptionFromPlugin(plugin, 'B')).toBe('Lamps');
  // Now no plug-in is passed and the map has to supply it. The answer is the plug-in's "Lamps",
  // although the mapped device says "A lamp".
  entityCache.devicePluginByUid.set({ A: { plugin, supportedDevice: plugin.SupportedDevices![0] } });
  expect(getPluginDescriptionFromPlugin(undefined, 'A')).toBe('Lamps');
  expect(getPluginDescriptionFromPlugin(undefined, 'B')).toBeUndefined();
  // Counted over all four calls above.
  expect(warn).toHaveBeenCalledOnce();
  expect(getSupportedDeviceOf(plugin)).toBeUndefined();
});

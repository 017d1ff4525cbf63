/*
 * Fills the shared entity cache with a small made-up home, so that code which looks up reports
 * finds a device, its plug-in, its capabilities and their states. The capabilities are derived
 * from the reports and states that the caller gives. `thing` carries the reports, while `unit`
 * holds the setting for the activity log.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device, StateMap } from '../records/records.ts';
import type { ReportDefinition } from '../records/reportRecords.ts';
import { languageService } from '../text/languageService.ts';

/**
 * Product, type and version of `thing`, joined by dots; a change to one of them belongs here as
 * well.
 */
const DeviceUid = 'Demo.ORX.Thing.1.0';
export const thing: Device = {
  id: 'thing',
  serialNumber: '1',
  product: 'Demo.ORX',
  type: 'Thing',
  version: '1.0',
  manufacturer: 'ORX',
  config: { name: 'The thing' },
};

interface Setting {
  reports: ReportDefinition[];
  /** The states of each capability, by its type, which is its id, too. */
  states?: Record<string, StateMap>;
  isLogged?: boolean;
  config?: Record<string, unknown>;
  /** Capability types that count per tariff. */
  perTariff?: string[];
}

/** For tests: a home with one device, whose plug-in declares reports. Texts are their tags. */
export function furnishReports({
  reports,
  states = {},
  isLogged = true,
  config = {},
  perTariff,
}: Setting): void {
  languageService.setLanguage('en');
  // A type named by several reports, or by a report and a state, still makes one capability.
  const types = [...new Set([...reports.map(({ PropertyType }) => PropertyType), ...Object.keys(states)])];
  const Reports = {
    data: reports,
    DefaultPropertyType: reports[0]?.PropertyType,
    GroupedProperties: { PropertyTypes: perTariff },
  };
  const tags = reports.flatMap(({ Name, Display, DisplayValues }) => [
    Name,
    Display,
    ...Object.values(DisplayValues ?? {}),
  ]);
  // Each tag is translated into itself, so an expected text can be written as its tag.
  const localization = { en: Object.fromEntries(tags.map((tag) => [tag, tag])) };
  const entry = {
    plugin: { localization } as Partial<PluginRecord> as PluginRecord,
    supportedDevice: { DeviceUid, Reports },
  };
  entityCache.devicePluginByUid.set({ [DeviceUid]: entry } as never);
  entityCache.devicePluginByDeviceId.set({ thing: entry } as never);
  // `isLogged` acts here alone. The capabilities below have their own log switched on, unless
  // `config` overrides `activityLogActive`.
  const unit: Device = { ...thing, id: 'unit', type: 'SHCQuorel', config: { activityLogEnabled: isLogged } };
  for (const device of [thing, unit]) entityCache.devices.define(device.id, device);
  void entityCache.capabilityConfigs.set(
    types.map((type) => ({
      id: thing.id,
      capabilityId: type,
      type,
      device: '/device/thing',
      config: { activityLogActive: true, ...config },
    })),
  );
  // Every property gets an entry of its own: { a: 1, b: 2 } becomes the two state entities { a: 1
  // } and { b: 2 }.
  entityCache.deviceStates.set(
    Object.entries(states).map(([type, properties]) => ({
      id: thing.id,
      capabilityId: type,
      capabilityType: type,
      state: Object.entries(properties).map(([name, value]) => ({
        pending: false,
        stateEntity: { [name]: value },
      })),
    })),
  );
}

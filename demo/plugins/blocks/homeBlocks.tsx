/*
 * Maps component names to examples, most of which need something from the home. `withDevice`
 * searches for a fitting device at each drawing, passes it and the id of its capability to `draw`,
 * and shows a line of regret if there is none; the scenario examples fall back to the same line
 * without a rule or template. The report filters and the report list make do with sample dates,
 * periods and rows.
 */
import type { ReactNode } from 'react';
import type { InstalledPlugin } from '../../../src/records/pluginRecord.ts';
import type { Device } from '../../../src/records/records.ts';
import type { ReportPeriod } from '../../../src/records/reportRecords.ts';
import type { ScenarioTemplate } from '../../../src/records/scenarioTemplate.ts';
import { components, core, shared } from '../parts/host.ts';
import { Kept, Opened, say } from './example.tsx';

const {
  BasicElements,
  CapabilityScenarioSummary,
  DeviceScenarioSummary,
  DeviceSettings,
  DeviceSummary,
  GraphReportsContent,
  GraphReportsFilter,
  ListReportControl,
  ListReportFilter,
  PredefinedScenarioInfo,
  ReportTypeSelection,
  ScenarioInfo,
} = components;

const missing = () => <BasicElements.ListItemInfo>{say('NothingThere')}</BasicElements.ListItemInfo>;

/** Draws with a device of the home that has such a capability. */
const withDevice = (type: string, draw: (device: Device, capabilityId: string) => ReactNode) => () => {
  const { getCapabilityByDeviceIdAndCapabilityType: find } = shared.sharedCapabilities();
  const devices: Device[] = Object.values(core.stores.deviceStore.state.devices);
  // The first device in the order of the store wins.
  const found = devices.find(({ id }) => find(id, type));
  // The search gave the device but not its capability, so that is looked up again; the `!` holds
  // because the same lookup has just succeeded.
  return found ? draw(found, find(found.id, type)!.capabilityId) : missing();
};

const day = 86_400_000;
/**
 * Start of the current day in UTC, in milliseconds: the time is rounded down to a whole multiple
 * of `day`. Subtracting `day` gives the start of yesterday.
 */
const today = () => Math.floor(Date.now() / day) * day;
const last30Days = 0;
const periods: ReportPeriod[] = ['1hour', '24hour', 'week'];

/**
 * The mere presence of `IsAbstract` rules a template out, whatever its value.
 */
const isReadyMade = (plugin: InstalledPlugin): plugin is ScenarioTemplate =>
  plugin.type === 'scenario' && !('IsAbstract' in plugin);

/** Those that show something of the home. */
export const homeBlocks = {
  DeviceSummary: withDevice('SwitchActuator', (device) => <DeviceSummary device={device} />),
  DeviceSettings: withDevice('SwitchActuator', ({ id }) => (
    <Opened draw={() => <DeviceSettings params={{ devSettingsId: id }} />} />
  )),
  ScenarioInfo: withDevice('SwitchActuator', ({ id }) => {
    // Only the first rule is shown; an empty list leaves `rule` undefined.
    const [rule] = shared.sharedDeviceOperations().getInteractionsForDevice(id);
    return rule ? <ScenarioInfo scenario={rule} /> : missing();
  }),
  PredefinedScenarioInfo: () => {
    const template = core.plugins.find(isReadyMade);
    return template ? <PredefinedScenarioInfo name={say('Lamp')} plugin={template} /> : missing();
  },
  ListReportFilter: () => (
    <Opened
      draw={(close) => (
        <ListReportFilter
          dates={[today(), today() - day]}
          selectedDate={today()}
          last30Days={last30Days}
          onFiltered={close}
          onClosed={close}
        />
      )}
    />
  ),
  // Reports three rows and no more, without asking the home. `renderRow` adds 1, so row 0 is
  // titled with the number 1.
  ListReportControl: () => (
    <ListReportControl
      loadData={async () => ({ currentCount: 3, hasMore: false })}
      renderRow={(row) => (
        <BasicElements.ListItemMain key={row} title={say('More').replace('{number}', String(row + 1))} />
      )}
      availableDates={[today(), today() - day]}
      selectedDate={today()}
      last30Days={last30Days}
    />
  ),
  ReportTypeSelection: withDevice('TemperatureSensor', (device, selectedCapability) => (
    <Opened
      draw={(close) => (
        <ReportTypeSelection
          device={device}
          selectedCapability={selectedCapability}
          showModal
          onReportTypeUpdateHandler={close}
          updateShowModalHandler={close}
        />
      )}
    />
  )),
  GraphReportsContent: withDevice('TemperatureSensor', (device, selectedBaseCapability) => (
    <GraphReportsContent
      device={device}
      reportType="area"
      selectedFilterValue="24hour"
      selectedBaseCapability={selectedBaseCapability}
      setModalState={() => {}}
      filterDateClick={() => {}}
    />
  )),
  // `Kept` stands outside `Opened`, so the chosen period outlives the dialog: after picking "week"
  // it is still selected at the next opening.
  GraphReportsFilter: () => (
    <Kept
      first="24hour"
      draw={(period, keep) => (
        <Opened
          draw={(close) => (
            <GraphReportsFilter
              filterDatelist={periods}
              selectedDate={period}
              onCloseHandler={close}
              onFilterDateSelectedHandler={keep}
            />
          )}
        />
      )}
    />
  ),
  DeviceScenarioSummary: withDevice('SwitchActuator', (device) => <DeviceScenarioSummary device={device} />),
  CapabilityScenarioSummary: withDevice('SwitchActuator', (_device, capabilityId) => (
    <CapabilityScenarioSummary capabilityId={capabilityId} />
  )),
};

/*
 * Works out which other reports of a device can join the chart of a base report, and turns them
 * into items for a list of check boxes. Ids made by `selectionId` travel through that list and
 * come back as selections by way of `selectionOf`, so the two must agree on the format.
 * `getOverlayItems` gathers candidates through `reportsOfCapability`, then drops those that
 * neither fit nor are already checked.
 */
import {
  filterCapabilityByDeviceUnderlyingIds,
  getDeviceCapabilityArray,
} from '../../data/domain/capabilityHelpers.ts';
import { getDeviceCapabilityWithState } from '../../data/domain/capabilityReportLookups.ts';
import { getPropertyStateName } from '../../data/domain/capabilityStateHelpers.ts';
import { getLocalisationMetaData } from '../../data/domain/deviceMetadataHelpers.ts';
import {
  getReportForSelectedCapability,
  getReportTitle,
  isReportTypeSupported,
  isSelectedPeriodSupported,
} from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import type { ReportDefinition } from '../../records/reportRecords.ts';
import type { CheckBoxItem } from '../../ui/choices/checkBoxPanel.tsx';
import { discriminantOf } from '../reportRequests.ts';
import { getSelectedCapabilitiesHasDifferentUnit, getUnit } from '../reportTexts.ts';

/** A capability whose report is shown, with its state where reports are per state. */
export interface Selection {
  capabilityId: string;
  stateName?: string;
}

export const selectionId = (capabilityId: string, { StateName }: ReportDefinition): string =>
  StateName ? `${capabilityId}-${StateName}` : capabilityId;

/** Of an id that `selectionId` made. */
export function selectionOf(id: string): Selection {
  // Only the first "-" separates: `c1-a-b` gives the capability `c1` and the state `a-b`. A
  // capability id must therefore contain no "-" itself.
  const [capabilityId = '', ...stateName] = id.split('-');
  return { capabilityId, ...(stateName.length > 0 && { stateName: stateName.join('-') }) };
}

export const titleOf = (device: Device, capabilityId: string, report: ReportDefinition): string => {
  const capability = getDeviceCapabilityArray(device.id).find((each) => each.capabilityId === capabilityId);
  return `${getReportTitle(report, device)} ${discriminantOf(capability, report) ?? ''}`.trim();
};

/** The reports of a capability: one for each state, or one for all. */
export function reportsOfCapability(
  device: Device,
  capabilityId: string,
  isWanted: (stateName: string | undefined) => boolean = () => true,
): ReportDefinition[] {
  const found: ReportDefinition[] = [];
  for (const { stateEntity } of getDeviceCapabilityWithState(device.id, capabilityId)?.state ?? []) {
    const name = getPropertyStateName(stateEntity);
    const report = isWanted(name) && getReportForSelectedCapability(device, capabilityId, name);
    if (!report) continue;
    found.push(report);
    // A report without a `StateName` counts for the whole capability; stopping here keeps it from
    // being listed once per state.
    if (!report.StateName) return found;
  }
  if (found.length > 0) return found;
  const report = getReportForSelectedCapability(device, capabilityId);
  // Reached when no state led to a report. One that is bound to a state must still pass
  // `isWanted`.
  return report && (!report.StateName || isWanted(report.StateName)) ? [report] : [];
}

export const reportableCapabilities = (device: Device) =>
  filterCapabilityByDeviceUnderlyingIds(getDeviceCapabilityArray(device.id), device);

/** What else of the device can be drawn into the same chart, which has room for two units. */
export function getOverlayItems(
  device: Device,
  selections: readonly Selection[],
  kind: string,
  period: string,
): CheckBoxItem[] {
  const [base] = selections;
  const wording = getLocalisationMetaData(device);
  const unitOf = (report: ReportDefinition) => getUnit(device, report, wording);
  const units = getSelectedCapabilitiesHasDifferentUnit(device.id, selections).map(unitOf);
  // With only °C on the chart, a report in % fits. Once both are there, a third unit is turned
  // away, while further curves in °C or % may still join.
  const fits = (report: ReportDefinition) =>
    isReportTypeSupported(report, kind) &&
    isSelectedPeriodSupported(report, kind, period) &&
    (units.length < 2 || units.includes(unitOf(report)));

  // Checked reports stay in the list even if they do not fit, or the user could not uncheck them.
  // A base with a state admits only reports for the same state name.
  return reportableCapabilities(device)
    .filter(({ capabilityId }) => capabilityId !== base?.capabilityId)
    .flatMap(({ capabilityId }) =>
      reportsOfCapability(
        device,
        capabilityId,
        (stateName) => !base?.stateName || stateName === base.stateName,
      ).map((report) => {
        // A selection without a state stands for every report of its capability.
        const checked = selections.some(
          (each) =>
            each.capabilityId === capabilityId && (!each.stateName || each.stateName === report.StateName),
        );
        const id = selectionId(capabilityId, report);
        return { id, title: titleOf(device, capabilityId, report), checked, report };
      }),
    )
    .filter(({ checked, report }) => checked || fits(report))
    .map(({ id, title, checked }) => ({ id, title, checked }));
}

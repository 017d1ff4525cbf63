/*
 * Connects a capability to the shared list of used or recommended rules: the rules are found by
 * the capability itself, through a function the list calls, the device by looking up its owner.
 */
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { getScenariosByCapabilityId } from '../../data/domain/scenarioQueries.ts';
import { UsedOrRecommended } from './scenarioListHelpers.tsx';

export interface CapabilityScenarioSummaryProps {
  capabilityId: string;
  showRecommended?: boolean;
}

/** The rules that use one capability of a device. */
export const CapabilityScenarioSummary = ({
  capabilityId,
  showRecommended,
}: CapabilityScenarioSummaryProps) => (
  <UsedOrRecommended
    findScenarios={() => getScenariosByCapabilityId(capabilityId, true)}
    device={getDeviceByCapabilityId(capabilityId)}
    showRecommended={showRecommended}
  />
);

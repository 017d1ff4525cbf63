import { getScenariosByDeviceId } from '../../data/domain/scenarioQueries.ts';
import type { Device } from '../../records/records.ts';
import { UsedOrRecommended } from './scenarioListHelpers.tsx';

export interface DeviceScenarioSummaryProps {
  device: Device;
  /** Those who may make rules are shown what they could do with the device. */
  showRecommended?: boolean;
}

/** The rules that use the device. */
export const DeviceScenarioSummary = ({ device, showRecommended }: DeviceScenarioSummaryProps) => (
  <UsedOrRecommended
    findScenarios={() => getScenariosByDeviceId(device.id, true)}
    device={device}
    showRecommended={showRecommended}
  />
);

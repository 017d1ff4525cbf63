import { getScenariosByDeviceId } from '../data/domain/scenarioQueries.ts';
import type { Device } from '../records/records.ts';
import { ScenarioInfo } from './scenarioInfo.tsx';
import { ScenarioSummary } from '../ui/lists/scenarioSummary.tsx';

export interface DeviceScenarioSummaryProps {
  device: Device;
  /** Those who may make rules are shown what they could do with the device. */
  showRecommended?: boolean;
}

/** The rules that use the device. */
export function DeviceScenarioSummary({ device }: DeviceScenarioSummaryProps) {
  const scenarios = getScenariosByDeviceId(device.id, true);
  if (scenarios.length === 0) return null;
  return (
    <ScenarioSummary titleTag="ScenariosTag">
      {scenarios.map((scenario) => (
        <ScenarioInfo key={scenario.id} scenario={scenario} />
      ))}
    </ScenarioSummary>
  );
}

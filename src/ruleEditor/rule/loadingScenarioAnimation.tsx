/*
 * Shows an animation with a text that names the scenario, read from the cache at each drawing;
 * without an entry the name stays empty.
 */
import { entityCache } from '../../data/storage/entityCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InlinePendingAnimation } from '../../ui/pages/progress.tsx';
import './loadingScenarioAnimation.css';

/** Names the scenario that its page is still preparing. */
export function LoadingScenarioAnimation() {
  // Put in by a function below, so `$` signs in it stay as they are.
  const name: string = entityCache.scenarioData.getObject('LoadingScenario')?.name ?? '';
  return (
    <div className="loading_scenario">
      <InlinePendingAnimation />
      <p>{coreLocalise('ScenarioIsBeingPrepared').replace('{scenarioName}', () => name)}</p>
    </div>
  );
}

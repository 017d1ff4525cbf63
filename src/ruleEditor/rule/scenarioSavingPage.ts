import { entityCache } from '../../data/storage/entityCache.ts';
import { actions } from '../../data/stores/actionSets.ts';
import type { ErrorRecord } from '../../records/records.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { deleteScenario, failureRoute, saveScenario } from './scenarioSaving.ts';

type Failure = ErrorRecord & { canceled?: boolean };

/** Saves or deletes a scenario and leads on when that is confirmed. */
export abstract class ScenarioSavingPage<P, S extends { isSaving: boolean }> extends StoreConnectedPage<
  P,
  S
> {
  protected abstract onSaved(scenario: Scenario): void;
  protected onFailed(): void {}
  protected onDeleted(_isConfirmed: boolean): void {}

  protected tellFailure(route: string): void {
    this.goTo(route);
  }

  protected save(scenario: Scenario): void {
    this.setStateIfMounted({ isSaving: true } as Partial<S>);
    this.watch(saveScenario(scenario)).then(
      () => this.onSaved(scenario),
      (error: Failure) => {
        this.onFailed();
        const route = failureRoute(scenario.id, error);
        if (route) this.tellFailure(route);
      },
    );
  }

  protected delete({ id }: Scenario): void {
    this.setStateIfMounted({ isSaving: true } as Partial<S>);
    this.watch(deleteScenario(id)).then(
      () => this.onDeleted(true),
      ({ canceled }: Failure) => {
        if (canceled) return;
        // Without the confirmation alone it is gone all the same.
        if (entityCache.scenarios.has(id)) actions.newTakeOver('RuleNotDeleted');
        this.onDeleted(false);
      },
    );
  }
}

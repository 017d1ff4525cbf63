/*
 * Gives pages one common course for saving or deleting a scenario: mark the state as saving, send
 * the request, then call the hooks that a subclass fills in. A failed save runs onFailed first and
 * then, if the error has a route, tellFailure. Nothing here sets isSaving back, so a subclass that
 * stays open does that in its hooks.
 */
import { tellIfRefused } from '../../data/domain/tellIfRefused.ts';
import type { ErrorRecord } from '../../records/records.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { removeScenario, saveScenario } from '../../rules/scenarioService.ts';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { failureRoute } from './scenarioSaving.ts';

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
    const saving = saveScenario(scenario);
    // A page that only rests leads on to the outcome, which tells it.
    this.tellIfLeft(
      saving.catch((error: unknown) => {
        // While the page is mounted the error ends here, because the handler below deals with it.
        // After that it is thrown on, so that tellIfLeft gets to see it.
        if (!this.mounted) throw error;
      }),
    );
    this.watch(saving).then(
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
    const deleting = tellIfRefused(removeScenario(id), 'RuleNotDeleted');
    void this.whileHere(deleting).then((isDone) => this.onDeleted(isDone));
  }
}

/*
 * Starts a change with `save` or `delete`, remembers it together with its promise, and follows
 * that promise to one of the hooks of the subclass. An instance that finds a change from before
 * the pause follows the same promise and sends no second request.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { ErrorRecord } from '../records/records.ts';
import type { Scenario } from '../rules/scenario.ts';
import { EntriesOverPause } from '../ui/pages/entriesOverPause.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { deleteScenario, failureRoute, saveScenario } from './scenarioSaving.ts';

interface Change {
  scenario: Scenario;
  isDeletion: boolean;
  confirmed: Promise<void>;
}

/**
 * Saves or deletes a scenario and leads on when that is confirmed. A pause of the phone makes the page anew: it waits
 * on, or the scenario would be saved a second time.
 */
export abstract class ScenarioSavingPage<P, S extends { isSaving: boolean }> extends StoreConnectedPage<
  P,
  S
> {
  readonly #overPause = new EntriesOverPause<Change | undefined>();
  /**
   * Undefined unless an earlier instance left while its change was still going on.
   */
  #change = this.#overPause.before;

  protected abstract onSaved(scenario: Scenario): void;
  protected onFailed(): void {}
  protected onDeleted(_isConfirmed: boolean): void {}

  protected tellFailure(route: string): void {
    this.goTo(route);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#change) this.#follow(this.#change);
  }

  override componentWillUnmount(): void {
    // Once the outcome has been handled this keeps undefined, so the next instance has nothing to
    // follow.
    this.#overPause.keep(this.#change);
    super.componentWillUnmount();
  }

  protected get isGoingOn(): boolean {
    return this.#change !== undefined;
  }

  protected save(scenario: Scenario): void {
    this.#begin({ scenario, isDeletion: false, confirmed: saveScenario(scenario) });
  }

  protected delete(scenario: Scenario): void {
    this.#begin({ scenario, isDeletion: true, confirmed: deleteScenario(scenario.id) });
  }

  #begin(change: Change): void {
    this.#change = change;
    this.#follow(change);
  }

  #follow({ scenario, isDeletion, confirmed }: Change): void {
    this.setStateIfMounted({ isSaving: true } as Partial<S>);
    this.watch(confirmed).then(
      () => {
        // Cleared before the hooks run, so they already find `isGoingOn` false and a later unmount
        // doesn't keep a finished change.
        this.#change = undefined;
        if (isDeletion) this.onDeleted(true);
        else this.onSaved(scenario);
      },
      (error: ErrorRecord & { canceled?: boolean }) => {
        this.#change = undefined;
        if (isDeletion) {
          if (error.canceled) return;
          // Without the confirmation alone it is gone all the same.
          if (entityCache.scenarios.has(scenario.id)) actions.newTakeOver('RuleNotDeleted');
          // False says only that the confirmation is lacking; the scenario may be gone or still
          // cached.
          this.onDeleted(false);
          return;
        }
        this.onFailed();
        // Without a route the failure is left to `onFailed` alone.
        const route = failureRoute(scenario.id, error);
        if (route) this.tellFailure(route);
      },
    );
  }
}

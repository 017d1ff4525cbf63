import type { ErrorRecord } from '../records/records.ts';
import type { Scenario } from '../rules/scenario.ts';
import { EntriesOverPause } from '../ui/pages/entriesOverPause.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { failureRoute, saveScenario } from './scenarioSaving.ts';

interface Save {
  scenario: Scenario;
  confirmed: Promise<void>;
}

/**
 * Saves a scenario and leads to the page that tells how it went. A pause of the phone makes the page anew: it waits on,
 * or the scenario would be saved a second time.
 */
export abstract class ScenarioSavingPage<P, S extends { isSaving: boolean }> extends StoreConnectedPage<
  P,
  S
> {
  readonly #overPause = new EntriesOverPause<Save | undefined>();
  #save = this.#overPause.before;

  protected abstract onSaved(scenario: Scenario): void;
  protected onFailed(): void {}

  protected tellFailure(route: string): void {
    this.goTo(route);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#save) this.#follow(this.#save);
  }

  override componentWillUnmount(): void {
    this.#overPause.keep(this.#save);
    super.componentWillUnmount();
  }

  protected get isGoingOn(): boolean {
    return this.#save !== undefined;
  }

  protected save(scenario: Scenario): void {
    this.#save = { scenario, confirmed: saveScenario(scenario) };
    this.#follow(this.#save);
  }

  #follow({ scenario, confirmed }: Save): void {
    this.setStateIfMounted({ isSaving: true } as Partial<S>);
    this.watch(confirmed).then(
      () => {
        this.#save = undefined;
        this.onSaved(scenario);
      },
      (error: ErrorRecord) => {
        this.#save = undefined;
        this.onFailed();
        const route = failureRoute(scenario.id, error);
        if (route) this.tellFailure(route);
      },
    );
  }
}

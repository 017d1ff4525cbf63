/*
 * Holds the record, set-up and presence of the household for subscribers and keeps entityCache in
 * step. Each change is written to the cache and then published by setState. onInitialized goes the
 * other way and publishes what the cache has, so the cache must be filled before it runs.
 */
import type { Home, HomeSetup, StateMap } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';

interface HomeState {
  home?: Home;
  setup?: HomeSetup;
  states?: StateMap;
}

/** The household: its record, its set-up and its presence state. */
export class HomeStore extends Store<HomeState> {
  constructor() {
    super(() => ({ home: undefined, setup: undefined, states: undefined }), systemActions);
  }

  override reset(): void {
    entityCache.home.unload();
    entityCache.homeSetup.unload();
    entityCache.homeStates.clear();
    super.reset();
  }

  onInitialized(): void {
    this.setState({
      home: entityCache.home.get(),
      setup: entityCache.homeSetup.get(),
      states: entityCache.homeStates.value(),
    });
  }

  onSetHome(home: Home): void {
    void entityCache.home.set(home);
    this.setState({ home });
  }

  onSetSetup(setup?: HomeSetup): void {
    // Without a set-up, the cached one is cleared, and undefined is published.
    void (setup ? entityCache.homeSetup.set(setup) : entityCache.homeSetup.clear());
    this.setState({ setup });
  }

  onUpdateHomeState(states: StateMap): void {
    entityCache.homeStates.set(states);
    this.setState({ states });
  }
}

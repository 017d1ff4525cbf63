import { VolatileValue } from './volatileValue.ts';

interface WorkingData {
  interaction?: any;
  scenarios?: any[];
  temporary?: Record<string, any>;
}

/** The rule editor's working data: what is being edited, and objects that one editor screen leaves for another. */
export class ScenarioData {
  readonly #value = new VolatileValue<WorkingData>('scenario-data');

  constructor() {
    this.clear();
  }

  get currentInteraction(): any {
    return this.#data.interaction;
  }

  set currentInteraction(interaction: any) {
    this.#change({ interaction });
  }

  /** The editor's `Scenario` objects, whose class stands with the rules. */
  get scenarios(): any[] {
    if (!this.#data.scenarios) this.#change({ scenarios: [] });
    return this.#data.scenarios!;
  }

  addOrUpdateObject(name: string, object: any): void {
    this.#change({ temporary: { ...this.#data.temporary, [name]: object } });
  }

  getObject(name: string): any {
    return this.#data.temporary?.[name];
  }

  /** Takes the object out. */
  popObject(name: string): any {
    if (!this.#data.temporary) return undefined;
    const { [name]: object, ...temporary } = this.#data.temporary;
    this.#change({ temporary });
    return object;
  }

  /** A new default too: the old one was written into. */
  clear(): void {
    this.#value.clear();
    this.#value.setDefault({});
  }

  get #data(): WorkingData {
    return this.#value.get()!;
  }

  #change(change: WorkingData): void {
    this.#value.set(Object.assign(this.#data, change));
  }
}

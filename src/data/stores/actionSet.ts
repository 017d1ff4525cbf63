import { log } from '../../log/log.ts';

type Arguments = readonly any[];
/** Raising an action runs the handler of every listening store before the call returns. */
export type Action<A extends Arguments = any[]> = (...args: A) => void;
export type ActionSet = Readonly<Record<string, Action>>;

type Listener = object;
interface Hearing {
  /** The name of the listeners' method. */
  handler: string;
  listeners: Set<Listener>;
}
const hearings = new WeakMap<Action, Hearing>();

/** Declares one action by its arguments; `createActionSet` gives it its name. */
export function action(): Action<[]>;
// Not a default for `A`: within a set that would give way to `any[]`.
export function action<A extends Arguments>(): Action<A>;
export function action(): Action {
  return undefined as unknown as Action;
}

/** "capabilityStateChanged" is handled by `onCapabilityStateChanged`. */
export function handlerName(name: string): string {
  return `on${name.charAt(0).toUpperCase()}${name.slice(1)}`;
}

export function createActionSet<S extends ActionSet>(declarations: S): S {
  const set: Record<string, Action> = {};
  for (const name of Object.keys(declarations)) {
    const handler = handlerName(name);
    const listeners = new Set<Listener>();
    const raise: Action = (...args) => {
      // A copy: a store made inside a handler hears the next call, not this one.
      for (const listener of [...listeners]) {
        try {
          (listener as Record<string, Action>)[handler]?.(...args);
        } catch (error) {
          log.error(`The handler of the action ${name} failed`, error);
        }
      }
    };
    hearings.set(raise, { handler, listeners });
    set[name] = raise;
  }
  return Object.freeze(set) as S;
}

/**
 * Where two sets declare the same name, the store hears that of the set listed later. Returns the function that ends the
 * listening, for those that don't live as long as the app.
 */
export function listenTo(listener: Listener, ...sets: ActionSet[]): () => void {
  const declared: Record<string, Action> = Object.assign({}, ...sets);
  const heard = Object.values(declared)
    .map((raise) => hearings.get(raise)!)
    .filter(({ handler }) => typeof (listener as Record<string, unknown>)[handler] === 'function');
  for (const { listeners } of heard) listeners.add(listener);
  return () => heard.forEach(({ listeners }) => listeners.delete(listener));
}

import { expect, test, vi } from 'vitest';
import { log } from '../../log/log.ts';
import { type ActionSet, action, createActionSet } from './actionSet.ts';
import { Store } from './store.ts';

const first = createActionSet({ rename: action<[name: string]>(), fail: action() });
const second = createActionSet({ rename: action<[name: string]>() });

class NameStore extends Store<{ name: string; visits: number }> {
  constructor(...sets: ActionSet[]) {
    super(() => ({ name: '', visits: 0 }), ...sets);
  }
  onRename(name: string): void {
    this.setState({ name });
  }
  onFail(): void {
    throw new Error('broken handler');
  }
}

test('an action reaches every listening store before it returns, in listening order, past a failing one', () => {
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  const order: string[] = [];
  const stores = ['a', 'b'].map((id) => {
    const store = new NameStore(first);
    store.subscribe(({ name }) => order.push(`${id}:${name}`));
    return store;
  });
  first.rename('Hall');
  expect(order).toEqual(['a:Hall', 'b:Hall']);
  expect(stores[1]!.state).toEqual({ name: 'Hall', visits: 0 });
  first.fail();
  expect(error).toHaveBeenCalledTimes(2);
});

test('of two sets with the same action the later one is heard', () => {
  const store = new NameStore(first, second);
  first.rename('first');
  expect(store.state.name).toBe('');
  second.rename('second');
  expect(store.state.name).toBe('second');
});

test('listeners get the changed part, also when nothing changed, until they leave; reset restores the start', () => {
  const store = new NameStore(first);
  const listener = vi.fn();
  const leave = store.subscribe(listener);
  store.setState({ name: '' });
  expect(listener).toHaveBeenCalledExactlyOnceWith({ name: '' });
  leave();
  store.setState({ visits: 3 });
  expect(listener).toHaveBeenCalledTimes(1);
  store.reset();
  expect(store.state).toEqual({ name: '', visits: 0 });
});

test('a subclass made later, such as a plug-in brings, overrides a handler', () => {
  class Louder extends NameStore {
    override onRename(name: string): void {
      super.onRename(name.toUpperCase());
    }
  }
  const store = new Louder(first);
  first.rename('hall');
  expect(store.state.name).toBe('HALL');
});

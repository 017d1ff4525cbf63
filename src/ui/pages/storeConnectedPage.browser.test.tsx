/*
 * Checks in a browser how pages built on StoreConnectedPage follow a store. Before each test a new
 * Store is registered under the name 'lamp', so values and listeners of one test don't reach the
 * next. The page classes connect in their constructors; the tests then change the store and look
 * at the drawn text or at the calls of a mock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { ifChanged, StoreConnectedPage } from './storeConnectedPage.ts';

interface Lamp {
  on: boolean;
  name: string;
}

let lamp: Store<Lamp>;
/**
 * Bound, because connect uses private fields of the page. The cast gives the selector the type
 * Lamp, which the registered names don't include.
 */
const connectTo = (shown: StoreConnectedPage<any, any>) =>
  shown.connect.bind(shown) as unknown as (
    name: string,
    select: (state: Lamp) => object | void,
    hasChanged?: (next: Partial<Lamp>, current: Partial<Lamp>) => boolean,
  ) => void;

beforeEach(() => {
  lamp = new Store<Lamp>(() => ({ on: true, name: 'Hall' }));
  registerStore('lamp' as never, lamp as never);
});
afterEach(clearDrawing);

test('the first picture shows what the store holds, later ones what passes the change test', async () => {
  const drawn = vi.fn();
  class LampPage extends StoreConnectedPage<object, Partial<Lamp>> {
    constructor(props: object) {
      super(props);
      connectTo(this)('lamp', ({ on }) => ({ on }), ifChanged);
      expect(this.state.on).toBe(true);
    }

    override render() {
      drawn(this.state.on);
      return <p>{this.state.on ? 'on' : 'off'}</p>;
    }
  }
  draw(<LampPage />);
  // Draws nothing: the selector returns { on: true } again, and ifChanged finds no field that
  // differs from what is in force.
  lamp.setState({ name: 'Cellar' });
  lamp.setState({ on: false });
  // Waiting lets this picture be drawn before the next change; React may put two changes in a row
  // into one drawing.
  await expect.element(page.getByText('off')).toBeVisible();
  lamp.setState({ on: true });
  await expect.element(page.getByText('on')).toBeVisible();
  expect(drawn.mock.calls).toEqual([[true], [false], [true]]);
});

test('a change between the making of a page and its showing is not lost', () => {
  class Switcher extends StoreConnectedPage {
    constructor(props: object) {
      super(props);
      // Runs while Outer's children are made: after Outer's constructor has read the store, but
      // before its mount hook subscribes.
      lamp.setState({ on: false });
    }

    override render() {
      return null;
    }
  }
  const observed = vi.fn();
  class Outer extends StoreConnectedPage<object, Partial<Lamp>> {
    constructor(props: object) {
      super(props);
      connectTo(this)('lamp', ({ on }) => ({ on }));
      (this.observe as any)('lamp', observed);
    }

    override render() {
      return (
        <>
          <p>{this.state.on ? 'on' : 'off'}</p>
          <Switcher />
        </>
      );
    }
  }
  draw(<Outer />);
  expect(document.querySelector('p')!.textContent).toBe('off');
  // What was missed arrives as the whole state, since the subscription only sees that the state
  // object is another one. Later news holds just the changed part.
  expect(observed.mock.calls).toEqual([[{ on: false, name: 'Hall' }]]);
  lamp.setState({ name: 'Attic' });
  expect(observed).toHaveBeenLastCalledWith({ name: 'Attic' });
});

test('a selector that returns nothing leaves the page alone, and a removed page hears nothing', () => {
  const select = vi.fn();
  class Quiet extends StoreConnectedPage<object, { own: string }> {
    constructor(props: object) {
      super(props);
      // Comes before connect, which writes into the record that is there; a later assignment would
      // replace it.
      this.state = { own: 'kept' };
      connectTo(this)('lamp', select);
    }

    override render() {
      return <p>{this.state.own}</p>;
    }
  }
  draw(<Quiet />);
  lamp.setState({ on: false });
  expect(document.querySelector('p')!.textContent).toBe('kept');
  clearDrawing();
  // Forgets the calls from the constructor and from the first change, so that what counts is what
  // comes after the removal.
  select.mockClear();
  lamp.setState({ on: true });
  expect(select).not.toHaveBeenCalled();
});

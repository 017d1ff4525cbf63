/*
 * Checks which messages put a device in error by setting indicator records in a store of its own,
 * to which ErrorStore listens, and reading the flags that come out.
 */
import { expect, test } from 'vitest';
import { Store } from '../stores/store.ts';
import { registerStore } from '../stores/storeRegistry.ts';
import { ErrorStore } from './errorStore.ts';

const indicator = new Store<{ indicators: Record<string, unknown[]> }>(() => ({ indicators: {} }));
// Must come before `new ErrorStore()`, whose constructor looks this store up and subscribes to it.
registerStore('indicator', indicator as never);
const error = new ErrorStore();

test('only messages about problems put a device in error', () => {
  const record = (type: string) => ({ message: { type } });
  indicator.setState({
    indicators: {
      lamp: [record('News'), record('/message/DeviceUnreachable')],
      bulb: [record('/message/GlowLampUnreachable')],
      bridge: [record('/message/GlowBridgeUnreachable')],
      plug: [record('News')],
    },
  });
  expect(error.state.data).toEqual({ lamp: true, bulb: true, bridge: true, plug: false });
  indicator.reset();
  expect(error.state.data).toEqual({});
});

/*
 * Draws plug-in controls in a browser and watches which of their state changes reach the home as
 * actions. A control may report a value because it has just been drawn or because somebody touched
 * it, and just the latter is to be sent. Each test defines a control for the lamp in the cache,
 * draws it through DevicePluginControl, and looks at what the replaced postAction received or at
 * what the control shows. Before each test the stores are reset and the lamp is given its state
 * "on" with the value false.
 */
import { Component, useEffect, useReducer, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { isConnectionOpen } from '../data/events/webSocketConnection.ts';
import { getCapabilityStateWithIdByName } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { resetStores } from '../data/stores/storeRegistry.ts';
import { postAction } from '../data/transport/homeOperations.ts';
import { DevicePluginControl } from '../devices/devicePluginControl.tsx';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import type { PageControlProps } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import type { ActionDto } from '../records/ruleRecords.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { requestStateChange } from '../tiles/pluginOrders.ts';
import { InputField } from '../ui/fields/inputField.tsx';
import { PluginRun } from './pluginRun.ts';
import { createSharedDependencies } from './sharedDependencies.ts';

// Spied on, this module and the next keep their real code until a function is given a result of
// its own.
vi.mock('../data/events/webSocketConnection.ts', { spy: true });
vi.mock('../data/transport/homeOperations.ts', { spy: true });

storeRegistration();
const shared = createSharedDependencies(new PluginRun('any'));
/**
 * Takes the place of the transport and resolves with an empty object, so an order counts as
 * accepted.
 */
const sent = vi.fn(async (_action: ActionDto) => ({}));
const device = (id: string, type: string) =>
  ({ id, type, capabilities: [`/capability/${id}`], config: {} }) as unknown as Device;
const lamp = device('lamp', 'Lamp');

beforeEach(() => {
  resetStores();
  // Forgets the calls but keeps the implementation.
  sent.mockClear();
  vi.mocked(postAction).mockImplementation(sent);
  entityCache.devices.setWith([lamp, device('unit', 'SHCQuorel')], ({ id }) => id);
  entityCache.deviceStates.set([
    { id: 'lamp', capabilityId: 'lamp', state: [{ pending: false, stateEntity: { on: { value: false } } }] },
  ]);
});
afterEach(clearDrawing);

type Report = () => void;

/**
 * Reports while it is being built, before it has been mounted.
 */
class AtOnce extends Component<{ report: Report }> {
  constructor(props: { report: Report }) {
    super(props);
    props.report();
  }
  override render() {
    return null;
  }
}

/**
 * Reports twice: on mounting, and once more when the forced update is done, since React calls the
 * callback after it.
 */
class OnceMounted extends Component<{ report: Report }> {
  override componentDidMount(): void {
    this.props.report();
    this.forceUpdate(this.props.report);
  }
  override render() {
    return null;
  }
}

/**
 * Reports at the rounds 0, 1, 2 and 3: an effect starts the next round as long as the count is
 * below 3, so most reports come from later drawings and not from the mounting.
 */
function ByEffects({ report }: { report: Report }) {
  const [round, goOn] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    report();
    if (round < 3) goOn();
  }, [report, round]);
  return null;
}

test.each([
  ['in its constructor', AtOnce],
  ['as it mounts', OnceMounted],
  ['in its effects', ByEffects],
])(
  'what a control reports %s is no order when its page comes back, or before the news of the home, but a tap is',
  async (_when, Field) => {
    // Tries four ways to order a state change and then posts GetPicture, which is expected to get
    // through each time. Its arrival proves that the control has reported at all, so that missing
    // SetState actions mean something.
    const report = (onStateChangeEvent: PageControlProps['onStateChangeEvent']) => {
      const state = getCapabilityStateWithIdByName('lamp', 'on')!;
      const action = { id: '', namespace: '', target: '/capability/lamp', params: {} };
      const { postAction: post } = shared.sharedNetworkServices();
      onStateChangeEvent({ name: 'on', value: false });
      shared.capabilityStateChangeRequested(state, false);
      shared
        .sharedUtilities()
        .triggerAction('capabilityStateChangeRequested', { capabilityState: state, newValue: false });
      // A rejection is swallowed, since an unhandled one would fail the test run.
      post({ ...action, type: 'SetState' }).catch(() => {});
      void post({ ...action, type: 'GetPicture' });
    };
    const Js = ({ onStateChangeEvent }: PageControlProps) => {
      // Made once per mount, so that effects depending on it don't start anew at each drawing.
      const [reportAll] = useState(() => () => report(onStateChangeEvent));
      return (
        <button type="button" onClick={reportAll}>
          <Field report={reportAll} />
        </button>
      );
    };
    const supportedDevice = { PropertiesUi: { Js } };
    entityCache.devicePluginByDeviceId.define('lamp', { plugin: {}, supportedDevice } as never);
    const types = () => sent.mock.calls.map(([{ type }]) => type);
    const reported = async () => {
      await expect.poll(types).toContain('GetPicture');
      // What the effects lead to.
      await new Promise((resolve) => setTimeout(resolve, 50));
      // A set, because the number of GetPicture calls differs: OnceMounted reports twice where
      // ByEffects does so four times.
      return new Set(types());
    };

    // The first drawing takes place while the connection is said to be closed, so what the control
    // reports comes before any news of the home.
    const isHeard = vi.mocked(isConnectionOpen).mockReturnValue(false);
    const rest = drawPage(
      <DevicePluginControl
        device={lamp}
        onStateChangeEvent={(change) => requestStateChange(lamp.id, change)}
      />,
    );
    expect(await reported()).toEqual(new Set(['GetPicture']));
    isHeard.mockReturnValue(true);
    // Put away here and brought back by the click below, the page reports again, this time with
    // the connection open.
    rest(true);
    sent.mockClear();
    // By a tap, such as one on a notice.
    document.addEventListener('click', () => rest(false), { once: true });
    // The tap is outside the control. Reports that follow in its wake must still not count as
    // orders.
    document.body.click();
    expect(await reported()).toEqual(new Set(['GetPicture']));

    rest(true);
    rest(false);
    sent.mockClear();
    // Now the tap is on the control's own button. The handler reports synchronously, so the four
    // orders and GetPicture can be read at once and in their order.
    document.querySelector('button')!.click();
    expect(types()).toEqual([...Array(4).fill('SetState'), 'GetPicture']);
  },
);

test('what a field shows of the home is no order, unlike what is typed or what a button has put there', async () => {
  const Js = ({ deviceInfo, onStateChangeEvent }: PageControlProps) => {
    // Undefined until the button is pressed; up to then the field shows the state of the home.
    const [usual, setUsual] = useState<string>();
    return (
      <>
        <InputField
          inputValue={usual ?? String(deviceInfo[0]!.state[0]!.stateEntity.on!.value)}
          onChange={({ value }) => {
            // One change gives three orders by three routes, which is why each value is expected
            // three times below.
            onStateChangeEvent({ name: 'on', value });
            shared.capabilityStateChangeRequested(getCapabilityStateWithIdByName('lamp', 'on'), value);
            const params = { on: { type: 'Constant', value } };
            const { postAction: post } = shared.sharedNetworkServices();
            post({ type: 'SetState', target: '/capability/lamp', params }).catch(() => {});
          }}
        />
        <button type="button" onClick={() => setUsual('21')} />
      </>
    );
  };
  const supportedDevice = { PropertiesUi: { Js } };
  entityCache.devicePluginByDeviceId.define('lamp', { plugin: {}, supportedDevice } as never);
  draw(
    <DevicePluginControl
      device={lamp}
      onStateChangeEvent={(change) => requestStateChange(lamp.id, change)}
    />,
  );
  // Somebody turns the dial of the device.
  actions.capabilityStateChanged('lamp', { on: { value: 19, lastChanged: '' } });
  // The field has to follow the device, and the change of its content must not be sent back as an
  // order.
  await expect.poll(() => document.querySelector('input')!.value).toBe('19');
  expect(sent).not.toHaveBeenCalled();
  const ordered = () => sent.mock.calls.map(([{ params }]) => params!.on!.value);
  // Until the device has obeyed, the field is given the old value, and then the first of both.
  await page.getByRole('textbox').fill('20');
  await page.getByRole('textbox').fill('22');
  for (const value of ['20', '22']) {
    // The news arrives one by one: the field shows "20" again although "22" was typed last, and
    // then "22". Neither step may add an order.
    actions.capabilityStateChanged('lamp', { on: { value, lastChanged: '' } });
    await expect.poll(() => document.querySelector('input')!.value).toBe(value);
  }
  const typed = ['20', '20', '20', '22', '22', '22'];
  expect(ordered()).toEqual(typed);
  document.querySelector('button')!.click();
  // The button sets no more than the component's state. The field's new value is still to be
  // ordered like a typed one, which makes nine orders in all.
  await expect.poll(ordered).toEqual([...typed, '21', '21', '21']);
});

test('what came of an action still stands there after a look at another app: nobody feeds the cat twice', async () => {
  const Js = () => {
    const [outcome, setOutcome] = useState('Feed');
    const feed = () => {
      const action = { id: '', type: 'GivePortion', namespace: '', target: '/capability/lamp', params: {} };
      const { postAction: post } = shared.sharedNetworkServices();
      void post(action).then(() => setOutcome('Fed'));
    };
    return (
      <button type="button" onClick={feed}>
        {outcome}
      </button>
    );
  };
  const supportedDevice = { PropertiesUi: { Js } };
  entityCache.devicePluginByDeviceId.define('lamp', { plugin: {}, supportedDevice } as never);
  const rest = drawPage(<DevicePluginControl device={lamp} onStateChangeEvent={() => {}} />);
  const shown = () => document.querySelector('button')!.textContent;
  document.querySelector('button')!.click();
  // Nothing is awaited between the click and the return of the page, so the answer is dealt with
  // after it. Had the control been built anew, it would show "Feed" again.
  rest(true);
  rest(false);
  await expect.poll(shown).toBe('Fed');
});

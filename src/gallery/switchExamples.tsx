/*
 * Shows switches, radio buttons and button groups, in their normal state as well as waiting,
 * disabled and in error. `SwitchSelectBox` gets its state from outside, so a wrapper holds it; the
 * others are drawn directly with start data. The error cases use the id `brokenDevice` from the
 * example stores.
 */
import { useState } from 'react';
import { ButtonSwitch } from '../ui/choices/buttonSwitch.tsx';
import { RadioButtons, type RadioButtonsProps } from '../ui/choices/radioButtons.tsx';
import { SimpleSwitch } from '../ui/choices/simpleSwitch.tsx';
import { SwitchSelectBox, type SwitchSelectBoxProps } from '../ui/choices/switchSelectBox.tsx';
import { ScenarioSummary } from '../ui/lists/scenarioSummary.tsx';
import { SliderSwitch } from '../ui/sliders/sliderSwitch.tsx';
import { type Examples, longText } from './example.tsx';
import { brokenDevice } from './exampleStores.ts';

/**
 * The given `checked` is only the start. The state and the handler come after the spread props and
 * win over them, while `pending` and `disabled` pass through and stay as given.
 */
function OwnedSwitch(props: SwitchSelectBoxProps<string>) {
  const [checked, setChecked] = useState(props.checked);
  return <SwitchSelectBox {...props} checked={checked} onChange={({ status }) => setChecked(status)} />;
}

/**
 * The base of the three examples with radio buttons. The value "auto" in the data equals that of
 * the first item, which is the link between the two. The pending example replaces the data with a
 * device state that still says "auto" while its target is already "manual".
 */
const modes: RadioButtonsProps = {
  title: 'Mode',
  propertyName: 'mode',
  dataObject: [{ name: 'mode', value: 'auto' }],
  items: [
    { label: 'Automatic', value: 'auto' },
    { label: 'By hand', value: 'manual' },
    { label: 'Holiday, not available', value: 'holiday', disabled: true },
  ],
};

/**
 * The index counts from 0 for Monday to 6 for Sunday. The keys of `changedValues` below are these
 * indexes, so 0, 1 and 4 mean Monday, Tuesday and Friday.
 */
const weekdays = ['Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa', 'Su'].map((value, index) => ({ index, value }));

export const switchExamples: Examples = {
  SwitchSelectBox: () => (
    <>
      <OwnedSwitch value="lamp" label="Floor lamp" checked />
      <OwnedSwitch value="plug" label="Plug at the window" />
      <OwnedSwitch value="pending" label="Waiting for the device" checked pending />
      <OwnedSwitch value="disabled" label="Disabled" checked disabled className="disabled" />
      <OwnedSwitch value="long" label={longText} checked />
    </>
  ),
  SimpleSwitch: () => <SimpleSwitch id="simple" label="Keeps its own state" checked />,
  // The first switch has words for its two states, and its data holds one of these words. The
  // second has none and holds a boolean.
  SliderSwitch: () => (
    <>
      <SliderSwitch
        label="Open or closed"
        propertyName="position"
        dataObject={[{ name: 'position', value: 'Open' }]}
        true="Open"
        false="Closed"
      />
      <SliderSwitch
        label="Device in error"
        propertyName="onOff"
        deviceId={brokenDevice}
        dataObject={[{ name: 'onOff', value: true }]}
      />
    </>
  ),
  RadioButtons: () => <RadioButtons {...modes} tooltip={{ title: 'Modes' }} />,
  'RadioButtons, pending': () => (
    <RadioButtons
      {...modes}
      dataObject={[
        { state: [{ pending: true, targetValue: 'manual', stateEntity: { mode: { value: 'auto' } } }] },
      ]}
    />
  ),
  'RadioButtons, device in error': () => <RadioButtons {...modes} deviceId={brokenDevice} />,
  // The content of the section is passed as children; any element would do.
  ScenarioSummary: () => (
    <ScenarioSummary titleTag="SuccessAltText">
      <SimpleSwitch id="summary" label="Content of the section" />
    </ScenarioSummary>
  ),
  'ButtonSwitch, days': () => (
    <ButtonSwitch showCircleButtons items={weekdays} changedValues={{ 0: 1, 1: 1, 4: true }} />
  ),
  'ButtonSwitch, two buttons': () => (
    <ButtonSwitch
      items={[
        { index: 1, value: 'Upper button' },
        { index: 2, value: 'Lower button' },
      ]}
      changedValues={{ 1: 1 }}
    />
  ),
  'ButtonSwitch, three buttons': () => (
    <ButtonSwitch items={[1, 2, 3].map((index) => ({ index, value: `Button ${index}` }))} />
  ),
};

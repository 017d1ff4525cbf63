/*
 * Shows the input fields, the pickers and the map, each under a name that says which case is
 * meant. Some fields take their value from outside and would not keep what is typed, so small
 * wrappers hold it in state and hand each change back to the field. The others are drawn directly
 * with fixed props. Nothing entered here leaves the example.
 */
import { useState } from 'react';
import { dayjs } from '../data/domain/time.ts';
import { MapControl } from '../household/map/mapControl.tsx';
import { CountryCode } from '../ui/fields/countryCode.tsx';
import { DoubleTextBox } from '../ui/fields/doubleTextBox.tsx';
import { InputField, type InputFieldProps } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { IPAddress } from '../ui/fields/ipAddress.tsx';
import { MacAddress } from '../ui/fields/macAddress.tsx';
import { TextArea } from '../ui/fields/textArea.tsx';
import { DatePicker } from '../ui/pickers/datePicker.tsx';
import { DatePickerControl } from '../ui/pickers/datePickerControl.tsx';
import { TimePicker } from '../ui/pickers/timePicker.tsx';
import { type Examples, longText } from './example.tsx';

/**
 * The given value is only the start of the state; without one the state begins as undefined. The
 * value and the handler stand after the spread props and so win over them. All other props pass
 * through unchanged: an error that is given stays, whatever is typed.
 */
function OwnedField(props: InputFieldProps) {
  const [value, setValue] = useState(props.inputValue);
  return <InputField {...props} inputValue={value} onChange={(change) => setValue(change.value)} />;
}

/**
 * The field reports the text and whether it is valid in one object, which becomes the state as it
 * is. The message therefore follows the last report: it is hidden at first, as the start value is
 * marked as valid.
 */
function OwnedAddress() {
  const [ip, setIp] = useState({ value: '192.168.1.24', isValid: true });
  return (
    <IPAddress
      labelHtml="IP address"
      ipString={ip.value}
      hasError={!ip.isValid}
      errorMessage="This is no address. Each part is a number from 0 to 255."
      onChange={setIp}
    />
  );
}

/**
 * Starts with no code, to show the field before a choice has been made.
 */
function OwnedCode() {
  const [code, setCode] = useState<string>();
  return <CountryCode code={code} onChange={(change) => setCode(change.code)} />;
}

/**
 * Here the handler gets the new text itself, not an object with a `value` as from `InputField`, so
 * the setter can be passed on directly.
 */
function OwnedText() {
  const [value, setValue] = useState(longText);
  return <TextArea id="gallery_text" labelHtml="Description" value={value} onChange={setValue} />;
}

/**
 * The middle of both maps and the place of the marker. It lives outside the examples, so each
 * redraw hands over the same object.
 */
const home = { lat: 52.5321, lng: 13.3849 };

/**
 * The values are functions, so the elements of an example, and dates such as today's, are made
 * only when it is drawn.
 */
export const inputExamples: Examples = {
  // A filled field, an empty one with a placeholder, and one whose label and value are both too
  // long for a line.
  InputField: () => (
    <>
      <OwnedField labelHtml="Name" inputValue="Floor lamp" ignoreLocalization />
      <OwnedField labelHtml="Name" placeholderText="Such as: Floor lamp" ignoreLocalization />
      <OwnedField labelHtml={longText} inputValue={longText} ignoreLocalization />
    </>
  ),
  TextArea: () => <OwnedText />,
  'InputField, error': () => (
    <OwnedField
      labelHtml="E-mail address"
      inputValue="anna.berg@"
      hasError
      errorMessage="This address is not complete. It ends with a name such as example.com."
      ignoreLocalization
    />
  ),
  'InputField, number': () => (
    <>
      <OwnedField labelHtml="Price of a kilowatt hour" inputValue="0.32" smallTextOnRight="€" />
      <OwnedField labelHtml="Area" inputValue="12.5" smallTextOnRightHTML="m<sup>2</sup>" />
    </>
  ),
  'InputField, password': () => (
    <>
      <OwnedField labelHtml="Password" inputValue="secret" isPasswordInput />
      <OwnedField labelHtml="Password, already set" isPasswordInput showFakePasswordPattern />
    </>
  ),
  // Saving and deleting do nothing here. The buttons are there for their looks.
  InputForm: () => (
    <InputForm onSave={() => {}} saveText="Save" onDelete={() => {}} deleteText="Delete room">
      <OwnedField labelHtml="Room" inputValue="Kitchen" ignoreLocalization />
    </InputForm>
  ),
  'InputForm, disabled': () => (
    <InputForm onSave={() => {}} disabled noListItem>
      <OwnedField labelHtml="Room" required ignoreLocalization />
    </InputForm>
  ),
  CountryCode: () => <OwnedCode />,
  IPAddress: () => <OwnedAddress />,
  MacAddress: () => <MacAddress labelHtml="MAC address" macString="64:DA:A0:00:1f:2b" />,
  // One whole number and one with a fraction, both within the range from -20 to 40.
  DoubleTextBox: () => <DoubleTextBox values={[5, 21.5]} range={{ min: -20, max: 40 }} displayUnit="°C" />,
  DatePicker: () => <DatePicker />,
  'DatePicker, from today on': () => (
    <DatePickerControl dateFormat="DD.MM.YYYY" minDate={dayjs().startOf('day')} selected={dayjs()} />
  ),
  TimePicker: () => <TimePicker dateTime="06:30" />,
  'MapControl, a marker': () => (
    <MapControl
      center={home}
      zoom={15}
      address="Lindenweg 7, 10115 Berlin"
      markers={[{ position: home, key: 'home', defaultAnimation: 2 }]}
    />
  ),
  'MapControl, circles': () => (
    <MapControl
      center={home}
      zoom={14}
      placeholder="Street and town"
      radii={[{ range: 200 }, { range: 800, active: true }, { range: 1500 }]}
    />
  ),
};

/*
 * Drives the input components in a real browser with real key presses, focus and layout, and
 * compares what stands in the inputs with what the owner is told. Most tests draw a component,
 * type into it and then read the shared onChange mock, which is emptied before each test. Drawing
 * returns a function that draws again in the same place, and this is how a test plays an owner
 * that answers, refuses or changes its mind. Where the owner should simply give back what it
 * hears, a small wrapper around InputField does so.
 */
import { createRef, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { Modal } from '../dialogs/modal.tsx';
import { Markup } from '../markup.tsx';
import { ErrorBanner } from '../pages/errorBanner.tsx';
import { MainContentFrame } from '../pages/pageElements.tsx';
import { CountryCode } from './countryCode.tsx';
import { DoubleTextBox, type DoubleTextBoxProps } from './doubleTextBox.tsx';
import { InputField, type InputFieldProps } from './inputField.tsx';
import { InputForm, type InputFormProps } from './inputForm.tsx';
import { IPAddress } from './ipAddress.tsx';
import { MacAddress } from './macAddress.tsx';
import { TextArea } from './textArea.tsx';

// The expectations depend on German: the decimal comma, and names such as "Von", "Bis" and
// "Passwort anzeigen". The spy keeps warnings about values that are no strings out of the output
// and lets tests count them.
beforeEach(() => {
  languageService.setLanguage('de');
  vi.spyOn(log, 'warn').mockImplementation(() => {});
});
afterEach(clearDrawing);

const onChange = vi.fn();
beforeEach(() => onChange.mockReset());
/**
 * The values of all reports so far, oldest first, including the one that a field makes of its
 * start value when it is mounted.
 */
const reported = () => onChange.mock.calls.map(([change]) => change.value);

/** As forms use it: what is reported comes back as the value. */
function Owned({ read = String, ...props }: InputFieldProps & { read?: (text: string) => unknown }) {
  // The value is wrapped in a fresh object so that every report causes a redraw. With the bare
  // value React would skip the redraw when an owner answers "15" to "7" and had "15" before, and
  // the field would not hear of the refusal.
  const [{ value }, setValue] = useState<{ value: unknown }>({ value: props.inputValue ?? '' });
  return (
    <InputField
      labelHtml="Feld"
      {...props}
      inputValue={String(value)}
      onChange={(change) => {
        onChange(change);
        // What `read` returns is what the owner keeps. With Number, "1." is kept as 1 and comes
        // back as "1".
        setValue({ value: read(change.value) });
      }}
    />
  );
}
const field = () => page.getByLabelText('Feld');
const inputOf = () => field().element() as HTMLInputElement;

test('the buttons of a form are as wide as its fields, whether it stands in the page or around it', () => {
  const edges = (selector: string) => {
    const { left, right } = document.querySelector(selector)!.getBoundingClientRect();
    return [left, right];
  };
  const redraw = draw(
    <MainContentFrame>
      <InputForm key="in">
        <Owned />
      </InputForm>
    </MainContentFrame>,
  );
  // Both edges are compared, not the width alone, so a button of the right width that is shifted
  // sideways fails too.
  const wanted = edges('.form_buttons > button');
  expect(wanted).toEqual(edges('.field'));
  redraw(
    <InputForm key="around">
      <MainContentFrame>
        <Owned />
      </MainContentFrame>
    </InputForm>,
  );
  expect(edges('.form_buttons > button')).toEqual(wanted);
});

test('a number is shown with the comma of the language and reported with a point', async () => {
  draw(<Owned inputValue="12.5" />);
  await expect.element(field()).toHaveValue('12,5');
  // There is one report although the owner answers it with a redraw: a value that equals the one
  // in the field is not reported again.
  expect(onChange.mock.calls).toEqual([[{ name: 'value', value: '12.5', isValid: true }]]);

  await userEvent.fill(field(), '');
  await userEvent.type(field(), '12,75');
  expect(reported().at(-1)).toBe('12.75');
  await expect.element(field()).toHaveValue('12,75');
});

// Each key leads to a redraw with a value that is rewritten from point to comma. If that threw the
// cursor to the end, the first 9 would give "19,25" and the second "19,259".
test('the cursor stays where the number is edited', async () => {
  draw(<Owned inputValue="1.25" />);
  await tap(inputOf());
  inputOf().setSelectionRange(1, 1);
  await userEvent.keyboard('99');
  expect(inputOf().value).toBe('199,25');
  expect(inputOf().selectionStart).toBe(3);
});

test('what a phone’s keyboard is composing stands there once, also behind the comma of a number', async () => {
  draw(<Owned inputValue="1." />);
  inputOf().focus();
  inputOf().setSelectionRange(2, 2);
  // Each call replaces the text being composed, so "25" takes the place of "2". If a redraw broke
  // the composition off in between, "2" would stay and the field would end as "1,225".
  for (const text of ['2', '25']) {
    const selection = { selectionStart: text.length, selectionEnd: text.length };
    await (cdp() as any).send('Input.imeSetComposition', { text, ...selection });
  }
  await expect.element(field()).toHaveValue('1,25');
  expect(reported().at(-1)).toBe('1.25');
});

// "x" would make "12x34", which the pattern refuses, so "1234" is reported a second time; the
// first report is that of the start value. The 5 then has to land at the old cursor position. The
// pattern has the global flag on purpose: used directly, it would go on from its last match and
// refuse every other text.
test('a refused keystroke changes nothing, also in the middle, and reports the old value', async () => {
  draw(<Owned inputValue="1234" inputControlRegExp={/^\d+$/g} />);
  await tap(inputOf());
  inputOf().setSelectionRange(2, 2);
  await userEvent.keyboard('x5');
  expect(reported()).toEqual(['1234', '1234', '12534']);
  await expect.element(field()).toHaveValue('12534');
});

test.each([
  ['1,05', '1,05', Number],
  ['-0,5', '-0,5', Number],
  ['07', '7', Number],
  ['-0,5', '-0,5', (text: string) => Number(text) || ''],
])('%s can be typed over an older number, though the owner keeps a number', async (typed, shown, read) => {
  // The older number is removed key by key, so the field is empty for a moment. An owner with
  // Number then answers "0", which must not appear in the field. "-" becomes NaN there and is
  // ignored, while the last row's owner answers it with an empty text. Only "07" is really
  // changed, since "7" doesn't count as the same text still being typed.
  draw(<Owned inputValue="15" read={read} />);
  await tap(inputOf());
  inputOf().setSelectionRange(2, 2);
  await userEvent.keyboard(`{Backspace}{Backspace}${typed}`);
  await expect.element(field()).toHaveValue(shown);
  // Compared as numbers, because "07" and "7" are equally good as a last report.
  expect(Number(reported().at(-1))).toBe(Number(shown.replace(',', '.')));
});

test('an owner may refuse what was typed, but not by a redraw for another reason', async () => {
  // The answer "15" is the value the owner had before, so it counts as a refusal only because it
  // arrives right after the report.
  const redraw = draw(<Owned inputValue="15" read={() => '15'} />);
  await userEvent.fill(field(), '7');
  await expect.element(field()).toHaveValue('15');

  // No owner listens here, so the redraw repeats the former value some time after the report. If
  // it were taken for an answer, "15" would return and the 3 would be added to it.
  const unmoved = () => <InputField key="other" labelHtml="Feld" inputValue="15" />;
  redraw(unmoved());
  await userEvent.fill(field(), '');
  redraw(unmoved());
  await userEvent.type(field(), '3');
  await expect.element(field()).toHaveValue('3');
});

test('an owner may answer each keystroke late, and set another value afterwards', async () => {
  const given = (inputValue: string) => <InputField labelHtml="Feld" {...{ inputValue, onChange }} />;
  const redraw = draw(given(''));
  await userEvent.type(field(), '12');
  // The answer "1" arrives when "12" already stands there. It is found among the texts still
  // waiting for an answer and changes nothing, as does "12" after it.
  for (const late of ['1', '12']) {
    redraw(given(late));
    expect(inputOf().value).toBe('12');
  }
  // Has to be read before the next redraw, which sets a value of the owner's own and is reported
  // as well.
  expect(reported()).toEqual(['1', '12']);
  // The same "1" as before, but no typed text is waiting for an answer any more, so now it is a
  // new value and replaces "12".
  redraw(given('1'));
  expect(inputOf().value).toBe('1');
});

test.each([
  ['', 0],
  [undefined, 1],
  [7, 1],
])('the value %j is told to the log %i times', async (inputValue, times) => {
  draw(<InputField inputValue={inputValue as string} labelHtml="Feld" />);
  await expect.element(field()).toBeVisible();
  expect(log.warn).toHaveBeenCalledTimes(times);
});

test('a password stays as it was typed, shown or not, and never reaches the log', async () => {
  draw(<Owned isPasswordInput inputValue={1234 as never} />);
  expect(JSON.stringify(vi.mocked(log.warn).mock.calls)).not.toContain('1234');
  await expect.element(field()).toHaveAttribute('type', 'password');

  await tap(page.getByRole('button', { name: /Passwort anzeigen/ }).element());
  await expect.element(field()).toHaveAttribute('type', 'text');
  // The comma is part of the password. Treated as a decimal comma, it would be reported as a
  // point.
  await userEvent.fill(field(), 'ab,c.d');
  expect(reported().at(-1)).toBe('ab,c.d');
  await expect.element(field()).toHaveValue('ab,c.d');
});

test('the phone leaves the name of a user or a network alone', async () => {
  const redraw = draw(<InputField labelHtml="Feld" inputValue="noah.lind" isExact />);
  await expect.element(field()).toHaveAttribute('autocapitalize', 'none');
  await expect.element(field()).toHaveAttribute('autocorrect', 'off');
  redraw(<InputField labelHtml="Feld" inputValue="Noah" />);
  await expect.element(field()).not.toHaveAttribute('autocapitalize');
});

// The filler is put into the input only; the state stays empty, and empty start values are not
// reported.
test('the filler of a set password goes with the first focus and is never reported', async () => {
  draw(<Owned isPasswordInput showFakePasswordPattern />);
  expect(inputOf().value).toHaveLength(8);
  await tap(inputOf());
  await expect.element(field()).toHaveValue('');
  expect(onChange).not.toHaveBeenCalled();
});

// A space satisfies `required`, and an empty text still has to match a pattern, required or not.
// In the last row the comma has to stay a comma: turned into a point, the address would match.
test.each<[string, InputFieldProps, boolean]>([
  ['', { required: true }, false],
  ['', {}, true],
  ['', { validationRegExp: '^\\d+$' }, false],
  [' ', { required: true }, true],
  ['1.5', { validationRegExp: /^\d\.\d$/g }, true],
  ['a,b@home.example', { validationRegExp: '^[\\w.]+@', ignoreLocalization: true }, false],
])('"%s" with %o is valid: %s', async (inputValue, rules, isValid) => {
  const form = createRef<InputField>();
  const content = <InputField ref={form} {...rules} inputValue={inputValue} errorMessage="Fehlt noch" />;
  const redraw = draw(content);
  // Asked twice because a pattern with the global flag, if it were reused, would accept "1.5" the
  // first time and refuse it the second.
  expect([form.current!.isValid(), form.current!.isValid()]).toEqual([isValid, isValid]);
  // Needs a new element, as React skips a redraw with the very same one. The error that isValid
  // has found must outlast it, since the owner's `hasError` hasn't changed.
  redraw(<InputField ref={form} {...rules} inputValue={inputValue} errorMessage="Fehlt noch" />);
  expect(page.getByRole('alert').query() === null).toBe(isValid);
});

test('a text area is as high as its text, also where no style sheet can say so', () => {
  // The mock answers code that asks for support, and the style below turns the browser's own
  // sizing off, so the height can't come from CSS.
  vi.spyOn(CSS, 'supports').mockReturnValue(false);
  const area = (value: string) => (
    <>
      <style>{'textarea { field-sizing: fixed !important; }'}</style>
      <TextArea id="text" labelHtml="Text" value={value} />
    </>
  );
  const height = () => page.getByRole('textbox').element().clientHeight;
  const redraw = draw(area('Licht\n'.repeat(4)));
  const high = height();
  expect(page.getByRole('textbox').element().scrollHeight).toBe(high);
  // A text area that only grows would pass until here; with one line it has to shrink again.
  redraw(area('Licht'));
  expect(height()).toBeLessThan(high / 2);
});

test('a field without a value of its owner keeps what was typed when the owner redraws', async () => {
  const redraw = draw(<InputField labelHtml="Feld" />);
  await userEvent.type(field(), 'Lampe');
  redraw(<InputField labelHtml="Feld" />);
  await expect.element(field()).toHaveValue('Lampe');
});

test('Enter saves from a field, and leaves text areas, buttons, links and dialogs their own answer', async () => {
  const onSave = vi.fn();
  const onDelete = vi.fn();
  const onDiscard = vi.fn();
  const form = (more: InputFormProps) => (
    <InputForm onSave={onSave} onDelete={onDelete} deleteText="Löschen" {...more}>
      <input aria-label="Name" />
      <textarea aria-label="Notiz" />
      <Markup text='<span data-link="/help">Hilfe</span>' />
    </InputForm>
  );
  const redraw = draw(form({}));
  const press = async (element: Element) => {
    (element as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
  };
  await press(page.getByLabelText('Name').element());
  expect(onSave).toHaveBeenCalledTimes(1);

  await press(page.getByLabelText('Notiz').element());
  await expect.element(page.getByLabelText('Notiz')).toHaveValue('\n');
  await press(page.getByRole('button', { name: 'Löschen' }).element());
  expect(onDelete).toHaveBeenCalledTimes(1);
  await press(page.getByRole('link', { name: 'Hilfe' }).element());

  redraw(form({ disabled: true }));
  await press(page.getByLabelText('Name').element());
  redraw(form({ pending: true, pendingText: 'Wird gespeichert' }));
  await press(page.getByLabelText('Name').element());
  // One call in all, so this also covers the text area, the delete button and the link above,
  // besides the disabled and the pending form.
  expect(onSave).toHaveBeenCalledTimes(1);

  // React passes events up the component tree, so a key pressed in the dialog can reach the form
  // around it.
  redraw(
    <InputForm onSave={onSave}>
      <Modal show modalType="twoButton" cancelMessage="Verwerfen" triggerActions={onDiscard} />
    </InputForm>,
  );
  await press(page.getByRole('button', { name: 'Verwerfen' }).element());
  expect(onDiscard).toHaveBeenCalledWith('halt');
  expect(onSave).toHaveBeenCalledTimes(1);
});

// The form moves the focus when `pending` ends. The tall block keeps the banner far from the
// field, so it can be in view at the end only if the page has scrolled.
test('a save that has failed leads from the field to what says so', async () => {
  const form = (pending: boolean, hasFailed = false) => (
    <InputForm pending={pending}>
      <input aria-label="Name" />
      <div style={{ height: 3000 }} />
      {hasFailed && <ErrorBanner text="Nicht gespeichert" />}
    </InputForm>
  );
  const redraw = draw(form(false));
  (page.getByLabelText('Name').element() as HTMLElement).focus();
  redraw(form(true));
  // The browser has to know the length of the page before it can keep a place in it.
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  // The banner has to come in the same redraw that ends `pending`, because the form looks for it
  // once, right after that update.
  redraw(form(false, true));
  await expect.element(page.getByRole('alert')).toHaveFocus();
  await expect.element(page.getByRole('alert')).toBeInViewport();
});

test('a calling code begins with the home country, and names all that share it', async () => {
  const redraw = draw(<CountryCode onChange={onChange} />);
  // Without a code nothing is shown yet; the component reports the home country's and waits for it
  // to come back as a prop.
  expect(onChange.mock.calls).toEqual([[{ code: '49' }]]);
  redraw(<CountryCode code="43" onChange={onChange} />);
  await expect.element(page.getByRole('link')).toHaveTextContent('Österreich (+43)');
  redraw(<CountryCode code="1" onChange={onChange} />);
  await expect.element(page.getByRole('link')).toHaveTextContent('Vereinigte Staaten, Kanada (+1)');
});

test('an IP address is reported with each keystroke, complete or not', async () => {
  // The start address is not taken over: the first report has three empty parts. Later, "007" is
  // reported as "7".
  draw(<IPAddress onChange={onChange} ipString="0.1.2.3" />);
  for (const [position, text] of ['1', '007', '0', '255'].entries()) {
    await userEvent.fill(page.getByRole('spinbutton').nth(position), text);
  }
  const change = (value: string, isComplete: boolean) => [
    { name: 'value', value, isValid: isComplete, isComplete },
  ];
  expect(onChange.mock.calls).toEqual([
    change('1...', false),
    change('1.7..', false),
    change('1.7.0.', false),
    change('1.7.0.255', true),
  ]);
});

test('a MAC address is complete with its last part and takes its owner’s valid text', async () => {
  const redraw = draw(<MacAddress onChange={onChange} macString="1:2:3:4:5:6" />);
  const last = page.getByRole('textbox').nth(5);
  await userEvent.fill(last, '');
  await userEvent.fill(last, 'Ab');
  expect(onChange.mock.calls).toEqual([
    [{ macAddress: '1:2:3:4:5:', isComplete: false, isValid: false }],
    [{ macAddress: '1:2:3:4:5:Ab', isComplete: true, isValid: true }],
  ]);
  // Two parts are no address, so the typed "Ab" stays; the six parts of the next redraw replace
  // it.
  redraw(<MacAddress macString="1:2" />);
  await expect.element(last).toHaveValue('Ab');
  redraw(<MacAddress macString="a:b:c:d:e:f" />);
  await expect.element(last).toHaveValue('f');
});

test.each([
  ['10.0,0.25', <IPAddress key="ip" onChange={onChange} ipString="192.168.1.1" />, 'spinbutton'],
  ['64:da:a0:0:1f:2b', <MacAddress key="mac" onChange={onChange} macString="1:2:3:4:5:6" />, 'textbox'],
] as const)('%s can be typed as it is written, over an older one', async (written, fields, role) => {
  draw(fields);
  // The rest of the parts are not selected by hand. A separator has to move on and select the next
  // part, or the 0 after "10." would be added to "168". The separators may be mixed.
  (page.getByRole(role).nth(0).element() as HTMLInputElement).select();
  await userEvent.keyboard(written);
  const parts = page
    .getByRole(role)
    .elements()
    .map((part) => (part as HTMLInputElement).value);
  expect(parts).toEqual(written.split(/[.,:]/));
});

test('a part can be typed anew while its owner keeps valid addresses only', async () => {
  const redraw = draw(<IPAddress onChange={onChange} ipString="192.168.1.10" />);
  const last = page.getByRole('spinbutton').nth(3);
  await userEvent.fill(last, '');
  // Draws the owner's last valid address while the part is empty. If that put "10" back, typing
  // would make "1025".
  redraw(<IPAddress onChange={onChange} ipString="192.168.1.10" />);
  await userEvent.type(last, '25');
  expect(onChange.mock.lastCall![0].value).toBe('192.168.1.25');
});

test('a range holds each keystroke to its bounds and reports numbers', async () => {
  const onValidation = vi.fn();
  const props: DoubleTextBoxProps = {
    values: [5, 9],
    range: { min: -20, max: 2000 },
    onChange,
    onValidation,
  };
  draw(<DoubleTextBox {...props} />);
  expect(onChange.mock.calls).toEqual([[{ name: 'min', value: 5 }], [{ name: 'max', value: 9 }]]);

  const to = page.getByLabelText('Bis');
  await userEvent.fill(to, '');
  expect(onValidation).toHaveBeenLastCalledWith(false);
  // The empty text may stand but is no number, so there is no third report.
  expect(onChange).toHaveBeenCalledTimes(2);
  // The last digit is refused because the default pattern allows two decimals.
  await userEvent.type(to, '-12,534');
  await expect.element(to).toHaveValue('-12,53');
  expect(onChange).toHaveBeenLastCalledWith({ name: 'max', value: -12.53 });
  // -12.53 lies in the range and is reported, but from is still 5, so the pair is not valid.
  expect(onValidation).toHaveBeenLastCalledWith(false);
  await userEvent.fill(to, '2001');
  await expect.element(to).toHaveValue('-12,53');
  // The bounds belong to the range: 2001 was refused, 2000 counts.
  await userEvent.fill(to, '2000');
  expect(onValidation).toHaveBeenLastCalledWith(true);
});

test('a number is typed digit by digit, and counts once it lies in the range', async () => {
  const onValidation = vi.fn();
  draw(<DoubleTextBox values={[5, 40]} range={{ min: 5, max: 40 }} {...{ onChange, onValidation }} />);
  const from = page.getByLabelText('Von');
  // Drops the reports of the start values, so that the lists below hold typed numbers only.
  onChange.mockReset();
  await userEvent.fill(from, '');
  await userEvent.type(from, '1');
  // "1" may stand as the beginning of "15", but below 5 it is not reported and the range is not
  // valid.
  expect([onChange.mock.calls, onValidation.mock.lastCall]).toEqual([[], [false]]);
  await userEvent.type(from, '5');
  expect([onChange.mock.calls, onValidation.mock.lastCall]).toEqual([[[{ name: 'min', value: 15 }]], [true]]);
});

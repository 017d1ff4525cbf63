/*
 * Checks the date picker, the time picker and the single spinner in a browser, by touch, swipe and
 * keyboard. Small helpers find the field, open the dialog, press buttons by name and read the
 * spinners' texts. Most checks go the whole way, from the value given by the owner through the
 * dialog to the field's text and the call of onChange.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { dayjs, type Dayjs } from '../../data/domain/time.ts';
import { clearDrawing, drag, draw, tap } from '../../gallery/draw.tsx';
import { languageService } from '../../text/languageService.ts';
import { DatePicker } from './datePicker.tsx';
import { Spinner } from './spinner.tsx';
import { TimePicker } from './timePicker.tsx';

const onChange = vi.fn();

beforeEach(() => {
  // Button names, month names and the date format depend on the language; tests for English set it
  // anew before they draw.
  languageService.setLanguage('de');
  // The mock is shared, and calls from an earlier test would count in the next.
  onChange.mockReset();
});
afterEach(clearDrawing);

const field = () => page.getByRole('textbox');
const press = async (name: string) => tap(page.getByRole('button', { name, exact: true }).element());
const open = async () => {
  // The spinners exist only while the dialog is open, so tests must open it before they look for
  // them.
  await tap(field().element());
  await expect.element(page.getByRole('dialog')).toBeVisible();
};
const spinners = () =>
  page
    .getByRole('spinbutton')
    .elements()
    .map((spinner) => spinner.textContent);

test('a date is chosen by touch; a redraw of the owner leaves the choice alone', async () => {
  const redraw = draw(<DatePicker selected="2024-03-31T23:30:00-05:00" onChange={onChange} />);
  await expect.element(page.getByRole('textbox', { name: 'Datum' })).toHaveValue('31.03.2024');
  await open();
  expect(spinners()).toEqual(['31', 'März', '2024']);
  // 31 March is the last day of its month and stays a last day: 29 February in the leap year 2024.
  await press('Monat: zurück');
  // The redraw comes while the dialog is open. It sets the field's date again, but the panel keeps
  // its own.
  redraw(<DatePicker selected="2024-03-31" onChange={onChange} />);
  await expect.poll(spinners).toEqual(['29', 'Februar', '2024']);
  await press('Speichern');
  await expect.element(field()).toHaveValue('29.02.2024');
  const [{ value }] = onChange.mock.lastCall as [{ value: Dayjs }];
  expect(value.format('YYYY-MM-DD')).toBe('2024-02-29');
  // The saved value carries the current time of day, so it is compared by minutes and may lag by
  // one.
  const minuteOfDay = (time: Dayjs) => time.hour() * 60 + time.minute();
  // Midnight may have passed.
  expect((minuteOfDay(dayjs()) - minuteOfDay(value) + 1440) % 1440).toBeLessThan(2);
});

test('a chosen date stays when the owner says none', async () => {
  const redraw = draw(<DatePicker onChange={onChange} />);
  await open();
  await press('Jahr: weiter');
  await press('Speichern');
  // Read from the field and not computed, as the picker started from today.
  const chosen = (field().element() as HTMLInputElement).value;
  expect(chosen).toContain(String(onChange.mock.lastCall![0].value.year()));
  redraw(<DatePicker onChange={onChange} />);
  await expect.element(field()).toHaveValue(chosen);
});

test('a date before the earliest cannot be saved, and closing discards the choice', async () => {
  languageService.setLanguage('en');
  const today = dayjs();
  // With the start of the day as the limit, today itself can still be saved.
  draw(<DatePicker selected={today} minDate={today.startOf('day')} onChange={onChange} />);
  await open();
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeEnabled();
  await press('Year: previous');
  await expect.element(save).toBeDisabled();
  await press('Year: next');
  await expect.element(save).toBeEnabled();
  // Gives the panel a choice that differs from the field, so that closing has something to
  // discard.
  await press('Day: next');
  await press('Close');
  await expect.element(field()).toHaveValue(today.format('MM-DD-YYYY'));
  expect(onChange).not.toHaveBeenCalled();
});

test('a swipe over a value takes many steps', async () => {
  draw(<DatePicker selected="2024-03-10" onChange={onChange} />);
  await open();
  const day = page.getByRole('spinbutton', { name: 'Tag' }).element();
  // 85 pixels upwards make five steps, from 10 to 15; the 120 downwards below make seven, from 15
  // to 8.
  await drag(day, 0, -85);
  await expect.poll(spinners).toEqual(['15', 'März', '2024']);
  await drag(day, 0, 120);
  await expect.poll(spinners).toEqual(['8', 'März', '2024']);
});

test('an arrow that is held goes on by itself, until the finger lifts or slips off; then each tap counts again', async () => {
  const onStep = vi.fn();
  const steps = () => onStep.mock.calls.length;
  const aWhile = () => new Promise((resolve) => setTimeout(resolve, 700));
  draw(
    <Spinner label="Minute" value={0} onStep={onStep}>
      00
    </Spinner>,
  );
  const arrow = page.getByRole('button', { name: 'Minute: weiter' }).element() as HTMLElement;
  let held = 0;
  // Notes the count as the finger lifts; any step after that would show as a difference.
  arrow.addEventListener('pointerup', () => (held = steps()), { once: true });
  await drag(arrow, 0, 0, () => expect.poll(steps).toBeGreaterThan(3));
  // Long enough for an arrow that still repeats to be noticed.
  await aWhile();
  expect(steps()).toBe(held);
  // A click without a pointer, which must count once although the arrow was held before.
  arrow.click();
  expect(steps()).toBe(held + 1);
  // The finger slips off the arrow, so neither the hold nor the lifting may add a step.
  await drag(arrow, 0, 100, aWhile);
  expect(steps()).toBe(held + 1);
  await tap(arrow);
  await expect.poll(steps).toBe(held + 2);
});

test('who presses the arrows hears where they lead once they rest, and no value that is set otherwise', async () => {
  draw(<TimePicker dateTime="06:30" onChange={onChange} />);
  await open();
  const told = () =>
    page
      .getByRole('status')
      .elements()
      .map((status) => status.textContent);
  // One status for the hour and one for the minute, both silent until an arrow is pressed.
  expect(told()).toEqual(['', '']);
  const button = (name: string) => page.getByRole('button', { name }).element() as HTMLElement;
  const heard: string[] = [];
  // Collects each text that appears, so values announced in between would show up as well. Emptied
  // statuses are left out.
  const listener = new MutationObserver(() => heard.push(...told().filter(Boolean)));
  for (const status of page.getByRole('status').elements()) listener.observe(status, { childList: true });
  // Twelve quick presses lead from 6 to 18, and only the end is to be told.
  for (let presses = 0; presses < 12; presses++) button('Stunde: weiter').click();
  await expect.poll(told).toEqual(['18', '']);
  button('Stunde: zurück').click();
  await expect.poll(told).toEqual(['17', '']);
  (page.getByRole('spinbutton', { name: 'Stunde' }).element() as HTMLElement).focus();
  // The key sets the hour back to 18 without a press on an arrow button, so its status falls
  // silent.
  await userEvent.keyboard('{ArrowUp}');
  button('Minute: weiter').click();
  await expect.poll(told).toEqual(['', '31']);
  listener.disconnect();
  // There is no second '18', which the key would have added.
  expect(heard).toEqual(['18', '17', '31']);
});

test('a time is chosen by keyboard', async () => {
  draw(<TimePicker dateTime="23:59:30" onChange={onChange} />);
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  (page.getByRole('spinbutton', { name: 'Stunde' }).element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowUp}');
  // The hour goes from 23 round to 00, and the minute stays as it is.
  expect(spinners()).toEqual(['00', '59']);
  await press('Speichern');
  // The seconds of the given time are not part of the saved one.
  expect(onChange.mock.calls).toEqual([[{ value: '00:59' }]]);
  await expect.element(field()).toHaveValue('00:59');
});

test('on a 12-hour clock an unchanged time is saved as it was', async () => {
  languageService.setLanguage('en');
  draw(<TimePicker dateTime="00:15" onChange={onChange} />);
  await open();
  expect(spinners()).toEqual(['12', '15', 'AM']);
  await press('Save');
  // Shown as 12:15 AM, quarter past midnight must come back as 00:15 and not as 12:15.
  expect(onChange.mock.calls).toEqual([[{ value: '00:15' }]]);
});

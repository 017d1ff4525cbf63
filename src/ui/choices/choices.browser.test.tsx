/*
 * Runs the form fields, the choice page and the plain lists in a real browser. For the tests with
 * a choice page, `drawForm` puts a form at /form, and `Pages` swaps it for the choice page as the
 * path changes. The form is thus unmounted while the choice is made, and `SelectionComponentStore`
 * has to carry the result across. The other tests draw one component alone. Mock and store are
 * emptied before each test; the history is not, so `drawForm` takes it to a known place.
 */
import { Component, type ReactNode, useSyncExternalStore } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, draw, tap } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { languageService } from '../../text/languageService.ts';
import { hasUnsavedForm, UnsavedForm } from '../dialogs/unsavedForm.ts';
import { ListPanel } from '../lists/listPanel.tsx';
import { MultiplePanelsPage } from '../pages/multiplePanelsPage.tsx';
import { type CheckBoxItem, CheckBoxPanel } from './checkBoxPanel.tsx';
import { ChildSelectionPanelPage } from './childSelectionPanelPage.tsx';
import { PanelSelector } from './panelSelector.tsx';
import { RadioButtonList } from './radioButtonList.tsx';
import { SelectionComponentStore, type SelectionParent } from './selectionComponentStore.ts';
import { SelectionPanel } from './selectionPanel.tsx';

const onChange = vi.fn();

// The language is fixed because tests look for built-in texts such as "Back" and "Nothing here
// yet".
beforeEach(() => {
  languageService.setLanguage('en');
  SelectionComponentStore.clear();
  onChange.mockReset();
});
afterEach(clearDrawing);

const history = NavigationHistoryCache.getHistoryObj();

/** A form page and the choice page, each only while its path is shown. */
function Pages({ form }: { form: ReactNode }) {
  // Draws again on each change of the path, which is what mounts and unmounts the two pages.
  const path = useSyncExternalStore(
    (listener) => history.listen(listener),
    () => history.location.pathname,
  );
  // Split first and decoded after, so that an encoded slash, as in Europe/Berlin, stays inside its
  // part. The empty part before the leading slash is skipped.
  const [, name, parentId, childId, componentName] = path.split('/').map(decodeURIComponent);
  if (name !== 'childSelectionPanelPage') return path === '/form' ? form : null;
  return (
    <section aria-label={`${parentId}/${childId}`}>
      <ChildSelectionPanelPage params={{ componentName }} />
    </section>
  );
}

/** The function it returns draws the form anew, also while the choice page shows. */
function drawForm(form: ReactNode): (form: ReactNode) => void {
  // Puts a page behind the form, so that the history has somewhere to go back to from it.
  NavigationHistoryCache.goTo('/');
  NavigationHistoryCache.goTo('/form');
  const redraw = draw(<Pages form={form} />);
  return (next) => redraw(<Pages form={next} />);
}

/**
 * The ids hold %, &, /, ? and #, which mean something in a URL: a choice that comes back whole
 * shows that they are encoded on the way.
 */
const zones: SelectionParent = {
  id: '1% & more',
  label: 'Time zones',
  children: ['Europe/Berlin', 'America/Lima', '5?#'].map((id) => ({ id, label: id })),
};
/**
 * The label is also the name of the entry in the store, under which the first test looks it up.
 */
const zoneForm = (selected?: string) => (
  <SelectionPanel label="Time zone" page={zones} selected={selected} title="Choose" onChange={onChange} />
);
const tapText = async (text: string) => {
  await expect.element(page.getByText(text, { exact: true })).toBeVisible();
  await tap(page.getByText(text, { exact: true }).element());
};
/**
 * The field shows on the form as a link. `element()` fails on several matches, so a form under
 * test may draw just one.
 */
const openChoice = async () => {
  await expect.element(page.getByRole('link')).toBeVisible();
  await tap(page.getByRole('link').element());
};

test('with nothing chosen yet the choice page opens, and the form learns the choice on its return', async () => {
  const redraw = drawForm(zoneForm());
  await expect.element(page.getByRole('link')).toHaveTextContent('Choose');
  await openChoice();
  // The path names the parent although nothing is chosen yet; the missing child stands in it as
  // -1.
  await expect.element(page.getByRole('region', { name: '1% & more/-1' })).toBeVisible();
  await tapText('5?#');
  await expect.element(page.getByRole('link')).toHaveTextContent('5?#');
  expect(onChange.mock.calls).toEqual([[{ selected: '5?#' }]]);

  // The next step of the same page, perhaps about another device.
  redraw(<section>{zoneForm('America/Lima')}</section>);
  await expect.element(page.getByRole('link')).toHaveTextContent('America/Lima');
  // A value that comes from the owner is shown, but not reported back as a choice.
  expect(onChange).toHaveBeenCalledTimes(1);
  // With plain text in place of the form the panel is unmounted, and its entry has to go with it.
  redraw('Done');
  expect(SelectionComponentStore.get('Time zone')).toBeUndefined();
});

test('leaving the choice page by its back button changes nothing, not even what others have changed', async () => {
  const redraw = drawForm(zoneForm('Europe/Berlin'));
  await openChoice();
  await expect
    .element(page.getByRole('button', { name: 'Europe/Berlin' }))
    .toHaveAttribute('aria-current', 'true');
  // The form is not drawn at this moment: this sets what it will be drawn with after the return,
  // which must win over the Europe/Berlin that the choice page was opened with.
  redraw(zoneForm('America/Lima'));
  await tap(page.getByRole('button', { name: 'Back' }).element());
  await expect.element(page.getByRole('link')).toHaveTextContent('America/Lima');
  expect(onChange).not.toHaveBeenCalled();
});

test.each([
  ['waits for it', [], '5?#'],
  ['is forgotten once the form is left', ['/elsewhere', '/form'], 'Europe/Berlin'],
])('a choice whose form begins anew with another step %s', async (_, way, shown) => {
  // Both rows choose 5?# while the form is at a step without the panel. In the first the panel
  // shows it as soon as it is drawn again. In the second the way leads through /elsewhere, which
  // drops the choice, so the form's own Europe/Berlin shows.
  const redraw = drawForm(zoneForm('Europe/Berlin'));
  await openChoice();
  redraw('First step');
  await tapText('5?#');
  await expect.element(page.getByText('First step')).toBeVisible();
  for (const path of way) NavigationHistoryCache.goTo(path);
  redraw(zoneForm('Europe/Berlin'));
  await expect.element(page.getByRole('link')).toHaveTextContent(shown);
});

test.each([true, false])('what a form has unsaved waits on the choice page, too: %s', async (isEdited) => {
  drawForm(
    <>
      {isEdited && <UnsavedForm />}
      {zoneForm('Europe/Berlin')}
    </>,
  );
  await openChoice();
  await expect.element(page.getByRole('button', { name: 'Europe/Berlin' })).toBeVisible();
  // The form and its own `UnsavedForm` are unmounted by now, so a true can only come from the one
  // that the choice page draws. The case with false shows that it is not drawn for every form.
  await expect.poll(hasUnsavedForm).toBe(isEdited);
});

test('an owner may answer the choice itself', async () => {
  // By answering true the owner takes over what happens next: the choice is stored, but the page
  // stays in view, as the last check shows.
  const onSelection = vi.fn(() => true);
  drawForm(
    <PanelSelector
      componentName="Room"
      items={[zones]}
      newItemHeader="Choose a room"
      onSelection={onSelection}
    />,
  );
  await expect.element(page.getByRole('link')).toHaveTextContent('Choose a room');
  await openChoice();
  // The group is closed at first, since `hideCollapsible` is not set, so its children need a tap
  // on the heading.
  await tapText('Time zones');
  await tapText('America/Lima');
  expect(onSelection).toHaveBeenCalledWith({ parentId: '1% & more', childId: 'America/Lima' });
  expect(SelectionComponentStore.getSelectedItem('Room')).toEqual({
    selectedItem: '1% & more',
    selectedChildItem: 'America/Lima',
  });
  expect(history.location.pathname).toContain('childSelectionPanelPage');
});

// Each row gives the owner's answer and the path where the user ends up. Only true keeps the
// choice page; nothing, an object or a rejection leads back to the form. Where the owner has
// navigated itself, no further step may follow.
test.each<[string, () => unknown, place: string]>([
  ['goes back itself, and says nothing', () => NavigationHistoryCache.goBack(), '/form'],
  ['has saved it', async () => ({ saved: true }), '/form'],
  ['could not save it', () => Promise.reject(new Error('No connection')), '/form'],
  ['goes on, and answers late', async () => NavigationHistoryCache.goTo('/next'), '/next'],
  ['stays there', async () => true, '/childSelectionPanelPage/-1/-1/Zone'],
])(
  'a choice or a step back leads to the form, unless its owner has moved on: it %s',
  async (_, answer, place) => {
    vi.spyOn(log, 'warn').mockImplementation(() => {});
    const owner = vi.fn(answer);
    // One mock serves as `onSelection` and `onCancel`, because the same rule holds for both. The
    // loop presses a choice first and Back second, which makes the two calls counted at the end.
    const form = (
      <PanelSelector
        componentName="Zone"
        items={[zones]}
        hideCollapsible
        {...{ onSelection: owner, onCancel: owner }}
      />
    );
    for (const button of ['America/Lima', 'Back']) {
      drawForm(form);
      await openChoice();
      await tap(page.getByRole('button', { name: button }).element());
      // While a promise is pending its entry reads "incomplete", so this waits for the answer
      // itself and not just for the call.
      await expect.poll(() => owner.mock.settledResults.at(-1)?.type).toMatch(/fulfilled|rejected/);
      // Gives the code that awaits the answer its turn. Without the pause a step too many could
      // come after the checks and go unseen.
      await new Promise((resolve) => setTimeout(resolve));
      expect(NavigationHistoryCache.navigatingTo).toBe(place);
      await expect.poll(() => history.location.pathname).toBe(place);
      clearDrawing();
    }
    expect(owner).toHaveBeenCalledTimes(2);
  },
);

test('the choice page shows the chosen row, and later the place where it was left', async () => {
  // Sixty rows make the page long enough to scroll, with Row 40 well below its start.
  const children = Array.from({ length: 60 }, (_, index) => ({ id: `${index}`, label: `Row ${index}` }));
  drawForm(
    <PanelSelector
      componentName="Long"
      items={[{ id: '1', label: 'Rows', children }]}
      selectedItem="1"
      selectedChildItem="40"
      isSortedList
    />,
  );
  await openChoice();
  const chosen = page.getByRole('button', { name: 'Row 40' });
  // Between 60 and 200 pixels means near the top, but with room for what stands above the row.
  await expect.poll(() => chosen.element().getBoundingClientRect().top).toBeLessThan(200);
  expect(chosen.element().getBoundingClientRect().top).toBeGreaterThan(60);

  window.scrollTo(0, 321);
  // Scroll events arrive later than the call. Leaving before the entry has the new position would
  // bring back the old one.
  await expect.poll(() => SelectionComponentStore.get('Long')!.scrollPosition).toBe(321);
  NavigationHistoryCache.goBack();
  await openChoice();
  await expect.element(chosen).toBeInTheDocument();
  // Browsers may report a fraction of a pixel, hence the rounding.
  await expect.poll(() => Math.round(window.scrollY)).toBe(321);
});

// The store was emptied before the test, so the name in the route finds nothing and the page has
// to leave by itself.
test('a choice page without an entry goes back', async () => {
  drawForm('The form');
  NavigationHistoryCache.goTo('/childSelectionPanelPage/-1/-1/Unknown');
  await expect.poll(() => history.location.pathname).toBe('/form');
});

// A new key makes React replace the form, and it renders the new one before it unmounts the old.
// The old form's `deleteComponent` therefore comes late, under a name that the new one uses too,
// and must not take away its choice.
test('a form that gives way to its like leaves the choice of the new one alone', () => {
  class Form extends Component<{ chosen: string }> {
    override componentWillUnmount = () => SelectionComponentStore.deleteComponent('Time zone');
    override render = () => (
      <PanelSelector componentName="Time zone" items={[zones]} selectedChildItem={this.props.chosen} />
    );
  }
  const redraw = draw(<Form key="1" chosen="5?#" />);
  redraw(<Form key="2" chosen="America/Lima" />);
  expect(SelectionComponentStore.getSelectedItem('Time zone')?.selectedChildItem).toBe('America/Lima');
});

test('groups open by touch and keyboard, and sort their children by name', async () => {
  const toggleExpand = vi.fn(() => true);
  const onItemSelected = vi.fn();
  const groups: SelectionParent[] = [
    { id: '1', label: 'Letters', children: ['B', 'ä', 'a'].map((id) => ({ id, label: id })) },
    { id: '2', label: 'Nothing', placeHolder: 'None yet' },
  ];
  draw(<MultiplePanelsPage items={groups} toggleExpand={toggleExpand} onItemSelected={onItemSelected} />);
  await tapText('Letters');
  const rows = page.getByRole('listitem');
  // The order is that of a language: by character codes B would come first and ä last.
  await expect.poll(() => rows.elements().map((row) => row.textContent)).toEqual(['a', 'ä', 'B']);
  // After the tap the focus is on the heading, so one Tab reaches the first row and Enter chooses
  // it.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(onItemSelected).toHaveBeenCalledWith('1', 'a');
  await tapText('Nothing');
  await expect.element(page.getByText('None yet')).toBeVisible();
  // One call for each of the two headings tapped; choosing a row adds none.
  expect(toggleExpand).toHaveBeenCalledTimes(2);
});

test('a child with a link opens its page in place of being chosen', async () => {
  const link = { url: 'addRoom', params: { locationTypeId: '', componentName: 'My room' } };
  const items = [{ id: '1', label: 'Rooms', children: [{ id: 'new', label: 'New room', link }] }];
  draw(<MultiplePanelsPage items={items} hideCollapsible onItemSelected={onChange} />);
  await tapText('New room');
  // The params become parts of the path in their order, with the space encoded.
  expect(history.location.pathname).toBe('/addRoom/-1/My%20room');
  expect(onChange).not.toHaveBeenCalled();
});

/** Ids checked at first, taps, ids checked in the end. */
test.each([
  { multiple: false, checked: ['A'], taps: ['B'], selected: ['B'] },
  { multiple: false, checked: ['A'], taps: ['B', 'B'], selected: [] },
  { multiple: true, checked: ['A'], taps: ['B'], selected: ['A', 'B'] },
  { multiple: true, checked: ['A'], taps: ['All'], selected: ['A', 'B'] },
  { multiple: true, checked: ['A', 'B'], taps: ['All'], selected: [] },
])('check boxes: $checked, then $taps gives $selected', async ({ multiple, checked, taps, selected }) => {
  const items: CheckBoxItem[] = ['A', 'B'].map((id) => ({ id, title: id, checked: checked.includes(id) }));
  draw(
    <CheckBoxPanel
      items={items}
      multipleSelection={multiple}
      allItemsLabel="All"
      defaultExpanded
      onChange={onChange}
    />,
  );
  // From A alone, a tap on All ticks both, as not all were ticked before; from A and B it clears
  // both. With single choice a second tap on B leaves nothing.
  for (const text of taps) await tapText(text);
  expect(onChange).toHaveBeenCalledTimes(taps.length);
  expect(onChange).toHaveBeenLastCalledWith({ allItems: items, selectedIds: selected });
  // The box for all must be ticked just when both items are, also after taps on single rows.
  const isAll = selected.length === 2;
  expect((page.getByRole('checkbox', { name: 'All' }).element() as HTMLInputElement).checked).toBe(isAll);
});

test('a radio list reports a tap on the row and follows its owner', async () => {
  // The two values differ only in type. With the text "1" selected only the second may be ticked,
  // so they must be compared without conversion.
  const items = [
    { value: 1, label: 'One' },
    { value: '1', label: 'The text', subline: 'Not the number' },
  ];
  draw(<RadioButtonList title="Value" propertyName="v" items={items} selected="1" onChange={onChange} />);
  expect(
    page
      .getByRole('radio')
      .elements()
      .map((radio) => (radio as HTMLInputElement).checked),
  ).toEqual([false, true]);
  await tapText('One');
  expect(onChange.mock.calls).toEqual([[{ value: 1 }]]);
  // The owner has not passed a new `selected`, so the tapped row stays unticked although it was
  // reported.
  await expect.element(page.getByRole('radio', { name: 'One' })).not.toBeChecked();
});

test('a list of texts offers to delete each', async () => {
  const redraw = draw(<ListPanel items={['Blue', 'Red']} deleteClick={onChange} />);
  // `nth` counts from 0, so this is the button of the second text, Red.
  await tap(page.getByRole('button', { name: 'Delete' }).nth(1).element());
  expect(onChange.mock.calls).toEqual([['Red']]);
  redraw(<ListPanel items={[]} />);
  await expect.element(page.getByText('Nothing here yet')).toBeVisible();
  // An empty list shows its notice and no button.
  expect(page.getByRole('button').elements()).toEqual([]);
});

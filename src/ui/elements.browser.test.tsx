/*
 * Draws the building blocks of the user interface in a real browser and checks what a user meets:
 * focus, taps, keys, layout and markup. A test typically draws with `draw`, whose result draws
 * again in the same place, acts by `tap`, `drag` or `userEvent`, and then looks at the document.
 * Effects that may come a little later than the tap are awaited with `expect.poll`. The drawing is
 * cleared after each test, while the language is set once for all of them.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { choiceExamples } from '../gallery/choiceExamples.tsx';
import { clearDrawing, draw, drag, tap } from '../gallery/draw.tsx';
import { headerExamples, listExamples } from '../gallery/elementExamples.tsx';
import { inputExamples } from '../gallery/inputExamples.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';
import { languageService } from '../text/languageService.ts';
import { BasicElements } from './basicElements.ts';
import { PendingOverlay } from './dialogs/pendingOverlay.tsx';
import { ListGroup, ListGroupItem } from './lists/listGroup.tsx';
import { ListItemAnchor, ListItemLink, ListItemMain } from './lists/listItems.tsx';
import { Panel } from './lists/panel.tsx';
import { RowList } from './lists/rowList.tsx';
import { SwipeArea } from './lists/swipeArea.tsx';
import { Markup } from './markup.tsx';
import { Header } from './pages/header.tsx';
import { MenuButton } from './pages/menuButton.tsx';
import { NoticePage } from './pages/noticePage.tsx';
import { PageHeader, WizardHeader } from './pages/pageElements.tsx';
import { PageTitle } from './pages/pageTitle.tsx';
import { PendingAnimation } from './pages/pendingAnimation.tsx';
import { SuccessTick } from './pages/progress.tsx';
import { TopButtons } from './pages/topButtons.tsx';
import { SvgButton } from './svgButton.tsx';
import { SvgIcon } from './svgIcon.tsx';

// Buttons are looked up by their English names below, such as 'Back' and 'Refresh', so this has to
// come before the first drawing.
languageService.setLanguage('en');
afterEach(clearDrawing);

/**
 * The `!` is for the compiler alone: without a match this gives null. Tests for absence therefore
 * ask `document.querySelector` directly.
 */
const find = (selector: string) => document.querySelector(selector)!;
/**
 * Looks once, without waiting, and throws unless exactly one element matches. Going by role also
 * shows that the element is announced as a button, whatever tag it is drawn with.
 */
const button = (name: string) => page.getByRole('button', { name }).element();

test('an icon follows its owner in colour, name and what a tap does', async () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const redraw = draw(<SvgIcon iconName="lamp" altText="<b>Lamp</b>" color="red" onClick={first} />);
  // The tags have to come out as typed, since `altText` is text and not markup.
  expect(find('svg.icon title').textContent).toBe('<b>Lamp</b>');
  expect(find('use.lamp').getAttribute('href')).toBe('images/sprite.symbol.svg#lamp');
  redraw(<SvgIcon iconName="lamp" altText="Plug" color="blue" onClick={second} />);
  expect((find('svg') as SVGElement).style.fill).toBe('blue');
  expect(find('svg.icon title').textContent).toBe('Plug');
  await tap(find('svg'));
  await expect.poll(() => second.mock.calls.length).toBe(1);
  // Would fail if the handler of the first drawing were still attached beside the new one.
  expect(first).not.toHaveBeenCalled();
  redraw(<SvgIcon iconName="lamp" />);
  // Without `altText` the title element goes away, rather than staying with its old or an empty
  // text.
  expect(document.querySelector('svg title')).toBeNull();
});

test('a new page is read from its heading on, unless something on it has the focus already', async () => {
  const heading = (name: string) => page.getByRole('heading', { name });
  const redraw = draw(<PageHeader key="1" title="Devices" />);
  await expect.element(heading('Devices')).toHaveFocus();
  // Another key makes React mount a new header, as a change of page does. With the same key only
  // the title of the old one would change.
  redraw(<PageHeader key="2" title="Reports" />);
  await expect.element(heading('Reports')).toHaveFocus();
  // React focuses an `autoFocus` input as it mounts it, so the heading that arrives in the same
  // drawing must not take the focus away.
  redraw(
    <>
      <input autoFocus />
      <PageHeader title="Search" />
    </>,
  );
  await expect.element(page.getByRole('textbox')).toHaveFocus();
});

test('the header of a wizard stays in view with its progress, and covers what scrolls under it', async () => {
  draw(
    <>
      <WizardHeader title="Add a device" progress="40%" />
      <div style={{ height: '300vh' }} />
    </>,
  );
  window.scrollTo(0, 500);
  // Makes sure that the page did scroll. Otherwise a header at the top would prove nothing about
  // staying there.
  expect(window.scrollY).toBe(500);
  const header = find('.wizard_header').getBoundingClientRect();
  const progress = page.getByRole('progressbar').element().getBoundingClientRect();
  expect([header.top, find('.page_header').getBoundingClientRect().top]).toEqual([0, 0]);
  // Strictly less, so that some of the header is left below the bar.
  expect(progress.bottom).toBeLessThan(header.bottom);
});

test('a notice has its tick in the middle of the circle', () => {
  draw(<NoticePage picture={<SuccessTick />} title="Done" />);
  // Middles are compared in whole pixels: a box from 10 to 31 has its middle at 20.5, which
  // becomes 21. Differences that vanish in the rounding do not count.
  const centre = (selector: string) => {
    const { left, right, top, bottom } = find(selector).getBoundingClientRect();
    return [(left + right) / 2, (top + bottom) / 2].map(Math.round);
  };
  expect(centre('.success_tick')).toEqual(centre('.notice_picture'));
});

test.each([true, false])('an icon button keeps its tap to itself (as a link: %s)', async (anchor) => {
  const [onClick, around] = [vi.fn(), vi.fn()];
  // Kept for the end, as a button drawn as a link could also lead to another address.
  const address = location.href;
  draw(
    <div onClick={around}>
      <SvgButton icon="edit" alt="Edit" anchor={anchor} onClick={onClick} />
    </div>,
  );
  await tap(button('Edit'));
  // One call with an empty list of arguments: the handler is not given the event.
  await expect.poll(() => onClick.mock.calls).toEqual([[]]);
  (button('Edit') as HTMLElement).focus();
  // Enter and the space each press once, which takes the calls from one to three. A plain link
  // would answer to Enter only.
  await userEvent.keyboard('{Enter} ');
  await expect.poll(() => onClick.mock.calls).toEqual([[], [], []]);
  expect(around).not.toHaveBeenCalled();
  expect(location.href).toBe(address);
});

test('the header goes back, by its own way or by the history, unless it is inactive', async () => {
  // The mock does nothing, so the test page stays where it is and only the calls are counted.
  const goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(() => {});
  const onClick = vi.fn();
  const redraw = draw(<Header localisedTitle="Hall" />);
  await tap(button('Back'));
  await expect.poll(() => goBack.mock.calls.length).toBe(1);
  redraw(<Header localisedTitle="Hall" onClick={onClick} />);
  await userEvent.click(button('Back'));
  redraw(<Header localisedTitle="Hall" onClick={onClick} inactive />);
  // `force` clicks without waiting for the button to be ready for it, which an inactive one may
  // never be.
  await userEvent.click(button('Back'), { force: true });
  // One call each: the history from the first tap, the header's own handler from the second. A
  // given `onClick` thus replaces the history, and the click on the inactive header adds to
  // neither.
  expect([goBack.mock.calls.length, onClick.mock.calls.length]).toEqual([1, 1]);
  redraw(<Header localisedTitle="Hall" disableBackButton />);
  expect(document.querySelector('button')).toBeNull();
});

test('the menu button opens the side menu', async () => {
  const onShowMenu = vi.fn();
  // The button is given no handler. It speaks through the shared action, so the listener has to be
  // in place before the tap.
  listenTo({ onShowMenu }, actions);
  draw(<MenuButton />);
  await tap(find('#hamburger_menu.button_icon.home.show_menu'));
  await expect.poll(() => onShowMenu.mock.calls.length).toBe(1);
});

test('of two top buttons only those given are drawn, each on its side', async () => {
  const action = vi.fn();
  draw(<TopButtons rightButton={{ icon: 'refresh', action }} />);
  expect(document.querySelectorAll('.top_buttons > *')).toHaveLength(1);
  // The side does not depend on a left button being there to push this one over.
  expect(button('Refresh').getBoundingClientRect().left).toBeGreaterThan(window.innerWidth / 2);
  await tap(button('Refresh'));
  await expect.poll(() => action.mock.calls.length).toBe(1);
});

test('rows are opened by finger and by keyboard', async () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(() => {});
  const onClick = vi.fn();
  // These hide the imports of the same names within this test, so it tries the very components
  // that `BasicElements` hands out.
  const { ListItemLink, ListItemAnchor } = BasicElements;
  draw(
    <>
      <ListItemLink link="/devices" title="Devices" />
      <ListItemAnchor title="Call" onClick={onClick} />
    </>,
  );
  await tap(page.getByText('Devices').element());
  await expect.poll(() => goTo.mock.calls).toEqual([['/devices']]);
  (button('Call') as HTMLElement).focus();
  await userEvent.keyboard('{Enter} ');
  expect(onClick).toHaveBeenCalledTimes(2);
});

test('a row keeps a text with emphasis in one line, in the middle of its height', () => {
  const { ListItemInfo } = BasicElements;
  draw(
    <ListItemInfo>
      Needs <b>two</b> lamps
    </ListItemInfo>,
  );
  const row = find('.list_item').getBoundingClientRect();
  const text = find('.list_item b').getBoundingClientRect();
  // Top plus bottom is twice the middle, so a difference below 4 means middles less than 2 pixels
  // apart. A row from 0 to 48 and a text from 15 to 34 give 49 - 48 = 1.
  expect(Math.abs(text.top + text.bottom - row.top - row.bottom)).toBeLessThan(4);
});

test('a chosen and a disabled row of a list', async () => {
  const onClick = vi.fn();
  draw(
    <ListGroup>
      <ListGroupItem active onClick={onClick}>
        Chosen
      </ListGroupItem>
      <ListGroupItem disabled onClick={onClick}>
        Disabled
      </ListGroupItem>
    </ListGroup>,
  );
  expect(find('[aria-current=true]').textContent).toBe('Chosen');
  // Tapped first, so that a call it wrongly caused would have been counted along with that of the
  // chosen row.
  await tap(button('Disabled'));
  await tap(button('Chosen'));
  await expect.poll(() => onClick.mock.calls.length).toBe(1);
});

test('a panel keeps its content while closed and lets it measure itself once open', async () => {
  const [onToggle, onResize] = [vi.fn(), vi.fn()];
  window.addEventListener('resize', onResize);
  const content = <input aria-label="Name" />;
  const redraw = draw(
    <Panel header="More" onToggle={onToggle}>
      {content}
    </Panel>,
  );
  const field = find('input') as HTMLInputElement;
  field.value = 'typed';
  // The field is already in the document here, only not visible.
  expect(field.checkVisibility()).toBe(false);
  await tap(button('More'));
  // On opening, the panel sends a resize event to the window, by which content that had no size
  // while hidden can measure itself.
  await expect.poll(() => onResize.mock.calls.length).toBe(1);
  // The very same element and not a new one, so what was typed is still in it.
  expect(find('input')).toBe(field);
  expect(field.checkVisibility()).toBe(true);
  await tap(field);
  // One call only: the tap on the field inside the panel does not count as a toggle.
  expect(onToggle.mock.calls).toEqual([[true]]);

  // From here on the owner holds the panel open through `expanded`.
  redraw(
    <Panel header="More" headingLevel={3} expanded onToggle={onToggle}>
      {content}
    </Panel>,
  );
  // Inside of a button a phone's screen reader knows no headings.
  await tap(page.getByRole('heading', { level: 3 }).getByRole('button', { name: 'More' }).element());
  await expect.poll(() => onToggle.mock.calls).toEqual([[true], [false]]);
  // The tap reported `false`, but the panel stays open, because the owner did not change
  // `expanded`.
  expect(field.checkVisibility()).toBe(true);
  window.removeEventListener('resize', onResize);
});

test('markup keeps links and drops what could run', async () => {
  const onClick = vi.fn();
  document.addEventListener('click', onClick);
  draw(
    <Markup
      text={'<b>Hi</b> <img src=x onerror="alert(1)"> <span data-link="https://help.example/">help</span>'}
    />,
  );
  // The image itself stays with its `src`; just the handler is dropped.
  expect(find('img').getAttributeNames()).toEqual(['src']);
  const link = page.getByRole('link', { name: 'help' }).element() as HTMLElement;
  expect(link.dataset.link).toBe('https://help.example/');
  link.focus();
  // A browser does not turn Enter on a plain `span` into a click. The one click that reaches the
  // document shows that `Markup` takes care of it.
  await userEvent.keyboard('{Enter}');
  expect(onClick).toHaveBeenCalledTimes(1);
  document.removeEventListener('click', onClick);

  const name = '<img src=x onerror="alert(1)"> & "Co"';
  draw(<Markup className="foreign" text={`<b>${escapeMarkup(name)}</b>`} />);
  // Once escaped, a name comes out letter for letter, with its brackets, quotes and ampersand,
  // while the `b` around it still works as markup.
  expect(find('.foreign b').textContent).toBe(name);
});

test('a web view that leaves "<" bare in attributes runs nothing out of them', () => {
  // The native getter is fetched before it is spied on. Reading `innerHTML` inside the mock would
  // call the mock again without end.
  const { get } = Object.getOwnPropertyDescriptor(Element.prototype, 'innerHTML')!;
  // Only what stands between double quotes is turned back: `title="&lt;img&gt;"` reads as
  // `title="<img>"`, while a `&lt;` in the text stays escaped. It has to be a `function`, as
  // `this` is the element being read.
  vi.spyOn(Element.prototype, 'innerHTML', 'get').mockImplementation(function (this: Element) {
    return get!
      .call(this)
      .replace(/"[^"]*"/g, (value: string) => value.replaceAll('&lt;', '<').replaceAll('&gt;', '>'));
  });
  const title = 'Wi-Fi <img src=x onerror=alert(1)>';
  draw(<Markup className="foreign" text={`<a title="${title}">e-mail</a>`} />);
  expect(find('.foreign a').getAttribute('title')).toBe(title);
  expect(document.querySelector('.foreign img')).toBeNull();
  // The wrapped word shows that the handling of hyphens did run over this markup, so the two
  // checks above hold for it too.
  expect(find('.foreign .unbroken').textContent).toBe('e-mail');
});

test('a word with a short beginning stays in one line, and the same word', () => {
  draw(<Markup className="narrow" text={'Your Wi-Fi <a title="by e-mail">network</a>'} />);
  // Nothing is inserted to hold the word together, not even an invisible character.
  expect(find('.narrow').textContent).toBe('Your Wi-Fi network');
  // The hyphenated word in the attribute must stay bare, as a wrapper there would spoil the value.
  expect(find('.narrow a').getAttribute('title')).toBe('by e-mail');
  // With no width the text breaks wherever it may. An inline element has a rectangle for each line
  // it covers, so a single one means that it was not broken.
  find('.narrow').setAttribute('style', 'width: 0');
  expect(find('.narrow span').getClientRects()).toHaveLength(1);
  draw(<PageTitle>Forget the Wi-Fi network</PageTitle>);
  expect(find('h1').textContent).toBe('Forget the Wi-Fi network');
  expect(find('h1 .unbroken').textContent).toBe('Wi-Fi');
});

// 'WC' is as short as 'Wi', so a short beginning alone does not keep a word together.
test.each(['WC-Deckenbeleuchtung', 'Büro-Lampe'])('"%s" may be broken at its hyphen', (name) => {
  draw(
    <div className="narrow" style={{ width: 0 }}>
      <PageTitle>{name}</PageTitle>
      <Markup text={name} />
    </div>,
  );
  expect(document.querySelectorAll('.narrow .unbroken')).toHaveLength(0);
});

test('a pending animation shows its text as markup, and nothing unless asked to', () => {
  const redraw = draw(<PendingAnimation text="Wait" overlay />);
  // `overlay` and a text are not enough: without `show` no text appears.
  expect(find('div').textContent).toBe('');
  redraw(<PendingAnimation show overlay deferZindex={99} text="<b>Wait</b>" />);
  expect((find('.pending_animation.overlay') as HTMLElement).style.zIndex).toBe('99');
  expect(find('.detecting b').textContent).toBe('Wait');
});

test('the pending overlay lets neither finger nor key through', async () => {
  const onClick = vi.fn();
  const below = <button onClick={onClick}>Save</button>;
  const redraw = draw(below);
  const save = button('Save') as HTMLElement;
  // Enter would press this button if the overlay left the focus where it was.
  save.focus();
  redraw(
    <>
      {below}
      <PendingOverlay showOverlay pendingText="CancelTag" />
    </>,
  );
  // 'CancelTag' is shown as 'Cancel', since the overlay localises its text unless told not to.
  // Waiting for it also makes sure that the overlay is there before the keys are pressed.
  await expect.element(page.getByText('Cancel')).toBeVisible();
  // The first Enter tries the button that had the focus, Tab tries to get back to it, and the
  // second Enter tries it again. The overlay cancels the default action of each key.
  await userEvent.keyboard('{Enter}{Tab}{Enter}');
  await tap(save);
  expect(onClick).not.toHaveBeenCalled();
});

test('a button that its own work has switched off hands the focus to the heading', async () => {
  const screen = (isPending: boolean, isOff: boolean) => (
    <>
      <PageHeader title="Numbers" />
      <button disabled={isOff}>Register</button>
      <PendingOverlay showOverlay={isPending} />
    </>
  );
  const redraw = draw(screen(false, false));
  // This is the element the overlay remembers as the one to give the focus back to.
  (button('Register') as HTMLElement).focus();
  redraw(screen(true, false));
  // The overlay takes the focus in an effect, so this waits for it before the overlay is removed
  // again.
  await expect.poll(() => document.activeElement?.className).toBe('pending_overlay');
  // The overlay goes and the button is switched off in one drawing. Focusing a disabled button
  // does nothing, the focus stays on the body, and so the overlay turns to the page title.
  redraw(screen(false, true));
  await expect.element(page.getByRole('heading', { name: 'Numbers' })).toHaveFocus();
});

test('rows are counted, and those that open something are no headings', () => {
  draw(
    <RowList>
      {false}
      <ListItemLink link="/lamp" title="Lamp" />
      <ListItemAnchor title="Help" />
      <ListItemMain title="Version" isTopLevel />
    </RowList>,
  );
  // Four children but three items: `false` gets no row of its own, so a row may be left out by a
  // condition.
  expect(page.getByRole('listitem').elements()).toHaveLength(3);
  expect(page.getByRole('heading').elements()).toEqual([page.getByText('Version').element()]);
});

test('a swipe is told once and does not tap the content', async () => {
  const [onSwipe, onClick] = [vi.fn(), vi.fn()];
  draw(
    <SwipeArea onSwipe={onSwipe}>
      <button style={{ width: 200, height: 80 }} onClick={onClick}>
        Banner
      </button>
    </SwipeArea>,
  );
  await tap(button('Banner'));
  await expect.poll(() => onClick.mock.calls.length).toBe(1);
  // Neither of these two is a swipe: 30 is too short, and 60 across with 90 down is more of a
  // scroll.
  await drag(button('Banner'), 30);
  await drag(button('Banner'), 60, 90);
  expect(onSwipe).not.toHaveBeenCalled();
  // Far enough and mostly sideways. It goes to the left, the mouse below to the right, and both
  // count.
  await drag(button('Banner'), -90, 20);
  await expect.poll(() => onSwipe.mock.calls.length).toBe(1);

  // A mouse, unlike a finger, ends a swipe with a click.
  const mouse = (type: string, clientX: number) =>
    button('Banner').dispatchEvent(
      new PointerEvent(type, { bubbles: true, isPrimary: true, buttons: 1, clientX, detail: 1 }),
    );
  mouse('pointerdown', 10);
  mouse('pointermove', 90);
  mouse('click', 90);
  // The 80 pixels from 10 to 90 make the second swipe, and the click that ends it is held back, so
  // the only click is still that of the first tap. Dispatched events run their handlers at once,
  // so nothing has to be awaited.
  expect([onSwipe.mock.calls.length, onClick.mock.calls.length]).toEqual([2, 1]);
});

test('plug-ins get all building blocks', () => {
  // The names below have to be kept sorted as `toSorted` does it, with 'ListItemLink' before
  // 'ListItemLinkContent'. A block that is added, renamed or removed fails here until the list
  // follows.
  expect(Object.keys(BasicElements).toSorted()).toEqual(
    (
      'ActionListItem FullbleedContainer InlinePendingAnimation ListItemAnchor ListItemClickable ListItemIFrame ' +
      'ListItemImage ListItemInfo ListItemLink ListItemLinkContent ListItemMain ListItemPendingAnimation ' +
      'ListItemSeparator MainContentFrame MainContentPendingAnimation MainContentWithSides PageHeader ' +
      'PageWithHeader SectionHeaderLarge SectionHeaderMain SectionHeaderSmall SectionHeaderWithContent ' +
      'StateIndicator SuccessTick WizardHeader'
    ).split(' '),
  );
});

test.each(['100%', '200%'])('no example runs out of a narrow screen, with its text at %s', (textSize) => {
  // Sizes given in rem follow the root element, so '200%' doubles them while the width of the
  // holder stays at 320 pixels.
  document.documentElement.style.fontSize = textSize;
  // Registered before anything is drawn, so the size is also reset when the test fails and does
  // not reach the tests after it.
  onTestFinished(() => document.documentElement.removeAttribute('style'));
  // The groups are spread into one object: of two examples with the same name only the later would
  // be drawn.
  draw(
    <div style={{ width: 320 }}>
      {Object.entries({ ...headerExamples, ...listExamples, ...choiceExamples, ...inputExamples }).map(
        ([name, Example]) => (
          <Example key={name} />
        ),
      )}
    </div>,
  );
  const holder = find('[style*="320"]');
  // `scrollWidth` includes what sticks out of the holder, so a single example that is too wide
  // raises it above 320.
  expect(holder.scrollWidth).toBeLessThanOrEqual(320);
});

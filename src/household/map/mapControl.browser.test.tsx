/*
 * Runs the map control in a real browser, with the map library at work and only the map service
 * and the phone's position faked. The stubbed fetch notes each question in `asked` and answers
 * from `answers`, which a test may change between two questions. What the user would see is
 * measured in screen pixels from the middle of the map. Several tests redraw with the same or with
 * new records, because that difference decides whether a thing moved by the user stays or goes
 * back.
 */
import { createRef } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { clearDrawing, drag, draw } from '../../gallery/draw.tsx';
import { log } from '../../log/log.ts';
import { RestingPage } from '../../ui/pages/restingPage.tsx';
import { MapControl, type MapControlProps } from './mapControl.tsx';

const hamburg = { lat: 53.55, lng: 10 };
/**
 * At zoom 12 the world is 4096 tiles wide: (13.38 + 180) / 360 × 4096 is 2200.2, hence column 2200
 * in the picture expected below.
 */
const berlin = { lat: 52.53, lng: 13.38 };
const asked = vi.fn<(path: string) => void>();
const answers: Record<string, unknown> = {};

beforeEach(() => {
  vi.spyOn(log, 'warn').mockReturnValue();
  asked.mockReset();
  answers.suggest = [{ description: '<b>Gasse</b> in Gassen' }, { description: 'Gasthof' }];
  answers.geocode = {
    status: 'OK',
    results: [{ formattedAddress: 'Hamburg', components: [], location: hamburg }],
  };
  // Answers are found by the last part of the path: 'suggest' or 'geocode'. A reverse question has
  // no entry and so fails with the status 'ERROR'.
  vi.stubGlobal('fetch', async (address: string) => {
    const { pathname, search } = new URL(address);
    const path = pathname.split('/').at(-1)!;
    // Decoded for easy comparison, as in 'geocode?text=Gasthof'. A configured map key would be
    // part of this text, too.
    asked(path + decodeURIComponent(search));
    return { json: async () => answers[path] };
  });
});
afterEach(clearDrawing);

const map = () => document.querySelector<HTMLElement>('.map_view')!;
/**
 * Polls, because the parts of the map can appear later than the control around it.
 */
const onMap = async (selector: string) => {
  await expect.poll(() => map().querySelector(selector)).not.toBeNull();
  return map().querySelector<HTMLElement>(selector)!;
};
/** From the middle of the map, which is its centre. */
function offset(element: Element): number[] {
  const [a, b] = [element, map()].map((each) => each.getBoundingClientRect());
  const middle = (box: DOMRect) => [box.left + box.width / 2, box.top + box.height / 2];
  const [x, y] = middle(a!);
  const [left, top] = middle(b!);
  // Positive numbers mean right of the middle and below it.
  return [Math.round(x! - left!), Math.round(y! - top!)];
}

test('an address is found by its suggestion, and the owner decides where the map goes', async () => {
  const onPositionChanged = vi.fn();
  const props: MapControlProps = { center: berlin, zoom: 12, address: 'Berlin', onPositionChanged };
  const redraw = draw(<MapControl {...props} />);
  // The picture in which Berlin lies.
  await onMap('img[src*="/12/2200/1343"]');
  const field = page.getByRole('combobox');
  await expect.element(field).toHaveValue('Berlin');
  await field.fill('gas');
  await expect.element(page.getByRole('option').first()).toHaveTextContent('<b>Gasse</b> in Gassen');
  // The text holds 'gas' twice, yet one place is marked; the tags in it are shown as plain text.
  expect(page.getByRole('option').first().element().querySelectorAll('mark')).toHaveLength(1);
  await page.getByRole('option', { name: 'Gasthof' }).click();
  const address = { text: 'Hamburg', postCode: '', country: '' };
  await expect.poll(() => onPositionChanged.mock.calls).toEqual([[{ address, center: hamburg }]]);
  // Picking a suggestion leads straight to the geocoder and asks for no further suggestions.
  expect(asked.mock.calls).toEqual([['suggest?text=gas'], ['geocode?text=Gasthof']]);
  await expect.element(field).toHaveValue('Gasthof');
  await expect.element(page.getByRole('option')).not.toBeInTheDocument();

  // The place was found, so the text no longer counts as typed and the owner's address may replace
  // it.
  redraw(<MapControl {...props} address="Hamburg" />);
  await expect.element(field).toHaveValue('Hamburg');
  answers.geocode = { status: 'ZERO_RESULTS', results: [] };
  await page.getByRole('button', { name: 'Search' }).click();
  await expect.element(page.getByText('Looking for the place …')).not.toBeInTheDocument();
  // Still the one call from the first search: a failed search tells the owner nothing.
  expect(onPositionChanged).toHaveBeenCalledOnce();
  const failure = page.getByText(/place was not found/);
  await expect.element(failure).toBeVisible();
  // Typing takes the message away and makes the text the user's own, so the owner's 'Kiel' below
  // cannot replace it.
  await field.fill('Berlin');
  await expect.element(failure).not.toBeInTheDocument();
  // The owner hears late where the phone is.
  redraw(<MapControl {...props} address="Kiel" center={hamburg} />);
  await expect.element(field).toHaveValue('Berlin');
  // Code 1 is a refusal and gets its own message, unlike the other failures, which say that the
  // place was not found.
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((_found, fail) =>
    fail?.({ code: 1 } as GeolocationPositionError),
  );
  await page.getByRole('button', { name: 'Use my location' }).click();
  await expect.element(page.getByText(/This phone may not tell the app where it is/)).toBeVisible();
});

test('a text that was sought in vain holds nobody back, a new one is looked for first', async () => {
  answers.geocode = { status: 'ZERO_RESULTS', results: [] };
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((_found, fail) =>
    fail?.({ code: 2 } as GeolocationPositionError),
  );
  const control = createRef<MapControl>();
  draw(<MapControl ref={control} center={berlin} zoom={12} />);
  const failure = page.getByText(/place was not found/);
  // A failure of the phone is no search for a text: the first text typed below must still count as
  // new.
  await page.getByRole('button', { name: 'Use my location' }).click();
  await expect.element(failure).toBeVisible();
  for (const text of ['Hambrug', 'Hambruk']) {
    await page.getByRole('combobox').fill(text);
    // True means that a search has begun, so the caller should wait. Typing removed the old
    // message, so the one awaited next belongs to this search.
    expect(control.current!.searchTyped()).toBe(true);
    await expect.element(failure).toBeVisible();
    // The same text has failed by now and is not looked for again; the next round differs by one
    // letter and is.
    expect(control.current!.searchTyped()).toBe(false);
  }
});

test('a marker is moved by finger and by arrow key, and goes back with a new record', async () => {
  const onMarkerClicked = vi.fn();
  // Each call makes a new record with equal contents, which is what sends a moved pin back.
  const marker = () => ({ position: berlin, key: 'home' });
  const common = { center: berlin, zoom: 12, onMarkerClicked };
  const markers = [marker()];
  const redraw = draw(<MapControl {...common} markers={markers} />);
  const pin = await onMap('.map_pin');
  // Not 0 for a pin at the centre: its tip marks the place, so its middle lies higher.
  const [, start] = offset(pin);
  await drag(pin, 60);
  await expect.poll(() => onMarkerClicked).toHaveBeenCalledOnce();
  expect(offset(pin)[0]).toBeGreaterThan(40);
  const [{ position }] = onMarkerClicked.mock.lastCall!;
  expect(position.lng).toBeGreaterThan(berlin.lng);

  // Any redraw of the owner.
  redraw(<MapControl {...common} markers={markers} />);
  expect(offset(pin)[0]).toBeGreaterThan(40);
  // Same place and key, but another record: the pin returns to where it began.
  redraw(<MapControl {...common} markers={[marker()]} />);
  expect(offset(pin)).toEqual([0, start]);

  pin.focus();
  await userEvent.keyboard('{ArrowUp}');
  // One press of an arrow key moves the pin by 16 pixels, and up is negative.
  expect(offset(pin)[1]).toBe(start! - 16);
  // The press includes the release of the key, which reports the move just as the end of a drag
  // does.
  expect(onMarkerClicked).toHaveBeenCalledTimes(2);
});

test('the first circle lies on top, and only an active one can be changed', async () => {
  const onRadiusChanged = vi.fn();
  const radii = [{ range: 500 }, { range: 1000, active: true }, { range: 1500 }];
  draw(<MapControl center={berlin} zoom={13} radii={radii} onRadiusChanged={onRadiusChanged} />);
  // The middle handle is added before the edge, so the handle that follows another one is the
  // edge.
  const handle = await onMap('.map_handle ~ .map_handle');
  const strokes = [...map().querySelectorAll('path[stroke]')].map((path) => path.getAttribute('stroke'));
  expect(strokes).toEqual(['#C0121A', '#508CFF', '#C0121A']);
  const widths = [...map().querySelectorAll('path[stroke]')].map(
    (path) => path.getBoundingClientRect().width,
  );
  // Later paths cover earlier ones. The widest must come first in the document, which leaves the
  // circle of 500 metres on top.
  expect(widths).toEqual(widths.toSorted((a, b) => b - a));
  handle.focus();
  await userEvent.keyboard('{ArrowRight}');
  const [{ position, radius }] = onRadiusChanged.mock.lastCall!;
  expect(position).toEqual(berlin);
  // At zoom 13 and this latitude a pixel is about 11.6 metres, so 16 pixels widen 1000 metres to
  // roughly 1186.
  expect(radius).toBeGreaterThan(1050);
});

test('the map names its owner, and the app hears of a tap on the link', async () => {
  const mapNotice = '© <a href="https://example.com/">Maps</a>';
  // The configuration is shared between tests, so the notice is taken out again, also when this
  // test fails.
  onTestFinished(() => void Object.assign(staticConfig.constants, { mapNotice: '' }));
  Object.assign(staticConfig.constants, { mapNotice });
  draw(<MapControl center={berlin} zoom={12} />);
  await onMap('.leaflet-control-zoom-in');
  // Following the link would take the browser away from the running tests.
  const follow = vi.fn((event: Event) => event.preventDefault());
  document.addEventListener('click', follow, { once: true });
  await page.getByRole('link', { name: 'Maps' }).click();
  expect(follow).toHaveBeenCalledOnce();
});

test('what was moved on the map stays through a pause', async () => {
  const visit = (isAway = false) => (
    <RestingPage path="/" instead={isAway && <p>away</p>}>
      <MapControl center={berlin} zoom={12} markers={markers} />
    </RestingPage>
  );
  // Made once and used by all three drawings: a new record would send the pin back for a reason
  // other than the pause.
  const markers = [{ position: berlin, key: 'home' }];
  const redraw = draw(visit());
  const pin = await onMap('.map_pin');
  await drag(pin, 60);
  await drag(map(), 0, 40);
  // Holds both moves, the pin to the side and the map downwards. Measuring the same element again
  // also shows that the map was not rebuilt.
  const before = offset(pin);
  redraw(visit(true));
  // The map hears of its size with the next picture.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  redraw(visit());
  await expect.poll(() => offset(pin)).toEqual(before);
  expect(map().querySelectorAll('.map_pin')).toHaveLength(1);
});

test('whoever leaves while the map still zooms leaves no error behind', async () => {
  draw(<MapControl center={berlin} zoom={12} />);
  // Starts the animated zoom that must still be running when the drawing is cleared.
  (await onMap('.leaflet-control-zoom-in')).click();
  // The movement begins with the next frame.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  clearDrawing();
  // The library ends it after a quarter of a second; an error then would fail this run.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(map()).toBeNull();
});

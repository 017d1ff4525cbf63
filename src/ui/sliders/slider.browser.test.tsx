/*
 * Draws the slider in a real browser, works it with fingers, keys and redraws, and compares what
 * it shows with what it reports. The data comes in two shapes: plain values that the owner
 * supplies, and the state of a device, which can be pending, forgotten or in error. Touches take
 * effect some time after they are sent, so many checks poll. Where a test expects that nothing
 * happens, it first waits for a sign that the touch has arrived.
 */
import { createRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorStore } from '../../data/homeStores/errorStore.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { clearDrawing, draw, drag, drawPage, interruptDrag, tap } from '../../gallery/draw.tsx';
import { brokenDevice, registerExampleStores } from '../../gallery/exampleStores.ts';
import { sliderRanges } from '../../pluginApi/sliderRanges.ts';
import type { Device } from '../../records/records.ts';
import { Slider, type SliderProps } from './slider.tsx';

let errors: ErrorStore;
beforeEach(() => {
  errors = registerExampleStores();
});
afterEach(clearDrawing);

/**
 * These look the elements up anew at each call, because a redraw can add or remove them. The
 * container is null while the slider draws nothing.
 */
const container = () => document.querySelector<HTMLElement>('.slider_container');
const handles = () => [...document.querySelectorAll<HTMLElement>('[role=slider]')];
const texts = () => [...document.querySelectorAll('output')].map((one) => one.textContent);
const trackWidth = () => document.querySelector('.slider_track')!.getBoundingClientRect().width;

const brightness: SliderProps = {
  propertyName: 'dimLevel',
  displayName: 'Brightness',
  range: { min: [0], max: [100] },
  capabilityType: 'Dimmer',
  capabilityId: 'c1',
};
/**
 * 24 degrees lie on the track, so half of its width is 12 degrees and a quarter is 6. The tests
 * below reckon their drags from that.
 */
const warmth: SliderProps = {
  propertyName: 'dimLevel',
  displayName: 'Temperature',
  range: { min: [6], max: [30] },
  step: 0.5,
  colorType: 'temperature',
};
/**
 * Each value becomes an entry of the same name, and two entries make two handles.
 */
const plain = (...values: unknown[]) => ({
  dataObjectSupplied: true,
  dataObject: values.map((value) => ({ name: 'dimLevel', value })),
});
/**
 * What is in the entry comes last and wins: it can turn pending on and add a target value, while
 * the value of the state stays what the home reports.
 */
const bound = (value: number | null, entry: object = {}, id = 'lamp') => ({
  dataObject: [
    {
      id,
      capabilityId: 'c1',
      capabilityType: 'Dimmer',
      state: [{ pending: false, stateEntity: { dimLevel: { value } }, ...entry }],
    },
  ],
});

test('the start values go out once, a released handle once', async () => {
  const onChange = vi.fn();
  const record = { capabilityId: 'c1', capabilityType: 'Dimmer' };
  // The second drawing differs only in its unit, so the start value must not go out again.
  const redraw = draw(<Slider {...brightness} {...plain(40)} onChange={onChange} />);
  redraw(<Slider {...brightness} {...plain(40)} unit="%" onChange={onChange} />);
  expect(onChange.mock.calls).toEqual([[{ name: 'dimLevel', value: 40, ...record }]]);
  // During the drag the count is still one, as only the release reports. 30 percent of the track
  // on top of 40 makes 70; the tolerance below is for the place where the finger really lands.
  await drag(handles()[0]!, trackWidth() * 0.3, 0, () => expect(onChange).toHaveBeenCalledTimes(1));
  await expect.poll(() => onChange.mock.calls.length).toBe(2);
  const { value, ...others } = onChange.mock.lastCall![0];
  expect(others).toEqual({ name: 'dimLevel', ...record });
  expect(Math.abs(value - 70)).toBeLessThan(3);
});

test('keys move the handle, with name and value for the screen reader', async () => {
  const onChange = vi.fn();
  // The factor lies between what is stored and what is shown: 220 reads as 2.2, and a step of 0.1
  // there is 10 in the stored value, so one key press reports 230.
  draw(<Slider {...brightness} {...bound(220)} step="0.1" factor={100} unit="%" onChange={onChange} />);
  expect(texts()).toEqual(['2.2 %']);
  const [handle] = handles();
  expect([handle!.ariaLabel, handle!.ariaValueText]).toEqual(['Brightness', '2.2 %']);
  handle!.focus();
  await userEvent.keyboard('{ArrowRight}');
  expect(onChange.mock.lastCall![0].value).toBe(230);
  expect([texts()[0], handle!.ariaValueText]).toEqual(['2.3 %', '2.3 %']);
  // A kind that shows no text still says its value.
  clearDrawing();
  draw(<Slider {...brightness} {...plain(40)} sliderType="general" />);
  expect(handles()[0]!.ariaValueText).toBe('40');
});

test('a handle reaches the ends of a range that its owner has learned later, or changed in place', async () => {
  const onChange = vi.fn();
  // The same object is changed in place all the time, so comparing references would never notice a
  // new range. The slider has to compare with a copy of the limits.
  const range: SliderProps['range'] = { min: [0], max: [100] };
  const slider = () => <Slider {...warmth} {...bound(28)} range={range} onChange={onChange} />;
  const redraw = draw(slider());
  for (const [lowest, highest] of [
    [6, 26],
    [6, 30],
    // As somebody has typed them.
    ['6', '24'],
  ]) {
    Object.assign(range, { min: [lowest], max: [highest] });
    redraw(slider());
    // The state still says 28, so the handle stands at 26 under the first range, at 28 once there
    // is room for it, and at 24 under the last. It must not stay where the narrower range had held
    // it. The limits typed as text still have to be reported as numbers.
    expect(handles()[0]!.ariaValueNow).toBe(`${Math.min(28, Number(highest))}.0`);
    handles()[0]!.focus();
    await userEvent.keyboard('{End}');
    expect(onChange.mock.lastCall![0].value).toBe(Number(highest));
    redraw(slider());
  }
});

test('a handle says what is written beside it', async () => {
  const quarters = Array.from({ length: 96 }, (_, quarter) => quarter / 4);
  // A tag for each quarter of an hour: 7.25 becomes "7:15", and 7 becomes "7:0", since nothing
  // fills up the zeros.
  const clock = Object.fromEntries(quarters.map((hour) => [hour, `${Math.floor(hour)}:${(hour % 1) * 60}`]));
  for (const hour of quarters) {
    draw(
      <Slider {...brightness} {...plain(hour)} range={{ min: 0, max: 24 }} step="0.25" valueTags={clock} />,
    );
  }
  expect(handles().map((handle) => handle.ariaValueText)).toEqual(Object.values(texts()));
  clearDrawing();
  // One key press from 120 must give the same words in both places, so the unit is not only
  // written but also said.
  draw(<Slider {...brightness} {...plain(120)} sliderType="time" range={sliderRanges.durationRange} />);
  handles()[0]!.focus();
  await userEvent.keyboard('{ArrowRight}');
  expect([texts()[0], handles()[0]!.ariaValueText]).toEqual(['3 minutes', '3 minutes']);
});

test('a change waits at the value asked for, then is confirmed or rolled back', async () => {
  const shown = () => [
    texts()[0],
    handles()[0]!.ariaValueNow,
    container()!.classList.contains('state_pending'),
  ];
  let redraw = draw(<Slider {...brightness} {...bound(40)} />);
  handles()[0]!.focus();
  await userEvent.keyboard('{PageUp}');
  // How far the key goes is left to the slider; the test takes the value it finds and goes on with
  // that.
  const asked = texts()[0];
  expect(Number(asked)).toBeGreaterThan(40);
  // The state still holds 40 here, and only the target value tells what was asked for.
  const waiting = <Slider {...brightness} {...bound(40, { pending: true, targetValue: Number(asked) })} />;
  redraw(waiting);
  expect(shown()).toEqual([asked, `${asked}.0`, true]);
  // The page is left and opened again.
  clearDrawing();
  // The new slider knows nothing of the key press, so what it shows can only come from the target
  // value.
  redraw = draw(waiting);
  expect(shown()).toEqual([asked, `${asked}.0`, true]);
  // Neither pending nor changed: the wish has failed, and the handle goes back to 40.
  redraw(<Slider {...brightness} {...bound(40)} />);
  expect(shown()).toEqual(['40', '40.0', false]);
});

test('a slider that its owner has locked keeps what was chosen, until the home tells a new value', async () => {
  const slider = (value: number, disabled: boolean, entry?: object) => (
    <Slider {...brightness} {...bound(value, entry)} disabled={disabled} />
  );
  const redraw = draw(slider(10, false));
  handles()[0]!.focus();
  await userEvent.keyboard('{End}');
  // The home still says 10, as before the key press. Locking alone is no news about the value, so
  // 100 stays.
  redraw(slider(10, true));
  expect([texts(), handles()[0]!.ariaValueNow]).toEqual([['100'], '100.0']);
  // A new value has come, but while the change is pending the target of 100 counts. Only the next
  // drawing, without pending, lets the 70 through.
  redraw(slider(70, true, { pending: true, targetValue: 100 }));
  expect(texts()).toEqual(['100']);
  redraw(slider(70, true));
  expect([texts(), handles()[0]!.ariaValueNow]).toEqual([['70'], '70.0']);
});

test('a tap beside the middle of a handle, or a short way of the finger, is one step', async () => {
  const onChange = vi.fn();
  draw(<Slider {...warmth} {...bound(20)} onChange={onChange} />);
  const [handle] = handles();
  // As a screen reader does, which has no finger.
  handle!.click();
  await tap(handle!, 12);
  await expect.poll(texts).toEqual(['20.5']);
  await tap(handle!, -12);
  await expect.poll(texts).toEqual(['20.0']);
  // Eight pixels are more than a finger trembles, so the direction of the way decides, not the
  // side of the handle on which it ends.
  await drag(handle!, 8);
  await expect.poll(texts).toEqual(['20.5']);
  expect(onChange.mock.calls.map(([{ value }]) => value)).toEqual([20.5, 20, 20.5]);
});

test.each<[string, Partial<SliderProps>]>([
  ['a lamp', { sliderType: 'with_bg brightness' }],
  ['an upright slider', { orientation: 'vertical' }],
])('a touch of the handle changes nothing: %s', async (_, kind) => {
  const onChange = vi.fn();
  draw(<Slider {...warmth} {...bound(20)} {...kind} onChange={onChange} />);
  // Counting the clicks shows when the touch has arrived. Without that wait, the check for no
  // change could pass before anything had happened. The same tap, 12 pixels beside the middle, is
  // a step for the slider in the test above.
  let clicks = 0;
  handles()[0]!.addEventListener('click', () => clicks++);
  await tap(handles()[0]!, 12);
  await expect.poll(() => clicks).toBe(1);
  expect([texts(), onChange.mock.calls]).toEqual([['20.0'], []]);
});

test.each([
  ['at once', false],
  ['after the page has rested', true],
])('a tap and a drag set one value each, a finger that scrolls none: %s', async (_, hasRested) => {
  const onChange = vi.fn();
  // The space above and below lets the page scroll, which the last drags need.
  const setAway = drawPage(
    <div style={{ padding: '900px 0' }}>
      <Slider {...warmth} {...bound(12)} onChange={onChange} />
    </div>,
  );
  // Going away and coming back makes the slider set up its package again on the same element.
  // Listeners left over from the first time would make one gesture count twice.
  if (hasRested) for (const isAway of [true, false]) setAway(isAway);
  const track = document.querySelector('.slider_track')!;
  // A tap in the middle of the track is 6 + 12 = 18 degrees. The drag by a quarter then adds 6,
  // and its 20 pixels downwards are too few to make it a scroll.
  await tap(track);
  await expect.poll(texts).toEqual(['18.0']);
  await drag(handles()[0]!, trackWidth() * 0.25, 20);
  await expect.poll(() => Number(texts()[0])).toBeCloseTo(24, 0);
  const values = [18, Number(texts()[0])];
  expect(onChange.mock.calls.map(([{ value }]) => value)).toEqual(values);

  // This one leads up more than aside, so it belongs to the page. The next goes sideways but
  // starts beside the handle, where only a tap counts.
  await drag(handles()[0]!, 60, -200);
  await drag(track, trackWidth() * 0.3);
  await drag(track, 20, -200);
  // The track has moved up, so the page really did scroll and the finger was not simply lost.
  await expect.poll(() => track.getBoundingClientRect().top).toBeLessThan(window.innerHeight / 2 - 100);
  expect(onChange.mock.calls.map(([{ value }]) => value)).toEqual(values);
});

test.each([
  ['the track: it sets its own place', '.noUi-base', [24]],
  ['a handle: it has no side there', '.noUi-handle', []],
])('a tap close by that an iPhone moves onto %s, not that of an older finger', async (_, part, expected) => {
  const onChange = vi.fn();
  draw(<Slider {...warmth} {...bound(12)} onChange={onChange} />);
  const track = document.querySelector('.slider_track')!;
  const target = track.querySelector(part)!;
  // Leaves an older finger behind on the part. If the slider still remembered it, the tap below
  // would be taken for that one and land at its place.
  await drag(target, 60);
  await expect.poll(() => track.querySelector('.noUi-active')).toBeNull();
  // What the drag itself reported does not matter here.
  onChange.mockClear();
  const { left, width, bottom } = track.getBoundingClientRect();
  const place = { bubbles: true, buttons: 1, detail: 1, clientX: left + width * 0.75, clientY: bottom - 1 };
  // The finger comes down on the container, below the track, but the mouse events that follow go
  // to the part itself. Three quarters of the track are 6 + 18 = 24 degrees. On a handle there is
  // no step, because the handle has not seen the finger and cannot tell its side.
  container()!.dispatchEvent(new PointerEvent('pointerdown', { ...place, pointerType: 'touch' }));
  for (const type of ['mousedown', 'mouseup', 'click']) target.dispatchEvent(new MouseEvent(type, place));
  expect(onChange.mock.calls.map(([{ value }]) => value)).toEqual(expected);
});

test('a drag over which the page goes to rest sets nothing, not even with the next tap', async () => {
  const onChange = vi.fn();
  const setAway = drawPage(<Slider {...warmth} {...bound(12)} onChange={onChange} />);
  // The page goes to rest while the finger is still down, so the package never sees a proper end
  // of the drag. A listener that survived would take the next tap for that end and report a value.
  await drag(handles()[0]!, trackWidth() * 0.3, 0, () => setAway(true));
  setAway(false);
  const clicked = vi.fn();
  // The tap goes to the title, which sets nothing. Its click at the container tells that it is
  // over.
  container()!.addEventListener('click', clicked);
  await tap(document.querySelector('.slider_title')!);
  await expect.poll(() => clicked.mock.calls.length).toBe(1);
  expect([texts(), onChange.mock.calls]).toEqual([['12.0'], []]);
});

test('a second finger on the slider leaves the drag of the first one alone', async () => {
  const onChange = vi.fn();
  draw(<Slider {...warmth} {...bound(12)} onChange={onChange} />);
  // It comes down on the handle that is being dragged. If it reset the mark that the handle has
  // slid, the release would pass for a mere touch and nothing would be reported.
  const comeDown = new PointerEvent('pointerdown', { bubbles: true, pointerType: 'touch' });
  await drag(handles()[0]!, trackWidth() * 0.3, 0, () => handles()[0]!.dispatchEvent(comeDown));
  await expect.poll(() => onChange.mock.calls.length).toBe(1);
});

test('a state that arrives while the user drags does not move the handle', async () => {
  const redraw = draw(<Slider {...brightness} {...bound(10)} />);
  let during: (string | null)[] = [];
  await drag(handles()[0]!, trackWidth() * 0.5, 0, () => {
    // The home reports 0 in the middle of the drag. The text must stay near 10 + 50 = 60, where
    // the finger is, and follow the home only after the release.
    redraw(<Slider {...brightness} {...bound(0)} />);
    during = texts();
  });
  expect(Number(during[0])).toBeGreaterThan(50);
  redraw(<Slider {...brightness} {...bound(0)} />);
  await expect.poll(texts).toEqual(['0']);
});

test('a drag that the phone interrupts ends where it was', async () => {
  const onChange = vi.fn();
  const redraw = draw(<Slider {...brightness} {...bound(10)} onChange={onChange} />);
  // The phone takes the touch away instead of ending it. The value reached by then is reported
  // once, as with a release.
  await interruptDrag(handles()[0]!, trackWidth() * 0.3);
  await expect.poll(() => onChange.mock.calls.length).toBe(1);
  // That a new state moves the handle again proves that the drag is over: while one goes on,
  // states are held back.
  redraw(<Slider {...brightness} {...bound(20)} />);
  expect(texts()).toEqual(['20']);
});

test('two handles keep a step apart in what they report, and their labels apart', async () => {
  const onChange = vi.fn();
  const onUpdate = vi.fn();
  const double = { ...brightness, sliderType: 'slider_double', step: 5, onChange, onUpdate };
  draw(<Slider {...double} {...plain(40, 50)} />);
  expect(container()!.className).toContain('double');
  handles()[1]!.focus();
  // The first press takes 50 to 45. The second would put both handles on 40, so it stops one step
  // before the other.
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}');
  expect(onChange.mock.lastCall![0].value).toBe(45);
  // An update carries the values of both handles and the index of the one that moved, while a
  // change names a single value.
  expect(onUpdate.mock.lastCall).toEqual([[40, 45], 1]);
  const gap = () => {
    const [low, high] = [...document.querySelectorAll('output')].map((one) => one.getBoundingClientRect());
    return high!.left - low!.right;
  };
  await expect.poll(gap).toBeGreaterThan(8);
});

test.each([
  [0, 5],
  [95, 100],
])('the labels of a range from %d to %d keep to their track', async (low, high) => {
  draw(<Slider {...brightness} sliderType="slider_double" {...plain(low, high)} />);
  const track = document.querySelector('.slider_track')!.getBoundingClientRect();
  // Near an end the labels cannot both sit above their handles: they are pushed apart, yet the
  // middle of each stays within a pixel of the track. Only the middles are held to that, so a
  // label may stick out by half its width.
  const middles = () =>
    [...document.querySelectorAll('output')].map((one) => {
      const { left, right } = one.getBoundingClientRect();
      return (left + right) / 2;
    });
  await expect.poll(() => middles()[1]! - middles()[0]!).toBeGreaterThan(20);
  expect(middles()[0]).toBeGreaterThan(track.left - 1);
  expect(middles()[1]).toBeLessThan(track.right + 1);
});

test('of two handles close together each is found at its own middle', async () => {
  draw(<Slider {...brightness} sliderType="slider_double" {...plain(40, 46)} />);
  // The handles overlap here, and the finger aims at the middle of the lower one. It has to catch
  // that one and not its neighbour, which stays at 46.
  await drag(handles()[0]!, -60);
  expect(Number(handles()[0]!.ariaValueNow)).toBeLessThan(30);
  expect(handles()[1]!.ariaValueNow).toBe('46.0');
});

test('of two handles that lie on each other the last one touched can be taken away again', async () => {
  draw(<Slider {...brightness} sliderType="slider_double" {...plain(20, 30)} />);
  // The lower handle runs into the upper one and stops there at 30. Both now lie on the same spot,
  // and the next finger gets whichever is on top: the lower one, as it was pressed last. If it got
  // the upper one, neither could go down.
  await drag(handles()[0]!, 80);
  expect(handles().map((handle) => handle.ariaValueNow)).toEqual(['30.0', '30.0']);
  await drag(handles()[0]!, -50);
  await expect.poll(() => Number(handles()[0]!.ariaValueNow)).toBeLessThan(20);
  expect(handles()[1]!.ariaValueNow).toBe('30.0');
});

test.each([
  ['a drag', 0, () => drag(handles()[1]!, 60)],
  ['a drag, where they keep a distance', 0.1, () => drag(handles()[1]!, 60)],
  ['a tap', 0, () => tap(handles()[1]!, 12)],
])('the handle below the last one touched moves at the second try: %s', async (_, margin, move) => {
  draw(<Slider {...brightness} sliderType="slider_double" {...plain(20, 50)} margin={margin} />);
  const values = () => handles().map((handle) => Number(handle.ariaValueNow));
  // The lower handle is pushed from 20 up to the other and lies on top from now on.
  await drag(handles()[0]!, trackWidth() / 2);
  // This aims at the upper handle but catches the lower one, which cannot go further. Nothing
  // moves, but that failure brings the upper handle to the top, so that the second try succeeds.
  await move();
  expect(values()).toEqual([50 - margin, 50]);
  await move();
  await expect.poll(() => values()[1]).toBeGreaterThan(55);
  expect(values()[0]).toBe(50 - margin);
});

test('an owner that redraws at every update does not turn in circles', () => {
  let updates = 0;
  // The redraws wait in a list, because an update can come during the first drawing, when redraw
  // does not exist yet.
  const draws: (() => void)[] = [];
  const onUpdate = () => {
    updates++;
    // With steps of 10 the handle cannot stand at 33.3 and settles at 30. A slider that compared
    // only these two would set its handle at each redraw, and each setting is an update again. The
    // limit of 50 ends the test even then.
    if (updates < 50)
      draws.push(() => redraw(<Slider {...brightness} {...plain(33.3)} step={10} onUpdate={onUpdate} />));
  };
  const redraw = draw(<Slider {...brightness} {...plain(20)} step={10} onUpdate={onUpdate} />);
  while (draws.length) draws.pop()!();
  expect(updates).toBeLessThan(5);
});

test('a device in error shows no value; plain values that are disabled are marked too', async () => {
  const { unknownValueSign } = staticConfig.generalStatic;
  const redraw = draw(<Slider {...brightness} {...bound(40, {}, brokenDevice)} unit="%" />);
  expect([container()!.classList.contains('error'), texts()]).toEqual([true, [unknownValueSign]]);
  // The error goes away in the store alone, without a redraw by the owner, so the slider must
  // listen to the store itself.
  errors.setState({ data: { [brokenDevice]: false } });
  await expect.poll(texts).toEqual(['40 %']);
  expect(handles()[0]!.ariaValueText).toBe('40 %');
  // Plain values belong to no device that could fail, yet a disabled slider wears the same mark.
  // Both the class and the attribute have to go once it is enabled.
  redraw(<Slider {...brightness} {...plain(40)} disabled />);
  expect([...container()!.classList]).toEqual(['slider_container', 'error']);
  expect(document.querySelector('.slider_track[disabled]')).not.toBeNull();
  redraw(<Slider {...brightness} {...plain(40)} disabled={false} />);
  expect([...container()!.classList]).toEqual(['slider_container']);
  expect(document.querySelector('.slider_track[disabled]')).toBeNull();
});

test('without states nothing is drawn, and with them the slider comes back whole', () => {
  const redraw = draw(<Slider {...brightness} dataObject={[]} />);
  expect(container()).toBeNull();
  redraw(<Slider {...brightness} {...bound(40)} />);
  // Drawing nothing removes the track together with what the package had built on it. A single
  // handle at 60 afterwards shows that it was set up anew, and just once.
  redraw(<Slider {...brightness} dataObject={[]} />);
  redraw(<Slider {...brightness} {...bound(60)} />);
  expect(handles().map((handle) => handle.ariaValueNow)).toEqual(['60.0']);
});

test.each([
  ['two of three', 'a, /device/b,c', { a: true, b: true, c: false }, false],
  ['all', 'a, /device/b', { a: true, b: true }, true],
  ['no device at all', undefined, {}, true],
])('a room climate control is in error with: %s', async (_, underlyingDeviceIds, data, hasError) => {
  // Splits at the last dot only: "a.b.c" gives "a.b" and "c". There is never a third part, so the
  // version is always the default.
  const [product, type, version = '1.0'] = staticConfig.generalStatic.deviceUIds.VRCC.split(/\.(?=[^.]+$)/);
  const vrcc = { id: 'vrcc', product, type, version, config: { underlyingDeviceIds } } as Device;
  vi.spyOn(entityCache.devices, 'get').mockReturnValue(vrcc);
  // The control counts as broken only when all devices below it are. The list is text with commas,
  // and the blank and the "/device/" before an id must not hide it from the lookup: b is found
  // under its bare id. An empty list counts as broken, too.
  errors.setState({ data });
  draw(<Slider {...brightness} {...bound(21, {}, 'vrcc')} />);
  expect(container()!.classList.contains('error')).toBe(hasError);
});

test('a forced redraw only sets the handles back', async () => {
  const slider = createRef<Slider>();
  draw(<Slider ref={slider} {...brightness} {...bound(40)} />);
  // Moves the handle behind the back of the component, whose own value stays 40. The slider may
  // skip a value that it has set before, but not when the handle has left its place since.
  (document.querySelector('.slider_track') as any).noUiSlider.set(90);
  slider.current!.forceUpdate();
  expect(handles()[0]!.ariaValueNow).toBe('40.0');
});

test('two values need no word for it in the type', () => {
  draw(<Slider {...brightness} {...plain(20, 60)} />);
  expect(handles().map((handle) => handle.ariaValueNow)).toEqual(['20.0', '60.0']);
});

test('the fill of a lamp follows what the home reports', () => {
  const lamp = { ...brightness, sliderType: 'with_bg with_effect brightness' };
  const redraw = draw(<Slider {...lamp} {...bound(40)} />);
  redraw(<Slider {...lamp} {...bound(70)} />);
  // The range runs from 0 to 100, so 70 is also the width in percent. The fill has to follow a new
  // state and not only the first one.
  expect(document.querySelector<HTMLElement>('.slider_effect')!.style.width).toBe('70%');
});

test('a broken device that lost its state offers nothing to move', async () => {
  const redraw = draw(<Slider {...brightness} {...bound(40, {}, brokenDevice)} />);
  expect(handles()).toHaveLength(1);
  // The device is still in the list, only its states are gone. So the slider stays and shows the
  // sign for an unknown value, unlike with an empty list, where it draws nothing at all.
  redraw(<Slider {...brightness} dataObject={[{ id: brokenDevice, state: [] }]} />);
  expect([texts(), handles()]).toEqual([[staticConfig.generalStatic.unknownValueSign], []]);
  redraw(<Slider {...brightness} {...bound(60, {}, brokenDevice)} />);
  expect(handles().map((handle) => handle.ariaValueNow)).toEqual(['60.0']);
});

test('a target temperature that the home has forgotten shows no value, and can be set', async () => {
  const { unknownValueSign } = staticConfig.generalStatic;
  const onChange = vi.fn();
  const slider = (value: number | null, entry?: object) => (
    <Slider {...warmth} {...bound(value, entry)} onChange={onChange} />
  );
  const shown = () => [texts()[0], handles()[0]!.ariaValueText, container()!.classList.contains('error')];
  const redraw = draw(slider(null));
  const forgotten = [unknownValueSign, unknownValueSign, true];
  expect(shown()).toEqual(forgotten);
  // A tap on the middle of the handle is no choice, so the waiting place of the handle must not be
  // reported as if it were one.
  await tap(handles()[0]!);
  expect([shown(), onChange.mock.calls]).toEqual([forgotten, []]);

  handles()[0]!.focus();
  await userEvent.keyboard('{ArrowRight}');
  // The handle waits at 21, and one step of 0.5 leads from there to 21.5.
  expect(onChange.mock.lastCall![0].value).toBe(21.5);
  redraw(slider(null, { pending: true, targetValue: 21.5 }));
  expect(shown()).toEqual(['21.5', '21.5', false]);
  // It was refused; then somebody else sets another one, and the next power cut comes.
  redraw(slider(null));
  expect(shown()).toEqual(forgotten);
  redraw(slider(25));
  expect(shown()).toEqual(['25.0', '25.0', false]);
  // The slider has shown 25 and has been asked for 21.5 before. Neither may come back now, as the
  // home knows no value any more.
  redraw(slider(null));
  expect(shown()).toEqual(forgotten);
});

test.each([
  [0, 100, 21],
  [22, 28, 22],
  [5, 18, 18],
])('between %i and %i °C the handle of a forgotten temperature waits at %i', (min, max, expected) => {
  draw(<Slider {...warmth} {...bound(null)} range={{ min: [min], max: [max] }} />);
  // It waits at 21 where the range allows that, else at the nearer end: 22 when the range starts
  // there, 18 when it ends there.
  expect(Number(handles()[0]!.ariaValueNow)).toBe(expected);
});

test.each<[string, Partial<SliderProps>]>([
  ['a lamp without a colour', { ...bound(null), colorType: 'brightness' }],
  ['a property without a colour type', { ...bound(null), colorType: undefined }],
  ['a plain value', plain(null)],
])('without a value nothing can be moved: %s', (_, kind) => {
  // Only a device state with the colour type "temperature" keeps a handle without a value. The
  // last row has that type as well, but its value is a plain one.
  draw(<Slider {...warmth} {...kind} />);
  expect(handles()).toEqual([]);
});

test('colour sliders mark their handle and track for the styles', async () => {
  const climate = {
    ...brightness,
    range: { min: [6], max: [30] } as SliderProps['range'],
    sliderType: 'with_bg',
  };
  draw(<Slider {...climate} colorType="temperature" {...bound(18)} />);
  const [handle] = handles();
  expect([...container()!.classList]).toEqual(['slider_container', 'with_bg', 'temperature']);
  // 18 is 12 of the 24 degrees above the lowest, which makes 50 percent. At the end of the range
  // it is 100, and the old class has to go, or the handle would wear two colours.
  expect(handle!.classList).toContain('temperature_step_50');
  handle!.focus();
  await userEvent.keyboard('{End}');
  expect(handle!.className).toMatch(/temperature_step_100/);
  expect(handle!.className).not.toMatch(/temperature_step_50/);
  expect(document.querySelector('.slider_track.changed')).not.toBeNull();
});

test('saturation wears the colour of the hue on the same part of the lamp', () => {
  // The hue has a reported value of 0 and a target that differs from part to part. The format
  // below makes red of 1 and green of the rest, so red can come only from the target of the top
  // light: neither the 0 nor the 2 of the bottom light gives it.
  const hue = (part: string, targetValue: number) => ({
    capabilityType: `${part}Light`,
    state: [
      { targetValue, stateEntity: { hue: { value: 0 } } },
      { stateEntity: { saturation: { value: 255 } } },
    ],
  });
  const saturation: SliderProps = {
    propertyName: 'saturation',
    capabilityType: 'TopLight',
    sliderType: 'with_bg saturation',
    range: { min: [0], max: [255] },
    formatValue: (value) => ({ name: String(value), code: value === 1 ? 'ff0000' : '00ff00' }),
  };
  draw(<Slider {...saturation} dataObject={[hue('Top', 1), hue('Bottom', 2)]} />);
  expect(texts()).toEqual(['100']);
  expect(handles()[0]!.style.getPropertyValue('--colour')).toBe('#ff0000');
  const background = document.querySelector('.slider_background')!;
  expect(getComputedStyle(background).backgroundImage).toContain('rgb(255, 0, 0)');
  // A rule is stored from the same record: the hue chosen there must stay.
  clearDrawing();
  const record = { ...hue('Top', 1), name: 'saturation', value: 200 };
  draw(<Slider {...saturation} dataObjectSupplied dataObject={[record]} />);
  expect(handles()[0]!.style.getPropertyValue('--colour')).toBe('#ff0000');
  // The 200 belongs to the saturation. If the slider wrote it into the first state of the record,
  // it would replace the hue.
  expect(record.state[0]!.targetValue).toBe(1);
});

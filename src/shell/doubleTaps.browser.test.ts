/*
 * Feeds made-up pointer and click events to the listeners that doubleTaps.ts puts on the window,
 * and checks which buttons still get their click. Each event carries a time set by hand, so no
 * test has to wait. The listeners remember the last tap from one test to the next, so the times
 * have to keep rising down the file: a test that began within 300 ms of the one before could lose
 * its first tap.
 */
import { beforeEach, expect, test } from 'vitest';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import './doubleTaps.ts';

let pressed: string[];
beforeEach(() => {
  pressed = [];
  document.body.innerHTML = '';
});

/**
 * Replacing the content also disconnects the former button, which is how the listener knows that
 * the page of the last tap is gone.
 */
function show(name: string, place: Element = document.body): void {
  place.innerHTML = `<button>${name}</button>`;
  place.querySelector('button')!.addEventListener('click', () => pressed.push(name));
}

function dispatch(event: Event, time: number, place: Element): void {
  // An event's own time stamp is read-only and tells the real time, so a property on the event
  // itself hides it.
  Object.defineProperty(event, 'timeStamp', { value: time });
  place.dispatchEvent(event);
}

/**
 * A tap without this before it counts as one by a screen reader, and is then timed by its click
 * alone.
 */
const comeDown = (time: number, place: Element = document.body): void =>
  dispatch(new PointerEvent('pointerdown', { bubbles: true }), time, place);

/**
 * With a detail of 0 the listener would take the click for one by the keyboard and let it pass.
 */
const tap = (time: number, place: Element = document.body, clientY = 0): void =>
  dispatch(
    new MouseEvent('click', { detail: 1, bubbles: true, clientY }),
    time,
    place.querySelector('button')!,
  );

test('the second tap of a double one does nothing on the next page', () => {
  show('Continue');
  tap(1000);
  // On the same page somebody may be in a hurry.
  tap(1100);
  NavigationHistoryCache.goTo('/next');
  show('Save');
  tap(1250);
  // The ignored tap at 1250 has moved the time on, so this one is 150 ms late, not 300, and is
  // ignored too. The one at 1800 comes after 400 ms and counts.
  tap(1400);
  expect(pressed).toEqual(['Continue', 'Continue']);
  tap(1800);
  expect(pressed).toEqual(['Continue', 'Continue', 'Save']);
});

test('nor in a dialog that came or went with the first one; within a dialog it counts', () => {
  show('Remove');
  tap(5000);
  const dialog = document.body.appendChild(document.createElement('dialog'));
  show('1', dialog);
  tap(5200, dialog);
  expect(pressed).toEqual(['Remove']);
  for (const time of [6000, 6100]) tap(time, dialog);
  dialog.remove();
  tap(6200);
  expect(pressed).toEqual(['Remove', '1', '1']);
  tap(7000);
  expect(pressed).toEqual(['Remove', '1', '1', 'Remove']);
});

test('a dialog that comes below a finger gets no answer from it, however long it rests; a screen reader clicks without one', () => {
  show('Security');
  tap(7400);
  const dialog = document.body.appendChild(document.createElement('dialog'));
  show('OK', dialog);
  // The finger comes down 350 ms after the last tap, too late for a double one. The click is
  // ignored because the finger met no dialog when it came down.
  comeDown(7750);
  tap(8100, dialog);
  expect(pressed).toEqual(['Security']);
  for (const time of [8500, 8600]) tap(time, dialog);
  expect(pressed).toEqual(['Security', 'OK', 'OK']);
});

test('nor on what a panel shows as it opens; its header counts each tap', () => {
  document.body.innerHTML = '<div><div class="panel_heading"></div><div></div></div>';
  const [heading, body] = document.body.firstElementChild!.children;
  show('Shutters', heading);
  show('Down', body);
  tap(9000, heading);
  tap(9100, heading);
  // What counts is when the finger came down: 9350 is 250 ms after the last tap, though the click
  // follows after 350.
  comeDown(9350, body);
  tap(9450, body);
  expect(pressed).toEqual(['Shutters', 'Shutters']);
  tap(9800, body);
  tap(9900, body);
  expect(pressed).toEqual(['Shutters', 'Shutters', 'Down', 'Down']);
});

test('nor on another header that has come below the finger; one elsewhere counts', () => {
  document.body.innerHTML = '<div><div class="panel_heading"></div></div>'.repeat(2);
  const [household, energy] = document.querySelectorAll('.panel_heading');
  show('Household', household);
  show('Energy', energy);
  tap(20_000, household, 300);
  // 10 pixels away is the same spot, below the limit of 40. The 80 pixels further down are not.
  tap(20_200, energy, 310);
  expect(pressed).toEqual(['Household']);
  tap(21_000, household, 300);
  tap(21_200, energy, 380);
  expect(pressed).toEqual(['Household', 'Household', 'Energy']);
});

test('a finger that comes down while all moves means the header that it met, and no row that stands still when it lifts', () => {
  const panel = '<div class="panel_heading"></div>'.repeat(2) + '<div class="panel_body"></div>';
  document.body.innerHTML = `<div class="home_screen moving">${panel}</div>`;
  const screen = document.body.firstElementChild!;
  const [energy, states] = screen.children;
  const body = screen.lastElementChild!;
  show('Energy', energy);
  show('States', states);
  show('Unlock', body);
  comeDown(28_900, energy);
  tap(29_000, states);
  expect(pressed).toEqual([]);
  comeDown(29_300, energy);
  tap(29_400, energy);
  expect(pressed.splice(0)).toEqual(['Energy']);
  comeDown(29_900, body);
  // The movement ends before the finger lifts, but what it met was noted as it came down.
  screen.classList.remove('moving');
  tap(30_000, body);
  expect(pressed).toEqual([]);
  // A plug-in's own mark, for a shutter on its way.
  body.classList.add('moving');
  comeDown(30_300, body);
  tap(30_400, body);
  expect(pressed).toEqual(['Unlock']);
});

test('whoever goes on tapping at a dialog gets through once it answers, unless its first tap was the one that opened it', () => {
  show('Remove');
  const dialog = document.createElement('dialog');
  show('OK', dialog);
  const goOnTapping = (start: number) => {
    // It doesn't answer yet.
    for (const time of [start, start + 200]) {
      comeDown(time - 50, document.documentElement);
      dispatch(new MouseEvent('click', { detail: 1, bubbles: true }), time, document.documentElement);
    }
    for (const time of [start + 400, start + 600]) {
      comeDown(time - 50, dialog);
      tap(time, dialog);
    }
  };
  tap(40_000);
  document.body.append(dialog);
  // Each tap prolongs the double one begun at 40000, so even the one at 40800 is ignored. From
  // 42000 on, no earlier tap is near enough, and the dialog gets both of its taps.
  goOnTapping(40_200);
  expect(pressed.splice(0)).toEqual(['Remove']);
  goOnTapping(42_000);
  expect(pressed).toEqual(['OK', 'OK']);
});

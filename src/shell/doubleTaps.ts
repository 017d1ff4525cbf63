import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** In milliseconds. Two taps within this time were meant as one. */
const doubleTapTime = 300;
/** In pixels. The second one meets nearly the same spot. */
const doubleTapDistance = 40;

const history = NavigationHistoryCache.getHistoryObj();
/** One that has pressed nothing has no more than its time and spot. */
let lastTap: {
  time: number;
  x: number;
  y: number;
  place?: object;
  target?: Element;
  dialog?: Element | null;
} = { time: -Infinity, x: 0, y: 0 };
/** When the finger came down for the present tap. */
let cameDown = -Infinity;
/** What it came down on, if that was moving. */
let met: Element | undefined;
/** The dialog that it came down in. */
let metDialog: Element | null = null;

window.addEventListener(
  'pointerdown',
  (event) => {
    const target = event.target as Element;
    cameDown = event.timeStamp;
    met = target.closest('.home_screen.moving') ? target : undefined;
    metDialog = target.closest('dialog');
  },
  { capture: true },
);

// The second tap of a double one would press what the next page has in the same spot, such as "Save", what lay under a
// dialog that has just closed, or what comes below the finger as a panel opens or closes, such as a shutter.
window.addEventListener(
  'click',
  (event) => {
    // A click by the keyboard or by a script.
    if (event.detail === 0) return;
    const { timeStamp: time, clientX: x, clientY: y } = event;
    const target = event.target as Element;
    const dialog = target.closest('dialog');
    const isPageGone = history.location !== lastTap.place && lastTap.target?.isConnected === false;
    const isOtherDialog = lastTap.dialog !== undefined && dialog !== lastTap.dialog;
    const heading = lastTap.target?.closest('.panel_heading');
    const isSameSpot = Math.hypot(x - lastTap.x, y - lastTap.y) < doubleTapDistance;
    const hasPanelMoved =
      heading && !heading.contains(target) && (isSameSpot || heading.parentElement!.contains(target));
    // The finger may rest there for a while. A screen reader clicks without one.
    const isByFinger = cameDown > lastTap.time;
    const isQuick = (isByFinger ? cameDown : time) - lastTap.time < doubleTapTime;
    const isSecond = isQuick && (isPageGone || isOtherDialog || hasPanelMoved);
    // Another header or, at the end of the movement, a row has come below the finger before it lifted.
    const isOther = met && target.closest('.panel_heading, .panel_body') !== met.closest('.panel_heading');
    // A dialog has come below the finger, or has begun to answer taps, before it lifted.
    const isFresh = isByFinger && dialog !== metDialog;
    const isIgnored = isSecond || isOther || isFresh;
    if (isIgnored) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
    // While a dialog doesn't answer yet, a tap meets the document. It may prolong a double one, but begins none: whoever
    // goes on tapping at an alarm has to get through.
    if (!isIgnored && target !== document.documentElement) {
      lastTap = { time, x, y, place: history.location, target, dialog };
    } else lastTap = isQuick ? { ...lastTap, time } : { time, x, y };
  },
  { capture: true },
);

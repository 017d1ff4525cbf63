import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** In milliseconds. Two taps within this time were meant as one. */
const doubleTapTime = 300;
/** In pixels. The second one meets nearly the same spot. */
const doubleTapDistance = 40;

const history = NavigationHistoryCache.getHistoryObj();
let lastTap: {
  time: number;
  x: number;
  y: number;
  place?: object;
  target?: Element;
  dialog?: Element | null;
} = { time: -Infinity, x: 0, y: 0 };
/** What the finger came down on for the present tap, if it was moving. */
let met: Element | undefined;

window.addEventListener(
  'pointerdown',
  (event) => {
    const target = event.target as Element;
    met = target.closest('.home_screen.moving') ? target : undefined;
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
    const isOtherDialog = dialog !== lastTap.dialog;
    const heading = lastTap.target?.closest('.panel_heading');
    const isSameSpot = Math.hypot(x - lastTap.x, y - lastTap.y) < doubleTapDistance;
    const hasPanelMoved =
      heading && !heading.contains(target) && (isSameSpot || heading.parentElement!.contains(target));
    const isSecond = (isPageGone || isOtherDialog || hasPanelMoved) && time - lastTap.time < doubleTapTime;
    // Another header or, at the end of the movement, a row has come below the finger before it lifted.
    const isOther = met && target.closest('.panel_heading, .panel_body') !== met.closest('.panel_heading');
    if (isSecond || isOther) {
      lastTap.time = time;
      event.preventDefault();
      event.stopImmediatePropagation();
    } else lastTap = { time, x, y, place: history.location, target, dialog };
  },
  { capture: true },
);

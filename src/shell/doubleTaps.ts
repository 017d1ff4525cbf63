import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** In milliseconds. Two taps within this time were meant as one. */
const doubleTapTime = 300;

const history = NavigationHistoryCache.getHistoryObj();
let lastTap: { time: number; place?: object; target?: Element; dialog?: Element | null } = {
  time: -Infinity,
};

// The second tap of a double one would press what the next page has in the same spot, such as "Save", or what lay under a
// dialog that has just closed.
window.addEventListener(
  'click',
  (event) => {
    // A click by the keyboard or by a script.
    if (event.detail === 0) return;
    const { timeStamp: time } = event;
    const target = event.target as Element;
    const dialog = target.closest('dialog');
    const isPageGone = history.location !== lastTap.place && lastTap.target?.isConnected === false;
    const isOtherDialog = dialog !== lastTap.dialog;
    if ((isPageGone || isOtherDialog) && time - lastTap.time < doubleTapTime) {
      lastTap.time = time;
      event.preventDefault();
      event.stopImmediatePropagation();
    } else lastTap = { time, place: history.location, target, dialog };
  },
  { capture: true },
);

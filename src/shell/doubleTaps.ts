import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** In milliseconds. Two taps within this time were meant as one. */
const doubleTapTime = 300;

const history = NavigationHistoryCache.getHistoryObj();
let lastTap: { time: number; place?: object; target?: Element; dialog?: Element | null } = {
  time: -Infinity,
};

// The second tap of a double one would press what the next page has in the same spot, such as "Save", what lay under a
// dialog that has just closed, or what a panel brings below the finger as it opens, such as a shutter.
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
    const heading = lastTap.target?.closest('.panel_heading');
    const isInNewPanel = heading?.parentElement!.contains(target) && !heading.contains(target);
    if ((isPageGone || isOtherDialog || isInNewPanel) && time - lastTap.time < doubleTapTime) {
      lastTap.time = time;
      event.preventDefault();
      event.stopImmediatePropagation();
    } else lastTap = { time, place: history.location, target, dialog };
  },
  { capture: true },
);

import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** In milliseconds. Nobody means two taps that come as fast as that. */
const doubleTapTime = 300;

const history = NavigationHistoryCache.getHistoryObj();
let lastTap: { time: number; place?: object; target?: Element; dialog?: Element | null } = {
  time: -Infinity,
};

// The second tap of a double one would press what the next page has in the same spot, such as "Save", or what lies under
// a dialog that has just closed.
window.addEventListener(
  'click',
  (event) => {
    // Keys and scripts click, too.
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

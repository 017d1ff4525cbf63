import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** In milliseconds. Nobody means two taps that come as fast as that. */
const doubleTapTime = 300;

const history = NavigationHistoryCache.getHistoryObj();
let lastTap: { time: number; place?: object; target?: Node } = { time: -Infinity };

// The second tap of a double one would press what the next page has in the same spot, such as "Save".
window.addEventListener(
  'click',
  (event) => {
    // Keys and scripts click, too.
    if (event.detail === 0) return;
    const { timeStamp: time, target } = event;
    const isPageGone = history.location !== lastTap.place && lastTap.target?.isConnected === false;
    if (isPageGone && time - lastTap.time < doubleTapTime) {
      lastTap.time = time;
      event.preventDefault();
      event.stopImmediatePropagation();
    } else lastTap = { time, place: history.location, target: target as Node };
  },
  { capture: true },
);

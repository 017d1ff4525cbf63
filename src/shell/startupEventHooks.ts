import { actions, systemActions } from '../data/stores/actionSets.ts';
import { log } from '../log/log.ts';
import { isAppInForeground } from '../signIn/environmentChecks.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { replaceLinks } from '../text/linkPlaceholders.ts';

/** In milliseconds. Shorter losses of the network are ignored. */
const offlineDelay = 500;

const nearest = <E extends Element>(event: Event, selector: string): E | null =>
  event.target instanceof Element ? event.target.closest<E>(selector) : null;

function openOutside(event: Event, address: string): void {
  event.preventDefault();
  platformAdapter.open(address);
}

// Localised texts hold their links in such elements. The tap may land on an element inside.
document.addEventListener('click', (event) => {
  const link = nearest<HTMLSpanElement>(event, 'span[data-link]')?.dataset.link;
  if (link) openOutside(event, replaceLinks(link));
});

/** Where a link leads. Those in SVG drawings lack the properties of an anchor, so one is made. */
function targetOf(link: Element): HTMLAnchorElement {
  const href = link.getAttribute('href') ?? link.getAttribute('xlink:href') ?? '';
  return Object.assign(document.createElement('a'), { href });
}

const withoutHash = (address: string) => address.split('#', 1)[0];

// Messages and plug-ins may hold ordinary links, too. Followed, they would replace the app in its web view.
document.addEventListener('click', (event) => {
  const link = nearest(event, 'a, area');
  if (!link || event.defaultPrevented) return;
  const { href, protocol } = targetOf(link);
  const leavesApp = /^https?:$/.test(protocol) && withoutHash(href) !== withoutHash(location.href);
  if (leavesApp) openOutside(event, href);
});

window.addEventListener('orientationchange', () => actions.orientationChanged());
window.addEventListener('resize', () => actions.sizeChanged());

let online = true;
let offlineTimer: ReturnType<typeof setTimeout> | undefined;

window.addEventListener('offline', () => {
  if (!isAppInForeground()) {
    log.info('App in background, we can ignore the offline event');
    return;
  }
  clearTimeout(offlineTimer);
  offlineTimer = setTimeout(() => {
    log.info('App seems to be offline');
    online = false;
    systemActions.appDisconnected();
  }, offlineDelay);
});

window.addEventListener('online', () => {
  clearTimeout(offlineTimer);
  if (online) {
    log.info('App already online, we can ignore the online event');
    return;
  }
  log.info('App back online');
  online = true;
  systemActions.appConnected();
});

platformAdapter.setup();

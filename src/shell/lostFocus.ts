import { focusPageTitle } from '../ui/pages/pageTitle.tsx';

/** Milliseconds in which a new page, a dialog or a component of its own accord may take the focus. */
const grace = 100;

let last: (Element & HTMLOrSVGElement) | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

const isLost = (): boolean => document.activeElement === document.body;
const canHaveFocus = (element: Element): boolean => element.isConnected && !element.matches(':disabled');

function findFocus(): void {
  timer = undefined;
  if (!last || !isLost()) return;
  // A switch makes room for a ring while its change is under way, and comes back under the same id.
  const heir = last.isConnected ? last : document.getElementById(last.id);
  if (heir) heir.focus({ preventScroll: true });
  else focusPageTitle();
}

// An element that goes or is switched off takes the focus with it: keys and screen readers would begin anew at the top.
document.addEventListener('focusin', ({ target }) => {
  last = target as HTMLElement;
});
document.addEventListener('focusout', ({ target }) => {
  // Somebody has tapped beside it. In the microtask the element is gone, if it goes.
  queueMicrotask(() => {
    if (target === last && isLost() && canHaveFocus(last as Element)) last = undefined;
  });
});
new MutationObserver(() => {
  if (last && isLost()) timer ??= setTimeout(findFocus, grace);
}).observe(document, { childList: true, subtree: true, attributeFilter: ['disabled'] });

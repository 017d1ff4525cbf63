/** What scrolls the element: the area of the page inside the app's frame, else the document. */
export function scrollAreaOf(element: Element): Element {
  for (let area = element.parentElement; area && area !== document.body; area = area.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(area).overflowY)) return area;
  }
  return document.scrollingElement!;
}

/**
 * Tells each position while the page is in view. By the time a page goes, the frame stands at its top again. Returns
 * the function that ends it.
 */
export function followScrolling(area: Element, note: (position: number) => void): () => void {
  const follow = () => note(area.scrollTop);
  // The document's own scrolling is announced at the document, and the capture phase sees both.
  document.addEventListener('scroll', follow, true);
  return () => document.removeEventListener('scroll', follow, true);
}

const RETURN_TIME = 5000;
const ofTheUser = ['pointerdown', 'wheel', 'keydown'];

/**
 * Scrolls the area back to a former position. While its content still comes it goes as far as it can, and on with each
 * part. It ends when the user scrolls. Returns the function that ends it before.
 */
export function returnTo(area: Element, position: number, onEnd: () => void): () => void {
  const breakOff = () => {
    clearTimeout(timer);
    observer.disconnect();
    for (const type of ofTheUser) area.removeEventListener(type, end);
  };
  const end = () => {
    breakOff();
    onEnd();
  };
  const move = () => {
    area.scrollTo({ top: position, behavior: 'instant' });
    // Parts of a pixel get lost.
    if (area.scrollTop > position - 1) end();
  };
  const observer = new MutationObserver(move);
  const timer = setTimeout(end, RETURN_TIME);
  for (const type of ofTheUser) area.addEventListener(type, end, { passive: true });
  observer.observe(area, { childList: true, subtree: true });
  move();
  return breakOff;
}

/** For movements made by script, which don't follow the phone's wish for less motion by themselves. */
export const wantsLessMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

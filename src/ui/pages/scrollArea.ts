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

/** For movements made by script, which don't follow the phone's wish for less motion by themselves. */
export const wantsLessMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

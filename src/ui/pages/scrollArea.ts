/** What scrolls the element: the area of the page inside the app's frame, else the document. */
export function scrollAreaOf(element: Element): Element {
  for (let area = element.parentElement; area && area !== document.body; area = area.parentElement) {
    if (/auto|scroll/.test(getComputedStyle(area).overflowY)) return area;
  }
  return document.scrollingElement!;
}

/** For movements made by script, which don't follow the phone's wish for less motion by themselves. */
export const wantsLessMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

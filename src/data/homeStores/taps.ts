// From which tap an order of a plug-in comes: the browser tells only while it deals with one.

/** The tap or key that the app deals with right now. What is ordered later, after an answer, nobody can tell. */
export function getInput(): Event | undefined {
  const { event } = globalThis;
  return event && event instanceof UIEvent ? event : undefined;
}

/** Taps and keys that have ordered something at once. */
const ordering = new WeakSet<Event>();

export function noteOrdering(): void {
  const input = getInput();
  if (input) ordering.add(input);
}

export const hasOrdered = (input?: Event): boolean => input !== undefined && ordering.has(input);

let isClearingUp = false;

/** To be called as a part of a plug-in goes, before it ends what it has begun. A link does that while its tap is dealt with. */
export function noteCleanUp(): void {
  isClearingUp = true;
  queueMicrotask(() => (isClearingUp = false));
}

/** Whether somebody surely wants what a plug-in posts right now. */
export const isTapped = (): boolean => getInput() !== undefined && !isClearingUp;

/** Milliseconds. Nobody taps again so soon. */
const longestTap = 100;

let lastTap: { at: number; input?: Event } = { at: 0 };

export function getCurrentTap(): object {
  const input = getInput();
  // A phone that has hung hands over in one go what was tapped meanwhile: "Up" and "Stop".
  const isNext = input && input !== lastTap.input;
  // The phone's clock may have been put back.
  if (isNext || Math.abs(Date.now() - lastTap.at) >= longestTap) lastTap = { at: Date.now(), input };
  return lastTap;
}

import { staticConfig } from '../../config/staticConfig.ts';
import { getInput, hasOrdered } from '../../data/homeStores/taps.ts';

/** The fields that somebody has changed, each with the last tap or key that did so. */
let entries: { field: Element; input?: Event }[] = [];

/** To be called before the owner of the field hears of it: it may order something at once. */
export function noteEntry(field: Element): void {
  const others = entries.filter((entry) => entry.field !== field && entry.field.isConnected);
  entries = [...others, { field, input: getInput() }];
}

let actedAt = -Infinity;

/**
 * To be called when a plug-in sends an action of its own for a tap. What came of it only the plug-in can tell: whoever doesn't
 * read that the cat was fed feeds it twice.
 */
export const noteAction = (): void => void (actedAt = Date.now());

/**
 * Whether something on the page would be lost if it began anew: what the owner of a field keeps to itself, such as half a code
 * or how much the cat is to get, or what came of an action just now.
 */
export const isInUse = (): boolean =>
  entries.some(({ field, input }) => field.isConnected && !hasOrdered(input)) ||
  Date.now() - actedAt < staticConfig.generalStatic.EXTRA_LONG_TIMEOUT;

/** Those that are not written in change by a tap. */
const fields = { input: ':read-write', click: 'input:read-only' };
for (const [type, selector] of Object.entries(fields)) {
  const note = ({ target }: Event) =>
    target instanceof Element && target.matches(selector) && noteEntry(target);
  globalThis.window?.addEventListener(type, note, true);
}

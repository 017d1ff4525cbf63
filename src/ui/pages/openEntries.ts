import { getInput, hasOrdered } from '../../data/homeStores/taps.ts';

/** The fields that somebody has changed, each with the last tap or key that did so. */
let entries: { field: Element; input?: Event }[] = [];

/** To be called before the owner of the field hears of it: it may order something at once. */
export function noteEntry(field: Element): void {
  const others = entries.filter((entry) => entry.field !== field && entry.field.isConnected);
  entries = [...others, { field, input: getInput() }];
}

/** Whether the owner of a field keeps to itself what was entered there, such as half a code, or how much the cat is to get. */
export const hasOpenEntries = (): boolean =>
  entries.some(({ field, input }) => field.isConnected && !hasOrdered(input));

/** Those that are not written in change by a tap. */
const fields = { input: ':read-write', click: 'input:read-only' };
for (const [type, selector] of Object.entries(fields)) {
  const note = ({ target }: Event) =>
    target instanceof Element && target.matches(selector) && noteEntry(target);
  globalThis.window?.addEventListener(type, note, true);
}

import type { ReactNode } from 'react';

/**
 * "Wi-Fi" and "e-mails" stay in one line. A hyphen that forbids the break would hide the word from a search. Longer words,
 * as in names of devices, may need the break.
 */
const word = String.raw`(?<!\p{L})[a-z]{1,2}-[a-z]{1,5}(?!\p{L})`;
const inText = new RegExp(`(${word})`, 'iu');
const tag = String.raw`<[a-z/!](?:"[^"]*"|'[^']*'|[^"'>])*>`;
const inMarkup = new RegExp(`${tag}|(${word})`, 'giu');

/** Its result is still to be cleaned. */
export const unbrokenMarkup = (html: string): string =>
  html.replace(inMarkup, (found, part?: string) => (part ? `<span class="unbroken">${part}</span>` : found));

/** For titles and buttons. */
export function unbroken(text: ReactNode): ReactNode {
  if (typeof text !== 'string' || !inText.test(text)) return text;
  const parts = text.split(inText).map((part, index) =>
    index % 2 ? (
      <span key={index} className="unbroken">
        {part}
      </span>
    ) : (
      part
    ),
  );
  // Together: a button lays out each of its parts by itself.
  return <span>{parts}</span>;
}

/*
 * Holds what the demo's pages share: the choice between two languages, escaping, forms, the HTML
 * frame, and the style sheet and font that go with it. Pages build their content as strings, and
 * document wraps it into an Answer.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { Answer } from '../server/answers.ts';

export type Language = 'en' | 'de';
/** English first, then German. */
export type Words = readonly [string, string];

/**
 * Looks at the start only: "de-AT" is German, "en-US,de;q=0.5" is English, and so is a missing
 * value.
 */
export const languageOf = (culture: string | null | undefined): Language =>
  culture?.toLowerCase().startsWith('de') ? 'de' : 'en';
export const say = (language: Language, words: Words): string => words[language === 'de' ? 1 : 0];

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};
/**
 * Replaces in a single pass, so the ampersands it inserts aren't escaped again: "a<b" becomes
 * "a&lt;b". Null and undefined become empty text.
 */
export const escape = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (sign) => entities[sign]!);

const hidden = (values: Record<string, unknown>) =>
  Object.entries(values)
    .map(([name, value]) => `<input type="hidden" name="${escape(name)}" value="${escape(value)}">`)
    .join('');

/** A form that posts what it was given along with what the person enters. */
export const form = (address: string, values: Record<string, unknown>, content: string) =>
  `<form method="post" action="${escape(address)}">${hidden(values)}${content}</form>`;

const house = `<svg class="mark" viewBox="0 0 48 48" aria-hidden="true"><path d="M6 23 24 7l18 16v16a3 3 0 0 1-3 3H9a3 3 0 0 1-3-3Z"/><rect class="window" x="18" y="25" width="12" height="10" rx="2"/></svg>`;

/**
 * Escapes the title but inserts content as it is, so callers must escape the texts they put into
 * it.
 */
export function document(language: Language, title: string, content: string, status = 200): Answer {
  const html = `<!doctype html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<title>${escape(title)}</title>
<link rel="stylesheet" href="/pages/style.css">
</head>
<body><main>${house}<h1>${escape(title)}</h1>${content}</main></body>
</html>`;
  return new Answer(html, 'text/html; charset=utf-8', status);
}

/**
 * Two levels above this folder, whatever directory the server was started from.
 */
const root = resolve(import.meta.dirname, '../..');

/** The app's own colours, distances and type, then what only these pages need. */
export function styles(): Answer {
  // The order counts: where rules are equally specific, the later file wins. Both are read anew on
  // each call, so edits show without a restart.
  const files = ['src/styles/tokens.css', 'demo/pages/pages.css'];
  return new Answer(files.map((file) => readFileSync(resolve(root, file), 'utf8')).join('\n'), 'text/css');
}

export function typeface(): Answer {
  const file = 'node_modules/@fontsource-variable/figtree/files/figtree-latin-wght-normal.woff2';
  // Read without an encoding, as decoding the font as text would damage it.
  return new Answer(readFileSync(resolve(root, file)), 'font/woff2');
}

/*
 * Answers the addresses that the app's outside links lead to with short bilingual pages, and
 * serves the style sheet and font that the demo's pages use. A request for a page is reduced to
 * one name, which picks a title and a text from a fixed table; document then puts them into the
 * common frame. Nothing is stored or changed.
 */
import { Answer, page, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { document, languageOf, say, styles, typeface, type Words } from './page.ts';

/** By the first segment after "/pages/"; help pages below "help" share one text. */
const texts: Record<string, { title: Words; text: Words }> = {
  help: {
    title: ['Help', 'Hilfe'],
    text: [
      'Here the help for your home would open. In the demo home there is only this page.',
      'Hier würde sich die Hilfe zu Ihrem Zuhause öffnen. Im Demo-Zuhause gibt es nur diese Seite.',
    ],
  },
  imprint: {
    title: ['Legal notice', 'Impressum'],
    text: ['A made-up company in a made-up street.', 'Eine erfundene Firma in einer erfundenen Straße.'],
  },
  privacy: {
    title: ['Privacy', 'Datenschutz'],
    text: ['Your data stays on this computer.', 'Ihre Daten bleiben auf diesem Computer.'],
  },
  terms: {
    title: ['Terms of use', 'Nutzungsbedingungen'],
    text: ['Use the demo home as you like.', 'Nutzen Sie das Demo-Zuhause, wie Sie möchten.'],
  },
  shop: {
    title: ['Shop', 'Shop'],
    text: ['Nothing is for sale here.', 'Hier gibt es nichts zu kaufen.'],
  },
  services: {
    title: ['Services', 'Dienste'],
    text: ['More services for your home.', 'Weitere Dienste für Ihr Zuhause.'],
  },
  community: {
    title: ['Community', 'Community'],
    text: ['Other people with homes like yours.', 'Andere Menschen mit einem Zuhause wie Ihrem.'],
  },
  'release-notes': {
    title: ['What is new', 'Was ist neu'],
    text: [
      'The update makes the unit faster and mends a fault of the shutters at sunset.',
      'Die Aktualisierung macht die Zentrale schneller und behebt einen Fehler der Rollläden bei Sonnenuntergang.',
    ],
  },
  'store-android': {
    title: ['App store', 'App-Store'],
    text: ['The app would be here.', 'Hier wäre die App.'],
  },
  'store-ios': {
    title: ['App store', 'App-Store'],
    text: ['The app would be here.', 'Hier wäre die App.'],
  },
};

function plainPage({ path, query, headers }: Request): Answer {
  // The app can ask for a language with "lang"; otherwise the browser's preference decides, and
  // English is the fallback.
  const language = languageOf(query.get('lang') ?? headers['accept-language']);
  // The path starts with a slash, so the first part is empty: "/pages/help/a/b" splits into "",
  // "pages", "help", "a", "b", and index 2 is "help". Whatever follows is ignored, which is why
  // deeper help addresses show the same page.
  const name = path.split('/')[2] ?? '';
  // Counts only the table's own keys, so that "constructor" gets the 404 page instead of an
  // inherited function without title and text.
  if (!Object.hasOwn(texts, name)) {
    return document(language, say(language, ['Nothing here', 'Hier ist nichts']), '', 404);
  }
  const { title, text } = texts[name]!;
  return document(language, say(language, title), `<p>${say(language, text)}</p>`);
}

/** Where the app's links to the outside lead. */
export const plainPages: Record<string, Handler<Request>> = {
  'GET pages/style.css': styles,
  'GET pages/figtree.woff2': typeface,
  'GET pages/:name': plainPage,
  'GET pages/help/:a?/:b?/:c?/:d?': plainPage,
  // Seen for a moment: no white flash at night.
  'GET oauth/return': () => page('<!doctype html><meta name="color-scheme" content="light dark">'),
};

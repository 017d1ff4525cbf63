/**
 * Builds the sample partners with their consent texts in one of two languages. makePartners binds
 * culture and origin once in textOf, and each text then goes through textIn, which picks the
 * language and adds a link if the words hold the placeholder. The word tables keep both languages
 * as pairs in a fixed order, so a text cannot lack its translation.
 */
interface PartnerText {
  text: string;
  links: { placeholder: string; url: string; label: string }[];
}

interface OptIn {
  id: number;
  type: string;
  accepted: boolean;
  descriptions: PartnerText[];
}

export interface Partner {
  name: string;
  /**
   * Left out, not empty, for a partner without consents.
   */
  optins?: OptIn[];
  legalInfo: PartnerText[];
  objectionInfo: PartnerText[];
  optoutInfo: PartnerText[];
}

/**
 * The order is a contract: textIn takes index 1 for German and index 0 otherwise.
 */
type Bilingual = [english: string, german: string];

const placeholder = '{privacy}';

function textIn(culture: string, origin: string, words: Bilingual): PartnerText {
  // 'de' and 'de-AT' give 1; 'fr' gives 0, so English is the fallback.
  const language = culture.startsWith('de') ? 1 : 0;
  const text = words[language];
  // privacy is declared further down, which works because this line first runs when the module has
  // loaded.
  const link = { placeholder, url: `${origin}/pages/privacy`, label: privacy[language] };
  return { text, links: text.includes(placeholder) ? [link] : [] };
}

const privacy: Bilingual = ['privacy notice', 'Datenschutzhinweisen'];

/**
 * satisfies checks that each value is a pair but keeps the exact keys, so a misspelt key fails to
 * compile.
 */
const texts = {
  news: [
    'Send me news and tips about my home by e-mail. Details are in the {privacy}.',
    'Neuigkeiten und Tipps zu meinem Zuhause per E-Mail erhalten. Näheres steht in den {privacy}.',
  ],
  data: [
    'Sonnhof Energie may read my meter data to advise me on my tariff.',
    'Sonnhof Energie darf meine Zählerdaten lesen, um mich zu meinem Tarif zu beraten.',
  ],
  offers: ['Sonnhof Energie may send me offers.', 'Sonnhof Energie darf mir Angebote schicken.'],
  objection: [
    'You can withdraw your consent here at any time.',
    'Sie können Ihre Einwilligung hier jederzeit widerrufen.',
  ],
  optout: [
    'Without this consent the tariff advice ends.',
    'Ohne diese Einwilligung endet die Tarifberatung.',
  ],
} satisfies Record<string, Bilingual>;

/** The texts come in the language that the app asks for; `accepted` says what the account agreed to. */
export function makePartners(culture: string, origin: string, accepted: Record<number, boolean>): Partner[] {
  const textOf = (words: Bilingual) => textIn(culture, origin, words);
  // An id that is missing from accepted counts as not agreed.
  const optIn = (id: number, type: string, words: Bilingual): OptIn => ({
    id,
    type,
    accepted: accepted[id] ?? false,
    descriptions: [textOf(words)],
  });
  // Both partners that spread this hold the same arrays, so changing one in place changes the
  // other.
  const shared = { legalInfo: [], objectionInfo: [textOf(texts.objection)] };
  return [
    { name: 'Tavolu', optins: [optIn(1, 'Newsletter', texts.news)], ...shared, optoutInfo: [] },
    {
      name: 'Sonnhof Energie',
      // The app shows only what is about the data: the other one belongs to the partner's own pages.
      optins: [optIn(2, 'PartnerDataAccess', texts.data), optIn(3, 'Newsletter', texts.offers)],
      ...shared,
      optoutInfo: [textOf(texts.optout)],
    },
    { name: 'Havelland Versicherung', legalInfo: [], objectionInfo: [], optoutInfo: [] },
  ];
}

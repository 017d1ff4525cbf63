import { languageService } from './languageService.ts';

// Room 9 comes before room 10.
const options = { numeric: true };

let collator = new Intl.Collator('en', options);
let collatorLanguage = 'en';

/** As the user's language does it: "Österreich" after "Norwegen", "bad" before "Zimmer". */
export function compareNames(one: string, other: string): number {
  const language = languageService.getCurrentLanguage();
  if (language !== collatorLanguage) {
    // Costly to make, and a list of devices compares thousands of times.
    collator = new Intl.Collator(language, options);
    collatorLanguage = language;
  }
  return collator.compare(one, other);
}

/** For `toSorted`. What has no name comes last. */
export const byName =
  <T>(nameOf: (entry: T) => string | undefined) =>
  (one: T, other: T): number => {
    const [a, b] = [nameOf(one), nameOf(other)];
    if (a === undefined || b === undefined) return Number(a === undefined) - Number(b === undefined);
    return compareNames(a, b);
  };

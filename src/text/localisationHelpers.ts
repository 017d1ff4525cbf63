import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { log } from '../log/log.ts';
import type { Wording } from '../records/wording.ts';
import { languageService } from './languageService.ts';

const missing = (tag: string, language: string) => `${tag}___${language}`;

/** A plug-in that doesn't speak the user's language speaks another one. */
export const textsIn = (wording: Wording = {}, language: string): Wording[string] | undefined =>
  wording[language] ?? wording.en ?? Object.values(wording)[0];

const textOf = (wording: Wording | undefined, language: string, tag: string): string | undefined => {
  const texts = textsIn(wording, language);
  return texts && Object.hasOwn(texts, tag) ? texts[tag] : undefined;
};

/** No fall-back to the core wording; an empty text counts as missing. */
export function metadataLocalise(
  wording: Wording | undefined,
  tag: string | undefined,
  silent = false,
): string {
  if (!tag) {
    log.debug('No Text Tag Supplied');
    return undefined as unknown as string;
  }
  if (!wording) {
    log.error(`Localisation metadata not supplied for Text Tag: ${tag}`);
    return undefined as unknown as string;
  }
  const language = languageService.getCurrentLanguage();
  const text = textOf(wording, language, tag);
  if (text) return text;
  if (silent) return tag;
  log.warn(`localisation: cannot find ${tag} for language ${language} in wording:`, wording[language]);
  return missing(tag, language);
}

/** What the compiler knows of a tag has to fit: all of a plain one, the fixed parts of a composed one. */
type Fitting<Tag> = Tag extends TextTag ? Tag : Extract<TextTag, Tag> extends never ? TextTag : Tag;

export function coreLocalise<Tag extends string>(tag: Fitting<Tag> | undefined, silent = false): string {
  return metadataLocalise(staticConfig.coreLocalisation, tag, silent);
}

/** A plug-in's text, else the core's. Logs nothing; with the silent flag a missing text is nothing. */
export function localise(wording: Wording | undefined, tag: string, silent = false): string | undefined {
  const language = languageService.getCurrentLanguage();
  return (
    textOf(wording, language, tag) ??
    textOf(staticConfig.coreLocalisation, language, tag) ??
    (silent ? undefined : missing(tag, language))
  );
}

export const numberSeparator = (): string =>
  textOf(staticConfig.coreLocalisation, languageService.getCurrentLanguage(), 'NumberSeparator') ?? '.';

/** Numbers get exactly that many decimals, texts are taken as they are. */
export function formatDecimal(value: number | string | undefined | null, decimals = 2): string | undefined {
  // -0.04 is no "-0.0".
  const text = typeof value === 'number' ? value.toFixed(decimals).replace(/^-(?=[0.]*$)/, '') : value;
  return text ? text.replace('.', () => numberSeparator()) : undefined;
}

import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { staticConfig } from '../staticConfig.ts';

/** Looks like the tag of a text wherever it stands, such as "ReloadButtonTag" or "SvgAlt_ButtonBack". */
const tagLike = /(['"])(SvgAlt_\w+|[A-Z]\w+(?:Tag|Title|Body|Description|Text|Caption|Message|Warning))\1/g;
const localised = /\b(?:coreLocalise|localise)\(([^()]*)/g;
/** Ids that only look like tags. */
const noTags = new Set(['AccessWarning', 'StateTag']);

function tagsNamedIn(source: string): string[] {
  const anywhere = [...source.matchAll(tagLike)].map((found) => found[2]!);
  const inCalls = [...source.matchAll(localised)].flatMap((call) =>
    [...call[1]!.matchAll(/'(\w+)'/g)].map((found) => found[1]!),
  );
  return [...anywhere, ...inCalls].filter((tag) => !noTags.has(tag));
}

const sources = globSync('src/**/*.{ts,tsx}').filter((file) => !/\.test\.|config\/wording/.test(file));

test.each(['en', 'de'])('every text that the code names exists in "%s"', (language) => {
  const texts = staticConfig.coreLocalisation[language]!;
  const slides = staticConfig.generalStatic.landingScreenContent.flatMap(({ textTag }) => [
    textTag,
    `${textTag}_sub`,
  ]);
  const missing = sources.flatMap((file) =>
    tagsNamedIn(readFileSync(file, 'utf8'))
      .filter((tag) => !texts[tag])
      .map((tag) => `${tag} in ${file}`),
  );
  expect(sources.length).toBeGreaterThan(100);
  expect([...missing, ...slides.filter((tag) => !texts[tag])]).toEqual([]);
});

/*
 * Checks the wording tables against the source code and against the merged texts in
 * `staticConfig.coreLocalisation`. Tags are found by searching the source as plain text with
 * regular expressions, so a tag put together at run time goes unseen. The last test also follows
 * static imports from the first screen and compares the tags named there with the tables that load
 * later. Paths are relative to the working directory, so the tests must run from the folder that
 * holds `src`.
 */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { mapValues } from 'es-toolkit';
import { expect, test } from 'vitest';
import { staticConfig } from '../staticConfig.ts';
import type { Texts } from './texts.ts';

/** Looks like the tag of a text wherever it stands, such as "ReloadButtonTag" or "SvgAlt_ButtonBack". */
const tagLike =
  /(['"])(SvgAlt_\w+|(?:FTU|BT|Settings)\.[\w.]+\w|[A-Z]\w+(?:Tag|Title|Body|Description|Text|Caption|Message|Warning|PendingModal))\1/g;
/**
 * The arguments are read only up to the next parenthesis. `localise(on ? 'A' : 'B')` gives both
 * tags, but whatever follows a nested call is cut off.
 */
const localised = /\b(?:coreLocalise|localise)\(([^()]*)/g;
/** Ids that only look like tags, and the end of one. */
const noTags = new Set(['NotificationMessage', 'StateTag', 'LastActivitySummaryTag']);

function tagsNamedIn(source: string): string[] {
  const anywhere = [...source.matchAll(tagLike)].map((found) => found[2]!);
  const inCalls = [...source.matchAll(localised)].flatMap((call) =>
    [...call[1]!.matchAll(/'(\w+)'/g)].map((found) => found[1]!),
  );
  return [...anywhere, ...inCalls].filter((tag) => !noTags.has(tag) && !lockTag.test(tag));
}

/** Of a lock, in the words of its plug-in. */
const lockTag = /^(Unlock|Lock|EnterPin|TooManyAttempts)(Modal)?(Tag|Title|Body)$/;

/**
 * Forward slashes on every platform, because the paths are later compared with joined POSIX paths.
 */
const filesLike = (pattern: string) => globSync(pattern).map((file) => file.replaceAll('\\', '/'));
const sources = filesLike('src/**/*.{ts,tsx}').filter((file) => !/\.test\.|config\/wording/.test(file));

const languages = Object.keys(staticConfig.coreLocalisation);

test.each(languages)('every text that the code names exists in "%s"', (language) => {
  const texts = staticConfig.coreLocalisation[language]!;
  // The `_sub` tags are built from `textTag`, so the search through the sources cannot find them.
  const slides = staticConfig.generalStatic.landingScreenContent.flatMap(({ textTag }) => [
    textTag,
    `${textTag}_sub`,
  ]);
  const missing = sources.flatMap((file) =>
    tagsNamedIn(readFileSync(file, 'utf8'))
      .filter((tag) => !texts[tag])
      .map((tag) => `${tag} in ${file}`),
  );
  // If the pattern matched no files, nothing would be missing and the test would pass without
  // checking anything.
  expect(sources.length).toBeGreaterThan(100);
  expect([...missing, ...slides.filter((tag) => !texts[tag])]).toEqual([]);
});

/** What the app fills in or draws. Each language has it in an order of its own. */
const marksIn = (text = '') => (text.match(/<[^>]*>|\{[^}]*\}/g) ?? []).toSorted().join(' ');

const translations = languages.filter((language) => language !== 'en');

test.each(translations)(
  'the texts in "%s" have the gaps, markup and links of the English ones',
  (language) => {
    const { en, [language]: texts } = staticConfig.coreLocalisation;
    const marksOf = (wording = {}) => mapValues(wording, marksIn);
    // Compares the keys too, so a tag that only one of the two languages has also fails.
    expect(marksOf(texts)).toEqual(marksOf(en));
  },
);

const modules = import.meta.glob<Record<string, Texts>>(['./*.ts', '!./*.test.ts'], { eager: true });

test('each tag has one home, and each table is part of the wording', () => {
  const homes = new Map<string, string>();
  const faults = Object.entries(modules).flatMap(([file, tables]) =>
    Object.values(tables).flatMap((table) =>
      Object.entries(table).flatMap(([tag, [english]]) => {
        const earlier = homes.get(tag);
        homes.set(tag, file);
        if (earlier) return [`${tag} in ${earlier} and ${file}`];
        return staticConfig.coreLocalisation.en![tag] === english ? [] : [`${tag} of ${file} is missing`];
      }),
    ),
  );
  expect(homes.size).toBeGreaterThan(200);
  expect(faults).toEqual([]);
});

/**
 * Skips `import type` and dynamic `import()`, since neither loads a module together with its
 * importer.
 */
const staticImport = /^(?:import|export) (?!type )[^;]*?'(\.[^']+\.tsx?)';/gm;

/** A module and all that comes with it. */
function collect(file: string, found: Set<string>): Set<string> {
  // Also ends the recursion when modules import each other in a circle.
  if (found.has(file)) return found;
  found.add(file);
  for (const [, path] of readFileSync(file, 'utf8').matchAll(staticImport)) {
    collect(join(dirname(file), path!), found);
  }
  return found;
}

test('what comes with the first screen shows no text that comes later', () => {
  const first = new Set<string>();
  for (const file of [
    'src/shell/start.ts',
    'src/shell/inside.ts',
    ...filesLike('src/shell/signIn/*Page.tsx'),
  ])
    collect(file, first);
  // `./ui.ts` becomes `src/config/wording/ui.ts`, the form in which `collect` stores its paths.
  const later = Object.entries(modules)
    .filter(([file]) => !first.has(join('src/config/wording', file)))
    .flatMap(([, tables]) => Object.values(tables).flatMap(Object.keys));
  const early = [...first]
    .filter((file) => sources.includes(file) && !file.startsWith('src/config/'))
    .flatMap((file) => tagsNamedIn(readFileSync(file, 'utf8')));
  // One known tag for each side: were either list empty, the comparison below would pass.
  expect(later).toContain('AllIsGoodTag');
  expect(early).toContain('HomeTag');
  expect(early.filter((tag) => later.includes(tag))).toEqual([]);
});

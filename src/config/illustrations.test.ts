/*
 * Checks the illustration files on disk, without a browser: the pages named in the configuration
 * exist, their drawings are found, no id occurs twice, and the whole stays light. loadedBy
 * collects a page with its files, and drawings reads the references out of their text.
 */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { generalStatic } from './generalStatic.ts';
import { homeSetupPages } from './illustrations.ts';

const scripts = 'public/images/scripts';
/**
 * Windows gives backslashes, which would not match the configured addresses.
 */
const pages = globSync('public/images/**/*.html').map((page) => page.replaceAll('\\', '/'));

/** All that a page loads: what its head names, and the files of the drawings that it uses. */
function loadedBy(page: string): Map<string, string> {
  // Keyed by path, so a file named twice under the same path is weighed once.
  const files = new Map([[page, readFileSync(page, 'utf8')]]);
  const load = (file: string) => files.set(file, readFileSync(file, 'utf8'));
  for (const [, address] of files.get(page)!.matchAll(/(?:src|href)="([^"#]+)"/g)) {
    load(join(dirname(page), address!));
  }
  // The references are collected in full before the first symbol file is added. An empty name
  // means a drawing in the page itself, so there is nothing to load.
  for (const [, name] of drawings(files)) if (name) load(`${scripts}/${name}.symbol.svg`);
  return files;
}

/**
 * 'weather#Snow' gives the file "weather" and the id "Snow"; '#Snow' gives an empty file name.
 */
const drawings = (files: Map<string, string>) =>
  [...files].flatMap(([file, text]) =>
    // The player's own examples are in its head.
    file.endsWith('player.js') ? [] : [...text.matchAll(/'(setup|weather|home|)#([\w -]+)'/g)],
  );

test('the pages that the configuration and the home set-up name exist', () => {
  // As text, the configuration yields its addresses at whatever depth they lie.
  const named = JSON.stringify([generalStatic, homeSetupPages]).match(/images\/[^"]+\.html/g)!;
  expect(named.filter((page) => !pages.includes(`public/${page}`))).toEqual([]);
});

test.each(pages)('%s finds its drawings and weighs little', (page) => {
  const files = loadedBy(page);
  const missing = drawings(files).filter(
    ([, file, id]) => !files.get(file ? `${scripts}/${file}.symbol.svg` : page)!.includes(`id="${id}"`),
  );
  expect(missing.map(([reference]) => reference)).toEqual([]);
  // All of them come to stand in the page.
  const ids = [...files.values()].flatMap((text) => text.match(/ id="[^"]+"/g) ?? []);
  // Keeps each repeated occurrence: a, b, a leaves the second a.
  expect(ids.filter((id, index) => ids.indexOf(id) < index)).toEqual([]);
  // Each file is compressed by itself, and the sum must stay below 15360 bytes.
  const weight = [...files.values()].reduce((sum, text) => sum + gzipSync(text).length, 0);
  expect(weight).toBeLessThan(15 * 1024);
});

/*
 * Checks that bundleScript hands back its kept script until a source file changes, even where only
 * an inlined constant of that file reaches the output.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import { bundleScript } from './bundle.ts';

test('a script is made anew once one of its files has changed, also one that only gives a constant', async () => {
  // The same one each time: what is kept of its script is replaced.
  const folder = resolve('node_modules/.cache/bundle-test');
  mkdirSync(folder, { recursive: true });
  const write = (file: string, text: string) => writeFileSync(join(folder, file), text);
  write('colour.ts', "export const colour = 'red';");
  write('lamp.ts', "import { colour } from './colour.ts'; export const lamp = () => colour;");
  const script = () => bundleScript({ entry: join(folder, 'lamp.ts'), name: 'demo' });
  const first = await script();
  expect(first).toContain('red');
  expect(await script()).toBe(first);
  // lamp.ts stays as it was, so only the change time recorded for colour.ts can make the kept
  // script out of date.
  write('colour.ts', "export const colour = 'green';");
  expect(await script()).toContain('green');
});

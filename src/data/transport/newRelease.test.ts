/*
 * Checks how often loadAnew reloads for two missing files over ten simulated pages.
 */
import { expect, test, vi } from 'vitest';

test('files that are missing for good have the page loaded anew a few times only, also several in turn', async () => {
  const stored = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  const reload = vi.fn();
  vi.stubGlobal('location', { reload });
  for (let page = 0; page < 10; page++) {
    // A fresh module forgets isGoing, as a new page does; the stored counters stay.
    vi.resetModules();
    const { loadAnew } = await import('./newRelease.ts');
    for (const file of ['chart', 'map']) loadAnew(file);
  }
  // Three for chart, then three for map; the last four pages reload nothing.
  expect(reload).toHaveBeenCalledTimes(6);
});

/*
 * Sets off everything the events page offers, in a lived-in and in an empty home. Both runs share
 * one server and reset it first.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoHome, startDemoHome } from '../demoHome.ts';

let home: DemoHome;
beforeAll(async () => {
  home = await startDemoHome({ drift: false });
});
afterAll(() => home.stop());

test.each([
  ['lived', 'Done'],
  ['empty', 'Not in this home'],
])('whatever the page offers happens, or is told to be missing: %s', async (seed, outcomeOfSmoke) => {
  home.reset(seed);
  const address = `${home.origin}/pages/events`;
  const names = [...(await (await fetch(address)).text()).matchAll(/name="name" value="(\w+)"/g)];
  // Without this, a pattern that finds nothing would let the loop pass unchecked.
  expect(names.length).toBeGreaterThan(10);
  for (const [, name] of names) {
    // fetch follows the redirect, so this is the page with the outcome.
    const answer = await fetch(address, { method: 'POST', body: new URLSearchParams({ name: name! }) });
    const [, outcome] = /role="status">([^<]+)/.exec(await answer.text()) ?? [];
    if (seed === 'lived') expect([name, outcome]).toEqual([name, 'Done']);
    if (name === 'smoke') expect(outcome).toBe(outcomeOfSmoke);
  }
});

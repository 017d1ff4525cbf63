/*
 * Takes the inline script out of the raw index page, runs it here, and checks which hash
 * `handleOpenURL` sets for a link of the app.
 */
import { afterEach, expect, test } from 'vitest';
import page from '../../index.html?raw';

declare function handleOpenURL(url: string): void;

const script = new DOMParser().parseFromString(page, 'text/html').querySelector('body script:not([src])')!;
/**
 * A script parsed by `DOMParser` never runs; a newly created element with the same text does once
 * it is attached.
 */
const own = document.createElement('script');
own.textContent = script.textContent;
document.head.append(own);

afterEach(() => history.replaceState(null, '', '#'));

test.each([
  ['brivola://settings', '#/settings'],
  ['brivola://home/LightingId?x=1', '#/home/LightingId?x=1'],
  ['brivola://firstTimeUse/registerVshc', '#/firstTimeUse/registerVshc'],
  ['brivola://bad%', '#/bad%'],
])('%s opens %s', (url, hash) => {
  handleOpenURL(url);
  expect(location.hash).toBe(hash);
});

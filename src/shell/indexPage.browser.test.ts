import { afterEach, expect, test } from 'vitest';
import page from '../../index.html?raw';

declare function handleOpenURL(url: string): void;

const script = new DOMParser().parseFromString(page, 'text/html').querySelector('body script:not([src])')!;
const own = document.createElement('script');
own.textContent = script.textContent;
document.head.append(own);

afterEach(() => history.replaceState(null, '', '#'));

test.each([
  ['brivola://settings', '#/settings'],
  ['brivola://home/LightingId?x=1', '#/home/LightingId?x=1'],
  ['brivola://firstTimeUse/registerShc', '#/firstTimeUse/registerShc'],
  ['brivola://bad%', '#/bad%'],
])('%s opens %s', (url, hash) => {
  handleOpenURL(url);
  expect(location.hash).toBe(hash);
});

test.each([
  'brivola://firstTimeUse/registerVshc',
  'brivola:///firstTimeUse/registerVshc',
  'brivola://firstTimeUse/%72egisterVshc?x=%',
  'brivola://firstTimeUse%2FregisterVshc#x',
  'brivola://firstTimeUse/register\tVshc ',
  `brivola://loading/${btoa('/firstTimeUse/registerVshc')}`,
])('%s must not register a unit', (url) => {
  handleOpenURL(url);
  expect(location.hash).toBe('');
});

/*
 * Draws the plug-in page hosts in a browser and compares the text inside the page wrapper. The
 * setup registers one plug-in and three devices, whose first pages either print their properties
 * or throw. Each test then redraws with other parameters, and the printed text tells whether a
 * component was mounted anew or merely given new properties.
 */
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { log } from '../log/log.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { AdditionalSettingsPage, CustomContentPage, PluginPage } from './pluginPageHosts.tsx';

storeRegistration();
languageService.setLanguage('en');
afterEach(clearDrawing);

/** Keeps the first properties that it was made with. */
const Page = (properties: any) => {
  // React uses the argument of useState on the first render only, so after a mere update this
  // still holds the earlier device id.
  const [first] = useState(properties.deviceId);
  return <p>{JSON.stringify([first, properties.deviceId, properties.urlParams?.step])}</p>;
};
const Broken = () => {
  throw new Error('made to fail');
};
const Own = () => <p>of the plug-in</p>;

const plugin = { id: 'p', localization: {}, JsPages: { Welcome: Page, more: Own } };
for (const [id, first] of Object.entries({ lamp: Page, fan: Page, broken: Broken })) {
  systemActions.addOrUpdateDevice({
    id,
    product: 'Demo.ORX',
    type: 'Lamp',
    version: '1.0',
    config: { name: id },
  });
  entityCache.devicePluginByDeviceId.define(id, {
    plugin,
    supportedDevice: { JsPages: { 1: first } },
  } as never);
}
entityCache.plugins.set([plugin as never]);

/**
 * The title and the button label run together because textContent puts nothing between elements.
 */
const wayBack = 'This page could not be shownGo back';
const text = () => document.querySelector('.page_wrapper')?.textContent;

test('each device gets a page of its own, also after one that has failed', () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const redraw = draw(<PluginPage params={{ deviceId: 'lamp' }} />);
  // The last entry is null because PluginPage passes no urlParams, and JSON.stringify writes
  // undefined in an array as null.
  expect(text()).toBe('["lamp","lamp",null]');
  redraw(<PluginPage params={{ deviceId: 'fan' }} />);
  // Both devices use the same component. Had the lamp's instance been kept, the text would be
  // ["lamp","fan",null].
  expect(text()).toBe('["fan","fan",null]');
  redraw(<PluginPage params={{ deviceId: 'broken' }} />);
  expect(text()).toBe(wayBack);
  redraw(<PluginPage params={{ deviceId: 'lamp', step: '1' }} />);
  expect(text()).toBe('["lamp","lamp",null]');
});

test('a page that only the plug-in has serves the settings, and a new step reaches the page that stands', () => {
  const redraw = draw(<PluginPage params={{ deviceId: 'lamp', step: 'more' }} />);
  // PluginPage looks only in the device's own pages, which have just the key 1, so "more" leads to
  // the notice.
  expect(text()).toBe(wayBack);
  redraw(<AdditionalSettingsPage params={{ deviceId: 'lamp', pageId: 'more' }} />);
  expect(text()).toBe('of the plug-in');
  redraw(<CustomContentPage params={{ pluginId: 'p', jsPageName: 'Welcome' }} />);
  redraw(<CustomContentPage params={{ pluginId: 'p', jsPageName: 'Welcome', step: '2' }} />);
  // No device id is passed, hence two nulls. The step is not part of the page's key, so the second
  // drawing updates the mounted page.
  expect(text()).toBe('[null,null,"2"]');
});

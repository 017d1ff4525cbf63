/*
 * Checks that the components given to plug-ins can be subclassed with React's old class hooks. One
 * test redraws a subclass of each listed component with new properties, and records the order of
 * its hooks and what the page shows. The other looks at the mounted state of subclasses that
 * replace or bypass some hooks. The components have to be provided before any test looks them up
 * in the registry.
 */
import type { Component } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { registerExampleStores } from '../gallery/exampleStores.ts';
import type { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { components } from './pluginRegistry.ts';
import { providePluginComponents } from './providePluginComponents.ts';

providePluginComponents();
// `void` drops the result, because vitest would call a returned function as a clean-up.
beforeEach(() => void registerExampleStores());
afterEach(clearDrawing);

const choices = ['0', '1', '2'].map((value) => ({ id: value, title: value, label: value, value }));
/**
 * All rows that use `holding` share this one record. After `holding(2)` the earlier properties
 * read 2 as well, so a component cannot find the change by comparing old and new records.
 */
const record = { name: 'mode', value: 0 as unknown };
/** Changed where it stands, as plug-ins do it. */
const holding = (value: unknown) => ({
  propertyName: 'mode',
  dataObject: [Object.assign(record, { value })],
  dataObjectSupplied: true,
});

/**
 * Joins the visible text with the state of the inputs, which `innerText` leaves out, and the text
 * of the first active element. So a change shows up whichever way a control displays its value.
 */
const picture = () =>
  document.body.innerText +
  [...document.querySelectorAll('input')].map(({ value, checked }) => `${value} ${checked}`) +
  document.querySelector('.active')?.textContent;

test.each<[name: string, properties: (value: number) => object]>([
  ['InputField', (value) => ({ inputValue: `${value}` })],
  ['IPAddress', (value) => ({ ipString: `10.0.0.${value}` })],
  ['MacAddress', (value) => ({ macString: `00:00:00:00:00:0${value}` })],
  ['RadioButtons', (value) => ({ items: choices, ...holding(`${value}`) })],
  ['SliderSwitch', (value) => ({ true: 1, false: 2, ...holding(value) })],
  ['Slider', (value) => ({ displayName: 'Level', range: { min: [0], max: [9] }, ...holding(value) })],
  ['TabControl', (value) => ({ tabs: choices, selectedTab: value })],
  [
    'SelectionPanel',
    (value) => ({
      label: 'Number',
      page: { id: 'all', label: 'All', children: choices },
      selected: `${value}`,
    }),
  ],
  ['ReportTypeSelection', (value) => ({ device: { id: 'meter' }, showModal: value === 2 })],
  ['MapControl', (value) => ({ address: `${value}` })],
])('a plug-in’s own %s hears of new properties first, then is drawn with them once', (name, properties) => {
  const calls: string[] = [];
  class Own extends (components[name] as typeof Component<object>) {
    override UNSAFE_componentWillReceiveProps(next: object, context: unknown): void {
      calls.push('hears');
      super.UNSAFE_componentWillReceiveProps!(next, context);
    }
    override render() {
      calls.push('draws');
      return super.render();
    }
  }
  // The first drawing has to be done before `properties(2)` is called, which may change the shared
  // record.
  const redraw = draw(<Own {...properties(1)} />);
  const before = picture();
  redraw(<Own {...properties(2)} />);
  // The first "draws" belongs to the mounting. The new properties then add one "hears" and one
  // "draws"; a state change in the hook that led to a further drawing would add another entry.
  expect(calls).toEqual(['draws', 'hears', 'draws']);
  expect(picture()).not.toBe(before);
});

test('a plug-in’s own control counts as mounted, whichever hooks it has', () => {
  // React warns of old hooks beside new ones.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const Given = components.RadioButtons as typeof PromiseTrackingPage<object>;
  const mounted: Record<string, boolean> = {};
  // Its `componentDidMount` leaves out the base's, so the component has to count as mounted by the
  // time it is drawn.
  class WithoutBase extends Given {
    override componentDidMount(): void {}
    override render() {
      mounted.whileDrawn = this.componentIsMounted();
      return null;
    }
  }
  // React skips the old `UNSAFE_` hooks in a class with `getDerivedStateFromProps`. Here the
  // mounted state is therefore read only after the base's `componentDidMount` has run.
  class WithNewHooks extends Given {
    static getDerivedStateFromProps = () => null;
    override componentDidMount(): void {
      super.componentDidMount();
      mounted.onceShown = this.componentIsMounted();
    }
    override render() {
      return null;
    }
  }
  draw(
    <>
      <WithoutBase />
      <WithNewHooks />
    </>,
  );
  expect(mounted).toEqual({ whileDrawn: true, onceShown: true });
});

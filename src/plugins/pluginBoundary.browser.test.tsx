/*
 * Tests in a browser how the wrappers around a plug-in's components behave when a component
 * throws, loads late, opens a dialog, is left by a tap, or sits on a page that is put to rest and
 * woken. Each test draws small components of its own and looks at the document afterwards. Where
 * `drawPage` is used, it returns a function that rests the page with `true` and wakes it with
 * `false`.
 */
import { type ChangeEvent, lazy, Suspense, useEffect, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { noteOrder, type Order } from '../data/homeStores/orders.ts';
import { isTapped } from '../data/homeStores/taps.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { log } from '../log/log.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { PluginBoundary, PluginView } from './pluginBoundary.tsx';

afterEach(clearDrawing);

test('a component of a plug-in that fails costs its own place only', () => {
  const logged = vi.spyOn(log, 'error').mockImplementation(() => {});
  const Faulty = () => {
    throw new Error('made to fail');
  };
  draw(
    <main>
      <PluginBoundary standIn="Lamp">
        <Faulty />
      </PluginBoundary>
      <PluginBoundary standIn="unseen">, on</PluginBoundary>
    </main>,
  );
  // The failing component gives way to its `standIn`, whereas the second boundary shows its
  // children and never its `standIn`.
  expect(document.querySelector('main')!.textContent).toBe('Lamp, on');
  expect(logged).toHaveBeenCalledOnce();
});

test('a component of a plug-in that comes late leaves the page around it where it is', async () => {
  // Resolved by hand, so that the page can be looked at while the component is still loading.
  const { promise, resolve } = Promise.withResolvers<{ default: () => string }>();
  const Late = lazy(() => promise);
  const left = vi.fn();
  const Page = () => {
    // `left` is the effect's clean-up. React runs it when a `Suspense` hides its content as well
    // as on unmounting, so a call would betray that the page had gone for a while.
    useLayoutEffect(() => left, []);
    const [isOpen, setOpen] = useState(false);
    return (
      <button type="button" onClick={() => setOpen(true)}>
        More
        {isOpen && (
          <PluginBoundary>
            <Late />
          </PluginBoundary>
        )}
      </button>
    );
  };
  // This outer `Suspense` would hide the whole page if the boundary let the wait of its child
  // through.
  draw(
    <Suspense>
      <Page />
    </Suspense>,
  );
  const button = document.querySelector('button')!;
  // `flushSync` renders the change before the next line, which thus sees the page during the wait.
  flushSync(() => button.click());
  expect(button.checkVisibility()).toBe(true);
  resolve({ default: () => ' and more' });
  await expect.poll(() => button.textContent).toBe('More and more');
  expect(left).not.toHaveBeenCalled();
});

test('a code that a plug-in asks for in a dialog can be looked up in another app', () => {
  const SignIn = () => {
    const [isAsking, ask] = useState(false);
    return (
      <>
        <button type="button" onClick={() => ask(true)} />
        <KitModal show={isAsking}>The code</KitModal>
      </>
    );
  };
  const rest = drawPage(
    <PluginView>
      <SignIn />
    </PluginView>,
  );
  flushSync(() => document.querySelector('button')!.click());
  // Going to another app and coming back is played as a rest; the dialog must still be open
  // afterwards.
  rest(true);
  rest(false);
  expect(document.querySelector('dialog[open]')?.textContent).toBe('The code');
});

test('what a plug-in ends as its page is left belongs to no tap, also where a tap has led away', async () => {
  const posted: [what: string, isTapped: boolean][] = [];
  // Notes with each order whether it counted as part of a tap at that very moment.
  const post = (what: string) => void posted.push([what, isTapped()]);
  const Picture = () => {
    // Runs as the picture is taken away, which the tap on the button itself has caused.
    useEffect(() => () => post('StopStream'), []);
    return null;
  };
  const Page = () => {
    const [isLeft, setLeft] = useState(false);
    const leave = () => {
      post('StopSiren');
      setLeft(true);
    };
    return (
      <button type="button" onClick={leave}>
        Back
        {!isLeft && (
          <PluginBoundary>
            <Picture />
          </PluginBoundary>
        )}
      </button>
    );
  };
  draw(<Page />);
  // A script's own click would be over before the picture goes.
  const button = page.getByRole('button');
  // The first click posts "StopSiren" within the tap and removes the picture, whose "StopStream"
  // must fall outside it. The second finds no picture, and shows that a new tap is still
  // recognised.
  await button.click();
  await button.click();
  expect(posted).toEqual([
    ['StopSiren', true],
    ['StopStream', false],
    ['StopSiren', true],
  ]);
});

// The rows differ only in `tell`, which runs at each change of the field. Without an order the
// entered "5" outlives the rest; with one the field is back at its initial "20".
test.each([
  ['keeps to itself stays', () => {}, '5'],
  ['orders at once begins anew', () => noteOrder({} as Order), '20'],
])('over a rest, what somebody enters and a plug-in %s', async (_, tell, expected) => {
  const Portion = () => {
    const [grams, setGrams] = useState('20');
    const enter = (event: ChangeEvent<HTMLInputElement>) => {
      setGrams(event.target.value);
      tell();
    };
    return <input value={grams} onChange={enter} />;
  };
  const rest = drawPage(
    <PluginView>
      <Portion />
    </PluginView>,
  );
  const field = page.getByRole('textbox');
  await field.fill('5');
  rest(true);
  rest(false);
  expect(document.querySelector('input')!.value).toBe(expected);
});

test('after a rest, what tells states begins anew; where somebody enters something, all of it stays', () => {
  const Step = () => {
    const [step, setStep] = useState(1);
    return (
      <button type="button" onClick={() => setStep(step + 1)}>
        {step}
      </button>
    );
  };
  const rest = drawPage(
    <main>
      <PluginView>
        <Step />
      </PluginView>
      <PluginBoundary>
        <Step />
      </PluginBoundary>
    </main>,
  );
  // Both counters go from 1 to 2, so that a lost state can be told from a kept one.
  for (const button of document.querySelectorAll('button')) flushSync(() => button.click());
  const shown = () => document.querySelector('main')!.textContent;
  expect(shown()).toBe('22');
  rest(true);
  rest(false);
  // No order was noted, yet the counter in the `PluginView` is back at 1. The one in the bare
  // `PluginBoundary` still stands at 2.
  expect(shown()).toBe('12');
});

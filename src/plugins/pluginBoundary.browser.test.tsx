import { lazy, Suspense, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { log } from '../log/log.ts';
import { PluginBoundary } from './pluginBoundary.tsx';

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
  expect(document.querySelector('main')!.textContent).toBe('Lamp, on');
  expect(logged).toHaveBeenCalledOnce();
});

test('a component of a plug-in that comes late leaves the page around it where it is', async () => {
  const { promise, resolve } = Promise.withResolvers<{ default: () => string }>();
  const Late = lazy(() => promise);
  const left = vi.fn();
  const Page = () => {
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
  draw(
    <Suspense>
      <Page />
    </Suspense>,
  );
  const button = document.querySelector('button')!;
  flushSync(() => button.click());
  expect(button.checkVisibility()).toBe(true);
  resolve({ default: () => ' and more' });
  await expect.poll(() => button.textContent).toBe('More and more');
  expect(left).not.toHaveBeenCalled();
});

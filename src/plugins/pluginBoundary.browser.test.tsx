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

// Runs in the browser of the benchmark: the screens of the side menu, in a home that was loaded as by the app.
import '../src/config/laterTexts.ts';
import { createRoot, type Root } from 'react-dom/client';
import { processMessage } from '../src/data/events/eventSequencer.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { inside } from '../src/shell/routes/screens.ts';
import { drawNow, holdPictures } from './benchHome.tsx';

let root: Root | undefined;

/** The screen's first drawing; its file is there already. */
export async function openScreen(name: string): Promise<number> {
  const Screen = await inside[name]!();
  holdPictures();
  root?.unmount();
  document.querySelector('main')?.remove();
  const holder = document.body.appendChild(document.createElement('main'));
  holder.className = 'main_page_wrapper';
  root = createRoot(holder);
  const location = { pathname: '/', search: '', action: 'PUSH' as const };
  const started = performance.now();
  drawNow(() => root!.render(<Screen params={{}} location={location} />));
  const time = performance.now() - started;
  if (!holder.textContent) throw new Error(`${name} shows nothing`);
  return time;
}

let value = 0;

/** State events on the open screen, each with a picture of its own. */
export function changeStates(): number {
  const listed = entityCache.deviceStates.all().filter(({ state }) => state[0]);
  const changed = Array.from({ length: 50 }, (_, index) => listed[index * Math.floor(listed.length / 50)]!);
  const started = performance.now();
  for (const { capabilityId, state } of changed) {
    const [name] = Object.keys(state[0]!.stateEntity);
    const properties = { [name!]: (value += 1) };
    const timestamp = new Date().toISOString();
    const source = `/capability/${capabilityId}`;
    drawNow(() => processMessage({ type: 'StateChanged', source, timestamp, properties } as never));
  }
  return performance.now() - started;
}

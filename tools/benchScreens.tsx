// Runs in the browser of the benchmark: the screens of the side menu, in a home that was loaded as by the app.
import '../src/config/laterTexts.ts';
import { createRoot } from 'react-dom/client';
import { processMessage } from '../src/data/events/eventSequencer.ts';
import { entityCache } from '../src/data/storage/entityCache.ts';
import { SideMenu } from '../src/shell/frame/sideMenu.tsx';
import { mainRouteTable } from '../src/shell/routes/mainRouteTable.ts';
import { createRouteMatcher } from '../src/shell/routes/routeTable.ts';
import { inside } from '../src/shell/routes/screens.ts';
import { drawNow, emptyPage } from './benchHome.tsx';

const matchRoute = createRouteMatcher(mainRouteTable);

/** What the side menu leads to. */
export function menuScreens(): string[] {
  const holder = document.createElement('div');
  const menu = createRoot(holder);
  drawNow(() => menu.render(<SideMenu visible align="left" path="" hide={() => {}} />));
  const paths = [...holder.querySelectorAll('a')].map((link) => link.hash.slice(1));
  menu.unmount();
  return [...new Set(paths)].map((path) => matchRoute(path)!.chain.at(-1)!.screen);
}

/** The screen's first drawing; its file is there already. */
export async function openScreen(name: string): Promise<void> {
  const Screen = await inside[name]!();
  const { root, holder } = emptyPage();
  const location = { pathname: '/', search: '', action: 'PUSH' as const };
  drawNow(() => root.render(<Screen params={{}} location={location} />));
  if (!holder.textContent) throw new Error(`${name} shows nothing`);
}

/** A list shows nothing of a group that is closed. */
export function openGroup(): void {
  const closed = document.querySelector<HTMLElement>('main [aria-expanded="false"]');
  if (closed) drawNow(() => closed.click());
}

const events = 1000;
/** Among the first ones, which both homes have: the same devices change. */
const changing = 100;
let value = 0;

/** State events on the open screen, each with a picture of its own. Every tenth device also tells of its signal. */
export function changeStates(): void {
  const listed = entityCache.deviceStates.all().filter(({ state }) => state[0]);
  for (let index = 0; index < events; index++) {
    const { id, capabilityId, state } = listed[index % changing]!;
    const [name] = Object.keys(state[0]!.stateEntity);
    value += 1;
    const change = (source: string, properties: object) => {
      const timestamp = new Date().toISOString();
      drawNow(() => processMessage({ type: 'StateChanged', source, timestamp, properties } as never));
    };
    change(`/capability/${capabilityId}`, { [name!]: value });
    if (index % 10 === 0) change(`/device/${id}`, { signalStrength: value });
  }
}

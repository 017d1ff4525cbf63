import { cloneElement, type ReactElement, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { cdp } from 'vitest/browser';
import { RestingPage } from '../ui/pages/restingPage.tsx';

const drawn: { root: Root; holder: HTMLElement }[] = [];

/** For component tests: draws into the page; the function it returns draws anew in the same place. */
export function draw(content: ReactNode): (content: ReactNode) => void {
  const holder = document.body.appendChild(document.createElement('div'));
  const root = createRoot(holder);
  drawn.push({ root, holder });
  const render = (next: ReactNode) => flushSync(() => root.render(next));
  render(content);
  return render;
}

/** The function it returns lets the page rest, as over a pause of the phone, or brings it back. */
export function drawPage(page: ReactElement): (isAway: boolean) => void {
  const shown = (isAway: boolean) => (
    <RestingPage path="/page" instead={isAway && <p>Away</p>}>
      {/* The router draws it anew, too. */}
      {cloneElement(page)}
    </RestingPage>
  );
  const redraw = draw(shown(false));
  return (isAway) => redraw(shown(isAway));
}

export function clearDrawing(): void {
  for (const { root, holder } of drawn.splice(0)) {
    flushSync(() => root.unmount());
    holder.remove();
  }
}

interface Place {
  x: number;
  y: number;
}

/** A finger on the screen: real touch events, from which the browser makes taps, drags and scrolling. */
async function finger(
  type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
  place?: Place,
): Promise<void> {
  const frame = window.frameElement!.getBoundingClientRect();
  const scale = frame.width / window.innerWidth;
  const touchPoints = place ? [{ x: frame.left + place.x * scale, y: frame.top + place.y * scale }] : [];
  await (cdp() as any).send('Input.dispatchTouchEvent', { type, touchPoints });
}

const picture = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));

/** Where a finger finds the element, once what moves has come to rest. */
async function centreOf(element: Element): Promise<Place> {
  await picture();
  const moving = document
    .getAnimations()
    .filter(({ effect }) => effect?.getComputedTiming().iterations !== Infinity);
  await Promise.allSettled(moving.map(({ finished }) => finished));
  element.scrollIntoView({ block: 'center' });
  const { left, top, width, height } = element.getBoundingClientRect();
  await picture();
  return { x: left + width / 2, y: top + height / 2 };
}

export async function tap(element: Element, besideCentre = 0): Promise<void> {
  const { x, y } = await centreOf(element);
  await finger('touchStart', { x: x + besideCentre, y });
  await finger('touchEnd');
}

async function pull(element: Element, right: number, down: number): Promise<void> {
  const { x, y } = await centreOf(element);
  await finger('touchStart', { x, y });
  for (let step = 1; step <= 5; step++) {
    await finger('touchMove', { x: x + (right * step) / 5, y: y + (down * step) / 5 });
    await picture();
  }
}

/** Moves the finger from an element's centre by so many pixels, in steps as a hand does, and lifts it. */
export async function drag(
  element: Element,
  right: number,
  down = 0,
  whileDown?: () => unknown,
): Promise<void> {
  await pull(element, right, down);
  await whileDown?.();
  // After a flick, the browser ignores a tap that follows at once.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await finger('touchEnd');
}

/** The phone takes the touch away, as for a call. */
export async function interruptDrag(element: Element, right: number): Promise<void> {
  await pull(element, right, 0);
  await finger('touchCancel');
}

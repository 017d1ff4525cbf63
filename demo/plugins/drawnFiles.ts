import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { Answer } from '../server/answers.ts';

const images = resolve(import.meta.dirname, '../../public/images');

/** What one of the app's own symbols consists of. */
function strokesOf(symbol: string, file = 'sprite'): string | undefined {
  const found = new RegExp(`<symbol id="${symbol}"[^>]*>(.*?)</symbol>`, 's');
  return found.exec(readFileSync(`${images}/${file}.symbol.svg`, 'utf8'))?.[1];
}

const drawing = (
  style: string,
  parts: string,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 180">
<style>${style}</style>
${parts}
</svg>`;

/** A symbol on a field of 24 by 24. */
const thing = (strokes: string, place: string, width: number) =>
  `<g class="thing" transform="${place}" fill="none" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round">${strokes}</g>`;

const fromSetup = (symbol: string, place: string) =>
  `<g transform="${place}">${strokesOf(symbol, 'scripts/setup')}</g>`;

// These colours suit a light page and a dark one: not every web view tells an `<img>` on which of them it is. They have the
// names that the drawings of the set-up use.
const deviceStyle = `
  svg { --sea: #3fa88f57; --green: #0b7561; --green-light: #3fa88f } .thing { stroke: #0c7461 }`;

/** A finger holds its button, and its light shines. All is still: in an `<img>` it would also move for those who want less. */
const device = (strokes: string) =>
  drawing(
    deviceStyle,
    `<linearGradient id="front" x2="0" y2="1"><stop stop-color="#fffdf8"/><stop offset="1" stop-color="#e8dfcf"/></linearGradient>
${fromSetup('tabletop', 'translate(112 79) scale(.656)')}
<ellipse cx="150" cy="121" rx="66" ry="8" opacity=".19"/>
<rect x="100" y="70" width="100" height="52" rx="20" fill="#2c615e"/>
<rect x="100" y="20" width="100" height="97" rx="20" fill="url(#front)" stroke="#e2d8c6"/>
${thing(strokes, 'translate(127.8 29.8) scale(1.85)', 1.75)}
<circle cx="150" cy="96" r="9" fill="#cfc8ba"/>
${fromSetup('greenshc_ring_', 'translate(178 92.5)')}
${fromSetup('Finger', 'translate(134 94) scale(.7)')}`,
  );

const serviceStyle = `
  .ground { fill: #dcece7 } .glow { fill: #f6f3ec } .thing { stroke: #0c7461 }
  @media (prefers-color-scheme: dark) {
    .ground { fill: #1d2f2b } .glow { fill: #27403a } .thing { stroke: #7fd6c2 }
  }
  .glow { transform-origin: 150px 90px; animation: breathe 5s ease-in-out infinite }
  @keyframes breathe { 50% { transform: scale(1.12) } }
  @media (prefers-reduced-motion: reduce) { .glow { animation: none } }`;

const service = (strokes: string) =>
  drawing(
    serviceStyle,
    `<rect class="ground" width="300" height="180"/><circle class="glow" cx="150" cy="90" r="66"/>
${thing(strokes, 'translate(102 42) scale(4)', 1.25)}`,
  );

const presentation = (picture: string) =>
  `<!doctype html><meta name="color-scheme" content="light dark"><style>body{margin:0}svg{display:block;width:100%}</style>${picture}`;

/** "device-lamp.svg" shows a device, "service-GR_Icons_System_clock.html" presents a service. */
export function drawFile(name: string): Answer | undefined {
  const [, kind, symbol] = /^(device|service)-(\w+)\.(?:svg|html)$/.exec(name) ?? [];
  const strokes = symbol && strokesOf(kind === 'device' ? `GR_Icons_Device_${symbol}` : symbol);
  if (!strokes) return undefined;
  return kind === 'device'
    ? new Answer(device(strokes), 'image/svg+xml')
    : new Answer(presentation(service(strokes)), 'text/html; charset=utf-8');
}

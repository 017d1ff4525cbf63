import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { Answer } from '../server/answers.ts';

const sprite = resolve(import.meta.dirname, '../../public/images/sprite.symbol.svg');

/** The strokes of one of the app's symbols, on a field of 24 by 24. */
function strokesOf(symbol: string): string | undefined {
  const found = new RegExp(`<symbol id="${symbol}"[^>]*>(.*?)</symbol>`, 's');
  return found.exec(readFileSync(sprite, 'utf8'))?.[1];
}

const colours = `
  .ground { fill: #dcece7 } .glow { fill: #f6f3ec } .thing { stroke: #0c7461 }
  @media (prefers-color-scheme: dark) {
    .ground { fill: #1d2f2b } .glow { fill: #27403a } .thing { stroke: #7fd6c2 }
  }`;

const drawing = (
  strokes: string,
  style = '',
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 180">
<style>${colours}${style}</style>
<rect class="ground" width="300" height="180"/><circle class="glow" cx="150" cy="90" r="66"/>
<g class="thing" transform="translate(102 42) scale(4)" fill="none" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round">${strokes}</g>
</svg>`;

const breathing = `
  .glow { transform-origin: 150px 90px; animation: breathe 5s ease-in-out infinite }
  @keyframes breathe { 50% { transform: scale(1.12) } }
  @media (prefers-reduced-motion: reduce) { .glow { animation: none } }`;

const presentation = (picture: string) =>
  `<!doctype html><meta name="color-scheme" content="light dark"><style>body{margin:0}svg{display:block;width:100%}</style>${picture}`;

/** "device-lamp.svg" shows a device, "service-GR_Icons_System_clock.html" presents a service. */
export function drawFile(name: string): Answer | undefined {
  const [, kind, symbol] = /^(device|service)-(\w+)\.(?:svg|html)$/.exec(name) ?? [];
  const strokes = symbol && strokesOf(kind === 'device' ? `GR_Icons_Device_${symbol}` : symbol);
  if (!strokes) return undefined;
  return kind === 'device'
    ? new Answer(drawing(strokes), 'image/svg+xml')
    : new Answer(presentation(drawing(strokes, breathing)), 'text/html; charset=utf-8');
}

import { globSync, readFileSync, writeFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** An argument, with at most one function in it. */
const colour = String.raw`\s*((?:[^(),]|\([^()]*\))+)`;
const twoColours = new RegExp(String.raw`light-dark\(${colour},${colour}\)`, 'g');

/** One of the two is always nothing, the other makes way for the colour behind it. */
const switches = `:root{--by-day:initial;--by-night: }
@media (prefers-color-scheme:dark){:root{--by-day: ;--by-night:initial}}
`;

/** Says `light-dark()` in a way that all web views know. */
const translate = (styles: string): string =>
  styles
    .replace(/:root\s*\{\s*color-scheme/, `${switches}$&`)
    .replaceAll(twoColours, 'var(--by-day,$1) var(--by-night,$2)');

/**
 * What is younger than the build's target and, where it is unknown, takes a whole declaration or rule with it. What is
 * only missed, such as a better place to break a line, may be used.
 */
const tooNew = [
  /\blight-dark\(/,
  /\b(?:rgb|hsl|hwb|lab|lch|oklab|oklch|color)\(\s*from\b/,
  /[\s:,(](?:linear|if|round|mod|rem|abs|sign|attr|anchor|anchor-size|calc-size|sibling-\w+|contrast-color|shape)\(/,
  /[{};]\s*&/,
  /@(?:scope|function)\b|@container[^{]*\b(?:style|scroll-state)\(/,
  /:(?:open|popover-open|dir|state|user-valid|user-invalid|details-content)\b/,
];

/** Holds all styles to the build's target, also those in `public`, which the build only copies. */
export const olderStyles: Plugin = {
  name: 'older-styles',
  apply: 'build',
  writeBundle({ dir }) {
    for (const file of globSync(`${dir}/**/*.{css,svg}`)) {
      const styles = readFileSync(file, 'utf8');
      const translated = translate(styles);
      if (translated !== styles) writeFileSync(file, translated);
      for (const feature of tooNew) {
        const [found] = feature.exec(translated) ?? [];
        if (found) this.error(`${file}: "${found.trim()}" is unknown to some of the app's web views`);
      }
    }
  },
};

import { appendFileSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { defineConfig, normalizePath, type Plugin, type Rolldown } from 'vite';
import { olderStyles } from './tools/olderStyles.ts';

type Modules = Parameters<Extract<Rolldown.CodeSplittingGroup['name'], Function>>[1];

/**
 * What the app needs one after the other: for the first screen, behind the sign-in, and before a home can be seen. Left
 * alone, each of these would come in up to a hundred files, a few at a time. The gallery shares them, so what the shell
 * sets going stays outside.
 */
const stages: [name: string, entries: string[]][] = [
  ['start', ['index.html']],
  ['inside', ['src/shell/inside.ts']],
  ['home', ['src/home/homeScreen.tsx', 'src/pluginApi/pluginEnvironment.ts', 'src/config/laterTexts.ts']],
];

/** Each module that the stages bring with them, with the first one that needs it. */
function stageByModule(modules: Modules): Map<string, string> {
  const found = new Map<string, string>();
  for (const [stage, entries] of stages) {
    const added = new Set(entries.map((path) => normalizePath(resolve(import.meta.dirname, path))));
    for (const id of added) {
      for (const imported of modules.getModuleInfo(id)?.importedIds ?? []) {
        if (!found.has(imported) && !imported.includes('/es-toolkit/')) added.add(imported);
      }
    }
    for (const id of added) found.set(id, stage);
  }
  return found;
}

const isEntry = (id: string): boolean =>
  stages.some(([, entries]) => entries.some((path) => id.endsWith(`/${path}`)));

let stageOf: Map<string, string> | undefined;

function chunkName(id: string, modules: Modules): string | undefined {
  stageOf ??= stageByModule(modules);
  return isEntry(id) || id.includes('/es-toolkit/') || id.includes('/src/shell/')
    ? undefined
    : stageOf.get(id);
}

/**
 * Whoever was signed in on this phone probably still is: what stands behind the sign-in is then fetched together with
 * the landing screen, not after it.
 */
const fetchAhead: Plugin = {
  name: 'fetch-ahead',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {}, path }) {
      if (path !== '/index.html') return [];
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
      const wanted = new Set(chunks.filter(({ moduleIds }) => moduleIds.some(isEntry)));
      for (const { imports } of wanted) {
        for (const chunk of chunks) if (imports.includes(chunk.fileName)) wanted.add(chunk);
      }
      const missing = [...wanted].map(({ fileName }) => fileName).filter((file) => !html.includes(file));
      const files = JSON.stringify(missing.map((file) => `/${file}`));
      const children = `if (localStorage.getItem('brivola.slots')) for (const href of ${files})
        document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));`;
      // At the top: a script behind the styles would wait for them.
      return [{ tag: 'script', children, injectTo: 'head-prepend' }];
    },
  },
};

const licenses = 'licenses.txt';

/** The font comes with the styles, which `build.license` doesn't follow. */
const fontLicense: Plugin = {
  name: 'font-license',
  writeBundle({ dir }) {
    const font = '@fontsource-variable/figtree';
    const text = readFileSync(resolve(import.meta.dirname, 'node_modules', font, 'LICENSE'), 'utf8');
    appendFileSync(`${dir}/${licenses}`, `\n## ${font}\n\n${text}`);
  },
};

export default defineConfig({
  plugins: [fetchAhead, olderStyles, fontLicense],
  build: {
    // `lib` in tsconfig.json goes with it.
    target: ['chrome111', 'safari16.4'],
    outDir: 'dist',
    license: { fileName: licenses },
    rolldownOptions: {
      input: { app: 'index.html', gallery: 'gallery.html' },
      output: {
        codeSplitting: {
          includeDependenciesRecursively: false,
          groups: [
            { name: chunkName, debugName: 'stages' },
            // Plug-ins get all of it, the first screen needs a little.
            { name: 'toolkit', test: /es-toolkit/, entriesAware: true, entriesAwareMergeThreshold: 20_000 },
          ],
        },
        chunkFileNames: ({ name }) => `assets/${name.split('~')[0]}-[hash].js`,
      },
    },
  },
});

import type { Plugin, Rolldown } from 'vite';

/** What the app has fetched by the time a home is seen. */
const homeEntries = [
  'index.html',
  'src/shell/inside.ts',
  'src/shell/routes/screens.ts',
  'src/config/laterTexts.ts',
  'src/pluginApi/pluginEnvironment.ts',
  'src/home/homeScreen.tsx',
];

/** In bytes. A smaller screen is the frame around others, or the end of several ways. */
const frame = 5000;

/** The items and all that they lead to. */
function reach<T>(items: Iterable<T>, next: (item: T) => Iterable<T>): Set<T> {
  const reached = new Set(items);
  for (const item of reached) for (const other of next(item)) reached.add(other);
  return reached;
}

/** Builds the app and weighs what a screen fetches against what it needs; the worst screen decides. */
export async function compareFiles(root: string): Promise<number> {
  const { build, normalizePath } = await import('vite');
  const modules = new Map<string, Rolldown.ModuleInfo>();
  const notes: Plugin = {
    name: 'notes',
    buildEnd() {
      for (const id of this.getModuleIds()) modules.set(id, this.getModuleInfo(id)!);
    },
  };
  const built = (await build({ root, logLevel: 'error', plugins: [notes] })) as Rolldown.RolldownOutput;
  const chunks = built.output.filter((file) => file.type === 'chunk');
  const byFile = new Map(chunks.map((chunk) => [chunk.fileName, chunk]));
  const withImports = (start: Rolldown.OutputChunk[]) =>
    reach(start, ({ imports }) => imports.flatMap((file) => byFile.get(file) ?? []));
  const idOf = (path: string) => normalizePath(`${root}/${path}`);
  const holding = (id: string) => chunks.filter(({ moduleIds }) => moduleIds.includes(id));

  const atHome = withImports(homeEntries.flatMap((path) => holding(idOf(path))));
  const screens = modules.get(idOf('src/shell/routes/screens.ts'))!.dynamicallyImportedIds;
  const shares = screens.map((screen) => {
    const needed = reach([screen], (id) => modules.get(id)?.importedIds ?? []);
    let [fetched, own] = [0, 0];
    for (const chunk of withImports(holding(screen))) {
      if (atHome.has(chunk)) continue;
      for (const [id, { renderedLength }] of Object.entries(chunk.modules)) {
        fetched += renderedLength;
        const isOtherScreen = id !== screen && screens.includes(id) && renderedLength > frame;
        if (needed.has(id) && !isOtherScreen) own += renderedLength;
      }
    }
    return own ? fetched / own : 1;
  });
  return Math.max(...shares);
}

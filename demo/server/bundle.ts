import { createHash, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';

interface Script {
  entry: string;
  /** Global name that the script's exports get. */
  name: string;
  alias?: Record<string, string>;
  minify?: boolean;
}

interface KeptScript {
  code: string;
  /** When each of its files was changed last. */
  files: Record<string, number>;
}

const kept = resolve(import.meta.dirname, '../../node_modules/.cache/scripts');

const changeOf = (file: string): number | undefined => statSync(file, { throwIfNoEntry: false })?.mtimeMs;

/** One module with all it imports, as a classic script. Every test run would bundle the same ones dozens of times. */
export async function bundleScript(script: Script): Promise<string> {
  const key = createHash('sha256').update(JSON.stringify(script)).digest('hex');
  const place = resolve(kept, `${key}.json`);
  if (existsSync(place)) {
    const { code, files }: KeptScript = JSON.parse(readFileSync(place, 'utf8'));
    if (Object.entries(files).every(([file, change]) => changeOf(file) === change)) return code;
  }
  const made = await bundle(script);
  mkdirSync(kept, { recursive: true });
  // Whole or not at all: others may read it.
  const draft = `${place}.${randomUUID()}`;
  writeFileSync(draft, JSON.stringify(made));
  renameSync(draft, place);
  return made.code;
}

async function bundle({ entry, name, alias = {}, minify = false }: Script): Promise<KeptScript> {
  // Loaded with the first script: it takes longer than all the rest of the server.
  const { build } = await import('vite');
  const files = [import.meta.filename];
  const result = await build({
    configFile: false,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    // Also under test, where the build would call the development runtime.
    oxc: { jsx: { runtime: 'automatic', development: false } },
    resolve: { alias },
    // Also those of which nothing but a constant is left in the script.
    plugins: [
      {
        name: 'note-files',
        buildEnd() {
          files.push(...this.getModuleIds());
        },
      },
    ],
    build: {
      write: false,
      minify,
      target: 'es2023',
      lib: { entry, name, formats: ['iife'] },
      rollupOptions: { output: { exports: 'named' } },
    },
  });
  const outputs = (Array.isArray(result) ? result : [result]).flatMap((each) =>
    'output' in each ? each.output : [],
  );
  const code = outputs.find((output) => output.type === 'chunk')?.code;
  if (!code) throw new Error(`${entry} gave no script`);
  const changes = files.map((file) => [file, changeOf(file)]).filter(([, change]) => change !== undefined);
  return { code, files: Object.fromEntries(changes) };
}

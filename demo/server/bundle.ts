interface Script {
  entry: string;
  /** Global name that the script's exports get. */
  name: string;
  alias?: Record<string, string>;
}

/** One module with all it imports, as a classic script. */
export async function bundleScript({ entry, name, alias = {} }: Script): Promise<string> {
  // Loaded with the first script: it takes longer than all the rest of the server.
  const { build } = await import('vite');
  const result = await build({
    configFile: false,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    // Also under test, where the build would call the development runtime.
    oxc: { jsx: { runtime: 'automatic', development: false } },
    resolve: { alias },
    build: {
      write: false,
      minify: false,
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
  return code;
}

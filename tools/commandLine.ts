import { parseArgs, type ParseArgsOptionsConfig } from 'node:util';

export function fail(message: string): never {
  console.error(message);
  process.exit(1);
}

/** Ends the program after "--help" and after an option that it doesn't know. */
export function readOptions<T extends ParseArgsOptionsConfig>(usage: string, options: T) {
  const help = { type: 'boolean' } as const;
  try {
    const { values } = parseArgs<{ options: T & { help: typeof help } }>({ options: { ...options, help } });
    if (!(values as { help?: boolean }).help) return values;
  } catch (error) {
    fail(`${(error as Error).message}\n\n${usage}`);
  }
  console.log(usage);
  return process.exit();
}

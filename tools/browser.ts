import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import chromium, { inflate, setupLambdaEnvironment } from '@sparticuz/chromium';

const modules = resolve(import.meta.dirname, '../node_modules');
const home = join(modules, '.cache/chromium');

let unpacking: Promise<void> | undefined;

/** The package unpacks into the temporary folder, which may hold another project's version. */
async function unpack(): Promise<void> {
  mkdirSync(dirname(home), { recursive: true });
  const folder = mkdtempSync(`${home}-`);
  const temporary = process.env.TMPDIR;
  process.env.TMPDIR = folder;
  try {
    const path = await chromium.executablePath();
    if (execFileSync('ldd', [path], { encoding: 'utf8' }).includes('not found')) {
      await inflate(join(modules, '@sparticuz/chromium/bin/al2023.tar.br'));
    }
    // The package's own list of font folders names places that don't exist; without a font no text is drawn.
    const fonts = '<dir prefix="relative">fonts</dir><dir>/usr/share/fonts</dir><cachedir prefix="xdg"/>';
    writeFileSync(join(folder, 'fonts/fonts.conf'), `<fontconfig>${fonts}</fontconfig>`);
    // Whole or not at all: several test runs may start at once.
    if (!existsSync(home)) renameSync(folder, home);
  } finally {
    rmSync(folder, { recursive: true, force: true });
    if (temporary === undefined) delete process.env.TMPDIR;
    else process.env.TMPDIR = temporary;
  }
}

/** Where no other browser is found, Playwright takes its own. All projects on a machine share it. */
function fetchOwn(): void {
  const cli = join(modules, 'playwright-core/cli.js');
  const { status } = spawnSync(process.execPath, [cli, 'install', '--only-shell', 'chromium'], {
    // What it says goes to stderr: stdout may hold a report for a program.
    stdio: ['ignore', 2, 2],
  });
  if (status === 0) return;
  throw new Error(
    'The browser for the tests could not be downloaded, as the lines above tell. Is this machine online? An installed Chromium or Chrome does as well: name it in CHROMIUM_PATH.',
  );
}

/** The Chromium named in CHROMIUM_PATH, else the packaged one, unpacked once: that runs on Linux x64 only. */
export async function installedBrowser(): Promise<string | undefined> {
  const named = process.env.CHROMIUM_PATH;
  if (named) {
    if (!existsSync(named)) throw new Error(`CHROMIUM_PATH names no file: ${named}`);
    return named;
  }
  if (process.platform !== 'linux' || process.arch !== 'x64') return undefined;
  if (!existsSync(home)) await (unpacking ??= unpack());
  if (existsSync(join(home, 'al2023'))) setupLambdaEnvironment(join(home, 'al2023/lib'));
  process.env.FONTCONFIG_PATH ??= join(home, 'fonts');
  return join(home, 'chromium');
}

/** For Playwright's `executablePath`: where this gives none, the browser that Playwright finds by itself is there. */
export async function browserPath(): Promise<string | undefined> {
  const path = await installedBrowser();
  if (!path) fetchOwn();
  return path;
}

/** Vitest calls this once before tests that need a browser. */
export async function setup(): Promise<void> {
  await browserPath();
}

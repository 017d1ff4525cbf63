/*
 * Runs tools/install.js as a real process against throwaway projects and checks what it leaves in
 * node_modules. Each project gets a scripted npm that fails in the way the "breaks" file names and
 * deletes that file first, so the same fault can't strike twice. The first group of tests expects
 * one start to get over a broken download; the second expects a start to fail, and the next one in
 * the same folder to succeed.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join, resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';

/**
 * The scripted npm goes through these in order and the first tests check the same list. A break at
 * "library" exits before "late" is reached, while one at "late" leaves the other three in place.
 */
const packages = ['own-node', 'binding', 'library', 'late'];

/**
 * Adds what is missing, but the download named in "breaks" breaks off once. It minds that for the last two only. What is
 * "late" comes on the project's own Node, and leaves half of itself behind. With "disk" it is the disk that runs full.
 */
const npm = `
import { copyFileSync, existsSync, mkdirSync, readFileSync, rmSync, symlinkSync, truncateSync } from 'node:fs';
if (process.argv[2] === 'ci') rmSync('node_modules', { recursive: true, force: true });
for (const name of ${JSON.stringify(packages)}) {
  const folder = 'node_modules/' + name + '/bin';
  if (existsSync('node_modules/' + name)) continue;
  if (name === 'late' && !process.env.PATH.includes('own-node')) continue;
  if (existsSync('breaks') && readFileSync('breaks', 'utf8') === name) {
    rmSync('breaks');
    if (name === 'late') mkdirSync('node_modules/late');
    if (name === 'library' || name === 'late') process.exit(1);
    continue;
  }
  mkdirSync(folder, { recursive: true });
  if (name !== 'own-node') continue;
  copyFileSync('node', folder + '/node');
  mkdirSync('node_modules/.bin');
  symlinkSync('../own-node/bin/node', 'node_modules/.bin/node');
}
const broken = existsSync('breaks') && readFileSync('breaks', 'utf8');
if (process.argv[2] === 'install' && /disk/.test(broken)) {
  rmSync('breaks');
  truncateSync('node_modules/own-node/bin/node');
  if (broken === 'disk, stopped') process.kill(process.ppid, 'SIGINT');
}`;

/**
 * Loaded with `--import`, this runs before the script. It changes `process.versions` only, so
 * `process.version` still tells the real one.
 */
const asOldNode =
  'data:text/javascript,Object.defineProperty(process,"versions",{value:{...process.versions,node:"20.0.0"}})';

/** A project whose packages are still to come. Returns what starts it. */
function newProject(breaks: string, isOld = false, starts = true) {
  const folder = mkdtempSync(join(tmpdir(), 'install-'));
  // Registers with the running test, so `newProject` can only be called inside one.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const write = (file: string, text: string) => writeFileSync(join(folder, file), text, { mode: 0o755 });
  write('package.json', '{ "type": "module", "optionalDependencies": { "own-node": "24.0.0" } }');
  write('package-lock.json', '{}');
  write('npm-cli.js', npm);
  write('breaks', breaks);
  // Hands over to the Node that runs the tests, so its `--version` equals `process.version`. With
  // `starts` false it exits with 1 whatever it is asked.
  write('node', `#!/bin/sh\n${starts ? `exec '${process.execPath}' "$@"` : 'exit 1'}`);

  const options = isOld ? ['--import', asOldNode] : [];
  const start = () =>
    spawnSync(process.execPath, [...options, resolve('tools/install.js')], {
      cwd: folder,
      encoding: 'utf8',
      env: {
        ...process.env,
        // npm looks for programs in the project first, also for the Node that it runs on.
        PATH: [join(folder, 'node_modules/.bin'), dirname(process.execPath), process.env.PATH].join(
          delimiter,
        ),
        npm_execpath: join(folder, 'npm-cli.js'),
      },
    });
  return { folder, start };
}

const nodeVersion = (folder: string): string =>
  spawnSync(join(folder, 'node_modules/.bin/node'), ['--version'], { encoding: 'utf8' }).stdout?.trim();

const downloads: [string, { breaks: string; isOld?: boolean; starts?: boolean }][] = [
  ['what only this kind of machine needs', { breaks: 'binding' }],
  ['what every machine needs', { breaks: 'library' }],
  ['what an old Node leaves out', { breaks: 'late', isOld: true }],
  ['the Node that an old one needs', { breaks: 'own-node', isOld: true }],
  ['a Node that does not start here', { breaks: 'own-node', starts: false }],
  ['what comes after a Node that does not start here', { breaks: 'late', starts: false }],
];
const testHere = test.skipIf(process.platform === 'win32');
testHere.each(downloads)('the download of %s may break off once', (_, { breaks, isOld, starts }) => {
  const { folder, start } = newProject(breaks, isOld, starts);
  const { status, stderr } = start();
  expect(status, stderr).toBe(0);
  // Looks for `bin`, not just the package's folder: a broken "late" leaves an empty folder, which
  // the scripted npm would take for installed and skip.
  expect(packages.filter((name) => !existsSync(join(folder, 'node_modules', name, 'bin')))).toEqual([]);
  expect(nodeVersion(folder)).toBe(process.version);
});

// "disk" is no package's name, so all downloads pass and only `install` empties the Node
// afterwards. A process ended by SIGINT has the status null.
testHere.each([
  ['disk', 20, [1, expect.stringContaining('disk')]],
  ['disk', 24, [1, expect.stringContaining('disk')]],
  ['disk, stopped', 24, [null, '']],
] as const)('half a Node ends no later start: full %s, Node %s', (breaks, version, outcome) => {
  const { folder, start } = newProject(breaks, version < 24);
  const { status, stderr } = start();
  expect([status, stderr]).toEqual(outcome);
  // `existsSync` follows links, so a link whose target is gone counts as absent too.
  expect(existsSync(join(folder, 'node_modules/.bin/node'))).toBe(false);
  expect(start().status).toBe(0);
  expect(nodeVersion(folder)).toBe(process.version);
});

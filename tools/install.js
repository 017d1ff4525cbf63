// Runs before every script, on whatever Node is there: installs the packages when the lock file changed, and with them
// the Node that the project runs on.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { delimiter, dirname, resolve } from 'node:path';

const isWindows = process.platform === 'win32';
const isOld = Number(process.versions.node.split('.')[0]) < 24;
/** Scripts look here first for a program. */
const link = `node_modules/.bin/node${isWindows ? '.cmd' : ''}`;
const stampFile = 'node_modules/.installed';
const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
const stamp = existsSync(stampFile) ? readFileSync(stampFile, 'utf8') : '';
const { dependencies, devDependencies, optionalDependencies } = JSON.parse(
  readFileSync('package.json', 'utf8'),
);
const isInstalled =
  stamp === wanted &&
  // npm may have taken packages away since.
  Object.keys({ ...dependencies, ...devDependencies }).every((name) => existsSync(`node_modules/${name}`));

/**
 * `ci` begins by removing all packages. After `npm run add` they are there, and Windows removes no running program, such as
 * this Node.
 */
const keepsPackages =
  isInstalled || ((isWindows || process.argv.includes('--added')) && (stamp || existsSync(link)));

/** Each kind of machine has a package of its own, and npm takes the one that fits. */
function findOwnNode() {
  return Object.keys(optionalDependencies)
    .map((name) => resolve('node_modules', name, 'bin', isWindows ? 'node.exe' : 'node'))
    .find((file) => existsSync(file));
}

/** Its exit code doesn't tell: an empty file passes for a script without a line, and ends well. */
const runs = (node) => Boolean(spawnSync(node, ['--version'], { encoding: 'utf8' }).stdout);

/** The next start would end with it before this file is read. On Windows its link alone is enough for that. */
function removeHalfNode() {
  const own = findOwnNode();
  if (own && runs(own)) return;
  if (own) rmSync(own);
  rmSync(link, { force: true });
}

function fail(message) {
  removeHalfNode();
  console.error(message);
  process.exit(1);
}

async function npm(...words) {
  const script = process.env.npm_execpath ?? '';
  const [command, ...rest] = script.endsWith('npm-cli.js') ? ['node', script, ...words] : ['npm', ...words];
  const shell = isWindows && command === 'npm';
  // NODE_ENV=production, as set in many containers, would leave out most packages.
  const options = ['--include=dev', '--include=optional', '--loglevel=error'];
  const child = spawn(command, [...rest, ...options], { stdio: 'inherit', shell });
  let stopSignal;
  // npm doesn't end at Ctrl+C: it goes on for a while, then puts back what was there. For `ci` that is nothing: it removes
  // all packages, also those that the next start has installed meanwhile. The signal may come twice: some versions of
  // npm pass it on to their scripts.
  const stop = (signal) => {
    stopSignal = signal;
    if (words[0] === 'ci') child.kill('SIGKILL');
  };
  const signals = ['SIGINT', 'SIGTERM', 'SIGHUP'];
  for (const signal of signals) process.on(signal, stop);
  const status = await new Promise((done) => child.once('exit', done).once('error', done));
  if (stopSignal) removeHalfNode();
  for (const signal of signals) process.off(signal, stop);
  if (stopSignal) process.kill(process.pid, stopSignal);
  if (status !== 0) throw new Error('The packages could not be installed; see the lines above.');
}

/** Up to version 10 npm takes the link away whenever it installs. Without it, it fetches the very Node that it runs on. */
async function assureLink() {
  if (!existsSync(link)) await npm('rebuild');
}

async function install() {
  if (!keepsPackages) await npm('ci');

  // npm leaves out what only this kind of machine needs if its download breaks off, and reports success. A second run adds
  // it, and that needs the project's own Node.
  if (!findOwnNode()) await npm('install', '--no-save');
  const own = findOwnNode();
  if (own && !runs(own)) {
    // Made for another C library, as on Alpine. The installed one stands in for it, or neither npm nor a script would run.
    rmSync(own);
    if (!isOld) symlinkSync(process.execPath, own);
  }
  if (isOld && !findOwnNode()) {
    fail(
      `This project needs Node 24 or newer. It found none of its own for ${process.platform}-${process.arch} (a full disk leaves it out, too), and the installed one is ${process.versions.node}.`,
    );
  }

  // An old Node has left out the packages that are too new for it.
  if (own) process.env.PATH = dirname(own) + delimiter + process.env.PATH;
  await assureLink();
  await npm('install', '--no-save');
  const last = findOwnNode();
  // npm reports success also when the disk runs full.
  if (last && !runs(last)) fail('The Node of this project has come only by half. The disk may be full.');
  await assureLink();
}

if (!isInstalled || ((isOld || findOwnNode()) && !existsSync(link))) {
  console.log('Installing packages …');
  const { PATH } = process.env;
  try {
    await install();
  } catch (error) {
    if (keepsPackages) fail(error.message);
    // One download that breaks off is enough. All that came before it is in npm's cache. It begins anew as the next start
    // would: npm takes a package that has come by half for complete.
    console.log('Trying once more …');
    // Whoever is offline has waited a minute by now. npm still repeats requests, only sooner.
    Object.assign(process.env, { PATH, npm_config_fetch_retry_mintimeout: '1000' });
    await install().catch(({ message }) => fail(message));
  }
}
if (!isInstalled) writeFileSync(stampFile, wanted);

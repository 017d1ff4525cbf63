import { spawnSync } from 'node:child_process';
// Runs before every script, on whatever Node is there: installs the packages when the lock file changed.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const stampFile = 'node_modules/.installed';
const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
const installed = existsSync(stampFile) ? readFileSync(stampFile, 'utf8') : '';

if (installed !== wanted) {
  console.log('Installing packages …');
  const npm = process.env.npm_execpath;
  const result = npm?.endsWith('.js')
    ? spawnSync(process.execPath, [npm, 'ci', '--loglevel=error'], { stdio: 'inherit' })
    : spawnSync('npm', ['ci', '--loglevel=error'], { stdio: 'inherit', shell: process.platform === 'win32' });
  if (result.status !== 0) {
    console.error('The packages could not be installed; see the lines above.');
    process.exit(1);
  }
  writeFileSync(stampFile, wanted);
}

const hasOwnNode = existsSync('node_modules/.bin/node') || existsSync('node_modules/.bin/node.cmd');
if (!hasOwnNode && Number(process.versions.node.split('.')[0]) < 24) {
  console.error(
    `This project needs Node 24 or newer. It found none of its own for ${process.platform}-${process.arch}, and the installed one is ${process.versions.node}.`,
  );
  process.exit(1);
}

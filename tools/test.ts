// All checks, each with its output kept together; the slow ones run side by side.
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { browserPath } from './browser.ts';
import { fail, readOptions } from './commandLine.ts';

const usage = `npm test: runs all checks. It has no options; single suites are
  npm run unit | components | journeys -- FILE`;
readOptions(usage, {});

const results = mkdtempSync(join(tmpdir(), 'tests-'));
const suites: string[] = [];

function run(title: string, command: string, options: string): Promise<boolean> {
  const started = Date.now();
  return new Promise((resolve) => {
    // Windows starts these from its shell only, and that wants backslashes in a program's path.
    const child = spawn(`${join('node_modules/.bin', command)} ${options}`, {
      env: { ...process.env, FORCE_COLOR: process.stdout.isTTY ? '1' : '0' },
      shell: true,
    });
    let output = '';
    child.stdout.on('data', (data) => (output += data));
    child.stderr.on('data', (data) => (output += data));
    child.on('error', (error) => (output += error.message));
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1);
      console.log(`${code === 0 ? '✓' : '✗'} ${title} (${seconds} s)`);
      if (code !== 0) console.log(output);
      resolve(code === 0);
    });
  });
}

function vitest(project: string): Promise<boolean> {
  const file = join(results, `${project}.json`);
  suites.push(file);
  const output = `--reporter=default --reporter=json --outputFile="${file}"`;
  return run(`tests: ${project}`, 'vitest', `run --project ${project} ${output}`);
}

await browserPath().catch((error: Error) => fail(error.message));
// What runs in a browser comes one after the other: side by side they only slow each other down.
const outcomes = await Promise.all([
  run('types', 'tsc', '--noEmit'),
  run('lint', 'oxlint', '--type-aware'),
  run('format', 'oxfmt', '--check'),
  run('build', 'vite', 'build'),
  vitest('unit'),
]);
outcomes.push(await vitest('components'));
if (outcomes[3]) outcomes.push(await vitest('journeys'));

let passed = 0;
let failed = outcomes.filter((ok) => !ok).length;
for (const file of suites) {
  try {
    const report = JSON.parse(readFileSync(file, 'utf8'));
    passed += report.numPassedTests;
    failed = Math.max(failed, report.numFailedTests);
  } catch {
    // A suite that never reported has failed as a whole and is counted above.
  }
}
console.log(`${passed} passed, ${failed} failed`);
process.exit(outcomes.every(Boolean) ? 0 : 1);

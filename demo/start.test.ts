/*
 * Runs the command line scripts as child processes and checks what they print. A listener keeps
 * one port occupied until all tests are done, so the clash of ports is a real one.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { networkInterfaces } from 'node:os';
import { afterAll, expect, onTestFinished, test } from 'vitest';

const taken = createServer();
// Port 0 lets the system choose a free port, whose number is known only once it listens.
await new Promise<void>((resolve) => taken.listen(0, '127.0.0.1', resolve));
const port = String((taken.address() as { port: number }).port);
afterAll(() => void taken.close());

test.each([
  ['demo/start.ts', ['--port', port], `Port ${port} is taken`],
  ['demo/start.ts', ['--port', 'x'], '--port must be a number'],
  ['demo/start.ts', ['--colour', 'red'], "Unknown option '--colour'"],
  ['demo/start.ts', ['--seed', 'castle'], 'There is no home "castle"'],
  ['tools/test.ts', ['--colour'], "Unknown option '--colour'"],
  ['tools/test.ts', [], 'CHROMIUM_PATH names no file'],
])('%s %j tells what is wrong', (script, options, message) => {
  // The path to Chromium is overridden, so the last case fails the same way on every computer.
  const { status, stderr } = spawnSync(process.execPath, [script, ...options], {
    encoding: 'utf8',
    env: { ...process.env, CHROMIUM_PATH: '/nowhere' },
  });
  expect(stderr).toContain(message);
  // This would be a line of a stack trace; the user should see the message alone.
  expect(stderr).not.toContain('    at ');
  expect(status).toBe(1);
});

const addresses = Object.values(networkInterfaces())
  .flatMap((found) => found ?? [])
  .filter(({ family, internal }) => family === 'IPv4' && !internal);

// Without an outside IPv4 address no line for phones is printed, so there is nothing to check.
test.runIf(addresses.length > 0)('phones that are let in are told where to find the home', async () => {
  const start = spawn(process.execPath, ['demo/start.ts', '--port', '0', '--host', '0.0.0.0']);
  onTestFinished(() => void start.kill());
  // The first chunk is enough, as the whole text is printed by a single call.
  const [text] = await once(start.stdout, 'data');
  const port = /localhost:(\d+)/.exec(String(text))?.[1];
  expect(String(text)).toContain(`From a phone:  http://${addresses[0]!.address}:${port}`);
});

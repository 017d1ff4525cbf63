import { spawnSync } from 'node:child_process';
import { createServer } from 'node:net';
import { afterAll, expect, test } from 'vitest';

const taken = createServer();
await new Promise<void>((resolve) => taken.listen(0, '127.0.0.1', resolve));
const port = String((taken.address() as { port: number }).port);
afterAll(() => void taken.close());

test.each([
  [['--port', port], `Port ${port} is taken`],
  [['--port', 'x'], '--port must be a number'],
  [['--colour', 'red'], "Unknown option '--colour'"],
  [['--seed', 'castle'], 'There is no home "castle"'],
])('npm start -- %j tells what is wrong', (options, message) => {
  const { status, stderr } = spawnSync(process.execPath, ['demo/start.ts', ...options], { encoding: 'utf8' });
  expect(stderr).toContain(message);
  expect(stderr).not.toContain('    at ');
  expect(status).toBe(1);
});

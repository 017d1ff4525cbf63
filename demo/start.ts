import { fail, readOptions } from '../tools/commandLine.ts';

const usage = `npm start -- [options]
  --port NUMBER   port of the server (4300)
  --host ADDRESS  where it listens (127.0.0.1; 0.0.0.0 lets phones in)
  --seed NAME     which home: lived, empty, virtual, classic21, classic30, migrated, full,
                  devices:1000, full:1000
  --built         serve the built app in place of the sources
  --help          show this`;

if (Number(process.versions.node.split('.')[0]) < 24) {
  fail(`This project needs Node 24 or newer, not ${process.versions.node}. "npm start" brings its own.`);
}

const { port: portText, ...options } = readOptions(usage, {
  port: { type: 'string', default: '4300' },
  host: { type: 'string' },
  seed: { type: 'string' },
  built: { type: 'boolean' },
});
const port = Number(portText);
if (!Number.isInteger(port) || port < 0 || port > 65_535)
  fail(`--port must be a number up to 65535, not "${portText}".`);

// Loaded late, so that a wrong option is answered at once.
const { startDemoHome } = await import('./demoHome.ts');
try {
  const home = await startDemoHome({ ...options, port });
  console.log(
    `\n  Your demo home:  ${home.origin}\n  Sign in as Anna, Ben, Clara or Noah. Stop with Ctrl+C.\n`,
  );
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException;
  if (code === 'EADDRINUSE')
    fail(`Port ${port} is taken. Choose another one: npm start -- --port ${port + 1}`);
  fail(message);
}

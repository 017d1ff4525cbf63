/*
 * Starts the demo home from the command line. The Node version is checked first, then the options
 * and the port, and only then is the server loaded and started. What goes wrong on the way ends in
 * fail with a message; otherwise the addresses to open are printed.
 */
import { networkInterfaces } from 'node:os';
import { fail, readOptions } from '../tools/commandLine.ts';

/**
 * The port named here repeats the default given to readOptions, so the two have to change
 * together.
 */
const usage = `npm start -- [options]
  --port NUMBER   port of the server (4300)
  --host ADDRESS  where it listens (127.0.0.1; 0.0.0.0 lets phones in, and ends the
                  "Blocked request" of a cloud workspace)
  --seed NAME     which home:
                    lived       the usual one
                    empty       just registered, with nothing in it yet
                    virtual     whose central unit is no box, but played by the back end
                    classic21, classic30
                                with an older unit, whose owner can move to a new one
                    migrated    just moved: rooms and devices still want their use
                    full        with 60 devices and 100 messages; full:1000 has a thousand devices
  --local         sign in with a name and a password, without the sign-in page
  --built         serve the built app in place of the sources
  --help          show this

Every password is right except "wrong". The PIN of the front door and of a new lamp is 1234, that of
a Wi-Fi plug any eight digits.

The first phone that signs in decides which language the home speaks: with a German one, rooms, devices and
rules have German names.

While it runs, these addresses show more:
  /pages/events     what can happen: an alarm, a lost connection, new terms
  /pages/unit       central units that nobody has registered yet, with their buttons
  /?platform=iOS    another phone, which sets up Wi-Fi over Bluetooth; &bluetooth=off
  /gallery.html     every shared component`;

// Only the major version counts: "24.1.0" gives 24 and passes.
if (Number(process.versions.node.split('.')[0]) < 24) {
  fail(`This project needs Node 24 or newer, not ${process.versions.node}. "npm start" brings its own.`);
}

/**
 * The port is taken out as text to be checked and converted; the other options go on to
 * startDemoHome as they are.
 */
const { port: portText, ...options } = readOptions(usage, {
  port: { type: 'string', default: '4300' },
  host: { type: 'string' },
  seed: { type: 'string' },
  local: { type: 'boolean' },
  built: { type: 'boolean' },
});
const port = Number(portText);
// Text such as "x" becomes NaN and fails the integer test, as does 80.5. 0 is allowed and lets the
// system choose a port.
if (!Number.isInteger(port) || port < 0 || port > 65_535)
  fail(`--port must be a number up to 65535, not "${portText}".`);

/** A phone knows this computer by its addresses in the local network only. */
function forPhones(origin: string): string {
  // With another host, or none, no address for phones is offered, and the empty string leaves the
  // printed text as it is.
  if (!['0.0.0.0', '::'].includes(options.host ?? '')) return '';
  // The origin has to contain "localhost", which is replaced by each outside IPv4 address while
  // the port stays. A computer with two networks gets two addresses, joined by "or".
  const origins = Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => origin.replace('localhost', address));
  return origins.length > 0 ? `\n  From a phone:  ${origins.join(' or ')}` : '';
}

// Loaded late, so that a wrong option is answered at once.
const { startDemoHome } = await import('./demoHome.ts');
try {
  const home = await startDemoHome({ ...options, port });
  console.log(
    `
  Your demo home:  ${home.origin}${forPhones(home.origin)}
  Sign in as Anna, Ben, Clara or Noah. Stop with Ctrl+C.
  Let something happen:  ${home.origin}/pages/events
`,
  );
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException;
  // The next port is offered as a way out: 4300 leads to 4301. Other errors are told by their
  // message alone.
  if (code === 'EADDRINUSE')
    fail(`Port ${port} is taken. Choose another one: npm start -- --port ${port + 1}`);
  fail(message);
}

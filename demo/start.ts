import { parseArgs } from 'node:util';
import { startDemoHome } from './demoHome.ts';

const { values } = parseArgs({
  options: { port: { type: 'string' }, host: { type: 'string' }, seed: { type: 'string' } },
});
const home = await startDemoHome({ ...values, port: Number(values.port ?? 4300) });
console.log(`The demo home stands at ${home.origin}`);

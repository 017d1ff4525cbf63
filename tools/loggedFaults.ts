// The app logs a failing handler of a store and goes on, also one that would change a frozen record. Such a fault fails the
// test in which it is logged; one that comes after a test's end, the next. Whoever means it mocks the log.
import { afterAll, afterEach } from 'vitest';
import { log } from '../src/log/log.ts';

const faults: TypeError[] = [];

const output = log.methodFactory;
log.methodFactory = (...level) => {
  const write = output(...level);
  return (...message) => {
    write(...message);
    faults.push(...message.filter((part) => part instanceof TypeError));
  };
};
log.rebuild();

function tellFault(): void {
  const [first] = faults.splice(0);
  if (first) throw first;
}
afterEach(tellFault);
// Nothing follows the last test.
afterAll(tellFault);

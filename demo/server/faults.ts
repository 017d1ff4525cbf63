import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { Answer, lateBodies, lostAnswers, Refusal, send } from './answers.ts';

interface Failure {
  /** Without one it is a gateway that answers: in plain text, or in JSON of its own. */
  errorcode?: number;
  json?: boolean;
  status?: number;
  description?: string;
  data?: unknown;
  /** Seconds. */
  retryAfter?: number;
  times?: number;
}

interface Fault {
  method: string;
  pattern: RegExp;
  times: number;
  holds: boolean;
  act(response: ServerResponse): Promise<'answered' | undefined>;
}

/** What tests do to the back end's answers. A pattern is a path, "*" standing for anything. */
export class Faults {
  #faults: Fault[] = [];
  #held: ((outcome: undefined) => void)[] = [];
  #clearings = 0;

  fail(method: string, pattern: string, failure: Failure = {}): void {
    const { errorcode, json = errorcode !== undefined, status = 400, data, retryAfter, times = 1 } = failure;
    const { description = 'Made to fail' } = failure;
    const headers: Record<string, string> =
      retryAfter === undefined ? {} : { 'Retry-After': `${retryAfter}` };
    const answer = json
      ? new Answer(JSON.stringify({ errorcode, description, data }), 'application/json', status, headers)
      : new Answer(description, 'text/plain', status, headers);
    this.#add(method, pattern, times, async (response) => {
      send(response, answer);
      return 'answered';
    });
  }

  /** With `bodyOnly` the head of the answer comes at once. */
  delay(
    method: string,
    pattern: string,
    milliseconds: number,
    { times = Infinity, bodyOnly = false } = {},
  ): void {
    this.#add(method, pattern, times, async (response) => {
      if (bodyOnly) lateBodies.set(response, wait(milliseconds));
      else await wait(milliseconds);
      return undefined;
    });
  }

  /** Answers wait for `release`. */
  hold(method: string, pattern: string): void {
    this.#add(method, pattern, Infinity, () => new Promise((resolve) => this.#held.push(resolve)), true);
  }

  /** Lets the held answers go and holds no more; other faults stay. */
  release(): void {
    this.#faults = this.#faults.filter(({ holds }) => !holds);
    for (const go of this.#held.splice(0)) go(undefined);
  }

  silence(method: string, pattern: string, times = 1, drop = false): void {
    this.#add(method, pattern, times, async (response) => {
      if (drop) response.destroy();
      return 'answered';
    });
  }

  /** The request is carried out, and nobody hears of it. */
  loseAnswer(method: string, pattern: string, times = 1): void {
    this.#add(method, pattern, times, async (response) => {
      lostAnswers.add(response);
      return undefined;
    });
  }

  clear(): void {
    this.#clearings += 1;
    this.release();
    this.#faults = [];
  }

  /** True when a fault has dealt with the request. */
  async meet(method: string, path: string, response: ServerResponse): Promise<boolean> {
    const clearings = this.#clearings;
    for (const fault of this.#faults.filter((each) => matches(each, method, path))) {
      if (--fault.times <= 0) this.#faults = this.#faults.filter((each) => each !== fault);
      if ((await fault.act(response)) === 'answered') return true;
    }
    if (clearings === this.#clearings) return false;
    // It was meant for the home of before.
    response.destroy();
    return true;
  }

  #add(method: string, pattern: string, times: number, act: Fault['act'], holds = false): void {
    if (typeof pattern !== 'string') throw new Refusal('missingArgument', 'A path pattern is missing');
    const parts = pattern.split('*').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'));
    this.#faults.push({ method, pattern: new RegExp(`^${parts.join('.*')}$`), times, act, holds });
  }
}

const matches = ({ method, pattern }: Fault, wanted: string, path: string) =>
  (method === '*' || method === wanted) && pattern.test(path);

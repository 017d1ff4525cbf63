import { cancelable, expiry } from './promiseUtils.ts';

const DEFAULT_TIMEOUT = 30_000;

/** Fails as canceled when the server stays silent for longer than the call allows. */
async function inTime<T>(work: Promise<T>, timeout: number | undefined, end: () => void): Promise<T> {
  const answer = cancelable(work);
  const giveUp = () => {
    answer.cancelAndStop();
    end();
  };
  // After a sleep the answer may lie there already, perhaps with a token that comes only once.
  const cancelExpiry = expiry(giveUp, timeout || DEFAULT_TIMEOUT);
  try {
    return await answer.promise;
  } finally {
    cancelExpiry();
  }
}

/** Resolves with the response head. */
export function fetchInTime(url: string, init: RequestInit, timeout?: number): Promise<Response> {
  const connection = new AbortController();
  const response = fetch(url, {
    ...init,
    signal: connection.signal,
    // Else the browser holds back a question that is asked again, for 20 s, until the first one is answered.
    cache: 'no-store',
  });
  return inTime(response, timeout, () => connection.abort());
}

let lastPiece = -Infinity;

/** For how long no piece of any answer has come, in milliseconds, by a clock that nobody can set back. */
export const silence = (): number => performance.now() - lastPiece;

/** Piece by piece: a long answer may take its time, one that stops midway must not be waited for. */
export async function textOf({ body }: Response, timeout?: number): Promise<string> {
  if (!body) return '';
  const reader = body.getReader();
  const decoder = new TextDecoder();
  const end = () => void reader.cancel().catch(() => {});
  let text = '';
  for (;;) {
    const { done, value } = await inTime(reader.read(), timeout, end);
    lastPiece = performance.now();
    if (done) return text + decoder.decode();
    text += decoder.decode(value, { stream: true });
  }
}

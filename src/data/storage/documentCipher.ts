import { lateFile } from '../transport/lateFile.ts';
import type { CipherAnswer, CipherTasks } from './cipherWorker.ts';
import { inTime } from './inTime.ts';
import type { SignedJson } from './jsonSignature.ts';

let worker: Worker | undefined;
let hasFailed = false;

function startWorker(): Worker {
  const started = new Worker(new URL('./cipherWorker.ts', import.meta.url), { type: 'module' });
  started.addEventListener('error', () => (hasFailed = true));
  return started;
}

/** Takes a while: fetched and started, the worker has its answers sooner. */
export function prepareCipher(): void {
  if (hasFailed) return;
  try {
    worker ??= startWorker();
  } catch {
    hasFailed = true;
  }
}

async function ask(task: keyof CipherTasks, given: unknown[]): Promise<CipherAnswer> {
  const { port1, port2 } = new MessageChannel();
  const ending = new AbortController();
  const answer = new Promise<CipherAnswer>((resolve, reject) => {
    port1.onmessage = ({ data }) => resolve(data);
    worker!.addEventListener('error', reject, ending);
    worker!.postMessage([task, ...given], [port2]);
  });
  return inTime(answer, 'cipher').finally(() => {
    ending.abort();
    port1.close();
  });
}

let loading: Promise<CipherTasks> | undefined;

/** A start reads many documents at once. */
function loadTasks(): Promise<CipherTasks> {
  loading ??= lateFile(async () => (await import('./cipherTasks.ts')).tasks).finally(
    () => (loading = undefined),
  );
  return loading;
}

/** Megabytes of plug-ins would hold up the screen, so a worker does it. Where none answers it is done here. */
async function run(task: keyof CipherTasks, ...given: [content: any, key: string]): Promise<any> {
  prepareCipher();
  const answer = hasFailed ? undefined : await ask(task, given).catch(() => void (hasFailed = true));
  if (!answer) return (await loadTasks())[task](...given);
  if ('failure' in answer) throw answer.failure;
  return answer.result;
}

export const encipher = (content: unknown, passPhrase: string): Promise<unknown> =>
  run('encryptJson', content, passPhrase);

export const decipher = (enciphered: unknown, passPhrase: string): Promise<unknown> =>
  run('decryptJson', enciphered, passPhrase);

/** Tells for each whether the signature fits. */
export const findSigned = (list: readonly SignedJson[], publicKey: string): Promise<boolean[]> =>
  run('findSigned', list, publicKey);

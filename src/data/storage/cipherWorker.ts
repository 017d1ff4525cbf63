// Runs beside the app.
import { tasks } from './cipherTasks.ts';

export type CipherTasks = typeof tasks;
export type CipherAnswer = { result: unknown } | { failure: unknown };

addEventListener('message', async ({ data, ports }: MessageEvent) => {
  const [task, ...given] = data as [keyof CipherTasks, never, string];
  // Turning a rejection into an answer lets the caller throw it again; left unhandled here, it
  // would leave the caller without any answer.
  const answer = await tasks[task](...given).then(
    (result): CipherAnswer => ({ result }),
    (failure: unknown): CipherAnswer => ({ failure }),
  );
  ports[0]!.postMessage(answer);
});

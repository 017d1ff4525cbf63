import { staticConfig } from '../../config/staticConfig.ts';
import { getAllCapabilityStates } from '../../data/transport/homeOperations.ts';

export interface Poll {
  cancel(): void;
}

/**
 * Runs `tick` after the first delay, then each time `pause` ms after it has ended. A tick under way at the
 * cancellation asks `isCancelled` before it acts on its answer.
 */
export function startPoll(
  tick: (isCancelled: () => boolean) => Promise<void>,
  firstDelay: number,
  pause: number,
): Poll {
  let cancelled = false;
  let timer: ReturnType<typeof setTimeout>;
  const run = async () => {
    await tick(() => cancelled);
    if (!cancelled) timer = setTimeout(run, pause);
  };
  timer = setTimeout(run, firstDelay);
  return {
    cancel() {
      cancelled = true;
      clearTimeout(timer);
    },
  };
}

type ProbeResult = 'answered' | 'tokenExpired' | 'failed';

/** Asks the central unit for something only it can answer. No error handler repeats the request. */
export async function probeShc(): Promise<ProbeResult> {
  const { statesNotAvailable, tokenLifeTimeExpired } = staticConfig.errorCodes;
  try {
    await getAllCapabilityStates(true);
    return 'answered';
  } catch (error) {
    const code = (error as { errorcode?: number } | undefined)?.errorcode;
    if (code === statesNotAvailable) return 'answered';
    return code === tokenLifeTimeExpired ? 'tokenExpired' : 'failed';
  }
}

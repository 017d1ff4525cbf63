import { onDeInitialize } from '../data/deInitialisation.ts';
import { replaceConnection } from '../data/events/webSocketConnection.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';

/** The page that registers. */
export type Registrar = 'ValidateConfiguration' | 'ClassicInstallationWizard' | 'RegisterVShc';

interface Run {
  registrar: Registrar;
  register: () => Promise<any>;
  outcome: Promise<any>;
}

/**
 * Pauses take a page away and make it anew, and a registration that is sent twice is refused. So it runs out here, and
 * the new page takes up what the old one has begun.
 */
let run: Run | undefined;

export function forgetRegistration(): void {
  run = undefined;
}
onDeInitialize(forgetRegistration);
listenTo({ onSetRegistrationData: forgetRegistration }, actions);

function begin<T>(
  registrar: Registrar,
  register: () => Promise<T>,
  before?: () => Promise<void>,
): Promise<T> {
  const work = async () => {
    await before?.();
    const result = await register();
    // One that is open listens to the account's former unit, or to none.
    replaceConnection();
    return result;
  };
  const outcome = work();
  // Nobody may be there to hear of a failure.
  outcome.catch(() => {});
  run = { registrar, register, outcome };
  return outcome;
}

/** Ends with the event stream of the new home. */
export const runRegistration = <T>(registrar: Registrar, register: () => Promise<T>): Promise<T> =>
  begin(registrar, register);

/** What the page has begun before it was made anew, be it ended or not. */
export function earlierRegistration<T>(registrar: Registrar): Promise<T> | undefined {
  return run?.registrar === registrar ? run.outcome : undefined;
}

/** Fails as before while the user has not read the terms to their end. */
export function registerAfterTerms<T>(failure: unknown): Promise<T> {
  const { registrar, register } = run!;
  return begin(registrar, register, () =>
    redirectToTermsAndCondition().catch(() => {
      throw failure;
    }),
  );
}

import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { ErrorRecord } from '../records/records.ts';
import { platformAdapter } from './platformAdapter.ts';

/** Only a refusal, or having nothing to refresh with, ends the sign-in: a server out of reach does not. */
export const renewToken = (): Promise<'renewed' | 'refused' | 'unreachable'> =>
  platformAdapter.refreshToken().then(
    (isRenewed) => (isRenewed ? 'renewed' : 'refused'),
    (failure: Partial<ErrorRecord>) => (failure.errorcode === undefined ? 'refused' : 'unreachable'),
  );

/** For whoever gets no further without a new token. Tells whether there is one. */
export async function renewOrSignOut(renew = renewToken): Promise<boolean> {
  const isSameUser = Credentials.untilSignOut();
  const outcome = await renew();
  // Somebody else may have signed in meanwhile.
  if (outcome === 'refused' && isSameUser()) actions.logout();
  return outcome === 'renewed';
}

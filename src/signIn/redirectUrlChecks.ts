/*
 * Judges the addresses that a sign-in leads to: whether one belongs to the app, brings a code with
 * its state, or reports an aborted password change. The redirect address is read from the
 * configuration at each call, and the query values arrive already decoded.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { queryStringToJSON } from './urlFormHelpers.ts';

const withoutSlashes = (address: string): string => address.replaceAll('/', '');

export const checkNonEmptyUrl = (address?: string): address is string => Boolean(address);

/** A mere comparison of beginnings would take "https://app.example.evil.test" for "https://app.example". */
function isSameHost(address: string, expected: string): boolean {
  try {
    // `new URL` throws for text that is no absolute address, which then counts as another host.
    // `host` includes the port, so a different port fails too.
    const [one, other] = [new URL(address), new URL(expected)];
    return one.protocol === other.protocol && one.host === other.host;
  } catch {
    return false;
  }
}

export function isCorrectRedirectUrl(address?: string): boolean {
  const expected = staticConfig.paths.redirectURL;
  return (
    checkNonEmptyUrl(address) &&
    withoutSlashes(address).startsWith(withoutSlashes(expected)) &&
    isSameHost(address, expected)
  );
}

export function checkUrlForTokenCode(address: string): boolean {
  const { code, state } = queryStringToJSON(address);
  return Boolean(code && state);
}

export function getLoadUrl(address: string): string {
  const { code = '', state = '' } = queryStringToJSON(address);
  // A "/" within the code would otherwise split the route.
  return `/load/${encodeURIComponent(code)}/${encodeURIComponent(state)}`;
}

export function checkForPasswordChangeAbortion(address: string): boolean {
  return (
    withoutSlashes(address).includes(withoutSlashes(staticConfig.paths.redirectURL)) &&
    queryStringToJSON(address).error_description === staticConfig.generalStatic.passwordChangeAborted
  );
}

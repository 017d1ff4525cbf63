/*
 * Checks failureOf with one error per row: codes from its table, a code and a text outside it, and
 * exceptions with and without a code.
 */
import { expect, test } from 'vitest';
import { errorCodes } from '../../config/errorCodes.ts';
import { failureOf } from './failureOf.ts';

const { accessNotAllowed, brokenPipe, controllerOffline, entityNotFound } = errorCodes;

test.each([
  ['a right that is missing', { errorcode: accessNotAllowed }, 'refused'],
  ['a server’s own words without a code', { error: 'invalid_grant' }, 'refused'],
  ['a unit that is away', { errorcode: controllerOffline }, 'later'],
  ['a broken line', { errorcode: brokenPipe }, 'unheard'],
  ['an answer that cannot be read', new SyntaxError('Unexpected token'), 'unheard'],
  // The app's own exceptions may have one, too.
  ['an exception with a code', Object.assign(new Error('Gone'), { errorcode: entityNotFound }), 'refused'],
])('%s', (_case, error, expected) => {
  // The SyntaxError has no errorcode, so it is unheard; the Error that carries entityNotFound is
  // looked up, isn't in the table and is refused.
  expect(failureOf(error)).toBe(expected);
});

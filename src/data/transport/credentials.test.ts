import { expect, test, vi } from 'vitest';
import { b64utos, TokenClaims } from './tokenClaims.ts';

const claimsOf = (claims: object) =>
  new TokenClaims({
    access: `head.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`,
    refresh: 'r',
    expires: 60,
  });

test.each([
  ['YWJjZGVmZw', 'abcdefg'],
  ['YWJjZGVmZ2g', 'abcdefgh'],
  ['-_8', '\u00fb\u00ff'],
  ['Y W\nJ!j', 'abc'],
  ['YQ==YWJj', 'a'],
  ['YWJjZ', 'abc'],
  ['', ''],
])('base64url %j decodes to one character per byte', (text, bytes) => {
  expect(b64utos(text)).toBe(bytes);
});

test('the access token tells who the user is and what he may do', () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const user = claimsOf({ sub: 'zoë', device: '7', exp: 999, user_permissions: 'FFFFFFFF' });
  expect(user).toMatchObject({
    accountName: 'zoë',
    serialNumber: '7',
    isOwner: true,
    isExpired: true,
  });
  expect(claimsOf({ exp: 1001 }).isExpired).toBe(false);
  const canUpdate = ['7', '03', '2', '5', '8', ''].map(
    (bits) => claimsOf({ user_permissions: bits }).canUpdate,
  );
  expect(canUpdate).toEqual([true, true, false, false, false, false]);
  vi.useRealTimers();
});

test('an unreadable token fails without quoting itself', () => {
  for (const access of ['', 'no-token', 'a.c2VjcmV0.b']) {
    expect(() => new TokenClaims({ access, refresh: '', expires: 0 })).toThrow(
      /^The access token cannot be read$/,
    );
  }
});

test('work waits for "app-ready" in its order, past a failing one, and runs at once afterwards', async () => {
  const page = new EventTarget();
  vi.stubGlobal('document', page);
  vi.resetModules();
  const { Credentials } = await import('./credentials.ts');
  const { log } = await import('../../log/log.ts');
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  const order: number[] = [];
  Credentials.ready(() => order.push(1));
  Credentials.ready(() => {
    throw new Error('broken');
  });
  Credentials.ready(() => order.push(2));
  expect(order).toEqual([]);
  page.dispatchEvent(new Event('app-ready'));
  expect(order).toEqual([1, 2]);
  expect(error).toHaveBeenCalledOnce();
  Credentials.ready(() => order.push(3));
  page.dispatchEvent(new Event('app-ready'));
  expect(order).toEqual([1, 2, 3]);
});

test('signed out, the holder gives fixed values, and the account name cannot be assigned', async () => {
  const { Credentials } = await import('./credentials.ts');
  const empty = { permissionHex: '', serialNumber: '', accountName: '', accessToken: undefined };
  expect(Credentials).toMatchObject(empty);
  Credentials.setCredentials(claimsOf({ sub: 'ann' }));
  Credentials.accountName = 'bob';
  expect(Credentials.accountName).toBe('ann');
  Credentials.setCredentials();
  expect(Credentials).toMatchObject(empty);
});

/*
 * Checks in which order a registration renews the token, calls the server, ends the search and
 * clears the former settings, and what happens when one of these fails. The mocks and the replaced
 * fetch write into the shared list of steps, which the tests compare as a whole, so a missing,
 * extra or misplaced step shows. Tests about outages run on a fake clock.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { clearUserStorage } from '../data/domain/storageReset.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { registerShc, registerVshc } from './unitRegistration.ts';

vi.mock('../data/domain/storageReset.ts', () => ({ clearUserStorage: vi.fn(), onClearStorage: vi.fn() }));
vi.mock('../signIn/platformAdapter.ts', () => ({ platformAdapter: { refreshToken: vi.fn() } }));
vi.mock('../data/stores/storeRegistry.ts', () => ({ getStore: vi.fn() }));

let steps: unknown[];
let accepts: boolean;

// Listens for the whole file and looks up the list at each call, so it also writes into a list
// that a test has put in its place.
listenTo(
  { onLogout: () => void steps.push('logout'), onEndShcPolling: () => void steps.push('end search') },
  actions,
);

beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  steps = [];
  accepts = true;
  vi.mocked(getStore).mockReturnValue({ reset: () => steps.push('reset') } as any);
  vi.mocked(clearUserStorage).mockImplementation(async () => steps.push('clear') as any);
  // push returns the new length, which is at least 1, so the renewal is noted and answers true.
  vi.mocked(platformAdapter.refreshToken).mockImplementation(async () => steps.push('refresh') > 0);
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    steps.push([`${method} ${new URL(url).pathname}`, JSON.parse(body as string)]);
    return accepts ? Response.json({}) : Response.json({ errorcode: 1101 }, { status: 400 });
  });
});

/**
 * Has to be called within a test, because onTestFinished belongs to the one that is running.
 */
function holdTime(): void {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
}

/**
 * Compares the method and path exactly and accepts whatever body is sent.
 */
const registration = ['POST /account/1.1/relationship', expect.anything()];

test('the former settings are cleared only once the new unit is accepted, and never for a restore', async () => {
  accepts = false;
  await expect(registerShc('7', 'wrong', false)).rejects.toMatchObject({ errorcode: 1101 });
  // After the refusal neither the search is ended nor anything cleared, as bind throws before
  // both.
  expect(steps).toEqual(['reset', 'refresh', registration]);
  [accepts, steps] = [true, []];
  await registerShc('7', '1234', false);
  expect(steps).toEqual(['reset', 'refresh', registration, 'end search', 'clear', 'refresh']);
  steps = [];
  await registerShc('7', '1234', true);
  expect(steps).toEqual(['reset', 'refresh', registration, 'end search', 'refresh']);
  // Clearing fails after the unit is already bound, so the error is only logged and the
  // registration still succeeds.
  vi.mocked(clearUserStorage).mockRejectedValue(new Error('offline'));
  await expect(registerShc('7', '1234', false)).resolves.toBe(true);
});

test.each([
  ['this very unit', '7', true],
  ['another unit', '8', false],
  ['none', '', false],
])('when the answer got lost and the new token names %s', async (_case, named, isRegistered) => {
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue(named);
  vi.stubGlobal('fetch', async () => Response.json({ errorcode: 2008 }, { status: 400 }));
  // Only the refusal itself counts as not registered. With the token naming unit 7 it is
  // swallowed, with 8 or none it is thrown again.
  const outcome = registerShc('7', '1234', true).then(
    () => true,
    ({ errorcode }) => errorcode !== 2008,
  );
  expect(await outcome).toBe(isRegistered);
});

const outage = () => Promise.reject({ errorcode: staticConfig.errorCodes.brokenPipe });
const renewed = async () => true;
test.each([
  ['is refused', async () => false, 'logout'],
  ['is impossible', () => Promise.reject(new Error('No value')), 'logout'],
  ['is out of reach', outage, undefined],
])(
  'after a registration, a new token that %s signs out only if there will be none',
  async (_case, refresh, end) => {
    holdTime();
    // The first renewal, before the registration, succeeds; those after it give the answer under
    // test.
    vi.mocked(platformAdapter.refreshToken).mockImplementation(refresh).mockImplementationOnce(renewed);
    const outcome = expect(registerVshc()).rejects.toThrow('token');
    // Longer than renewPatiently goes on asking, which it does every 5 s.
    await vi.advanceTimersByTimeAsync(90_000);
    await outcome;
    // Drops the undefined end of the outage row, where no logout may appear.
    expect(steps).toEqual([registration, 'end search', end].filter(Boolean));
  },
);

test('an outage of the sign-in server of a minute is waited for, before and after the registration', async () => {
  holdTime();
  // Renewals fail from 0 to 55 s and succeed at 60 s, when the registration is sent. That starts a
  // second outage until 120 s, within the 149 s that the test lets pass.
  let endOfOutage = Date.now() + 60_000;
  vi.mocked(platformAdapter.refreshToken).mockImplementation(() =>
    Date.now() < endOfOutage ? outage() : renewed(),
  );
  const outcome = registerVshc();
  await vi.advanceTimersByTimeAsync(59_000);
  expect(steps).toEqual([]);
  vi.stubGlobal('fetch', async () => {
    steps.push('registered');
    endOfOutage = Date.now() + 60_000;
    return Response.json({});
  });
  await vi.advanceTimersByTimeAsync(90_000);
  await expect(outcome).resolves.toBe(true);
  expect(steps).toEqual(['registered', 'end search']);
});

// In the second row the sign-out happens during the renewal, so bind finds that the user is no
// longer the same. Both rows have to stop before anything is sent.
test.each([
  ['during a long outage of the sign-in server: nobody could enter the new unit', outage],
  ['after a sign-out', async () => (Credentials.setCredentials(), false)],
])('nothing is registered %s', async (_case, refresh) => {
  holdTime();
  vi.mocked(platformAdapter.refreshToken).mockImplementation(refresh);
  const outcome = expect(registerShc('7', '1234', false)).rejects.toThrow('token');
  await vi.advanceTimersByTimeAsync(90_000);
  await outcome;
  // The store is reset before the token is asked for, so this step remains even when nothing is
  // registered.
  expect(steps).toEqual(['reset']);
});

/*
 * Draws the troubleshooting and detailed-logging pages in a browser and checks what they send and
 * show for different users and units. The two mocked modules keep their exports as spies, so a
 * test decides whether a request succeeds or fails. Before each test the user is an owner, no
 * detailed logging is reported and the uploads succeed. A test overrides what it needs before it
 * draws the page, because ownership is read when the page is constructed and the logging state
 * when it mounts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { setCurrentShc } from '../../data/domain/currentShc.ts';
import {
  getLoggingConfig,
  setLoggingConfig,
  uploadLogs,
  uploadSystemInfos,
} from '../../data/domain/shcCommands.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { sendLogsToServer } from '../../data/transport/dataOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { AdvanceLoggingPage, getMinutesOfTag } from './advanceLoggingPage.tsx';
import { AdvanceTroubleShootingPage } from './advanceTroubleShootingPage.tsx';

vi.mock('../../data/transport/dataOperations.ts', { spy: true });
vi.mock('../../data/domain/shcCommands.ts', { spy: true });

const { CLASSIC, QUOREL } = staticConfig.generalStatic.SHC_TYPE;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const logging = (properties: object) => vi.mocked(getLoggingConfig).mockResolvedValue({ properties });
const asUser = (permission: string) => entityCache.relationships.set([{ config: { permission } }]);

beforeEach(() => {
  void asUser('All');
  logging({});
  for (const upload of [sendLogsToServer, uploadLogs, uploadSystemInfos]) {
    vi.mocked(upload as () => Promise<any>)
      .mockReset()
      .mockResolvedValue('');
  }
});
afterEach(() => {
  clearDrawing();
  vi.useRealTimers();
});

// A QUOREL unit delivers its system information with the logs, so uploadSystemInfos is called 0
// times there and once on a CLASSIC one. The status line names both kinds either way.
test.each([
  [QUOREL, 0],
  [CLASSIC, 1],
])('a unit %s tells which logs have arrived, and sends them once at a time', async (kind, calls) => {
  setCurrentShc('1.0', kind);
  for (const upload of [uploadSystemInfos, uploadLogs, sendLogsToServer]) {
    vi.mocked(upload as () => Promise<any>).mockRejectedValue({});
  }
  draw(<AdvanceTroubleShootingPage />);
  const send = button('Send').element() as HTMLElement;
  send.click();
  // This click comes while the first sending is under way and must not start a second one, hence
  // the single call of uploadLogs below.
  send.click();
  const lines = () =>
    [...document.querySelectorAll('[role=status] > *')].map(({ textContent }) => textContent);
  await expect.poll(lines).toEqual(['Not sent : SHC LOG,SYSTEM INFO,ERROR LOGS']);
  expect(uploadLogs).toHaveBeenCalledOnce();
  expect(uploadSystemInfos).toHaveBeenCalledTimes(calls);
});

test('the time of the detailed logs runs down; switching them off may fail', async () => {
  // The kind with 0 minutes is dropped and the longest of the others sets the time: 2 minutes are
  // 120 s, so 5 s later 00:01:55 is shown. There is no text for wireless, so its raw name appears.
  logging({ other: 0, debugLog: 2, wireless: 1 });
  vi.useFakeTimers();
  draw(<AdvanceTroubleShootingPage />);
  const shown = () => document.querySelector('.logging_status')?.textContent ?? '';
  await expect.poll(shown).toContain('Time left');
  await vi.advanceTimersByTimeAsync(5000);
  await expect.poll(shown).toContain('Devices and ruleswirelessTime left: 0 d 00:01:55');

  vi.mocked(setLoggingConfig).mockRejectedValueOnce({});
  const switchOff = () => (button('Switch off').element() as HTMLElement).click();
  switchOff();
  // The countdown goes on while the request fails, so one more second gives 00:01:54, now with an
  // error on the page.
  await vi.advanceTimersByTimeAsync(1000);
  await expect.poll(shown).toContain('0 d 00:01:54');
  expect(document.querySelector('[role=alert]')).not.toBeNull();

  vi.mocked(setLoggingConfig).mockResolvedValueOnce();
  switchOff();
  // 114 s are left, so 120 s let the countdown reach zero and cancel itself, although the page
  // already offers to switch logging on again.
  await vi.advanceTimersByTimeAsync(120_000);
  expect(setLoggingConfig).toHaveBeenLastCalledWith(1);
  expect(vi.getTimerCount()).toBe(0);
  expect(button('Switch on').elements()).toHaveLength(1);
});

test('an owner can log in detail also when the unit does not tell whether it does; a guest cannot', async () => {
  // A failed read leaves the time at 0, which the page treats like logging that is off.
  vi.mocked(getLoggingConfig).mockRejectedValue({});
  draw(<AdvanceTroubleShootingPage />);
  await expect.element(button('Switch on')).toBeVisible();
  clearDrawing();
  void asUser('DeviceFull,InteractionFull');
  draw(<AdvanceTroubleShootingPage />);
  expect(
    page
      .getByRole('button')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(['Back', 'Send']);
});

test('a span that could not be set stays chosen', async () => {
  const goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
  draw(<AdvanceLoggingPage />);
  await page.getByText('3 days').click();
  vi.mocked(setLoggingConfig).mockRejectedValueOnce({});
  await button('Switch on').click();
  await expect.element(page.getByText('Not saved')).toBeVisible();
  vi.mocked(setLoggingConfig).mockResolvedValueOnce();
  await button('Switch on').click();
  await expect.poll(() => goBack.mock.calls.length).toBe(1);
  // 3 days are 3 * 24 * 60 = 4320 minutes. The second attempt sends the same span without a new
  // choice.
  expect(vi.mocked(setLoggingConfig).mock.calls.slice(-2)).toEqual([[4320], [4320]]);
  expect(['Logging6HoursTag', 'Logging1WeekTag'].map(getMinutesOfTag)).toEqual([360, 10_080]);
});

/*
 * Draws the set-up pages in a browser and checks where they lead, what they register and when they
 * ask the user again. The stores are real and shared by the tests, while mocks answer for
 * registration, stored settings and terms, and navigation ends in goTo or giveWayTo. A test
 * prepares answers and stores, draws a page, presses its buttons and reads the recorded calls. The
 * hooks put back the starting answers and a unit's numbers before a test, and remove the page and
 * reset the shared stores after it, so whatever differs has to be set before the page is drawn.
 */
import type { ComponentType } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { replaceConnection } from '../data/events/webSocketConnection.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore, registerStore } from '../data/stores/storeRegistry.ts';
import { getRelationship, getUserShcConfiguration } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { checkTerms } from '../signIn/userHelpers.ts';
import { toBase64 } from '../text/base64Text.ts';
import { restartTrackers } from '../ui/pages/changeTracker.ts';
import { RestingPage } from '../ui/pages/restingPage.tsx';
import { ClassicInstallationWizard } from './classicInstallationWizard.tsx';
import { DetectedShcDevicesStore } from './detectedShcDevicesStore.ts';
import { FtuStore } from './ftuStore.ts';
import { GetStartPage } from './getStartPage.tsx';
import { PowerAndInternet } from './instructionPages.tsx';
import { PendingRegistrationPage } from './pendingRegistrationPage.tsx';
import { PowerAndConnected } from './powerAndConnectedPage.tsx';
import { RegisterShc } from './registerShcPage.tsx';
import { RegisterVShc } from './registerVshcPage.tsx';
import { registerShc } from './unitRegistration.ts';
import { Updating } from './updatingPage.tsx';
import { ValidateConfiguration } from './validateConfigurationPage.tsx';

// Vitest lifts these mocks above the imports, so their factories must not use the constants
// defined further down.
vi.mock('../data/events/webSocketConnection.ts', () => ({
  replaceConnection: vi.fn(),
  // Subscribing gives back an empty unsubscribe function, and no event ever arrives through it.
  watchStream: () => () => {},
}));
vi.mock('../data/transport/accountOperations.ts', () => ({
  getRelationship: vi.fn(),
  getUserShcConfiguration: vi.fn(),
}));
// With spy the real functions stay in place until a test gives them another answer.
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../signIn/accountRedirects.ts', () => ({ redirectToTermsAndCondition: vi.fn() }));
vi.mock('./unitRegistration.ts', () => ({ registerShc: vi.fn(), registerVshc: vi.fn() }));
vi.mock('../signIn/userHelpers.ts', () => ({ checkTerms: vi.fn() }));

const { errorCodes, generalStatic } = staticConfig;
const { SHC_TYPE } = generalStatic;

/**
 * These two stand-alone stores hold only the fields that the tests set; the casts let them pass as
 * the full stores under their registered names.
 */
const application = new Store(() => ({ serialNumber: '' }));
const shc = new Store(() => ({ connected: false, migration: false }));
const ftu = new FtuStore();
registerStore('application', application as never);
registerStore('shc', shc as never);
registerStore('ftu', ftu);
registerStore('detectedShcDevices', new DetectedShcDevicesStore());

const goTo = vi.fn();
const giveWayTo = vi.fn();
const signOut = vi.fn();
// Listens once for the whole file, which is why signOut is reset before a test and not created
// anew.
listenTo({ onLogout: signOut }, actions);

const serial = '12345678901234567890';
/**
 * The target travels as Base64 within a path. Base64 may contain a slash, a plus or an equals
 * sign, so it has to be encoded once more for the URL.
 */
const preHomeSetup = `/firstTimeUse/pendingRegistration/${encodeURIComponent(toBase64('/firstTimeUse/preHomeSetup'))}`;
const allSet = `/firstTimeUse/pendingRegistration/${encodeURIComponent(toBase64('setupComplete'))}`;
/**
 * The name matches a part of the label, whatever its case, so a short word such as "here" is
 * enough as long as only one button contains it.
 */
const tap = (name: string) => page.getByRole('button', { name }).click();
const open = () => draw(<ValidateConfiguration />);
/** As in a pause. */
const visit = (Page: ComponentType, isAway = false) => (
  <RestingPage path="/" instead={isAway && <p>away</p>}>
    <Page />
  </RestingPage>
);
/**
 * Replaces the rejection set in beforeEach. An answer queued with a Once method is still used up
 * first, whichever was set earlier.
 */
const storedFrom = (hardwareType: string) =>
  vi.mocked(getUserShcConfiguration).mockResolvedValue({ config: { hardwareType } });

beforeEach(() => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // Resetting also drops Once answers that a test has left unused; otherwise they would turn up in
  // the next one.
  for (const mock of [getUserShcConfiguration, redirectToTermsAndCondition, registerShc, checkTerms]) {
    vi.mocked<any>(mock).mockReset();
  }
  for (const mock of [goTo, giveWayTo, signOut]) mock.mockReset();
  // A rejection without an error code stands for an account with no stored settings: the page then
  // registers without asking. With a code such as serviceTimeout it offers another try instead.
  vi.mocked(getUserShcConfiguration).mockRejectedValue(undefined);
  // goTo and goInto share one mock, so a list of its calls covers both. giveWayTo has its own,
  // which lets a test tell the two kinds of navigation apart.
  vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(goTo);
  vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation(goTo);
  vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockImplementation(giveWayTo);
  // The PIN comes first here, while registerShc takes the serial number first.
  actions.setRegistrationData('N4K7P2QX', serial);
});
afterEach(() => {
  // The page goes before the stores are reset, so that it cannot react to their empty state.
  clearDrawing();
  for (const store of [application, shc, ftu]) store.reset();
  restartTrackers();
});

test('a pause while the unit is registered sends nothing twice, and the set-up goes on', async () => {
  // Holds the registration open, so that the pause begins while the answer is still on its way.
  const answer = Promise.withResolvers<true>();
  vi.mocked(registerShc).mockReturnValue(answer.promise);
  const redraw = draw(visit(ValidateConfiguration));
  await expect.poll(() => registerShc).toHaveBeenCalledWith(serial, 'N4K7P2QX', false);
  // Draws the same tree with the page at rest. The answer arrives during this pause and must lead
  // on only after the return.
  redraw(visit(ValidateConfiguration, true));
  // The new token names the unit before the app is back.
  application.setState({ serialNumber: serial });
  answer.resolve(true);
  await expect.poll(() => replaceConnection).toHaveBeenCalled();
  redraw(visit(ValidateConfiguration));
  await expect.poll(() => goTo.mock.calls).toEqual([[preHomeSetup]]);
  // A page that started afresh after the pause would register a second time.
  expect(registerShc).toHaveBeenCalledOnce();
  expect(ftu.state.registrationPin).toBeUndefined();
});

test.each([
  [PendingRegistrationPage, '/loading/next'],
  [RegisterVShc, '/welcomeScreen/map'],
])('a new unit whose word was lost keeps nobody waiting', async (Page, next) => {
  const connected = (isConnected: boolean) => ({ gateway: { connected: isConnected } }) as never;
  // The Once answer is used first: the unit is not connected at the first question and is at the
  // next. Nothing else reports it here, so only asking again can lead on.
  vi.mocked(getControllerStatus).mockResolvedValue(connected(true)).mockResolvedValueOnce(connected(false));
  draw(<Page params={{ nextStep: 'next' }} />);
  await expect.poll(() => goTo.mock.calls).toEqual([[next]]);
});

test('the numbers of a unit of the second generation are for that, whichever road was looked at before', async () => {
  // Leaves the other kind selected, so that the page has something to overwrite.
  actions.selectShc(SHC_TYPE.CLASSIC);
  draw(<RegisterShc />);
  await tap('Register');
  expect(ftu.state.selectedShc).toBe(SHC_TYPE.QUOREL);
});

test('a wrong PIN is marked, and the numbers are still there', async () => {
  vi.mocked(registerShc).mockRejectedValue({ errorcode: errorCodes.missingArgument });
  open();
  await expect.poll(() => giveWayTo).toHaveBeenCalledExactlyOnceWith('/firstTimeUse/registerShc');
  // Only the drawing is removed. The numbers and the mark on the PIN have to survive in the store
  // for the next page.
  clearDrawing();
  draw(<RegisterShc />);
  // The field shows the 20 digits in five groups of four, though the store holds them without
  // spaces.
  await expect.element(page.getByLabelText('Serial number')).toHaveValue('1234 5678 9012 3456 7890');
  await expect.element(page.getByText(/This PIN does not belong/)).toBeVisible();
  // Seven characters of a PIN of eight: too short to be sent, but kept as typed.
  await page.getByLabelText('PIN').fill('N4K7P2Q');
  await expect.element(page.getByRole('button', { name: 'Register' })).toBeDisabled();
  // The way back from a look at other pages.
  clearDrawing();
  draw(<RegisterShc />);
  await expect.element(page.getByLabelText('PIN')).toHaveValue('N4K7P2Q');
});

test('who reads the terms to their end is registered, who closes them is asked again', async () => {
  vi.mocked(registerShc).mockRejectedValueOnce({ errorcode: errorCodes.termsAndConditions });
  // The first visit to the terms is closed early, later ones are read to their end. After its one
  // refusal registerShc returns undefined, which counts as success.
  vi.mocked(redirectToTermsAndCondition).mockRejectedValueOnce(undefined).mockResolvedValue();
  open();
  await tap('Read and accept');
  await expect.element(page.getByRole('button', { name: 'Not now' })).toBeVisible();
  // Closing the terms must not lead to a new try, so the count is still one here and becomes two
  // only after the second reading.
  expect(registerShc).toHaveBeenCalledOnce();
  await tap('Read and accept');
  await expect.poll(() => goTo.mock.calls).toEqual([[preHomeSetup]]);
  expect(registerShc).toHaveBeenCalledTimes(2);
});

test('settings that cannot be read are not given up', async () => {
  // A timeout does not say whether settings exist. Registering now could clear them, so the page
  // has to go back instead.
  vi.mocked(getUserShcConfiguration).mockRejectedValue({ errorcode: errorCodes.serviceTimeout });
  open();
  await tap('Try again');
  expect(giveWayTo).toHaveBeenCalledExactlyOnceWith('/firstTimeUse/registerShc');
  expect(registerShc).not.toHaveBeenCalled();
});

// Here keeps is the restore argument expected by registerShc. isFound puts the unit among those
// found by the search, and isMove marks a migration, which changes the target but not the restore
// argument.
test.each([
  { from: SHC_TYPE.QUOREL, kind: SHC_TYPE.QUOREL, choose: 'Bring them along', keeps: true },
  { from: SHC_TYPE.QUOREL, kind: SHC_TYPE.QUOREL, choose: 'Start from scratch', keeps: false },
  { from: SHC_TYPE.CLASSIC, kind: SHC_TYPE.QUOREL, choose: 'here', keeps: false },
  { from: SHC_TYPE.QUOREL, kind: SHC_TYPE.CLASSIC, choose: 'Continue', keeps: false },
  { from: SHC_TYPE.QUOREL, kind: SHC_TYPE.CLASSIC, isFound: true, choose: 'Bring them along', keeps: true },
  { from: SHC_TYPE.CLASSIC, kind: SHC_TYPE.QUOREL, isMove: true, choose: 'here', keeps: false },
])('$kind with the settings of $from: $choose', async ({ from, kind, isFound, isMove, choose, keeps }) => {
  storedFrom(from);
  actions.selectShc(kind);
  shc.setState({ migration: isMove === true });
  if (isFound) ftu.takeOver([{ serialNumber: serial, registrationPin: 'N4K7P2QX' } as never]);
  open();
  await tap(choose);
  // One tap must not cost a home.
  if (!keeps && choose !== 'Continue') {
    // Looks only inside the dialog, because the page behind it can have a button with the same
    // "Start from scratch" label.
    const answer = (name: string) => page.getByRole('dialog').getByRole('button', { name }).click();
    await answer('Cancel');
    await tap(choose);
    // Neither the cancelled dialog nor the one just opened again may have registered anything.
    expect(registerShc).not.toHaveBeenCalled();
    await answer('Start from scratch');
  }
  // The first row keeps its settings and goes to allSet. The third keeps none and goes to
  // preHomeSetup. The last keeps none either, but isMove sends it to allSet.
  await expect.poll(() => goTo.mock.calls).toEqual([[keeps || isMove ? allSet : preHomeSetup]]);
  expect(registerShc).toHaveBeenCalledWith(serial, 'N4K7P2QX', keeps);
});

test.each([
  [GetStartPage, 'Get started', '/firstTimeUse/gettingStarted'],
  [PowerAndConnected, 'Continue', '/firstTimeUse/updating'],
  [Updating, 'Continue', '/firstTimeUse/registerShc'],
])('a search for the unit goes on after a pause: %o', async (Page, start, next) => {
  vi.useFakeTimers();
  // Such a callback runs after afterEach, so the page is still removed under the fake clock that
  // its timers belong to. It also runs when an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  const redraw = draw(visit(Page));
  // The click of the DOM runs its handlers before it returns, so the search has begun when the
  // next line starts the pause.
  (page.getByRole('button', { name: start }).element() as HTMLElement).click();
  redraw(visit(Page, true));
  // These 11 s pass during the pause and must lead nowhere; the same span after the return is
  // enough to go on.
  await vi.advanceTimersByTimeAsync(11_000);
  expect(goTo).not.toHaveBeenCalled();
  redraw(visit(Page));
  await vi.advanceTimersByTimeAsync(11_000);
  expect(goTo.mock.calls).toEqual([[next]]);
});

test('in a browser, nobody waits for a search that only a phone can do, nor sets up a Wi-Fi', async () => {
  // Outside the app the button leads on at once, with the real clock and without a search.
  vi.spyOn(platformAdapter, 'isApp', 'get').mockReturnValue(false);
  const redraw = draw(<GetStartPage />);
  await tap('Get started');
  expect(goTo.mock.calls).toEqual([['/firstTimeUse/gettingStarted']]);
  redraw(<PowerAndInternet />);
  await tap('Continue');
  expect(goTo).toHaveBeenLastCalledWith('/firstTimeUse/localNetwork');
});

test.each([
  [GetStartPage, 'Get started'],
  [PowerAndConnected, 'Continue'],
  [Updating, 'Continue'],
])('a button that is still pressed counts again after a step back: %o', async (Page, start) => {
  const unit = { serialNumber: serial, registrationPin: 'N4K7P2QX' } as never;
  ftu.takeOver([unit]);
  // The same unit in a second report is nothing new, so takeOver answers false.
  expect(ftu.takeOver([unit])).toBe(false);
  // Told by the unit while it was brought into the Wi-Fi.
  actions.setRegistrationData(undefined, serial);
  draw(<Page />);
  await tap(start);
  expect(ftu.state.registrationSerialNumber).toBe(serial);
  // Pressing the button has made the store forget what it took over, so the same list counts as
  // new again, while the serial number told before is still there.
  expect(ftu.takeOver([unit])).toBe(true);
});

test('whoever is invited while he could begin gets into that home', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const renew = vi.spyOn(platformAdapter, 'refreshToken').mockResolvedValue(true);
  // The account has no unit at first, then an empty list. Neither is an invitation, and over the
  // 25 s the token is renewed only once.
  vi.mocked(getRelationship)
    .mockRejectedValueOnce({ errorcode: errorCodes.userHasNoShc })
    .mockResolvedValue([]);
  draw(<GetStartPage />);
  await vi.advanceTimersByTimeAsync(25_000);
  expect(renew).toHaveBeenCalledOnce();
  // A name in the list is the invitation. The token has to be renewed a second time, since only a
  // new one can name the home.
  vi.mocked(getRelationship).mockResolvedValue([{ accountName: 'noah' }]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(renew).toHaveBeenCalledTimes(2);
  expect(getRelationship).toHaveBeenLastCalledWith(true);
  const endSearch = vi.fn();
  onTestFinished(listenTo({ onEndShcPolling: endSearch }, actions));
  // From here on the token names a unit, and leaving the page has to end the search exactly once.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue(serial);
  clearDrawing();
  expect(endSearch).toHaveBeenCalledOnce();
});

test('whoever waits for an invitation is signed out once the servers refuse both tokens, and by no outage', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { brokenPipe, tokenLifeTimeExpired } = errorCodes;
  const renew = vi.spyOn(platformAdapter, 'refreshToken').mockRejectedValue({ errorcode: brokenPipe });
  // Whatever the phone's clock says.
  vi.spyOn(Credentials, 'isExpired', 'get').mockReturnValue(true);
  // First both servers are out of reach, then the token is refused but its renewal still fails for
  // lack of a connection. Only the third stage, where the renewal itself is refused, may sign out.
  vi.mocked(getRelationship).mockRejectedValue({ errorcode: brokenPipe });
  draw(<GetStartPage />);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(renew).toHaveBeenCalledOnce();
  vi.mocked(getRelationship).mockRejectedValue({ errorcode: tokenLifeTimeExpired });
  await vi.advanceTimersByTimeAsync(10_000);
  // The refused token has led to a second renewal, and its outage must not count as a refusal.
  expect([renew.mock.calls.length, signOut.mock.calls.length]).toEqual([2, 0]);
  renew.mockResolvedValue(false);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(signOut).toHaveBeenCalledOnce();
});

test('a unit that is ready does not wait for the update of another one', async () => {
  const { UPDATING, REGISTERING } = generalStatic.SHCQ_STATUS;
  // Makes one unit for each state and uses the position as serial number, so a second call changes
  // the states of the same units.
  const tell = (...states: string[]) =>
    getStore('detectedShcDevices').setState({
      detectedShcDevices: states.map((operationStatus, index) => ({
        operationStatus,
        serialNumber: `${index}`,
        hostname: '',
      })),
    });
  // This store is not among those that afterEach resets.
  onTestFinished(() => getStore('detectedShcDevices').reset());
  tell(UPDATING, UPDATING);
  const search = vi.fn();
  onTestFinished(listenTo({ onDetectShcDevices: search }, actions));
  draw(<Updating />);
  // The page of the numbers may have ended it.
  expect(search).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeDisabled();
  // Unit 0 is still updating and unit 1 is ready, which has to be enough to enable the button.
  tell(UPDATING, REGISTERING);
  await tap('Continue');
  await expect.poll(() => goTo.mock.calls).toEqual([['/firstTimeUse/registerShcInfo']]);
});

test('without numbers there is nothing to register', async () => {
  // Takes away the numbers that beforeEach has set.
  actions.resetRegistrationData();
  open();
  await expect.poll(() => goTo.mock.calls).toEqual([['/firstTimeUse/registerShc']]);
  expect(getUserShcConfiguration).not.toHaveBeenCalled();
});

const wizard = (step = '3') => draw(<ClassicInstallationWizard params={{ step }} />);
/**
 * Both numbers are complete, with 12 digits and 8, so Continue can be pressed afterwards.
 */
async function enterNumbers() {
  await page.getByLabelText('Serial number').fill('914100012345');
  await page.getByLabelText('PIN').fill('48205716');
}

test('the wizard takes digits, as many as there are', async () => {
  wizard();
  const number = page.getByLabelText('Serial number');
  // The hyphens, the space and the letter are dropped, which leaves the 12 digits. The next value
  // has 13, and its last one, the 6, is cut off.
  await number.fill('9141-0001-2345 e');
  await expect.element(number).toHaveValue('914100012345');
  await number.fill('9141000123456');
  await expect.element(number).toHaveValue('914100012345');
  // The serial number is complete, but the PIN is still empty.
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeDisabled();
});

test('the wizard clears no settings that it could not ask about', async () => {
  // The first question fails and the second finds settings. The wizard therefore has to ask again
  // on Continue and offer the choice before it registers.
  vi.mocked(getUserShcConfiguration).mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe });
  storedFrom(SHC_TYPE.CLASSIC);
  wizard();
  await enterNumbers();
  await tap('Continue');
  await tap('Bring them along');
  expect(registerShc).not.toHaveBeenCalled();
  await tap('Continue');
  await expect.poll(() => registerShc).toHaveBeenCalledWith('914100012345', '48205716', true);
  // Several may report the unit at once.
  shc.setState({ connected: true });
  shc.setState({ connected: true });
  // One entry although the store was told twice: the second report must not lead on again.
  await expect.poll(() => goTo.mock.calls).toEqual([['/loading']]);
});

test('whoever wants to start from scratch and steps back is asked again', async () => {
  storedFrom(SHC_TYPE.CLASSIC);
  const redraw = wizard();
  await tap('Start from scratch');
  await expect.element(page.getByLabelText('PIN')).toBeVisible();
  // Stepping back and forth on the same drawing has to undo the choice, so that it is not carried
  // over unseen.
  redraw(<ClassicInstallationWizard params={{ step: '2' }} />);
  redraw(<ClassicInstallationWizard params={{ step: '3' }} />);
  await expect.element(page.getByRole('button', { name: 'Start from scratch' })).toBeVisible();
});

test('settings that are to come along do so after the terms, too, though the user has stepped back', async () => {
  storedFrom(SHC_TYPE.CLASSIC);
  // Holds back the refusal until the user is on step 2. The choice to keep the settings must
  // outlast that step and reach the second call as true.
  const refusal = Promise.withResolvers<never>();
  vi.mocked(registerShc).mockReturnValueOnce(refusal.promise);
  vi.mocked(redirectToTermsAndCondition).mockResolvedValue();
  const redraw = wizard();
  await tap('Bring them along');
  await enterNumbers();
  await tap('Continue');
  redraw(<ClassicInstallationWizard params={{ step: '2' }} />);
  refusal.reject({ errorcode: errorCodes.termsAndConditions });
  await tap('Read and accept');
  await expect.poll(() => registerShc).toHaveBeenCalledTimes(2);
  expect(registerShc).toHaveBeenLastCalledWith('914100012345', '48205716', true);
});

test('numbers that the network has lost can be sent again, wrong ones have to change', async () => {
  // After a lost connection the same numbers may be sent again. After missingArgument the button
  // stays disabled until they change, so there are only two calls.
  vi.mocked(registerShc)
    .mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe })
    .mockRejectedValueOnce({ errorcode: errorCodes.missingArgument });
  wizard();
  await enterNumbers();
  await tap('Continue');
  await tap('Try again');
  await tap('Continue');
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeDisabled();
  expect(registerShc).toHaveBeenCalledTimes(2);
});

test('whoever refuses the terms in the wizard is signed out', async () => {
  // The terms are asked about before the registration, so refusing them has to end in a sign-out
  // with nothing sent.
  vi.mocked(checkTerms).mockRejectedValue(undefined);
  wizard();
  await enterNumbers();
  await tap('Continue');
  await expect.poll(() => signOut).toHaveBeenCalledOnce();
  expect(registerShc).not.toHaveBeenCalled();
});
